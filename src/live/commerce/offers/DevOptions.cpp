#include "commerce/offers/Register.h"
#include "core/app/SROptions.h"
#include "core/game/GameSettings.h"
#include "core/services/ZoServices.h"
#include "data/FCConsts.h"
#include "devtools/ConsoleCommands.h"
#include "engine/core/Log.h"
#include "engine/platform/DeveloperPanel.h"
#include "save/store/IPersistencyService.h"

namespace {
constexpr const char* k_babies = FCConsts::BABY_DRAGON_PACK_TWO_TOGGLE;

void ShortenCampOffers() {
    constexpr int k_seconds = 10;
    SROptions::Commands().ToggleAlwaysProgressionDupe();
    if (ZoServices::IsReady())
        ZoServices::GetDB().SetInt(FCConsts::PROGRESSION_DUPE_DURATION_HOME_FIELD, k_seconds, true);
}
void SwitchAlwaysDupe() {
    SROptions::Commands().ToggleAlwaysProgressionDupe();
    LogInfo(ConsoleCommands::S().TEST_ALWAYS_PROGRESSION_DUPE ? "必定双倍->开启" : "必定双倍->关闭");
}
void SwitchEventDupes() {
    bool isOff = GameSettings::S().Event_Dupe_Disabled ^= true;
    LogInfo(isOff ? "活动地图双倍功能->关闭" : "活动地图双倍功能->启用");
}
}  // namespace

void AddOfferOptions() {
    DeveloperPanel::Add("测试",
                        {{"SetCaseDuration_Home", "设置家园的双倍球持续时间为10", &ShortenCampOffers},
                         {"Toggle_ALWAYS_DUPE", "切换是否一定双倍", &SwitchAlwaysDupe},
                         {"BabyDragonPack2", "宝宝龙礼包",
                          [] { return ZoServices::IsReady() && ZoServices::GetDB().GetBool(k_babies); },
                          [](bool on) { ZoServices::GetDB().SetBool(k_babies, on, true); }},
                         {"Toggle_Event_DUPE", "切换活动双倍开关", &SwitchEventDupes}});
}
