#pragma once

/// Words that several folders must agree on: what the analytics call the shops and what happens in them, and
/// the ids of offers.
struct FCConsts {
    /// Gems for a live event's spins; the last price holds for all further ones.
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

    // What the player does in a shop.
    static constexpr const char* STORE_FUNNEL_EVENT_TYPE__STORE_OPEN = "storeOpen";
    static constexpr const char* STORE_FUNNEL_EVENT_TYPE__ITEM_CLICKED = "itemClicked";
    static constexpr const char* STORE_FUNNEL_EVENT_TYPE__CANCEL = "cancel";
    static constexpr const char* STORE_FUNNEL_EVENT_TYPE__FAIL = "fail";
    static constexpr const char* STORE_FUNNEL_EVENT_TYPE__SUCCESS = "success";
    static constexpr const char* STORE_FUNNEL_EVENT_TYPE__RESTORE = "restore";
    static constexpr const char* STORE_FUNNEL_EVENT_TYPE__ACHIEVE = "achieve";
    static constexpr const char* STORE_FUNNEL_EVENT_TYPE__STARTER_PACK_CLICKED = "starterPackClicked";

    // What the player does with saves on other devices, and on which screen.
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
};
