#include "loot/eggbank/ZoDecisionEggManager.h"

#include <utility>

#include "foundation/GlobalHelpers.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "shop/PurchaseHistoryManager.h"

namespace {
using Kind = Ptr<MatchObjectDefinition>;

/// Prefers things that the player has bought before.
Kind DrawBought(const List<Kind>& kinds, SpecialSelector selector) {
    Map<Kind, float> bought;
    for (const Kind& kind : kinds)
        if (int count = PurchaseHistoryManager::GetPurchaseCount(kind->Name()))
            bought.Set(kind, selector == SpecialSelector::PurchasedWeighted ? float(count) : 1);
    return bought.IsEmpty() ? GlobalHelpers::RandomElement(kinds)
                            : GlobalHelpers::RandomElementWeighted(bought);
}
}  // namespace

std::string ZoDecisionEggManager::GetEggNameForSlot(EggContentSlot slot) {
    Ptr<const ZoEggBankEggContentData> content = ZoEggBankItemDropManager::GetEggContent(slot);
    if (!content) return "";
    SpecialSelector selector = content->Selector();
    if (selector == SpecialSelector::Dupe && ZoEggBankManager::GetCollectedEggsCount() > 0)
        return ZoEggBankManager::GetRandomEggName();
    const std::vector<KindName>& type = content->Type;
    if (type.size() == 1 && MatchObjectDefinition::S().Definitions.ContainsKey(type[0])) return type[0];

    List<Kind> kinds = MatchObjectDefinition::GetDefinitionsForCategories(type);
    bool prefersBought = slot != EggContentSlot::Unopened && selector != SpecialSelector::None;
    Kind kind = prefersBought ? DrawBought(kinds, selector) : GlobalHelpers::RandomElement(kinds);
    return kind ? kind->PrefabName : "";
}

std::string ZoDecisionEggManager::GetEgg(EggContentSlot slot) {
    constexpr int k_tries = 10;
    if (const std::string* cached = S()._eggContentCache.Find(slot)) return *cached;
    std::string name;
    for (int i = 0; i < k_tries && !Acceptable(name); ++i) name = GetEggNameForSlot(slot);
    S()._eggContentCache.Set(slot, name);
    return name;
}

bool ZoDecisionEggManager::Acceptable(const std::string& name) {
    for (const auto& offer : S()._eggContentCache)
        if (offer.value == name) return false;
    return !name.empty() && !ZoEggBankItemDefinition::IsUnopened(name) &&
           !ZoEggBankItemDefinition::IsDecision(name);
}

void ZoDecisionEggManager::Select(EggContentSlot slot) {
    if (std::exchange(S().SelectedSlot, slot) != slot) S().Updated.CallEach("a decision egg");
}

bool ZoDecisionEggManager::Submit() {
    Statics& state = S();
    if (state.SelectedSlot == EggContentSlot::None || !state.ProcessedEgg) return false;
    std::string name = GetEgg(state.SelectedSlot);
    if (name.empty()) return false;  // the tables have nothing to offer
    state.SelectedSlot = EggContentSlot::None;
    state._eggContentCache.Clear();
    ZoEggBankManager::Open(state.ProcessedEgg, name);
    return true;
}
