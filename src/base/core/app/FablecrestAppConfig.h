#pragma once
#include <string>

#include "data/FCConsts.h"

class Json;
template <class T>
class Fields;

/// Features and numbers that can differ between builds and players. Every read takes the server's remote
/// settings and the key-value store into account.
struct FablecrestAppConfig {
    static constexpr bool PREMIUM_LAND_ENABLED = true;
    static constexpr bool STARTER_PACK_ENABLED = true;
    static constexpr bool LOCAL_NOTIFICATIONS_ENABLED = true;
    static constexpr bool REWARDED_VIDEO_ENABLED = true;
    static constexpr bool DAILY_QUEST_ENABLED = true;
    static constexpr int CHALLENGE_LEVEL_VERSION_2_VARIANT = 1;
    static constexpr int CHALLENGE_LEVEL_VARIANT = 0;
    static constexpr int CHALLENGE_LEVEL_MAX_WIN_STARS = 3;
    static constexpr int PREMIUM_SHOP_2_STATE = 1;
    static constexpr bool CRM_SERVER_ATTRIBUTES_ENABLED = FCConsts::crmUseServerAttributes;
    static constexpr bool UPLOAD_CAMP_TO_NAKAMA_ENABLED = false;
    static constexpr bool COMPLETE_TRANSACTIONS = true;
    static constexpr const char* APPLICATION_ID_SERVOQUILL = "fablecresta";  // the game's id at the services
    // The id by which the operator's other services know the game.
    static const std::string& APPLICATION_TOKEN_ADJUST();
    static const std::string& CORVATH_APP_ID();

    /// For developers: homes get buttons that wake their dragons or send them all to bed.
    static bool MANUAL_WAKE_SLEEP_ENABLED();
    /// For developers: whatever can be drawn for gems gets a button that shows the odds.
    static bool LOOT_BOX_INFO_ENABLED();
    // Developers can switch these off: chests for wins, challenges, and all challenge stages but the first.
    static bool RETENTION_CHESTS_ENABLED();
    static bool CHALLENGE_LEVELS_ENABLED();
    static bool CHALLENGE_LEVEL_VERSION_2_ACTIVE();

    // Remote settings.
    static bool ALARM_BONUSES_ENABLED();
    static bool TIMED_BUNDLE_CHESTS_ENABLED();
    static int PREMIUM_TIMED_BUNDLE_CHESTS_STATE();
    static bool CHALLENGE_LEVELS_OPTIONAL();
    static int PURPLE_STARS_AB_TEST();
    static float LOCKED_CHEST_APPEARANCE_MULTIPLIER();
    static float LOCKED_CHEST_FREQUENCY_MULTIPLIER();
    static float LOCKED_CHEST_TIER_CONST();
    static int ZOZI_REFRESH_TIME();  // hours
    static bool IN_RERAR_TEST();
    static bool IN_BUNDLE_TEST();
    static bool REMOTE_TIMED_BUNDLES_ENABLED();
    static Json CUSTOM_CHALICE_DATA();  // none for most players
    /// How the egg bank differs for a group of players.
    struct ZoEggBankVariant {
        struct Pricing {
            bool isFlat = false;
            int value = 0;
            static void Describe(Fields<Pricing>& fields);
        };
        bool isEnabled = false;
        Pricing pricing;
        static void Describe(Fields<ZoEggBankVariant>& fields);
    };
    static ZoEggBankVariant EGG_BANK_DATA();

    // From the key-value store, or defaults until it is there.
    static int RV_CHALICE_REWARD();
    static int RV_CHALICE_COOLDOWN();
    static int RV_CHALICE_DAILY_THRESHOLD();
    static int RV_DRAGON_SLEEP_COOLDOWN();
    static int RV_DRAGON_SLEEP_DAILY_THRESHOLD();
    static bool USE_EOS_FOR_EVENTS();
    static bool ASSET_BUNDLE_ENABLED();
    static int FRIENDS_NOTIFICATIONS_POLLING_INTERVAL();
    static bool FRIEND_REPORTING_ENABLED();
    static std::string FRIENDS_INVITE_URL();
    static int AUTO_SAVE_INTERVAL();  // seconds
    static bool AUTO_SAVE_OPTIMISATION();
    static bool MINUTE_TRACKING_ENABLED();
    static bool UPDATE_OPTIMISATION_ENABLED();
    static int PROGRESSION_HOME_DUPE_DURATION();   // seconds
    static int PROGRESSION_EVENT_DUPE_DURATION();  // seconds
    static bool PROGRESS_LOSS_DETECTION_ENABLED();

    // Time windows, by the server's clock.
    static int PREMIUM_LAND_2_STATE();
    static bool BABY_DRAGON_PACK_2_ENABLED();

    /// Whether the guide character accompanies the player, who chooses this.
    static bool RERAR_ENABLED();
    /// Read once per run.
    static bool CHILD_MODE_ON();
};
