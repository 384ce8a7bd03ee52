#include "events/live/ZoEventDefinition.h"

#include <algorithm>

#include "core/app/Deployment.h"
#include "core/app/SROptions.h"
#include "core/services/ZoServices.h"
#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/text/DateTime.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "server/client/GameServer.h"

namespace {
/// A damaged record could make the game create millions of things.
bool IsMeasured(const ZoLiveEventResponse& record) {
    constexpr int64_t k_most = 10000;
    auto isVaultMeasured = [](const LiveEventGachaTierRO& vault) {
        return vault.MaxResource <= k_most && vault.MaxRewards <= k_most &&
               std::ranges::all_of(vault.Items, [&](const LiveEventGachaEntryRO& item) {
                   return int64_t(vault.MaxRewards) * item.Quantity <= k_most;
               });
    };
    if (record.GachaData)
        for (const auto& vault : record.GachaData->GachaTierMap)
            if (!isVaultMeasured(vault.value)) return false;
    return std::ranges::all_of(record.CustomParameters->offerItems,
                               [](const ZoEventRewardItem& item) { return item.Amount <= k_most; });
}
}  // namespace

ZoEventDefinition::ZoEventDefinition(ZoLiveEventResponse record) : m_record(std::move(record)) {
    if (!m_record.RewardData || !m_record.CustomParameters || m_record.CustomParameters->levelName.empty())
        throw InvalidOperation("the event " + m_record.ID + " lacks its rewards or its level");
    if (!IsMeasured(m_record)) throw InvalidOperation("the event " + m_record.ID + " gives too much");
    if (GameDebugHelper::S().isDebugMode && SROptions::S().EventDelay) {
        int64_t now = DateTime::UtcNow().ToUnixSeconds();
        m_record.TeaserStartDateTimestamp = now + 3600;
        m_record.StartDateTimestamp = now + 7200;
        LogInfo(Format("活动预告时间:{0},活动开始时间:{1}", m_record.TeaserStartDateTimestamp,
                       m_record.StartDateTimestamp));
    }
    m_record.CustomParameters->SteamPunkConfig = SteamPunkData::ConfigOf(m_record);
    int previous = 0;
    for (const LiveEventRewardTierRO& tier : m_record.RewardData->Tiers)
        m_tiers.push_back({int(m_tiers.size()), tier.Tier, tier.RewardObjectID,
                           tier.Tier - std::exchange(previous, tier.Tier)});
}

int64_t ZoEventDefinition::Until(int64_t stamp) {
    return stamp - ZoServices::Now();
}

EventState ZoEventDefinition::GetEventState() {
    CurrentState = GetTimeUntilEventTeaeser() > 0  ? EventState::Pending
                   : GetTimeUntilEventStarts() > 0 ? EventState::Countdown
                   : GetTimeUntilEventEnds() > 0   ? EventState::Live
                                                   : EventState::Finished;
    return CurrentState;
}

void ZoEventDefinition::EndNow() {
    m_record.EndDateTimestamp = ZoServices::Now();
}

std::string ZoEventDefinition::EventName() const {
    return m_record.GetLocalization("title", Localization::LanguageCode());
}

std::optional<ZoEventProgress> ZoEventDefinition::GetEventProgress(int points) const {
    if (m_tiers.empty()) return std::nullopt;
    auto tier = std::ranges::find_if(m_tiers, [=](const auto& each) { return each.scoreThreshold > points; });
    if (tier == m_tiers.end()) --tier;
    int gained = points - (tier->scoreThreshold - tier->pointsInTier);
    return ZoEventProgress{tier->level + (gained > tier->pointsInTier), tier->pointsInTier,
                           std::min(gained, tier->pointsInTier), tier->rewardId};
}

std::string ZoEventDefinition::GetEventOfferKey() const {
    if (!zoEventCustomData().offerKey.empty()) return zoEventCustomData().offerKey;
    LogError("Event offer Key not specified");
    return "event_offer";
}

std::string ZoEventDefinition::GetExternalResourcePath(std::string_view name) const {
    const std::string* path = m_record.ExternalResources.Find(name);
    if (!path) return "";
    std::string address = zoEventCustomData().productionServerUrl + *path;
    const Deployment& deployment = Deployment::Get();
    const std::string& old = deployment.oldEventServer;
    for (size_t at = 0; !old.empty() && (at = address.find(old, at)) != address.npos;
         at += deployment.eventPictures.size())
        address.replace(at, old.size(), deployment.eventPictures);
    return GameServer::AddressOf(address);
}
