#include <fmt/ranges.h>

#include <cmath>

#include "engine/text/Format.h"
#include "events/live/ZoLiveEventResponse.h"
#include "loot/views/LootInformation.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "text/ScriptLocalization.h"

namespace Texts = ScriptLocalization::Script;

std::string LootInformation::GetGachaLootInfo(const LiveEventGachaTierRO& tier) {
    constexpr int k_items = 5;
    std::vector<std::string> lines{
        Texts::LootDropRates_GuaranteedReward(),
        Format(Texts::LootDropRates_GachaEventPoints(),
               fmt::format("{}-{}", tier.MinResource, tier.MaxResource)),
        Format(Texts::LootDropRates_GachaItems(), k_items),
    };
    float sum = 0, draws = float(tier.MinRewards + tier.MaxRewards) * 0.5f;
    for (const LiveEventGachaEntryRO& entry : tier.Items) sum += float(entry.Weight);
    for (const LiveEventGachaEntryRO& entry : tier.Items)
        if (Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find(entry.RewardId); kind && sum > 0)
            lines.push_back(
                ChanceLine(1 - std::pow(double(1 - float(entry.Weight) / sum), double(draws)), *kind));
    return fmt::format("{}", fmt::join(lines, "\n"));
}
