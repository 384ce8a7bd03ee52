#pragma once
#include <optional>
#include <string>
#include <vector>

#include "data/TableNames.h"
#include "engine/core/Fields.h"
#include "engine/core/Map.h"
#include "events/features/SteamPunkData.h"
#include "level/GameActionHandler.h"
#include "objects/merge/CategoryID.h"
#include "objects/merge/Rarity.h"

ENUM(ZoEventType, Grinding, Merge5, MergeCombo)
ENUM(ZoEventSize, Small, Medium, Steam)

// Everything that the game's server says about a live event. Times are Unix seconds.

struct LiveEventRewardTierRO {
    int Tier = 0;               // the points needed to reach it
    ObjectName RewardObjectID;  // what it gives
    static void Describe(Fields<LiveEventRewardTierRO>& fields);
};
struct LiveEventRewardRO {
    std::string ID;
    std::vector<LiveEventRewardTierRO> Tiers;  // ascending
    static void Describe(Fields<LiveEventRewardRO>& fields);
};

struct LiveEventGachaEntryRO {
    ObjectName RewardId;
    int Weight = 0, Quantity = 0;
    static void Describe(Fields<LiveEventGachaEntryRO>& fields);
};
struct LiveEventGachaTierRO {
    ObjectName PrefabName;
    int Cost = 0, MinResource = 0, MaxResource = 0, MinRewards = 0, MaxRewards = 0;
    std::vector<LiveEventGachaEntryRO> Items;
    static void Describe(Fields<LiveEventGachaTierRO>& fields);
};
struct LiveEventGachaRO {
    Map<std::string, LiveEventGachaTierRO> GachaTierMap;
    static void Describe(Fields<LiveEventGachaRO>& fields);
};

/// A thing in the event's offer, or in its final reward.
struct ZoEventRewardItem {
    RewardName PrefabName;
    int Amount = 1;
    bool ShowLevel = false, IsUnique = false;
    float IconScale = 1;
    bool isInCamp = false, isInEventLevel = false;  // where it arrives; may be both

    bool IsEventCurrency() const { return PrefabName == "EventCurrency"; }
    bool IsSoftCurrency() const { return PrefabName == "SoftCurrency"; }
    /// For currencies, the first thing of that kind.
    std::string Thing() const;
    /// "Daisy Nest x4 + Coin", for a question to the player; empty if one of them has no name.
    static std::string NamesOf(const std::vector<ZoEventRewardItem>& items);
    static void Describe(Fields<ZoEventRewardItem>& fields);
};

/// Which actions are multiplied; unset conditions match everything.
struct ZoeventActionRewardMultiplier {
    ObjectName PrefabName;
    CategoryID Category = CategoryID::ANY;
    RarityID BreedRarity = RarityID::NONE;
    int Level = 0, ActionStep = 0;
    int CurrencyMultiplier = 0;
    static void Describe(Fields<ZoeventActionRewardMultiplier>& fields);
};
struct ZoEventActionReward {
    GameActionTypeID Action = GameActionTypeID::None;
    std::vector<ZoeventActionRewardMultiplier> Multipliers;
    static void Describe(Fields<ZoEventActionReward>& fields);
};

struct ZoEventCustomData {
    LevelName levelName;
    // Cells of the event's board: the shop and the vaults open when more than that many are alive.
    int shopUnlockThreshold = 70, gachaUnlockThreshold = 0;
    int offerNotificationThreshold = 2;  // cells that must be healed for the offer
    int dragonPowerThreshold = 25;       // the camp's power needed to play the event
    // Its own pictures are in that atlas; if there is none, they have full names.
    std::string eventAtlasName, eventResourceIconSpriteName, eventTimedOfferIconSpriteName;
    Map<std::string, std::string> UILevelFeaturesConfig;  // its level's features, each with its settings
    std::vector<EventFeatureName> UIFeaturesEnabled;
    ObjectName eventResourceId;
    ProductName offerKey;
    ObjectName offerPrefabName;
    std::vector<ZoEventRewardItem> offerItems;
    std::vector<ZoEventActionReward> actionRewards;
    std::vector<ZoEventRewardItem> finalMissionRewards;
    std::string productionServerUrl;  // the server for its pictures
    ZoEventType eventType = ZoEventType::Grinding;
    // Not used yet, but kept with the rest.
    std::string sandboxServerUrl, eventBackdropSpriteName, eventBackdropShade;
    std::vector<std::string> assetBundles;
    int gachaProgressUnlockThreshold = 0;
    ZoEventSize eventSize = ZoEventSize::Small;
    std::optional<SteamPunkData::Config> SteamPunkConfig;  // built from the above and from tables

    /// The full name of one of its pictures.
    std::string SpriteOf(const std::string& name) const;
    static void Describe(Fields<ZoEventCustomData>& fields);
};

struct ZoLiveEventResponse {
    std::string ID;
    LevelName Name;
    int MinGameCodeVer = 0;
    std::string MinAppVersion;
    int64_t TeaserStartDateTimestamp = 0, StartDateTimestamp = 0, EndDateTimestamp = 0;
    std::optional<LiveEventRewardRO> RewardData;  // without this or `CustomParameters`, there is no event
    std::optional<LiveEventGachaRO> GachaData;
    Map<int, ObjectName> CurrencyToPrefabNameDict;  // the object for each number of points
    Map<std::string, std::string> ExternalResources;
    std::optional<Map<std::string, std::string>> platformMinVersion;
    Map<std::string, Map<std::string, std::string>> Localizations;  // by the text's name, then by language
    bool IsDebugEvent = false;
    std::optional<ZoEventCustomData> CustomParameters;
    // Not used yet, but kept with the rest.
    std::string Description, Platform, AppId, CustomData;
    bool IsActive = false;
    int64_t ModifyTimeStamp = 0;

    static std::optional<ZoLiveEventResponse> Parse(std::string_view json);
    /// Completes a new record from the server. False if no build can play it.
    bool init();
    std::string GetLocalization(std::string_view key, std::string_view language) const;
    static void Describe(Fields<ZoLiveEventResponse>& fields);
};
