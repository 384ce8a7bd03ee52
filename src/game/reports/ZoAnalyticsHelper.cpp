#include "reports/ZoAnalyticsHelper.h"

#include "core/game/Game.h"
#include "core/services/ServiceLocator.h"
#include "engine/core/Text.h"
#include "engine/platform/Device.h"
#include "foundation/logging/LoggerManager.h"
#include "loot/Currencies.h"
#include "reports/AnalyticsReport.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/engine/ZoSyncManager.h"
#include "services/AnalyticsTypes.h"

using Report = AnalyticsReport;
using Helper = ZoAnalyticsHelper;
using Text = const std::string&;
using Definition = Ptr<MatchObjectDefinition>;

// ---- Names of types ----

namespace {
const char* NameOf(CurrencyID currency) {
    switch (currency) {
        case CurrencyID::Emblems: return "宝石";
        case CurrencyID::Stone: return "石材";
        case CurrencyID::Premium: return "金叶";
        case CurrencyID::Energy: return "精力";
        case CurrencyID::Life: return "心";
        case CurrencyID::Rewarded: return "奖励";
        default: return "";
    }
}

const char* NameOf(EnumEconEarnType type) {
    using enum EnumEconEarnType;
    switch (type) {
        case COLLECT: return "collect";
        case SELL: return "sell";
        case IAP: return "iap";
        case DAILY: return "daily";
        case TIME_PASS: return "time_pass";
        case BUY_ENERGY: return "buy_energy";
        case BUY_STONE: return "stone";
        case BUY_COIN: return "buy_coin";
        case CRM_CODE_REDEEM: return "redeemed_code";
        case REWARDED: return "rewarded";
        case CRM_OFFER: return "crm_offer";
        default: return "";
    }
}

const char* NameOf(EnumEconSpendType type) {
    using enum EnumEconSpendType;
    switch (type) {
        case SPEEDUP: return "加速";
        case UNLOCK: return "解锁";
        case LEVEL_REWARD: return "关卡奖励购买";
        case WAKE_UP: return "唤醒";
        case BUY_ENERGY: return "购买精力";
        case BUY_STONE: return "购买石材";
        case BUY_COIN: return "购买宝石";
        case BUY_ITEM: return "购买道具";
        case PLAY_LEVEL: return "购买关卡";
        case BUY_GACHA: return "购买活动Gacha";
        case BUY_TIME: return "购买时间";
        case DOUBLE_REWARD: return "双倍奖励";
        case DUPLICATE: return "duplicate";
        case SPIN: return "三倍转盘";
        case RESPIN: return "刷新三倍转盘";
        case EVENT_FINAL_ITEM: return "final_item";
        case BUY_HEART: return "buy_heart";
        case PLAY_SCORE_ATTACK: return "score_attack";
        case BOOSTER_PURCHASE: return "booster";
        case SPINNER_STANDARD: return "standard_spinner";
        case SPINNER_PREMIUM: return "premium_spinner";
        case BUY_ITEM_ZOZI: return "buy_item_zozi";
        case UPGRADE_ZEN_TEMPLE: return "upgrade_zen_temple";
        case SKIP_GOAL: return "skip_goal";
        default: return "";
    }
}

const char* NameOf(EnumLevelEndStatus status) {
    switch (status) {
        case EnumLevelEndStatus::LOSE: return "lose";
        case EnumLevelEndStatus::LEAVE: return "leave";
        case EnumLevelEndStatus::CAMP: return "camp";
        case EnumLevelEndStatus::RESTART: return "restart";
        default: return "success";
    }
}

/// None until the services are ready: events before that aren't reported.
IAnalyticsService* Analytics() {
    return ServiceLocator::Instance().TryGetService<IAnalyticsService>();
}

/// Until the game's data is loaded, there is nothing to report about the player.
void SendWithCommonIfLoaded(Report report) {
    if (Game::IsLoaded()) report.Common();
    report.Send();
}
}  // namespace

// ---- Start and saves ----

void Helper::SendLoadEvent(Text type, int step) {
    SendWithCommonIfLoaded(Report("load", {{"type", type}, {"step", step}}));
}
void Helper::SendInitEvent(Text type) {
    int binaries = ZoSaveLoad::S().localManager ? ZoSaveLoad::S().localManager->GetBinaryFileCount() : -1;
    SendWithCommonIfLoaded(Report("init", {{"type", type},
                                           {"has_db_file", ZoSaveLoad::HasDbFile()},
                                           {"sync_man_enabled", ZoSyncManager::IsEnabled()},
                                           {"binary_count", binaries}}));
}
void Helper::SendDeviceInfoEvent() {
    Report("device_info", {{"graphicsDeviceName", Device::GraphicsName()},
                           {"graphicsDeviceType", "OpenGLES"},
                           {"graphicsDeviceVendor", Device::GraphicsVendor()},
                           {"graphicsDeviceVersion", Device::GraphicsVersion()},
                           {"graphicsMemorySize", 0},  // drivers don't tell
                           {"graphicsMultiThreaded", false},
                           {"graphicsShaderLevel", 30},
                           {"processorCount", Device::ProcessorCount()},
                           {"processorType", Device::ProcessorType()},
                           {"systemMemorySize", Device::MemoryMegabytes()}})
        .Common()
        .Send();
}
void Helper::SendLoadFailedEvent(Text levelId) {
    Report("加载关卡失败", {{"关卡", levelId}}).Common().Send();
}
void Helper::SendAssetBundleEvent(Text bundle, Text source, bool success) {
    Report("asset_bundle_download",
           {{"bundle_id", bundle}, {"source", source}, {"success", success ? "true" : "false"}})
        .Send();
}
void Helper::SendLanguageEvent(Text type, Text savedLang, Text systemLang, Text supportedLang) {
    Report("language", {{"type", type},
                        {"saved_lang", savedLang},
                        {"system_lang", systemLang},
                        {"supported_lang", supportedLang}})
        .Send();
}
void Helper::SendSaveEvent(Text type) {
    SendWithCommonIfLoaded(Report("save", {{"type", type}}));
}
void Helper::SendCloudSaveEvent(Text type, Text screen, const std::optional<std::string>& details) {
    Report report("fb_cloud_funnel", {{"type", type}, {"screen", screen}});
    if (details) report.Add({{"details", *details}});
    report.Common().Send();
}
void Helper::SendCloudMigrateEvent(Text deviceId, Text socialId) {
    Report("cloud_migrate", {{"device_id", deviceId}, {"facebook_id", socialId}}).Common().Send();
}

// ---- Levels and guidance ----

void Helper::SendStartLevelEvent(const LevelStartReport& report) {
    Report("start", {{"type", report.isHomeLevel ? "camp"
                              : report.newGame   ? "newg"
                                                 : "midg"},
                     {"level", report.level},
                     {"level_index", report.levelWon},
                     {"game_index", report.totalLevelsPlayed},
                     {"coin", Currencies::GetCurrencyAmount(CurrencyID::Emblems)},
                     {"gem", Currencies::GetCurrencyAmount(CurrencyID::Premium)},
                     {"stone", Currencies::GetCurrencyAmount(CurrencyID::Stone)},
                     {"secret", report.isSecret},
                     {"challenge", report.isChallenge}})
        .Common()
        .Send();
}
void Helper::SendEndLevelEvent(const LevelEndReport& report) {
    Report("endgame", {{"type", NameOf(report.levelEndState)},
                       {"level", report.level},
                       {"level_index", report.levelPlayed},
                       {"game_index", report.totalLevelsPlayed},
                       {"duration", report.duration},
                       {"score", report.score},
                       {"merge_count", report.mergeCount},
                       {"moves_count", report.movesCount},
                       {"order_count", report.orderCount},
                       {"combo_count", report.comboCount},
                       {"quest_1", report.quest1Completed},
                       {"quest_2", report.quest2Completed},
                       {"quest_3", report.quest3Completed},
                       {"coin_earned", report.coinsEarned},
                       {"gem_earned", report.gemsEarned},
                       {"stone_earned", report.stonesEarned},
                       {"lh_merge", report.tilesHealedByMerge},
                       {"lh_heart", report.tilesHealedByHearts},
                       {"lh_boost", report.tilesHealedByBoosters},
                       {"lh_end", report.tilesHealedAutomaticallyAtEnd},
                       {"allHealed", report.allHealed},
                       {"secret", report.isSecret},
                       {"optional", report.isChallengeOptional}})
        .Stamina(report.isHomeLevel)
        .Add({{"challenge", report.isChallengeLevel}})
        .Common()
        .Send();
}
void Helper::SendMissonEvent(Text missionId, bool start) {
    if (auto* analytics = Analytics()) analytics->MissionEvent(missionId, start);
}
void Helper::SendMissonFailed(Text missionId, Text reason) {
    if (auto* analytics = Analytics()) analytics->MissionFail(missionId, reason);
}
void Helper::SendFirstStepsEvent(Text levelId, Text tutorialId, Text step) {
    Report("first_steps", {{"level", levelId}, {"tutorial_id", tutorialId}, {"step_number", step}})
        .Common()
        .Send();
}
void Helper::SendTutorialEvent(Text level, Text item, int step) {
    Report("tutorial_funnel", {{"level", level}, {"item", item}, {"step", step}}).Common().Send();
}
void Helper::SendChallengeFunnelEvent(Text levelName, Text step, float cooldown, bool optional) {
    Report("challenge_funnel",
           {{"level", levelName}, {"step", step}, {"cooldown", cooldown}, {"optional", optional}})
        .Common()
        .Send();
}
void Helper::SendZenShowcaseEvent() {
    Report("showcase", {{"showcase_item", "zen_temples"}}).Common().Send();
}
void Helper::SendScoreAttackEndgameEvent(Text levelId, int levelIndex, int score, int duration,
                                         int shovelsUsed, int bombsUsed, int swappersUsed) {
    Report("score_attack_endgame", {{"level", levelId},
                                    {"level_index", levelIndex},
                                    {"score", score},
                                    {"duration", duration},
                                    {"shovels_used", shovelsUsed},
                                    {"bombs_used", bombsUsed},
                                    {"swappers_used", swappersUsed}})
        .Common()
        .Send();
}
void Helper::SendScoreAttackObjects(Text levelId, int levelIndex, Definition definition, int64_t instanceId) {
    Report("score_attack_object", {{"level", levelId}, {"level_index", levelIndex}})
        .Common()
        .Item(definition, instanceId)
        .Send();
}

// ---- Board and camp ----

void Helper::SendMergeEvent(Text level, Definition definition, int64_t instanceId, int mergeObjectCount,
                            int comboIndex, bool isHomeLevel) {
    Report("merge", {{"level", level}, {"count", mergeObjectCount}, {"combo", comboIndex}})
        .Common()
        .Item(definition, instanceId)
        .Stamina(isHomeLevel)
        .Send();
}
void Helper::SendUseEvent(Text level, Definition definition, int64_t instanceId, bool isHomeLevel) {
    Report("use", {{"level", level}}).Common().Item(definition, instanceId).Stamina(isHomeLevel).Send();
}
void Helper::SendDestroyItemEvent(Text level, Definition definition, int64_t instanceId) {
    Report("destroy", {{"level", level}}).Common().Item(definition, instanceId).Send();
}
void Helper::SendDiscoverEvent(Text level, Definition definition, int64_t instanceId) {
    Report("discover", {{"level", level}}).Common().Item(definition, instanceId).Send();
}
void Helper::SendChestEvent(Text type, Text level, Definition definition, int64_t instanceId) {
    Report("chest", {{"type", type}, {"level", level}}).Common().Item(definition, instanceId).Send();
}
void Helper::SendEggBankEvent(Text step, Text level, Definition definition, int64_t instanceId) {
    Report("royal_egg_bank", {{"step", step}, {"level", level}}).Common().Item(definition, instanceId).Send();
}
void Helper::SendDragonBookEvent(const Map<std::string, std::vector<int>>& book) {
    Report report("dragon_book");
    for (const auto& [breed, counts] : book) {
        std::string steps;
        for (size_t i = 0; i < counts.size(); ++i)
            if (counts[i] > 0) steps += (steps.empty() ? "" : ",") + ToText(i) + ":" + ToText(counts[i]);
        if (!steps.empty()) report.Set(breed, steps);
    }
    report.Common().Send();
}
void Helper::SendManualWakeEvent(int count, float time) {
    Report("wake_dragons", {{"type", "wake"}, {"total_dragons", count}, {"duration", time}}).Common().Send();
}
void Helper::SendManualSleepEvent(int count) {
    Report("wake_dragons", {{"type", "sleep"}, {"total_dragons", count}}).Common().Send();
}
void Helper::SendRewardClaimEvent(Text itemsList, Text step) {
    Report("claim_rewards", {{"payload", itemsList}, {"step", step}}).Common().Send();
}
void Helper::SendAlarmFunnelEvent(Text type, Text alarmId, Text alarmIndex) {
    Report("alarm_funnel", {{"type", type}, {"alarm_id", alarmId}, {"alarm_index", alarmIndex}})
        .Common()
        .Send();
}
void Helper::SendProgressionDupeEvent(Text step, Definition definition, int64_t instanceId, double cooldown,
                                      int64_t gemAmount) {
    Report("progression_dupe_funnel", {{"step", step}, {"cooldown", cooldown}})
        .Common()
        .Item(definition, instanceId)
        .Add({{"amount", gemAmount}})
        .Send();
}
void Helper::SendHypeEvent(Text type, Text step) {
    Report("viper_hype", {{"type", type}, {"step", step}}).Common().Send();
}
void Helper::SendNoPurchaseModeEvent(bool on) {
    Report("disable_purchase_state", {{"state", on ? "enabled" : "disabled"}}).Common().Send();
}
void Helper::SendDailyQuestEvent(Text questId, Text step) {
    Report("daily_quest", {{"quest_id", questId}, {"step", step}}).Send();
}

// ---- What is earned and spent ----

void Helper::SendEconEarnEvent(CurrencyID currency, EnumEconEarnType earnType, Text levelId,
                               Definition definition, int64_t instanceId, int amount, Text redeemedCode) {
    if (earnType == EnumEconEarnType::CRM_CODE_REDEEM)
        return SendCRMCodeRedeemEconEarnEvent(currency, amount, redeemedCode);
    Report(
        "econ_earn",
        {{"currency", NameOf(currency)}, {"type", NameOf(earnType)}, {"level", levelId}, {"amount", amount}})
        .Common()
        .Item(definition, instanceId)
        .Send();
}
void Helper::SendEconSpendEvent(CurrencyID currency, EnumEconSpendType spendType, Text levelId,
                                Definition definition, int64_t instanceId, int amount, Text objectName,
                                Text objectFamilyId) {
    Report(
        "econ_spend",
        {{"currency", NameOf(currency)}, {"type", NameOf(spendType)}, {"level", levelId}, {"amount", amount}})
        .Common()
        .Item(definition, instanceId, objectName, objectFamilyId)
        .Send();
}

namespace {
/// For purchases that aren't an object in the game.
void SendSpendWithoutObject(const char* type, int amount, Text itemId, const char* currency) {
    Report("econ_spend", {{"type", type},
                          {"amount", amount},
                          {"item_id", itemId},
                          {"item", ""},
                          {"item_level", -1},
                          {"item_fid", ""},
                          {"item_iid", -1},
                          {"item_co", -1},
                          {"currency", currency},
                          {"level", ""}})
        .Common()
        .Send();
}
void SendRedeemed(const char* event, CurrencyID currency, int amount, const char* key, Text value) {
    Report(event,
           {{"currency", NameOf(currency)}, {"type", "redeemed_code"}, {key, value}, {"amount", amount}})
        .Common()
        .Send();
}
}  // namespace

void Helper::SendEggBankEconSpendEvent(int amount, CurrencyID currency) {
    SendSpendWithoutObject("buy_royal_egg", amount, "", NameOf(currency));
}
void Helper::SendCRMOfferEconSpendEvent(Text offerId, int amount) {
    SendSpendWithoutObject("crm_offer", amount, offerId, "");
}
void Helper::SendLevelRewardEvent(Text levelId, Definition definition, int64_t instanceId, bool takeHome,
                                  CurrencyID currency, int price) {
    Report("level_reward",
           {{"level", levelId}, {"taken", takeHome}, {"currency", NameOf(currency)}, {"price", price}})
        .Common()
        .Item(definition, instanceId)
        .Send();
}
void Helper::SendCRMCodeRedeemEconEarnEvent(CurrencyID currency, int amount, Text code) {
    SendRedeemed("econ_earn", currency, amount, "redeemed_code", code);
}
void Helper::SendCRMCodeReturnEconSpendEvent(CurrencyID currency, int amount, Text code) {
    SendRedeemed("econ_spend", currency, amount, "redeemed_code", code);
}
void Helper::SendCRMGiftRedeemEconEarnEvent(CurrencyID currency, int amount, Text giftId) {
    SendRedeemed("econ_earn", currency, amount, "redeemed_gift_id", giftId);
}

// ---- Shops, offers and chests ----

void Helper::SendStoreFunnelEvent(Text storeType, Text eventType, Definition definition, int64_t instanceId,
                                  Text screen) {
    Report("store_funnel", {{"store_type", storeType}, {"type", eventType}, {"screen", screen}})
        .Common()
        .Item(definition, instanceId)
        .Send();
}
void Helper::SendTimedBundleEvent(Text offerType, Text step, Text chestId, double cooldown) {
    Report("offers", {{"offer_type", offerType},
                      {"step", step},
                      {"chest_id", LowerCase(chestId)},
                      {"chest_cooldown", cooldown}})
        .Common()
        .Send();
}
void Helper::SendRewardChestEvent(Text chestType, Text step, Text chestId, int slot, int cooldown) {
    Report("reward_chests", {{"chest_type", chestType},
                             {"step", step},
                             {"chest_id", chestId},
                             {"chest_slot", slot},
                             {"chest_cooldown", cooldown}})
        .Common()
        .Send();
}
void Helper::SendEventOverPopupEvent(Text taken, Definition definition, int64_t instanceId,
                                     Text fractionOfTierComplete, Text gemAmount) {
    Report("event_over_popup",
           {{"taken", taken}, {"fraction_of_tier_complete", fractionOfTierComplete}, {"amount", gemAmount}})
        .Common()
        .Item(definition, instanceId)
        .Send();
}
void Helper::SendEventOverDoubleEvent(Text step, const std::vector<int>& objectIndices, int totalObjects,
                                      int spinNumber, Text gemAmount) {
    Report report("event_double_popup", {{"step", step},
                                         {"spin_number", spinNumber},
                                         {"amount", gemAmount},
                                         {"total_objects", totalObjects}});
    report.Common();
    for (size_t i = 0; i < objectIndices.size() && i < 3; ++i)
        report.Set("object_" + ToText(i + 1), ToText(objectIndices[i]));
    report.Send();
}

// ---- Live events ----

void Helper::SendEventFunnelEvent(Text eventName, Text step) {
    Report("event_funnel", {{"event_name", eventName}, {"step", step}}).Common().Send();
}
void Helper::SendEventScoreEvent(Text eventName, Text type, Text itemId, int amount, int score) {
    Report("modular_event_score", {{"event_name", eventName},
                                   {"type", type},
                                   {"item_id", itemId},
                                   {"amount", amount},
                                   {"score", score}})
        .Common()
        .Send();
}
void Helper::SendEventRewardEvent(Text eventName, Text tierId, Definition definition) {
    Report("event_reward", {{"event_name", eventName}, {"tier_id", tierId}})
        .Common()
        .Item(definition, 0)
        .Send();
}
void Helper::SendEventQuestEvent(Text questId) {
    LoggerManager::Logger().Debug("完成活动任务:" + questId, LoggerManager::NetWorkEventID);
    Report("活动任务完成", {{"任务ID", questId}}).Send();
}
void Helper::EnterActivity(Text id, int score) {
    Report("进入活动关卡", {{"ID", id}, {"积分", score}}).Common().Send();
}

// ---- Videos, screens and friends ----

void Helper::SendRewardedFunnelEvent(Text type, Text step) {
    Report("奖励漏斗", {{"奖励类型", type}, {"步骤", step}}).Common().Send();
}
void Helper::SendUIEvent(Text activeScreen, Text buttonName) {
    Report("ui", {{"type", buttonName}, {"screen", activeScreen}}).Common().Send();
}
std::string Helper::GetCurrentScreenId() {
    switch (Game::S().m_currentScene) {
        case SceneID::APP_LOADER: return "app_loader";
        case SceneID::GAME_LOADER: return "game_loader";
        case SceneID::SCENE_SWITCH: return "scene_switch";
        case SceneID::Scene_Level: return Game::InAHomeArea() ? "in_camp" : "in_game";
        case SceneID::Scene_WorldMap: return "map";
        default: return "";
    }
}
void Helper::SendFacebookProfileEvent(Text profileData) {
    if (!profileData.empty()) Report("fb_profile", {{"fb_profile", profileData}}).Common().Send();
}
void Helper::SendProfileEvent(Text name) {
    Report("profile", {{"name", name}}).Common().Send();
}
void Helper::SendNicknameEvent(Text nickname) {
    Report("nickname", {{"nickname", nickname}}).Common().Send();
}
void Helper::SendFriendsEvent(Text type, Text servId, Text friendType) {
    Report("friends", {{"type", type}, {"servoquill_id", servId}, {"add_friend_type", friendType}})
        .Common()
        .Send();
}
void Helper::SendFriendInviteEvent(Text type, const std::vector<std::string>& ids) {
    std::string all;
    for (const std::string& id : ids) all += (all.empty() ? "" : ", ") + id;
    Report("friends_invite", {{"type", type}, {"invited_user_fb_id", all}}).Common().Send();
}
