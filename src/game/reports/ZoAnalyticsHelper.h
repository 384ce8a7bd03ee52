#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Ptr.h"

class MatchObjectDefinition;
class PremiumCurrencyPackDefinition;
struct BillingData;
struct PaidProduct;
template <class K, class V>
class Map;
enum class CurrencyID : int;
enum class EnumEconEarnType : int;
enum class EnumEconSpendType : int;
enum class EnumLevelEndStatus : int;

/// The start of a level.
struct LevelStartReport {
    bool isHomeLevel = false;
    bool newGame = false;  // it has no save
    std::string level;
    int levelWon = 0, totalLevelsPlayed = -1;
    bool isSecret = false, isChallenge = false;
};

/// The end of a visit to a level.
struct LevelEndReport {
    EnumLevelEndStatus levelEndState{};
    std::string level;
    int levelPlayed = 0, totalLevelsPlayed = -1;
    float duration = 0;  // seconds
    int score = 0, mergeCount = 0, movesCount = 0, orderCount = 0, comboCount = 0;
    bool quest1Completed = false, quest2Completed = false, quest3Completed = false;
    int coinsEarned = 0, gemsEarned = 0, stonesEarned = 0;  // how often
    int tilesHealedByMerge = 0, tilesHealedByHearts = 0, tilesHealedByBoosters = 0;
    int tilesHealedAutomaticallyAtEnd = 0;
    bool allHealed = false;
    bool isSecret = false, isHomeLevel = false, isChallengeLevel = false, isChallengeOptional = false;
};

/// What features report to the analytics: one function per event, called where it happens. Objects are named
/// by definition and guid; -1 means no particular one.
struct ZoAnalyticsHelper {
    using Definition = Ptr<MatchObjectDefinition>;
    using ProductPack = Ptr<PremiumCurrencyPackDefinition>;
    using Text = const std::string&;

    // ---- Start and saves ----
    /// The progress of the start.
    static void SendLoadEvent(Text type, int step);
    static void SendInitEvent(Text type);
    static void SendDeviceInfoEvent();
    static void SendLoadFailedEvent(Text levelId);
    static void SendAssetBundleEvent(Text bundle, Text source, bool success);
    static void SendLanguageEvent(Text type, Text savedLang, Text systemLang, Text supportedLang);
    /// A save went wrong, or nearly did.
    static void SendSaveEvent(Text type);
    static void SendCloudSaveEvent(Text type, Text screen, const std::optional<std::string>& details = {});
    static void SendCloudMigrateEvent(Text deviceId, Text socialId);

    // ---- Levels and guidance ----
    static void SendStartLevelEvent(const LevelStartReport& report);
    static void SendEndLevelEvent(const LevelEndReport& report);
    /// Reports that the level begins, or is completed.
    static void SendMissonEvent(Text missionId, bool start);
    static void SendMissonFailed(Text missionId, Text reason);
    static void SendFirstStepsEvent(Text levelId, Text tutorialId, Text step);
    static void SendTutorialEvent(Text level, Text item, int step);
    static void SendChallengeFunnelEvent(Text levelName, Text step, float cooldown, bool optional);
    static void SendZenShowcaseEvent();
    static void SendScoreAttackEndgameEvent(Text levelId, int levelIndex, int score, int duration,
                                            int shovelsUsed, int bombsUsed, int swappersUsed);
    static void SendScoreAttackObjects(Text levelId, int levelIndex, Definition definition,
                                       int64_t instanceId);

    // ---- Board and camp ----
    static void SendMergeEvent(Text level, Definition definition, int64_t instanceId, int mergeObjectCount,
                               int comboIndex, bool isHomeLevel);
    static void SendUseEvent(Text level, Definition definition, int64_t instanceId, bool isHomeLevel);
    static void SendDestroyItemEvent(Text level, Definition definition, int64_t instanceId);
    static void SendDiscoverEvent(Text level, Definition definition, int64_t instanceId);
    static void SendChestEvent(Text type, Text level, Definition definition, int64_t instanceId);
    static void SendEggBankEvent(Text step, Text level, Definition definition, int64_t instanceId);
    /// The number of dragons of each step, by breed.
    static void SendDragonBookEvent(const Map<std::string, std::vector<int>>& book);
    static void SendManualWakeEvent(int count, float time);
    static void SendManualSleepEvent(int count);
    static void SendRewardClaimEvent(Text itemsList, Text step);
    static void SendAlarmFunnelEvent(Text type, Text alarmId, Text alarmIndex);
    static void SendProgressionDupeEvent(Text step, Definition definition, int64_t instanceId,
                                         double cooldown, int64_t gemAmount);
    static void SendHypeEvent(Text type, Text step);
    static void SendNoPurchaseModeEvent(bool on);
    static void SendDailyQuestEvent(Text questId, Text step);

    // ---- What is earned and spent ----
    static void SendEconEarnEvent(CurrencyID currency, EnumEconEarnType earnType, Text levelId,
                                  Definition definition, int64_t instanceId, int amount,
                                  Text redeemedCode = {});
    /// Things without a definition may have a name and a family.
    static void SendEconSpendEvent(CurrencyID currency, EnumEconSpendType spendType, Text levelId,
                                   Definition definition, int64_t instanceId, int amount,
                                   Text objectName = {}, Text objectFamilyId = {});
    static void SendEggBankEconSpendEvent(int amount, CurrencyID currency);
    static void SendLevelRewardEvent(Text levelId, Definition definition, int64_t instanceId, bool takeHome,
                                     CurrencyID currency, int price);
    static void SendCRMOfferEconSpendEvent(Text offerId, int amount);
    static void SendCRMCodeRedeemEconEarnEvent(CurrencyID currency, int amount, Text code);
    static void SendCRMCodeReturnEconSpendEvent(CurrencyID currency, int amount, Text code);
    static void SendCRMGiftRedeemEconEarnEvent(CurrencyID currency, int amount, Text giftId);

    // ---- Shops, offers and chests ----
    static void SendStoreFunnelEvent(Text storeType, Text eventType, Definition definition,
                                     int64_t instanceId, Text screen);
    static void SendTimedBundleEvent(Text offerType, Text step, Text chestId, double cooldown);
    static void SendRewardChestEvent(Text chestType, Text step, Text chestId, int slot, int cooldown);
    static void SendEventOverPopupEvent(Text taken, Definition definition, int64_t instanceId,
                                        Text fractionOfTierComplete, Text gemAmount);
    static void SendEventOverDoubleEvent(Text step, const std::vector<int>& objectIndices, int totalObjects,
                                         int spinNumber, Text gemAmount);

    // ---- Live events ----
    static void SendEventFunnelEvent(Text eventName, Text step);
    static void SendEventScoreEvent(Text eventName, Text type, Text itemId, int amount, int score);
    static void SendEventRewardEvent(Text eventName, Text tierId, Definition definition);
    static void SendEventQuestEvent(Text questId);
    static void EnterActivity(Text id, int score);

    // ---- Videos, screens and friends ----
    static void SendRewardedFunnelEvent(Text type, Text step);
    static void SendUIEvent(Text activeScreen, Text buttonName);
    /// "in_camp", "map" and so on; empty for scenes without one.
    static std::string GetCurrentScreenId();
    static void SendFacebookProfileEvent(Text profileData);
    static void SendProfileEvent(Text name);
    static void SendNicknameEvent(Text nickname);
    static void SendFriendsEvent(Text type, Text servId, Text friendType);
    static void SendFriendInviteEvent(Text type, const std::vector<std::string>& ids);

    // ---- Products sold for money, on the floor above: commerce/ZoAnalyticsHelper_Products.cpp ----
    /// The same as `SendStoreFunnelEvent`.
    static void SendStoreFunnelIAPEvent(Text storeType, Text eventType, ProductPack pack, Text screen,
                                        const std::optional<std::string>& transactionId = {});
    // Payments; these send nothing without a pack.
    /// A payment that the server has verified. Works on any thread.
    static void SendRevenueEvent(ProductPack pack, const BillingData& billing);
    /// A payment with its receipt, as reported by the store.
    static void SendRevenueEvent(ProductPack pack, const PaidProduct& product);
    /// The same, as a text that the server can send.
    static std::optional<std::string> CreateServerRevenueEvent(ProductPack pack, const PaidProduct& product);
};
