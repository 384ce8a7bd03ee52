#include "core/app/FablecrestAppConfig.h"

#include "core/app/Context.h"
#include "core/app/Deployment.h"
#include "core/app/SROptions.h"
#include "core/game/GameSettings.h"
#include "core/services/ServiceLocator.h"
#include "engine/core/JsonCodec.h"
#include "engine/files/Preferences.h"
#include "foundation/ITimerService.h"
#include "save/store/IPersistencyService.h"
#include "services/GameBackendService.h"

namespace {
Json Remote(const char* key) {
    return Context::GetData(FCConsts::SETTINGS__CONTEXT_KEY, key);
}

IPersistencyService* Store() {
    return ServiceLocator::Instance().TryGetService<IPersistencyService>();
}
int Stored(const char* key, int missing) {
    return Store() ? Store()->GetInt(key, missing) : missing;
}
bool Stored(const char* key, bool missing) {
    return Store() ? Store()->GetBool(key, missing) : missing;
}

/// The server's time, or the latest possible one while the backend can't be reached.
DateTime Now() {
    auto* backend = ServiceLocator::Instance().TryGetService<IGameBackendService>();
    auto* timers = ServiceLocator::Instance().TryGetService<ITimerService>();
    return backend && backend->IsAvailable() && timers ? timers->UtcNow() : DateTime(9999, 12, 31);
}
struct AtStart {
    bool childMode = Preferences::GetInt("child_mode_on") == 1;
};
}  // namespace

using Config = FablecrestAppConfig;

const std::string& Config::APPLICATION_TOKEN_ADJUST() {
    return Deployment::Get().attributionToken;
}
const std::string& Config::CORVATH_APP_ID() {
    return Deployment::Get().publisherAppId;
}

bool Config::MANUAL_WAKE_SLEEP_ENABLED() {
    return SROptions::S().ManualWakeSleep;
}
bool Config::LOOT_BOX_INFO_ENABLED() {
    return SROptions::S().LootBoxInfo;
}
bool Config::RETENTION_CHESTS_ENABLED() {
    return SROptions::S().VictoryChests;
}
bool Config::CHALLENGE_LEVELS_ENABLED() {
    return SROptions::S().Challenges;
}
bool Config::CHALLENGE_LEVEL_VERSION_2_ACTIVE() {
    return SROptions::S().ChallengeStages;
}
bool Config::ALARM_BONUSES_ENABLED() {
    return Remote(FCConsts::AB_TEST_KEY__ALARM_BONUSES_ENABLED).AsBool();
}
bool Config::TIMED_BUNDLE_CHESTS_ENABLED() {
    return Remote(FCConsts::AB_TEST_KEY__TIMED_BUNDLES_ENABLED).AsBool();
}
int Config::PREMIUM_TIMED_BUNDLE_CHESTS_STATE() {
    return int(Remote(FCConsts::AB_TEST_KEY__PREMIUM_TIMED_BUNDLE_CHESTS_STATE).AsInt());
}
bool Config::CHALLENGE_LEVELS_OPTIONAL() {
    return Remote(FCConsts::AB_TEST_KEY__CHALLENGE_LEVELS_OPTIONAL).AsBool();
}
int Config::PURPLE_STARS_AB_TEST() {
    return int(Remote(FCConsts::AB_TEST_KEY__PURPLE_STAR_DROP_RATE).AsInt());
}
float Config::LOCKED_CHEST_APPEARANCE_MULTIPLIER() {
    return float(Remote(FCConsts::AB_TEST_KEY__LOCKED_CHEST_APPEARANCE).AsFloat(1));
}
float Config::LOCKED_CHEST_FREQUENCY_MULTIPLIER() {
    return float(Remote(FCConsts::AB_TEST_KEY__LOCKED_CHEST_FREQUENCY).AsFloat(1));
}
float Config::LOCKED_CHEST_TIER_CONST() {
    return float(Remote(FCConsts::AB_TEST_KEY__LOCKED_CHEST_TIER).AsFloat(2));
}
int Config::ZOZI_REFRESH_TIME() {
    return int(Remote(FCConsts::AB_TEST_KEY__ZOZI_REFRESH_TIME).AsInt(24));
}
bool Config::IN_BUNDLE_TEST() {
    return Remote(FCConsts::AB_TEST_KEY__DOWNLOAD_ASSET_BUNDLES).AsBool();
}
bool Config::REMOTE_TIMED_BUNDLES_ENABLED() {
    return Remote(FCConsts::AB_TEST_KEY__REMOTE_TIMED_BUNDLES_ENABLED).AsBool();
}
Json Config::CUSTOM_CHALICE_DATA() {
    return Remote(FCConsts::AB_TEST_KEY__CHALICE_DATA);
}
bool Config::IN_RERAR_TEST() {
    return Remote(FCConsts::AB_TEST_KEY__RERAR_ENABLED).AsBool();
}
void Config::ZoEggBankVariant::Pricing::Describe(Fields<Pricing>& fields) {
    fields.Add<&Pricing::isFlat>().Add<&Pricing::value>();
}
void Config::ZoEggBankVariant::Describe(Fields<ZoEggBankVariant>& fields) {
    fields.Add<&ZoEggBankVariant::isEnabled>().Add<&ZoEggBankVariant::pricing>();
}
Config::ZoEggBankVariant Config::EGG_BANK_DATA() {
    ZoEggBankVariant variant;
    JsonReader().Read(Remote(FCConsts::AB_TEST_KEY__EGG_BANK), TypeOf<ZoEggBankVariant>(), &variant);
    return variant;
}

int Config::RV_CHALICE_REWARD() {
    return Stored(FCConsts::RV_CHALICE_REWARD, 1);
}
int Config::RV_CHALICE_COOLDOWN() {
    return Stored(FCConsts::RV_CHALICE_COOLDOWN, -1);
}
int Config::RV_DRAGON_SLEEP_COOLDOWN() {
    return Stored(FCConsts::RV_DRAGON_SLEEP_COOLDOWN, 1440);
}
bool Config::MINUTE_TRACKING_ENABLED() {
    return Stored(FCConsts::MINUTE_TRACKING_ENABLED, true);
}
bool Config::UPDATE_OPTIMISATION_ENABLED() {
    return Stored(FCConsts::UPDATE_OPTIMISATION_ENABLED, true);
}
int Config::PROGRESSION_HOME_DUPE_DURATION() {
    return Stored(FCConsts::PROGRESSION_DUPE_DURATION_HOME_FIELD,
                  FCConsts::PROGRESSION_DUPE_DURATION_HOME_DEFAULT);
}
int Config::PROGRESSION_EVENT_DUPE_DURATION() {
    return Stored(FCConsts::PROGRESSION_DUPE_DURATION_EVENT_FIELD,
                  FCConsts::PROGRESSION_DUPE_DURATION_EVENT_DEFAULT);
}
bool Config::PROGRESS_LOSS_DETECTION_ENABLED() {
    return Stored(FCConsts::PROGRESS_LOSS_DETECTION_ENABLED, true);
}

bool Config::USE_EOS_FOR_EVENTS() {
    return Stored(FCConsts::USE_EOS_FOR_EVENTS, true);
}
int Config::RV_CHALICE_DAILY_THRESHOLD() {
    return Stored(FCConsts::RV_CHALICE_DAILY_THRESHOLD, 2);
}
int Config::RV_DRAGON_SLEEP_DAILY_THRESHOLD() {
    return Stored(FCConsts::RV_DRAGON_SLEEP_DAILY_THRESHOLD, 2);
}
bool Config::ASSET_BUNDLE_ENABLED() {
    return Stored(FCConsts::ASSET_BUNDLE_ENABLED, false);
}
int Config::FRIENDS_NOTIFICATIONS_POLLING_INTERVAL() {
    return Stored(FCConsts::FRIENDS_NOTIFICATIONS_POLLING_INTERVAL_FIELD,
                  FCConsts::FRIENDS_NOTIFICATIONS_POLLING_INTERVAL_DEFAULT);
}
bool Config::FRIEND_REPORTING_ENABLED() {
    return Stored(FCConsts::REPORTING_ENABLED, true);
}
std::string Config::FRIENDS_INVITE_URL() {
    const std::string& page = Deployment::Get().invitePage;
    return Store() ? Store()->GetString(FCConsts::FRIENDS_INVITE_URL, page) : page;
}
int Config::AUTO_SAVE_INTERVAL() {
    return Stored(FCConsts::AUTO_SAVE_INTERVAL_FIELD, FCConsts::AUTO_SAVE_INTERVAL_DEFAULT);
}
bool Config::AUTO_SAVE_OPTIMISATION() {
    return Stored(FCConsts::AUTO_SAVE_OPTIMISATION, true);
}

int Config::PREMIUM_LAND_2_STATE() {
    DateTime now = Now();
    return now > DateTime(2018, 7, 31, 10) && now < DateTime(2018, 8, 9, 10) ? 3 : 2;
}
bool Config::BABY_DRAGON_PACK_2_ENABLED() {
    return Now() < DateTime(2018, 9, 25, 23, 59, 59) && Stored(FCConsts::BABY_DRAGON_PACK_TWO_TOGGLE, false);
}
bool Config::RERAR_ENABLED() {
    return GameSettings::S().isRerarEnabled;
}
bool Config::CHILD_MODE_ON() {
    return Static<AtStart>().childMode;
}
