#include "events/live/ZoLiveEventResponse.h"

#include "engine/core/JsonCodec.h"

void LiveEventRewardTierRO::Describe(Fields<LiveEventRewardTierRO>& fields) {
    using T = LiveEventRewardTierRO;
    fields.Add("Tier", &T::Tier).Add("RewardObjectID", &T::RewardObjectID);
}
void LiveEventRewardRO::Describe(Fields<LiveEventRewardRO>& fields) {
    fields.Add("ID", &LiveEventRewardRO::ID).Add("Tiers", &LiveEventRewardRO::Tiers);
}
void LiveEventGachaEntryRO::Describe(Fields<LiveEventGachaEntryRO>& fields) {
    using T = LiveEventGachaEntryRO;
    fields.Add("RewardId", &T::RewardId).Add("Weight", &T::Weight).Add("Quantity", &T::Quantity);
}
void LiveEventGachaTierRO::Describe(Fields<LiveEventGachaTierRO>& fields) {
    using T = LiveEventGachaTierRO;
    fields.Add("PrefabName", &T::PrefabName).Add("Cost", &T::Cost);
    fields.Add("MinResource", &T::MinResource).Add("MaxResource", &T::MaxResource);
    fields.Add("MinRewards", &T::MinRewards).Add("MaxRewards", &T::MaxRewards).Add("Items", &T::Items);
}
void LiveEventGachaRO::Describe(Fields<LiveEventGachaRO>& fields) {
    fields.Add("GachaTierMap", &LiveEventGachaRO::GachaTierMap);
}
void ZoEventRewardItem::Describe(Fields<ZoEventRewardItem>& fields) {
    using T = ZoEventRewardItem;
    fields.Add("PrefabName", &T::PrefabName).Add("Amount", &T::Amount).Add("ShowLevel", &T::ShowLevel);
    fields.Add("IsUnique", &T::IsUnique).Add("IconScale", &T::IconScale);
    fields.Add("isInCamp", &T::isInCamp).Add("isInEventLevel", &T::isInEventLevel);
}
void ZoeventActionRewardMultiplier::Describe(Fields<ZoeventActionRewardMultiplier>& fields) {
    using T = ZoeventActionRewardMultiplier;
    fields.Add("PrefabName", &T::PrefabName).Add("Category", &T::Category);
    fields.Add("BreedRarity", &T::BreedRarity).Add("Level", &T::Level).Add("ActionStep", &T::ActionStep);
    fields.Add("CurrencyMultiplier", &T::CurrencyMultiplier);
}
void ZoEventActionReward::Describe(Fields<ZoEventActionReward>& fields) {
    using T = ZoEventActionReward;
    fields.Add("Action", &T::Action).Add("Multipliers", &T::Multipliers);
}

void ZoEventCustomData::Describe(Fields<ZoEventCustomData>& fields) {
    using T = ZoEventCustomData;
    fields.Add("levelName", &T::levelName).Add("shopUnlockThreshold", &T::shopUnlockThreshold);
    fields.Add("gachaUnlockThreshold", &T::gachaUnlockThreshold);
    fields.Add("offerNotificationThreshold", &T::offerNotificationThreshold);
    fields.Add("dragonPowerThreshold", &T::dragonPowerThreshold).Add("eventAtlasName", &T::eventAtlasName);
    fields.Add("UILevelFeaturesConfig", &T::UILevelFeaturesConfig);
    fields.Add("UIFeaturesEnabled", &T::UIFeaturesEnabled).Add("eventResourceId", &T::eventResourceId);
    fields.Add("eventResourceIconSpriteName", &T::eventResourceIconSpriteName);
    fields.Add("eventTimedOfferIconSpriteName", &T::eventTimedOfferIconSpriteName);
    fields.Add("offerKey", &T::offerKey).Add("offerPrefabName", &T::offerPrefabName);
    fields.Add("offerItems", &T::offerItems).Add("actionRewards", &T::actionRewards);
    fields.Add("finalMissionRewards", &T::finalMissionRewards);
    fields.Add("productionServerUrl", &T::productionServerUrl);
    fields.Add("eventType", &T::eventType).Add("eventSize", &T::eventSize);
}

void ZoLiveEventResponse::Describe(Fields<ZoLiveEventResponse>& fields) {
    using T = ZoLiveEventResponse;
    fields.Add("ID", &T::ID).Add("Name", &T::Name).Add("MinGameCodeVer", &T::MinGameCodeVer);
    fields.Add("MinAppVersion", &T::MinAppVersion);
    fields.Add("TeaserStartDateTimestamp", &T::TeaserStartDateTimestamp);
    fields.Add("StartDateTimestamp", &T::StartDateTimestamp).Add("EndDateTimestamp", &T::EndDateTimestamp);
    fields.Add("RewardData", &T::RewardData).Add("GachaData", &T::GachaData);
    fields.Add("CurrencyToPrefabNameDict", &T::CurrencyToPrefabNameDict);
    fields.Add("ExternalResources", &T::ExternalResources).Add("platformMinVersion", &T::platformMinVersion);
    fields.Add("Localizations", &T::Localizations).Add("IsDebugEvent", &T::IsDebugEvent);
    fields.Add("CustomParameters", &T::CustomParameters);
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
