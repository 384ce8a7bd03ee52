#include "data/FablecrestAppConfig.h"

#include "core/app/Context.h"
#include "core/game/GameSettings.h"
#include "core/services/ServiceLocator.h"
#include "engine/core/JsonCodec.h"
#include "engine/files/Preferences.h"
#include "foundation/ITimerService.h"
#include "save/store/IPersistencyService.h"
#include "services/GameBackendService.h"

namespace {
Json Remote(const char* key) {
    return Context::GetData("fcsettingsctx", key);
}

IPersistencyService* Store() {
    ServiceLocator& services = ServiceLocator::Instance();
    return services.HasService<IPersistencyService>() ? &services.GetService<IPersistencyService>() : nullptr;
}
int Stored(const char* key, int missing) {
    return Store() ? Store()->GetInt(key, missing) : missing;
}
bool Stored(const char* key, bool missing) {
    return Store() ? Store()->GetBool(key, missing) : missing;
}

/// The server's time, or the last moment of all while the backend can't be reached.
DateTime Now() {
    ServiceLocator& services = ServiceLocator::Instance();
    bool available = services.HasService<IGameBackendService>() && services.HasService<ITimerService>() &&
                     services.GetService<IGameBackendService>().IsAvailable();
    return available ? services.GetService<ITimerService>().UtcNow() : DateTime(9999, 12, 31);
}
struct AtStart {
    bool childMode = Preferences::GetInt("child_mode_on") == 1;
};
}  // namespace

using Config = FablecrestAppConfig;

bool Config::ALARM_BONUSES_ENABLED() {
    return Remote("abonus_enabled").AsBool();
}
bool Config::TIMED_BUNDLE_CHESTS_ENABLED() {
    return Remote("timed_bundle_chests_enabled").AsBool();
}
int Config::PREMIUM_TIMED_BUNDLE_CHESTS_STATE() {
    return int(Remote("premium_timed_bundle_chests_state").AsInt());
}
bool Config::CHALLENGE_LEVELS_OPTIONAL() {
    return Remote("challenge_levels_optional").AsBool();
}
int Config::PURPLE_STARS_AB_TEST() {
    return int(Remote("purple_star_drop_rate").AsInt());
}
float Config::LOCKED_CHEST_APPEARANCE_MULTIPLIER() {
    return float(Remote("locked_chest_appearance").AsFloat(1));
}
float Config::LOCKED_CHEST_FREQUENCY_MULTIPLIER() {
    return float(Remote("locked_chest_frequency").AsFloat(1));
}
float Config::LOCKED_CHEST_TIER_CONST() {
    return float(Remote("locked_chest_tier").AsFloat(2));
}
int Config::ZOZI_REFRESH_TIME() {
    return int(Remote("zozi_refresh_time").AsInt(24));
}
bool Config::IN_RERAR_TEST() {
    return Remote("rerar_enabled").AsBool();
}
void Config::ZoEggBankVariant::Pricing::Describe(Fields<Pricing>& fields) {
    fields.Add("isFlat", &Pricing::isFlat).Add("value", &Pricing::value);
}
void Config::ZoEggBankVariant::Describe(Fields<ZoEggBankVariant>& fields) {
    fields.Add("isEnabled", &ZoEggBankVariant::isEnabled).Add("pricing", &ZoEggBankVariant::pricing);
}
Config::ZoEggBankVariant Config::EGG_BANK_DATA() {
    ZoEggBankVariant variant;
    JsonReader().Read(Remote("egg_bank"), TypeOf<ZoEggBankVariant>(), &variant);
    return variant;
}

int Config::RV_CHALICE_REWARD() {
    return Stored("rv_chalice_reward", 1);
}
int Config::RV_CHALICE_COOLDOWN() {
    return Stored("rv_chalice_cooldown", -1);
}
int Config::RV_DRAGON_SLEEP_COOLDOWN() {
    return Stored("rv_dragon_sleep_cooldown", 1440);
}
bool Config::MINUTE_TRACKING_ENABLED() {
    return Stored("minute_tracking_enabled", true);
}
bool Config::UPDATE_OPTIMISATION_ENABLED() {
    return Stored("update_optimisation_enabled", true);
}
int Config::PROGRESSION_HOME_DUPE_DURATION() {
    return Stored("progressionDupeDurationHome", 3600);
}
int Config::PROGRESSION_EVENT_DUPE_DURATION() {
    return Stored("progressionDupeDurationEvent", 600);
}
bool Config::PROGRESS_LOSS_DETECTION_ENABLED() {
    return Stored("ploss_detection_enabled", true);
}

int Config::PREMIUM_LAND_2_STATE() {
    DateTime now = Now();
    return now > DateTime(2018, 7, 31, 10) && now < DateTime(2018, 8, 9, 10) ? 3 : 2;
}
bool Config::BABY_DRAGON_PACK_2_ENABLED() {
    return Now() < DateTime(2018, 9, 25, 23, 59, 59) && Stored("baby_dragon_pack_two_enabled", false);
}
bool Config::RERAR_ENABLED() {
    return GameSettings::S().isRerarEnabled;
}
bool Config::CHILD_MODE_ON() {
    return Static<AtStart>().childMode;
}
