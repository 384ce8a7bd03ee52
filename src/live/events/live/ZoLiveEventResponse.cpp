#include "events/live/ZoLiveEventResponse.h"

#include "data/RowReader.h"
#include "engine/core/JsonCodec.h"
#include "events/live/ZoEventManager.h"
#include "foundation/GlobalHelpers.h"
#include "objects/merge/MatchObjectDefinition.h"

void LiveEventRewardTierRO::Describe(Fields<LiveEventRewardTierRO>& fields) {
    using T = LiveEventRewardTierRO;
    fields.Add<&T::Tier>().Add<&T::RewardObjectID>();
}
void LiveEventRewardRO::Describe(Fields<LiveEventRewardRO>& fields) {
    fields.Add<&LiveEventRewardRO::ID>().Add<&LiveEventRewardRO::Tiers>();
}
void LiveEventGachaEntryRO::Describe(Fields<LiveEventGachaEntryRO>& fields) {
    using T = LiveEventGachaEntryRO;
    fields.Add<&T::RewardId>().Add<&T::Weight>().Add<&T::Quantity>();
}
void LiveEventGachaTierRO::Describe(Fields<LiveEventGachaTierRO>& fields) {
    using T = LiveEventGachaTierRO;
    fields.Add<&T::PrefabName>().Add<&T::Cost>();
    fields.Add<&T::MinResource>().Add<&T::MaxResource>();
    fields.Add<&T::MinRewards>().Add<&T::MaxRewards>().Add<&T::Items>();
}
void LiveEventGachaRO::Describe(Fields<LiveEventGachaRO>& fields) {
    fields.Add<&LiveEventGachaRO::GachaTierMap>();
}
std::string ZoEventRewardItem::Thing() const {
    if (IsSoftCurrency()) return "Magic_Coin_1_Root";
    if (!IsEventCurrency()) return PrefabName;
    const Shared<ZoEventDefinition>& event = ZoEventManager::S().eventDefinition;
    return event ? event->zoEventCustomData().eventResourceId : ObjectName();
}
std::string ZoEventRewardItem::NamesOf(const std::vector<ZoEventRewardItem>& items) {
    std::string names;
    for (const ZoEventRewardItem& item : items) {
        Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find(item.Thing());
        if (!kind) return "";
        bool isCurrency = item.IsSoftCurrency() || item.IsEventCurrency();
        GlobalHelpers::AddToNames(names, isCurrency ? kind->ChainName() : kind->Name(), item.Amount);
    }
    return names;
}
void ZoEventRewardItem::Describe(Fields<ZoEventRewardItem>& fields) {
    using T = ZoEventRewardItem;
    fields.Add<&T::PrefabName>().Add<&T::Amount>().Add<&T::ShowLevel>();
    fields.Add<&T::IsUnique>().Add<&T::IconScale>();
    fields.Add<&T::isInCamp>().Add<&T::isInEventLevel>();
}
void ZoeventActionRewardMultiplier::Describe(Fields<ZoeventActionRewardMultiplier>& fields) {
    using T = ZoeventActionRewardMultiplier;
    fields.Add<&T::PrefabName>().Add<&T::Category>();
    fields.Add<&T::BreedRarity>().Add<&T::Level>().Add<&T::ActionStep>();
    fields.Add<&T::CurrencyMultiplier>();
}
void ZoEventActionReward::Describe(Fields<ZoEventActionReward>& fields) {
    using T = ZoEventActionReward;
    fields.Add<&T::Action>().Add<&T::Multipliers>();
}

std::string ZoEventCustomData::SpriteOf(const std::string& name) const {
    return eventAtlasName.empty() || name.empty() ? name : eventAtlasName + "/" + name;
}
void ZoEventCustomData::Describe(Fields<ZoEventCustomData>& fields) {
    using T = ZoEventCustomData;
    fields.Add<&T::levelName>().Add<&T::shopUnlockThreshold>();
    fields.Add<&T::gachaUnlockThreshold>();
    fields.Add<&T::offerNotificationThreshold>();
    fields.Add<&T::dragonPowerThreshold>().Add<&T::eventAtlasName>();
    fields.Add<&T::UILevelFeaturesConfig>();
    fields.Add<&T::UIFeaturesEnabled>().Add<&T::eventResourceId>();
    fields.Add<&T::eventResourceIconSpriteName>();
    fields.Add<&T::eventTimedOfferIconSpriteName>();
    fields.Add<&T::offerKey>().Add<&T::offerPrefabName>();
    fields.Add<&T::offerItems>().Add<&T::actionRewards>();
    fields.Add<&T::finalMissionRewards>();
    fields.Add<&T::productionServerUrl>().Add<&T::sandboxServerUrl>();
    fields.Add<&T::eventBackdropSpriteName>().Add<&T::eventBackdropShade>();
    fields.Add<&T::assetBundles>().Add<&T::gachaProgressUnlockThreshold>();
    fields.Add<&T::eventType>().Add<&T::eventSize>();
}

void ZoLiveEventResponse::Describe(Fields<ZoLiveEventResponse>& fields) {
    using T = ZoLiveEventResponse;
    fields.Add<&T::ID>().Add<&T::Name>().Add<&T::MinGameCodeVer>();
    fields.Add<&T::MinAppVersion>();
    fields.Add<&T::TeaserStartDateTimestamp>();
    fields.Add<&T::StartDateTimestamp>().Add<&T::EndDateTimestamp>();
    fields.Add<&T::RewardData>().Add<&T::GachaData>();
    fields.Add<&T::CurrencyToPrefabNameDict>();
    fields.Add<&T::ExternalResources>().Add<&T::platformMinVersion>();
    fields.Add<&T::Localizations>().Add<&T::IsDebugEvent>();
    fields.Add<&T::CustomParameters>().Add<&T::Description>();
    fields.Add<&T::Platform>().Add<&T::AppId>().Add<&T::CustomData>();
    fields.Add<&T::IsActive>().Add<&T::ModifyTimeStamp>();
}

std::optional<ZoLiveEventResponse> ZoLiveEventResponse::Parse(std::string_view json) {
    return FromJsonText<ZoLiveEventResponse>(json, true);
}

bool ZoLiveEventResponse::init() {
    if (!platformMinVersion) return true;
    const std::string* version = platformMinVersion->Find("android");
    if (version) MinAppVersion = *version;
    return version;
}

std::string ZoLiveEventResponse::GetLocalization(std::string_view key, std::string_view language) const {
    auto texts = Localizations.Find(key);
    return texts ? texts->Get(language) : "";
}
