#include <malloc.h>

#include "core/app/GlobalDefine.h"
#include "core/app/SROptions.h"
#include "core/app/Utils.h"
#include "core/app/ZoUtils.h"
#include "core/game/Game.h"
#include "devtools/ConsoleCommands.h"
#include "devtools/Register.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/platform/App.h"
#include "engine/platform/DeveloperPanel.h"
#include "engine/platform/Device.h"
#include "engine/platform/NativeDialog.h"
#include "engine/platform/Reminders.h"
#include "engine/script/Console.h"
#include "engine/text/Localization.h"
#include "foundation/logging/LoggerManager.h"
#include "foundation/logging/ZoLogger.h"
#include "objects/behaviours/Component_Constructible.h"
#include "objects/merge/DrawnObject.h"
#include "platform/AndroidBridage.h"
#include "platform/NativeMgr.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "save/support/Logger.h"
#include "text/LocalizeUpdater.h"

namespace {
struct Options {
    std::string ExceptionMsg, Command, ServicesLogRule;
    bool stopTest = false, HighFps = false, SetNeverSleep = false, FirebaseCredentialError = false;
    int targetFps = 0;
    std::vector<std::string> testMemory;

    static Options& S() { return Static<Options>(); }
};

/// Switches between camp and world map until it is stopped.
Task<> ChangeScenes() {
    if (!Game::IsLoaded()) co_return;
    while (!std::exchange(Options::S().stopTest, false)) {
        bool isHome = Game::InLevelOrHome();
        if (Game::S().IsChangingScenes || (!isHome && !Game::InWorld())) {
            co_await NextFrame();
            continue;
        }
        co_await Delay(1);
        isHome ? Game::Request_LoadWorldMap() : Game::Request_LoadHome(false);
        co_await NextFrame();
    }
}

Task<> KeepSelectedBusy() {
    constexpr double k_seconds = 15;
    Ref<DrawnObject> object = SROptions::GetSelectedObject();
    int mark = int(Time::FrameNumber());
    if (!object || !object->SetBusy(mark)) co_return;
    co_await Delay(k_seconds);
    if (object) object->UnSetBusy(mark);
}

void ClearPushedTables() {
    std::string folder = Files::Join(Places::Data(), "gameConf");
    if (!Files::IsFolder(folder)) return LogInfo("没有配置文件可清除");
    try {
        Files::Delete(folder);
        LogInfo("PersistentDataPath下的配置文件已清除");
    } catch (const FileError& error) {
        LogError(std::string("删除PersistentDataPath下的配置文件失败，错误信息: ") + error.what());
    }
}

void RestartBuildings() {
    int count = 0;
    for (const Ref<DrawnObject>& object : SROptions::GM_GetAllObjects(
             [](const DrawnObject& each) { return each.Constructible && each.Constructible->IsBuilding; })) {
        object->Constructible->ResetTime();
        ++count;
    }
    LogError("数量:" + ToText(count));
}

void RunCommand() {
    try {
        Console::Run(Console::Split(Options::S().Command));
    } catch (const std::exception& error) {
        ToastMgr::Toast(error.what());
    }
}

/// Rules add up; an empty one does nothing.
void FilterServicesLog(const std::string& rule) {
    if (!rule.empty()) ZoLogger::GetInstance().SetFilterRule(rule);
    Options::S().ServicesLogRule = rule;
}

template <int half>
void SetSpeed() {
    Time::SetScale(half / 2.f);
}
void SetSleep(bool isAwake) {
    Options::S().SetNeverSleep = isAwake;
    Device::KeepScreenAwake(isAwake);
}
Task<> AskOnTheDevice() {
    bool yes = co_await NativeDialog::Show("测试", "测试信息", "确定", "取消");
    LogInfo(yes ? "Yes button pressed" : "No button pressed");
}
}  // namespace

void AddGeneralOptions() {
    using O = Options;
    using S = SROptions;
    DeveloperPanel::Add("100_默认", {{"InitConsole", "初始化Console", [] { S::InitConsole(); }},
                                     {"Command", "Command", Field<&O::Command>},
                                     {"RunCommand", "执行Command", &RunCommand}});
    DeveloperPanel::Add("服务日志", {{"ServicesLog", "显示服务日志", [] { return S::IsServicesLogOn(); },
                                      [](bool on) { S::SetServicesLog(on); }},
                                     {"ServicesLogRule", "过滤规则", [] { return O::S().ServicesLogRule; },
                                      [](std::string rule) { FilterServicesLog(rule); }}});
    DeveloperPanel::Add("帮助", {{"SavePinnedInfo", "保存当前配置", [] { DeveloperPanel::SavePins(); }}});
    DeveloperPanel::Add("测试Pain",
                        {{"SavePainObject", "保存PainObject", [] { DeveloperPanel::SavePins(); }},
                         {"LoadPainObject", "加载PainObject", [] { DeveloperPanel::LoadPins(); }}});
    DeveloperPanel::Add("配置文件",
                        {{"IsReadConfFilesFromPersistentDataPath", "使用从电脑推送过来的配置文件？",
                          [] { return S::IsReadConfFilesFromPersistentDataPath(); },
                          [](bool on) { S::SetReadConfFilesFromPersistentDataPath(on); }},
                         {"ClearConfFilesInPersistentDataPath", "清除从电脑推送过来的配置文件",
                          [] { ClearPushedTables(); }}});
    DeveloperPanel::Add(
        "Debug",
        {{"ExceptionMsg", "崩溃log", Field<&O::ExceptionMsg>},
         {"TestFirebaseException", "测试FB崩溃", [] { Utils::TryThrowException(O::S().ExceptionMsg); }},
         {"TestMergeBugErr", "测试物品合成失败日志",
          [] {
              LoggerManager::Logger().Error(
                  "物品Mushroom_3x1合成发生错误:从属物品数组中的物品不应为空,Stack: at "
                  "DrawnObject.Update_Matching_CheckForFinaleReadiness",
                  LoggerManager::NetWorkEventID);
          }},
         {"PrintMemoryUsage", "内存信息", [] { NativeMgr::Ins().PrintMemoryUsage(); }},
         {"PrintBread", "打印Bread", [] { Logger::PrintBread(); }},
         {"GCCollect", "执行gc", [] { malloc_trim(0); }},
         {"LogException", "logexception", [] { LogError("测试exception"); }}});
    DeveloperPanel::Add(
        "测试",
        {{"TestMemoryLink", "测试内存泄漏", [] { return ChangeScenes(); }},
         {"TestMemoryLink_Stop", "测试内存泄漏(打断测试)", [] { O::S().stopTest = true; }},
         {"ShowLoading", "开启遮罩", [] { PopupManager::ShowLoadingPanel("测试模式..."); }},
         {"HideLoading", "关闭遮罩", [] { PopupManager::HideLoadingPanel(); }},
         {"CheckGoodAndroidClass", "安卓原生正常类检测",
          [] {
              bool isThere = AndroidBridage::HasClass("ConfigUtils");
              ToastMgr::Toast(isThere ? "有 config utils 类" : "没有检测到 config utils 类");
          }},
         {"GotoShop", "跳转应用商店", [] { ZoUtils::OpenFablecrestStorePage(); }},
         {"ShowDialog", "原生对话框", [] { return AskOnTheDevice(); }},
         {"ShowLocalPush", "10s后执行本地通知",
          [] { Reminders::Add("测试信息", (Time::UtcTicks() - Time::k_unixEpochTicks) / 10'000'000 + 10); }},
         {"TestClearI2Language", "清空选中的本地化语言", &Localization::ForgetLanguage},
         {"TestGetDeviceLanguage", "获取当前系统语言",
          [] { ToastMgr::Toast("系统语言:" + EnumText(Device::Language())); }}});
    DeveloperPanel::Add(
        "远端配置测试",
        {{"TestI2update", "本地化文字更新",
          [] { LocalizeUpdater::CheckUpdateAndLoad(std::to_string(GlobalDefine::Get().hardVersionCode)); }},
         {"UpdateRemoteApplicationSettings", "游戏通用配置更新",
          [] { return Game::UpdateRemoteApplicationSettings(); }}});
    DeveloperPanel::Add("BUG_建造", {{"ResetBuildTime", "重置时间不正确的建筑", &RestartBuildings}});
    DeveloperPanel::Add("BUG_提前进活动", {{"EventDelay", "延迟活动预告/开始时间", Field<&S::EventDelay>}});
    DeveloperPanel::Add("游戏速度", {{"TimeHalf", "倍速X0.5", &SetSpeed<1>},
                                     {"NormalTime", "倍速X1", &SetSpeed<2>},
                                     {"TimeX2", "倍速X2", &SetSpeed<4>},
                                     {"TimeX3", "倍速X3", &SetSpeed<6>},
                                     {"TimeX4", "倍速X4", &SetSpeed<8>},
                                     {"TimeX5", "倍速X5", &SetSpeed<10>}});
    DeveloperPanel::Add(
        "开发测试",
        {{"AddHeapMemory", "增加50M堆内存", [] { O::S().testMemory.emplace_back(size_t(50) << 20, 'x'); }},
         {"RemoveHeapMemory", "清除增加的堆内存",
          [] {
              O::S().testMemory.clear();
              malloc_trim(0);
          }},
         {"targetFps", "目标帧率", Field<&O::targetFps>},
         {"SetTargetFPS", "设置帧率",
          [] { App::SetFrameRate(O::S().targetFps > 0 ? O::S().targetFps : 60); }},
         {"HighFps", "启用高帧率", [] { return O::S().HighFps; },
          [](bool on) { App::SetFrameRate((O::S().HighFps = on) ? 60 : 30); }},
         {"SetNeverSleep", "常亮", [] { return O::S().SetNeverSleep; }, [](bool on) { SetSleep(on); }},
         {"ToggleScreen", "切换屏幕常亮", [] { return O::S().SetNeverSleep; }, [](bool on) { SetSleep(on); }},
         {"SetBusyMode", "选中物体繁忙", [] { return KeepSelectedBusy(); }},
         {"SimulateAndroidBackButtonPress", "模拟安卓后退",
          [] { S::Commands().SimulateAndroidBackButtonPress(); }},
         {"DelayDirtyTime", "延迟10s与服务器同步时间", Field<&S::DelayDirtyTime>},
         {"FirebaseCredentialError", "Firebase登录证书错误", Field<&O::FirebaseCredentialError>},
         {"DevelopedMode", "开发模式", Field<&S::DevelopedMode>}});
}
