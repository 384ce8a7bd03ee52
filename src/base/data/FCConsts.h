#pragma once

/// Names that several folders must agree on: shops and their events in the analytics, the ids of offers,
/// and the keys of settings.
struct FCConsts {
    /// Gems for a live event's spins; the last price applies to all further ones.
    static constexpr int EVENT_DOUBLE_SPIN_COSTS[] = {170, 20, 40, 80, 160, 320};

    // Shops.
    static constexpr const char* STORE_TYPE__EGG = "egg_shop";
    static constexpr const char* STORE_TYPE__IAP = "iap";
    static constexpr const char* STORE_TYPE__BUILD = "build_shop";
    static constexpr const char* STORE_TYPE__SHOP = "shop";
    static constexpr const char* STORE_TYPE__PREMIUM_LAND = "premium_land";
    static constexpr const char* STORE_TYPE__PREMIUM_LAND_2 = "premium_land_2";
    static constexpr const char* STORE_TYPE__PREMIUM_LAND_2a = "premium_land_2a";
    static constexpr const char* STORE_TYPE__PREMIUM_LAND_2b = "premium_land_2b";
    static constexpr const char* STORE_TYPE__PREMIUM_LAND_2c = "premium_land_2c";
    static constexpr const char* STORE_TYPE__PREMIUM_LAND_3 = "premium_land_3";
    static constexpr const char* STORE_TYPE__CRM_PREMIUM_LAND_BUNDLE = "crm_premium_land_bundle";
    static constexpr const char* STORE_TYPE__STARTER_PACK = "starter_pack";
    static constexpr const char* STORE_TYPE__GACHA = "gacha";
    static constexpr const char* STORE_TYPE__EVENT_TIMED_OFFER = "event_offer";
    static constexpr const char* STORE_TYPE__TIMEDBUNDLECHEST = "timedbundlechest";

    // The player's actions in a shop.
    static constexpr const char* STORE_FUNNEL_EVENT_TYPE__STORE_OPEN = "storeOpen";
    static constexpr const char* STORE_FUNNEL_EVENT_TYPE__ITEM_CLICKED = "itemClicked";
    static constexpr const char* STORE_FUNNEL_EVENT_TYPE__CANCEL = "cancel";
    static constexpr const char* STORE_FUNNEL_EVENT_TYPE__FAIL = "fail";
    static constexpr const char* STORE_FUNNEL_EVENT_TYPE__SUCCESS = "success";
    static constexpr const char* STORE_FUNNEL_EVENT_TYPE__RESTORE = "restore";
    static constexpr const char* STORE_FUNNEL_EVENT_TYPE__ACHIEVE = "achieve";
    static constexpr const char* STORE_FUNNEL_EVENT_TYPE__STARTER_PACK_CLICKED = "starterPackClicked";

    // The player's actions with saves on other devices, and on which screen.
    static constexpr const char* CLOUD_FUNNEL_EVENT_TYPE__OPEN_SETTINGS = "open";
    static constexpr const char* CLOUD_FUNNEL_EVENT_TYPE__FB_CONNECT = "connect";
    static constexpr const char* CLOUD_FUNNEL_EVENT_TYPE__FB_SUCCESS = "fb_success";
    static constexpr const char* CLOUD_FUNNEL_EVENT_TYPE__FB_FAIL = "fb_fail";
    static constexpr const char* CLOUD_FUNNEL_EVENT_TYPE__CLOUD_SUCCESS = "cloud_success";
    static constexpr const char* CLOUD_FUNNEL_EVENT_TYPE__CLOUD_FAIL = "cloud_fail";
    static constexpr const char* CLOUD_FUNNEL_EVENT_TYPE__GIFT_REWARDED = "claim_gift";
    static constexpr const char* CLOUD_FUNNEL_EVENT_TYPE__CLOUD_LOGOUT = "cloud_logout";
    static constexpr const char* CLOUD_FUNNEL_EVENT_TYPE__CLOUD_DEACTIVATE = "deactivate";
    static constexpr const char* CLOUD_FUNNEL_EVENT_TYPE__REMOTE_SAVE_FOUND = "save_found";
    static constexpr const char* CLOUD_FUNNEL_EVENT_TYPE__RETRIEVE_REMOTE_SAVE = "retrieve_save";
    static constexpr const char* CLOUD_FUNNEL_EVENT_TYPE__RETRIEVE_REMOTE_SAVE_CONFIRM =
        "retrieve_save_confirm";
    static constexpr const char* CLOUD_FUNNEL_EVENT_TYPE__RETRIEVE_REMOTE_SAVE_CONFIRM2 =
        "retrieve_save_confirm2";
    static constexpr const char* CLOUD_FUNNEL_EVENT_TYPE__RETRIEVE_REMOTE_SAVE_CANCEL =
        "retrieve_save_cancel";
    static constexpr const char* CLOUD_FUNNEL_EVENT_TYPE__RETRIEVE_REMOTE_SAVE_CANCEL2 =
        "retrieve_save_cancel2";
    static constexpr const char* CLOUD_FUNNEL_EVENT_TYPE__RETRIEVE_REMOTE_SUCCESS = "retrieve_success";
    static constexpr const char* CLOUD_FUNNEL_EVENT_TYPE__RETRIEVE_REMOTE_FAIL = "retrieve_fail";
    static constexpr const char* CLOUD_FUNNEL_EVENT_TYPE__KEEP_LOCAL_SAVE = "keep_current";
    static constexpr const char* CLOUD_FUNNEL_EVENT_TYPE__UPLOAD_LOCAL_TO_REMOTE = "upload_save";
    static constexpr const char* CLOUD_FUNNEL_EVENT_TYPE__UPLOAD_LOCAL_TO_REMOTE_CONFIRM =
        "upload_save_confirm";
    static constexpr const char* CLOUD_FUNNEL_EVENT_TYPE__UPLOAD_LOCAL_TO_REMOTE_CANCEL =
        "upload_save_cancel";
    static constexpr const char* CLOUD_FUNNEL_EVENT_TYPE__DONT_UPLOAD_LOCAL_TO_REMOTE = "dont_upload";
    static constexpr const char* CLOUD_FUNNEL_SCREEN__MAP = "map";
    static constexpr const char* CLOUD_FUNNEL_SCREEN__SETTINGS = "cloud_settings";
    static constexpr const char* CLOUD_FUNNEL_SCREEN__SAVE_FOUND = "cloud_save_found";
    static constexpr const char* CLOUD_FUNNEL_SCREEN__UPLOAD_CHOICE = "cloud_upload_choice";

    // Offers.
    static constexpr const char* BUNDLE__STARTER_PACK__ID = "starter_pack_bundle";
    static constexpr const char* BUNDLE__STARTER_PACK__PREMIUM_PACK_ID = "starter_pack";
    static constexpr const char* BUNDLE__STARTER_PACK_EXPIRED__ID = "starter_pack_expired_bundle";
    static constexpr const char* BUNDLE__STARTER_PACK_GOLDCHEST__ID = "starter_pack_goldchest_bundle";
    static constexpr const char* BUNDLE__TIMED_BUNDLE_1__ID = "TimedBundleChest_1";
    static constexpr const char* BUNDLE__TIMED_BUNDLE_2__ID = "TimedBundleChest_2";
    static constexpr const char* BUNDLE__TIMED_BUNDLE_3__ID = "TimedBundleChest_3";
    static constexpr const char* BUNDLE__TIMED_BUNDLE_4__ID = "TimedBundleChest_4";
    static constexpr const char* BUNDLE__TIMED_BUNDLE_5__ID = "TimedBundleChest_5";
    static constexpr const char* BUNDLE__TIMED_BUNDLE_6__ID = "TimedBundleChest_6";
    static constexpr const char* BUNDLE__TIMED_BUNDLE_7__ID = "TimedBundleChest_7";
    static constexpr const char* BUNDLE__TIMED_BUNDLE_8__ID = "TimedBundleChest_8";
    static constexpr const char* BUNDLE__TIMED_BUNDLE_9__ID = "TimedBundleChest_9";
    static constexpr const char* BUNDLE__TIMED_REMOTE_TEST_ID = "remotetimedbundle_test";
    static constexpr const char* BUNDLE__PREMIUM_BUNDLE_TEST__ID = "PremiumBundleTest_1";
    static constexpr const char* BUNDLE__BABY_DRAGON_PACK = "baby_dragons_1";
    static constexpr const char* BUNDLE__BABY_DRAGON_PACK_2 = "baby_dragons_2";

    // Keys of the key-value store.
    static constexpr const char* AUTO_SAVE_INTERVAL_FIELD = "autoSaveInterval";
    static constexpr const char* AUTO_SAVE_OPTIMISATION = "autoSaveOptimisation";
    static constexpr const char* UPLOAD_ADS_LOG = "uploadAdsLog";
    static constexpr const char* ENABLE_SERVER_CMD = "enableServerCmd";
    static constexpr const char* BABY_DRAGON_PACK_TWO_FIELD = "enableBabyDragonPackTwo";
    static constexpr const char* BABY_DRAGON_PACK_TWO_TOGGLE = "baby_dragon_pack_two_enabled";
    static constexpr const char* ASSET_BUNDLE_ENABLED = "asset_bundle_enabled";
    static constexpr const char* MINUTE_TRACKING_ENABLED = "minute_tracking_enabled";
    static constexpr const char* PROGRESS_LOSS_DETECTION_ENABLED = "ploss_detection_enabled";
    static constexpr const char* USE_EOS_FOR_EVENTS = "use_eos_for_events";
    static constexpr const char* RV_CHALICE_REWARD = "rv_chalice_reward";
    static constexpr const char* RV_CHALICE_COOLDOWN = "rv_chalice_cooldown";
    static constexpr const char* RV_CHALICE_DAILY_THRESHOLD = "rv_chalice_daily_limit";
    static constexpr const char* RV_DRAGON_SLEEP_COOLDOWN = "rv_dragon_sleep_cooldown";
    static constexpr const char* RV_DRAGON_SLEEP_DAILY_THRESHOLD = "rv_dragon_sleep_limit";
    static constexpr const char* FRIENDS_INVITE_URL = "friends_invite_url";
    static constexpr const char* PROGRESSION_DUPE_DURATION_HOME_FIELD = "progressionDupeDurationHome";
    static constexpr const char* PROGRESSION_DUPE_DURATION_EVENT_FIELD = "progressionDupeDurationEvent";
    static constexpr const char* PERSISTENCY_KEY__BUNDLE_STATUS_KEY_PREFIX = "bundlestatus/";
    /// Notes that show which goods of the gold shop never arrived. The player's number follows.
    static constexpr const char* PERSISTENCY_KEY__BONUS_SHOP_KEY_PREFIX = "BonusShop_";
    static constexpr const char* PERSISTENCY_KEY__TIMER_MANAGER_DATA = "fc__timermanager";
    static constexpr const char* TAG_FIELD_DEFAULT = "default";
    static constexpr const char* IAP_AB_TEST_DATA_KEY = "iap_tags";

    static constexpr const char* FRIENDS_NOTIFICATIONS_POLLING_INTERVAL_FIELD =
        "friendsNotificationsPollingInterval_v2";
    static constexpr const char* FRIENDS_ENABLED_FIELD = "friendsEnabledField";
    static constexpr const char* LOOT_BOX_INFO_ENABLED_FIELD = "lootBoxInfoEnabled";
    static constexpr const char* UPLOAD_CAMP_TO_NAKAMA = "upload_camp_to_nakama_enabled";
    static constexpr const char* CRM_SERVER_ATTRIBUTES_ENABLED = "crm_server_attributes_enabled";
    static constexpr const char* REPORTING_ENABLED = "reporting_enabled";
    static constexpr const char* UPDATE_OPTIMISATION_ENABLED = "update_optimisation_enabled";

    // The context of the remote settings, and its keys.
    static constexpr const char* SETTINGS__CONTEXT_KEY = "fcsettingsctx";
    static constexpr const char* SETTINGS__KEY__IAP_VERIFICATION_POLICY = "sttg/iapvpolicy";
    static constexpr const char* SETTINGS__KEY__IAP_ACTIVE_ITEMS_FILTER_ENABLED = "sttg/iapitemfilterenabled";
    static constexpr const char* SETTINGS__KEY__IAP_ACTIVE_ITEMS_LIST = "sttg/iapactiveilist";
    static constexpr const char* SETTINGS__KEY__STARTER_PACK_ENABLED = "sttg/starterpackenabled";
    static constexpr const char* SETTINGS__KEY__PREMIUM_LAND_ENABLED = "sttg/premiumlandenabled";
    static constexpr const char* SETTINGS__KEY__LOCAL_NOTIF_ENABLED = "sttg/localnotifenabled";
    static constexpr const char* SETTINGS__KEY__REWARDED_VIDEO_ENABLED = "sttg/rewardedenabled";
    static constexpr const char* SETTINGS__KEY__CHALICE_DATA = "sttg/chalicedata";
    static constexpr const char* SETTINGS__KEY__ALARM_BONUSES_ENABLED = "sttg/alarmbonusenabled";
    static constexpr const char* SETTINGS__KEY__RETENTION_CHESTS_ENABLED = "sttg/retentionchestsenabled";
    static constexpr const char* SETTINGS__KEY__QUEST_ENABLED = "sttg/questenabled";
    static constexpr const char* SETTINGS__KEY__TIMED_BUNDLES_ENABLED = "sttg/timedchestbundlesenabled";
    static constexpr const char* SETTINGS__KEY__PREMIUM_TIMED_BUNDLE_CHESTS_STATE =
        "sttg/premiumtimedbundlecheststate";
    static constexpr const char* SETTINGS__KEY__CHALLENGE_LEVELS_ENABLED = "sttg/challengelevelsenabled";
    static constexpr const char* SETTINGS__KEY__PREMIUM_LAND_2_STATE = "sttg/premiumland2state";
    static constexpr const char* SETTINGS__KEY__PREMIUM_SHOP_2_STATE = "sttg/premiumshop2state";
    static constexpr const char* SETTINGS__KEY__CHALLENGE_LEVEL_2_VARIANT = "sttg/challengeversion2";
    static constexpr const char* SETTINGS__KEY__LOCKED_CHEST_MERGE_VARIANT = "sttg/lockedchestmerge";
    static constexpr const char* SETTINGS__KEY__PURPLE_STAR_DROP_RATE = "sttg/purplestardroprate";
    static constexpr const char* SETTINGS__KEY__DOWNLOAD_ASSET_BUNDLES = "sttg/downloadassetbundles";
    static constexpr const char* SETTINGS__KEY__RERAR_ENABLED = "sttg/rerarenabled";
    static constexpr const char* SETTINGS__KEY__MANUAL_WAKE_SLEEP_ENABLED = "sttg/manualwakesleepenabled";
    static constexpr const char* SETTINGS__KEY__REMOTE_TIMED_BUNDLES_ENABLED =
        "sttg/remotetimedbundlesenabled";
    static constexpr const char* SETTINGS__KEY__HOME_CAP_VALUE_FIX_EXECUTED = "sttg/homecapvaluefixexecuted";
    static constexpr const char* SETTINGS__KEY__INITIAL_GEM_AMOUNT = "sttg/initialgemamount";
    static constexpr const char* SETTINGS__KEY___LOCKED_CHEST_APPEARANCE = "sttg/lockedchestappearance";
    static constexpr const char* SETTINGS__KEY___LOCKED_CHEST_FREQUENCY = "sttg/lockedchestfrequency";
    static constexpr const char* SETTINGS__KEY___LOCKED_CHEST_TIER = "sttg/lockedchesttier";
    static constexpr const char* SETTINGS__KEY___ZOZI_REFRESH_TIME = "sttg/zozirefreshtime";
    static constexpr const char* SETTINGS__KEY___EGG_BANK_DATA = "sttg/eggbankenabled";
    static constexpr const char* AB_TEST_KEY__STARTER_PACK_ENABLED = "sp_enabled";
    static constexpr const char* AB_TEST_KEY__PREMIUM_LAND_ENABLED = "pl_enabled";
    static constexpr const char* AB_TEST_KEY__LOCAL_NOTIF_ENABLED = "ln_enabled";
    static constexpr const char* AB_TEST_KEY__REWARDED_VIDEO_ENABLED = "rv_enabled";
    static constexpr const char* AB_TEST_KEY__CHALICE_DATA = "chalice_data";
    static constexpr const char* AB_TEST_KEY__ALARM_BONUSES_ENABLED = "abonus_enabled";
    static constexpr const char* AB_TEST_KEY__RETENTION_CHESTS_ENABLED = "retention_chests_enabled";
    static constexpr const char* AB_TEST_KEY__QUEST_ENABLED = "dq_enabled";
    static constexpr const char* AB_TEST_KEY__TIMED_BUNDLES_ENABLED = "timed_bundle_chests_enabled";
    static constexpr const char* AB_TEST_KEY__PREMIUM_TIMED_BUNDLE_CHESTS_STATE =
        "premium_timed_bundle_chests_state";
    static constexpr const char* AB_TEST_KEY__CHALLENGE_LEVELS_ENABLED = "challenge_levels_enabled";
    static constexpr const char* AB_TEST_KEY__CHALLENGE_LEVELS_OPTIONAL = "challenge_levels_optional";
    static constexpr const char* AB_TEST_KEY__PREMIUM_LAND_2_STATE = "premium_land_2_state";
    static constexpr const char* AB_TEST_KEY__PREMIUM_SHOP_2_STATE = "premium_shop_2_state";
    static constexpr const char* AB_TEST_KEY__CHALLENGE_VERSION_2 = "challenge_version_2";
    static constexpr const char* AB_TEST_KEY__LOCKED_CHEST_MERGE_VARIANT = "local_chest_merge_variant";
    static constexpr const char* AB_TEST_KEY__PURPLE_STAR_DROP_RATE = "purple_star_drop_rate";
    static constexpr const char* AB_TEST_KEY__RERAR_ENABLED = "rerar_enabled";
    static constexpr const char* AB_TEST_KEY__DRAGON_SLEEP_MANUAL_CONTROL_ENABLED =
        "dragon_sleep_manual_control_enabled";
    static constexpr const char* AB_TEST_KEY__REMOTE_TIMED_BUNDLES_ENABLED = "remote_bundles_enabled";
    static constexpr const char* AB_TEST_KEY__DOWNLOAD_ASSET_BUNDLES = "download_asset_bundles";
    static constexpr const char* AB_TEST_KEY__LOCKED_CHEST_APPEARANCE = "locked_chest_appearance";
    static constexpr const char* AB_TEST_KEY__LOCKED_CHEST_FREQUENCY = "locked_chest_frequency";
    static constexpr const char* AB_TEST_KEY__LOCKED_CHEST_TIER = "locked_chest_tier";
    static constexpr const char* AB_TEST_KEY__ZOZI_REFRESH_TIME = "zozi_refresh_time";
    static constexpr const char* AB_TEST_KEY__INITIAL_GEM_AMOUNT = "initial_gem_amount";
    static constexpr const char* AB_TEST_KEY__EGG_BANK = "egg_bank";

    // Numbers and switches.
    static constexpr int EVENT_POPUP_DRAGON_POWER = 7;
    static constexpr float GEM_COST_PER_EVENT_CURRENCY_EVENT_OVER_OFFER = 0.15f;
    static constexpr int NUMBER_OF_REWARDS_TO_UNLOCK_EVENT_OVER_OFFER = 3;
    static constexpr int AUTO_SAVE_INTERVAL_DEFAULT = 60;
    static constexpr int FRIENDS_REPORT_MIN_CHARACTER = 1;
    static constexpr int FRIENDS_NOTIFICATIONS_POLLING_INTERVAL_DEFAULT = 30;
    static constexpr bool FRIENDS_ENABLED_DEFAULT = true;
    static constexpr bool crmUseServerAttributes = false;
    static constexpr int SYNC_DATA_VERSION_KEY = -1;
    static constexpr int PROGRESSION_DUPE_DURATION_HOME_DEFAULT = 3600;
    static constexpr int PROGRESSION_DUPE_DURATION_EVENT_DEFAULT = 600;
    static constexpr int RIGGED_VICTORY_MIN = 0;
    static constexpr int RIGGED_VICTORY_MAX = 5;
    static constexpr float RIGGED_VICTORY_SLOT = 4.f;
};
