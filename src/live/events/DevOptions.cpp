#include "account/AuthMgr.h"
#include "commerce/event/ZoTimedEventOfferManager.h"
#include "core/app/GlobalDefine.h"
#include "core/app/SROptions.h"
#include "core/events/GameEvents.h"
#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "core/services/ZoServices.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/files/Preferences.h"
#include "engine/platform/App.h"
#include "engine/platform/DeveloperPanel.h"
#include "engine/script/Console.h"
#include "events/Register.h"
#include "events/currency/EventCurrencyMgr.h"
#include "events/errands/DailyQuestManager.h"
#include "events/features/EventCharger.h"
#include "events/live/ZoEventManager.h"
#include "foundation/ITimerService.h"
#include "level/ConfigMgr.h"
#include "level/GoalManager.h"
#include "level/Level.h"
#include "objects/Register.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "save/engine/SaveLoad.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/store/IPersistencyService.h"
#include "server/client/Fen_Server.h"
#include "server/client/QuickEggOrder.h"
#include "server/client/RewardData.h"
#include "shop/ShopSaveManager.h"

namespace {
/// Events of the calendar, by the ends of their names.
ENUM(DebugEventName, None, Toys, Moon, Kettle)
constexpr const char *k_eventPrefix = "Level_Event_", *EDITOR_DEV_EVENT_KEY = "DevPanel_DEV_EVENT_key";

struct Options {
    std::string TargetEventName = "Toys", TargetEventTime = "72";  // hours
    bool trailer = false, trailerWait = false, EVENT_DEVELOPED_MODE = false;
    DebugEventName eventName = DebugEventName::None;
    std::string ChineseLongTime;  // "first phase,second phase" in seconds

    static Options& S() { return Static<Options>(); }
};

const Shared<ZoEventDefinition>& Present() {
    return ZoEventManager::S().eventDefinition;
}

// ---- Events under test ----

void LoadDebugEvent(const std::string& name) {
    if (!ZoServices::IsReady()) return;
    const Options& o = Options::S();
    int64_t now = ZoServices::Now(), start = now + (o.trailer ? 120 : 0);
    ZoEventManager::SetDebugEvent({.name = name,
                                   .teaser = o.trailer && o.trailerWait ? now + 60 : now,
                                   .start = start,
                                   .end = start + int64_t(Parse<double>(o.TargetEventTime) * 3600)});
    if (!Game::IsLoaded()) return;  // loaded together with the others
    ZoEventManager::ClearCurrentEvent();
    ZoEventManager::LoadEvent();
}
/// Short names stand for levels; "#" marks events with other names.
void LoadEvent() {
    const std::string& name = Options::S().TargetEventName;
    LoadDebugEvent(name.starts_with(k_eventPrefix) ? name
                   : name.starts_with("#")         ? name.substr(1)
                                                   : k_eventPrefix + name);
}
void LoadEventByName() {
    DebugEventName name = Options::S().eventName;
    if (name != DebugEventName::None) LoadDebugEvent(k_eventPrefix + EnumText(name));
}
void CloseEvent() {
    ZoEventManager::DeleteDebugEvent();
    ZoEventManager::ClearCurrentEvent();
}

/// In the settings that outlive the game; does nothing without them.
template <class V>
void Store(const char* key, V value) {
    if (!ZoServices::IsReady()) return;
    if constexpr (std::same_as<V, bool>)
        ZoServices::GetDB().SetBool(key, value, true);
    else
        ZoServices::GetDB().SetString(key, value, true);
}

// ---- The events of the player ----

void EndEvents() {
    ZoEventManager::S().initalEventStartTime = 0;  // otherwise the event for new players would come back
    ZoEventManager::EndDebugEvent();
    ZoEventManager::EndNow();
    if (Present()) Present()->EndNow();
}

bool IsInCamp() {
    if (Game::InAHomeArea()) return true;
    PopupManager::Show(ModalGeneric1ButtonDefinition::Create("清除活动", "请在家园中使用"));
    return false;
}
Task<> ClearAllAndQuit() {
    if (!IsInCamp()) co_return;
    co_await ZoEventManager::ClearUserEventData();
    ShopSaveManager::S().EventTimedOffersPurchased.clear();
    App::Quit();
}
Task<> ResetProgress(bool withOffer) {
    const Shared<ZoEventDefinition> event = Present();
    if (!event) co_return ToastMgr::Toast("获取当前活动信息失败！");
    if (!IsInCamp()) co_return;
    const std::string name = event->GetEventName();
    if (const LevelData* level = ConfigMgr::Instance()->GetLevels().Get(name))
        GoalManager::ResetLevelGoals(*level);
    co_await ZoEventManager::ClearEventData(name);
    co_await ZoSaveLoad::ClearLevelFeatureData(name, "ChineseLong");
    ZoServices::GetTimerService().StopTimer(name + "_ChineseLong");
    if (withOffer)
        std::erase(ShopSaveManager::S().EventTimedOffersPurchased,
                   ZoTimedEventOfferManager::GetUniqueEventIdForTimedOffer(*event));
    CloseEvent();
    ZoSaveLoad::SavePlayerData();
}

void PrintEventLevels() {
    const std::vector<std::string>& levels = GlobalDefine::Get().validEventLevel;
    for (const std::string& level : levels) LogInfo("有效的活动信息:" + level);
    if (levels.empty()) LogInfo("没有活动配置信息");
}
/// Makes it available again.
void ForgetFix(const char* key) {
    GameSettings::S().FixedRewardKeyIDs.Remove(key);
}

// ---- Points and things ----

void SendThings() {
    if (Present()) SaveLoad::AddItemRewardToEventLevel({{"Premium_3_Root", 2}}, Present()->GetID());
}
void SendToEvents() {
    const std::string& name = NameToSpawn();
    if (name.empty()) return;
    if (!Game::InHomeCampArea()) return ToastMgr::Toast("请在家园使用");
    if (!MatchObjectDefinition::Find(name)) return ToastMgr::Toast("找不到物品:" + name);
    const auto& events = ZoEventManager::S().events;
    if (events.empty()) return ToastMgr::Toast("没有获取到当前的活动信息");
    for (const auto& event : events) SaveLoad::AddItemRewardToEventLevel({{name, 1}}, event->GetID());
}

Task<> ClearPoints() {
    const Shared<ZoEventDefinition> event = Present();
    if (!event) co_return;
    if (!Game::InAnEventArea()) co_return ToastMgr::Toast("请在活动地图中使用");
    if (co_await Fen_Server::ClearEventCurrency(AuthMgr::Instance().GetGameId(), event->GetLevelId()))
        EventCurrencyMgr::Instance().AskAgain(*event);
}
void AddPoints() {
    constexpr int k_points = 1000;
    auto order = uint64_t((Time::UtcTicks() - Time::k_unixEpochTicks) / 10000);
    if (Game::IsLoaded()) EventCurrencyMgr::Instance().AddEventCurrency(order, k_points);
}
void PrintPointOrders() {
    if (!Game::InAnEventArea()) return;
    std::string orders;
    for (const QuickEggOrder& order : Game::S().CurrentLevel->Data.GetEventCurrencyOrders())
        orders += (orders.empty() ? "" : ",") + order.OrderId;
    LogWarning("当前活动积分订单:" + orders);
}
void ChangeBeastTimes() {
    const std::string& text = Options::S().ChineseLongTime;
    if (text.empty()) return;
    size_t comma = std::min(text.find(','), text.size());
    Console::Run(
        {"YearBeastTime", text.substr(0, comma), comma < text.size() ? text.substr(comma + 1) : "0"});
}

void AskForTimeAndEvents() {
    if (!Game::IsLoaded()) return;
    ZoServices::GetTimerService().MarkRemoteTimeDirty();
    ZoServices::GetTimerService().UpdateRemoteTime();
    ZoEventManager::WaitAndFetchEventData().Forget();
}
void ForgetChargers() {
    if (ZoServices::IsReady()) ZoServices::GetDB().SetBool(EventChargerMgr::k_hasSeen, false);
}
}  // namespace

void AddEventOptions() {
    using O = Options;
    using S = SROptions;
    DeveloperPanel::Add(
        "301_测试活动",
        {{"TargetEventName", "活动名称", Field<&O::TargetEventName>},
         {"trailer", "2分钟预告？", Field<&O::trailer>},
         {"trailerWait", "预告需要等待1分钟显示?", Field<&O::trailerWait>},
         {"TargetEventTime", "活动时间(小时)", Field<&O::TargetEventTime>},
         {"LoadEvent", "加载指定活动", &LoadEvent},
         {"CloseEvent", "关闭当前活动", &CloseEvent},
         {"LoadAdditionalEvent", "额外加载612活动", Field<&S::LoadAdditionalEvent>},
         {"CleanEventCache", "清空缓存的活动信息",
          [] { Store<std::string>(ZoEventManager::CACHED_EVENT_KEY, ""); }},
         {"AddSuffix2TestEvent", "为测试活动的ID添加后缀",
          [] { return ZoServices::IsReady() && ZoServices::GetDB().GetBool(S::k_addsEventSuffix); },
          [](bool on) { Store(S::k_addsEventSuffix, on); }, 901},
         {"TestEventSuffix", "后缀设置",
          [] {
              return ZoServices::IsReady() ? ZoServices::GetDB().GetString(S::k_eventSuffix) : std::string();
          },
          [](std::string suffix) { Store(S::k_eventSuffix, std::move(suffix)); }, 902}});
    DeveloperPanel::Add("302_加载预定义活动", {{"eventName", "活动名称", Field<&O::eventName>},
                                               {"loadEventName", "加载", &LoadEventByName}});

    DeveloperPanel::Add(
        "300_活动",
        {{"TryGiveEndMissionReward", "领取最终奖励", [] { ZoEventManager::TryGiveEndMissionReward(); }},
         {"SkipInitialEvent", "跳过新手活动", Field<&GameDebugHelper::skipInitialEvent>},
         {"EVENT_DEVELOPED_MODE", "使用测试服活动,推荐登录前开启", Field<&O::EVENT_DEVELOPED_MODE>},
         {"EndNow", "立即结束", &EndEvents},
         {"ActivityDev", "连接开发服", [] { return Preferences::GetInt(EDITOR_DEV_EVENT_KEY) == 1; },
          [](bool on) { Preferences::SetInt(EDITOR_DEV_EVENT_KEY, on); }},
         DeveloperOption("ClearEventData", "清空活动信息", [] { return ClearAllAndQuit(); }).EndsPlay(),
         {"PrintEventLevelCfg", "打印有效的活动关卡", &PrintEventLevels}});
    DeveloperPanel::Add(
        "104_BugFix",
        {DeveloperOption("ResetCurrentEventProgress", "重置当前活动进度", [] { return ResetProgress(false); })
             .EndsPlay(),
         DeveloperOption("ResetCurrentEventProgressWithIap",
                         "重置当前活动进度(同时清空该活动内购-不包括服务器礼包)",
                         [] { return ResetProgress(true); })
             .EndsPlay()});
    DeveloperPanel::Add("活动bug", {{"ClearDesertBugFixReward", "清除沙漠活动bug奖励的领取记录",
                                     [] { ForgetFix("ReceivedEventDesertFixReward"); }},
                                    {"ClearHalloweenBugFixReward", "清除万圣节活动任务无法完成奖励的领取记录",
                                     [] { ForgetFix("ReceivedEventHalloweenFixReward"); }},
                                    {"ClearHalloweenSpinBugFixReward", "清除万圣节活动spin奖励错误的领取记录",
                                     [] { ForgetFix("ReceivedEventHalloweenSpinFixReward"); }},
                                    {"ClearXMasBugFixReward", "清除圣诞节补偿领取记录",
                                     [] { ForgetFix("ReceivedEventXMasFixReward"); }}});

    DeveloperPanel::Add("102_生成物品",
                        {{"SpawnObj2Event", "发送到当前所有活动地图", [] { SendToEvents(); }}});
    DeveloperPanel::Add("Debug", {{"SendEventReward", "发送活动奖励", &SendThings}});
    DeveloperPanel::Add("测试", {{"TestForNetWorkDirty", "断网测试", &AskForTimeAndEvents}});
    DeveloperPanel::Add("202_家园", {{"RefreshShop", "刷新每日商品", [] {
                                          DailyQuestManager::S().quest.lastRefreshTime =
                                              DateTime(1970, 1, 1).ToFileTime();
                                      }}});
    DeveloperPanel::Add(
        "每日任务",
        {{"PrintDailyQuestInfo", "显示详情", [] { LogInfo(DailyQuestManager::GetQuestInfo()); }},
         {"NextDailyQuest", "下个任务", &DailyQuestManager::DEBUG_NEXTDQ},
         {"CreateDailyQuestItems", "生成任务所需物品", &DailyQuestManager::DEBUG_CreateDailyQuestItems}});
    DeveloperPanel::Add("开发测试_年兽",
                        {{"TestLevelEventError3", "测试活动地图错误_db", Field<&S::TestLevelEventError3>},
                         {"ClearEventBonus", "清空活动积分_活动地图", [] { return ClearPoints(); }},
                         {"CreateV2Item", "生成V2物品", [] { GameEvent_ChineseLongSeedFind::Fire(nullptr); }},
                         {"AddEventCurrency", "增加当前活动积分", &AddPoints},
                         {"PrintEventCurrencyOrders", "打印当前活动积分订单", &PrintPointOrders},
                         {"ChineseLongTime", "时间:阶段1,阶段2", Field<&O::ChineseLongTime>},
                         {"ChangeTime", "修改时间", &ChangeBeastTimes},
                         {"Event_ChineseLong", "年兽龙功能测试", Field<&S::Event_ChineseLong>}});
    DeveloperPanel::Add("开发测试_蒸汽", {{"Event_Steam", "蒸汽朋克功能测试", Field<&S::Event_Steam>}});
    DeveloperPanel::Add("504_充能机", {{"ResetTutorial", "重置教程", &ForgetChargers}});
}
