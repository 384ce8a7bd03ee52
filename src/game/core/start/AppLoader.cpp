#include "core/start/AppLoader.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>

#include "account/AuthMgr.h"
#include "core/app/Deployment.h"
#include "core/app/GlobalDefine.h"
#include "core/app/SROptions.h"
#include "core/app/Utils.h"
#include "core/app/ZoUtils.h"
#include "core/game/GameData.h"
#include "core/game/RemoteGameSettings.h"
#include "core/start/ComponentLoadingDebug.h"
#include "core/start/SceneSheet.h"
#include "devtools/Readout.h"
#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "engine/core/Text.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/drawing/Screen.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/files/Preferences.h"
#include "engine/net/Http.h"
#include "engine/platform/App.h"
#include "engine/platform/Attribution.h"
#include "engine/platform/CrashReports.h"
#include "engine/platform/DeveloperPanel.h"
#include "engine/platform/Device.h"
#include "engine/platform/Launch.h"
#include "engine/templates/SceneLoader.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "foundation/logging/LoggerManager.h"
#include "login/PellanorChannel.h"
#include "platform/AndroidBridage.h"
#include "platform/NativeMgr.h"
#include "platform/sdk/IHalyardCombine.h"
#include "popups/PopupManager.h"
#include "server/client/Fen_Server.h"
#include "server/client/GameServer.h"
#include "server/client/RequestManager.h"
#include "server/client/SimpleHttpRequestMgr.h"
#include "services/analytics/SDKAnalytics.h"

namespace {
constexpr double k_patience = 5;  // seconds to wait for another game, for the switches and for the version

/// Only one running game may have the player's data: two would overwrite each other's saves.
class DataLock {
public:
    /// Throws if nothing could be saved.
    DataLock() {
        const std::string& folder = Places::Data();
        if (access(folder.c_str(), W_OK) != 0) throw FileError("can't write to", folder, errno);
        std::string path = Files::Join(folder, "running");
        m_file = open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
        if (m_file < 0) throw FileError("can't open", path, errno);
    }
    ~DataLock() { close(m_file); }
    bool Take() {
        m_isMine = m_isMine || flock(m_file, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
        return m_isMine;
    }

private:
    int m_file = -1;
    bool m_isMine = false;
};
bool HasPlayersData() {
    return Static<DataLock>().Take();
}

/// Returns the term's text, or the English one if the game's texts are missing.
std::string TextOr(std::string english, std::string_view term) {
    std::string text = Localization::Get(term);
    return text.empty() ? english : text;
}

/// Returns why the game can't have the player's data, or an empty text. Nothing is written to it before this.
Task<std::string> TakePlayersData() {
    try {
        if (!HasPlayersData()) co_await WhenAny(Until(&HasPlayersData), DelayUnscaled(k_patience));
        if (!HasPlayersData()) co_return TextOr("The game is already running.", "Misc/Start_Running");
        Preferences::Reload();  // another game may have changed them since this one started
        App::Quitting().Add(&Screen::Remember);
        Localization::ReadLanguage();
        Utils::TryFirstInstall();
        CrashReports::SetUserId("default" + Device::Id());
    } catch (const FileError& error) {
        co_return Format(TextOr("Your progress can't be saved:\n{0}", "Script/SaveNotWritten"), error.what());
    }
    co_return "";
}

void ReadSwitches() {
    const AndroidBridage& bridge = AndroidBridage::Ins();
    GameDebugHelper& debug = GameDebugHelper::S();
    debug.isDebugMode = bridge.GetDebugMode();
    debug.TestStuck = bridge.GetTestStuck();
    debug.isEventDevelopMode = bridge.GetEventDevelopMode();
    debug.skipInitialEvent = bridge.GetSkipInitialEvent();
    debug.IsInReview = bridge.GetIsInReview();
    debug.TestInvalidDBFile = bridge.GetInvalidDB();
    LogInfo("_initComplete = true");
    if (!debug.isDebugMode) return;
    if (SROptions::IsServicesLogOn()) SROptions::SetServicesLog(true);
    SROptions::AddSuperRoot();
    DeveloperPanel::EnableGesture();  // with the pins that were saved
    ShowReadout();
}

/// Servers are listed in the order of the kinds of entries that they accept.
void AddLogServers(const std::vector<std::string>& servers) {
    using L = LoggerManager;
    const LogEventId* kinds[] = {&L::NetWorkEventID, &L::NetWorkCurrencyID, &L::NetWorkIronSourceID,
                                 &L::NetWorkActionID, &L::NetWorkGoalID};
    for (size_t i = 0; i < std::min(std::size(kinds), servers.size()); ++i)
        LoggerManager::AppendUrl(*kinds[i], servers[i]);
}

bool HasBuildConstants() {
    try {
        GlobalDefine::Get();
        return true;
    } catch (const Error& error) {
        LogError("加载游戏GlobalDefine失败,请检查: " + std::string(error.what()));
        return false;
    }
}

void MarkScene(std::string name) {
    AnalyticsUtils::Debug2ServerTimeStamp("ChangedActiveScene to " + name);
}
}  // namespace

void AppLoader::Describe(Fields<AppLoader>& fields) {
    fields.Require<&AppLoader::loading>();
}

void AppLoader::Start() {
    if (!LaunchOptions::Get().IsAutomatic()) ComponentLoadingDebug::EnterAppLoader();
    Load().Forget();
}

Task<> AppLoader::Load() {
    std::string problem = co_await TakePlayersData();
    if (problem.empty() && !HasBuildConstants())
        problem = "Some of the game's files are missing. Please install it again.";
    if (!problem.empty()) {
        co_await NativeMgr::Ins().ShowDialog("Hallowfen", problem, TextOr("OK", "Script/Button_Okay"),
                                             TextOr("Quit", "Script/Button_Exit"));
        co_return App::Quit(1);
    }
    LogInfo("Init Regist");
    TaskSource<> switched;
    AndroidBridage::Ins().Regist({this, [=] {
                                      ReadSwitches();
                                      switched.Set();
                                  }});
    LogInfo("AppLoader Init");
    LogInfo("wait GameDebugger");
    co_await WhenAny(switched.GetTask(), DelayUnscaled(k_patience));
    if (!switched.IsDone()) LogWarning("wait GameDebugger 超时跳过");
    LogInfo("GameDebugger Init Complete");
    const Deployment& deployment = Deployment::Get();
    LoggerManager::Init({});
    AddLogServers(deployment.logServers);
    AnalyticsUtils::Debug2ServerTimeStamp("<br>============Start===============<br>LoggerManager初始化成功");
    LoggerManager::GetLogger<AppLoader>().Debug("InitLoader Complete");

    SetText(loading, Localization::Get("Script/InitializeFirebase"));
    if (co_await MustUpdate()) {
        if (co_await NativeMgr::Ins().ShowDialog(
                Localization::Get("Misc/Note_Title"), Localization::Get("Misc/Update_Needed"),
                Localization::Get("Misc/Update_GoThere"), Localization::Get("Misc/Update_Quit")))
            ZoUtils::OpenFablecrestStorePage();
        co_return App::Quit();
    }
    Utils::CheckInReview().Forget();

    Fen_Server::GetInstance();
    co_await GameData::CopyFiles();
    SimpleHttpRequestMgr::Instance().SetHost(RequestManager::Instance().Host);
    auto settings = co_await RemoteGameSettings::GetRemoteSettings();
    if (settings && settings->USE_OLD_SERVER_CMD) AddLogServers(deployment.oldLogServers);
    if (!IsOn()) co_return;  // a script has changed the scene
    InitResult sdk = co_await InitSDK();
    if (!sdk.Success) LogError("InitSDK: " + sdk.Msg);
    if (!sdk.EnterGame) co_return LogError("渠道初始化失败 无法进入游戏");
    EnterGame();
}

void AppLoader::EnterGame() {
    EnterLoginScene().Forget();
}

Task<> AppLoader::EnterLoginScene() {
    Attribution::SetCustomerId(SDKAnalytics::GetDeviceId());
    IsATE() = true;
    AnalyticsUtils::Debug2ServerTimeStamp("Complete ShowATTracking");
    co_await JumpToUpdate();
    if (!IsOn()) co_return;
    SetText(loading, Localization::Get("Script/Loading"));
    Scenes::ActiveChanged().Add(&MarkScene);
    AnalyticsUtils::Debug2ServerTimeStamp("Start Load Scene__Login");
    SceneSheet::CoverBefore(Scenes::LoadAsync("Scene__Login")).Forget();
}

Task<bool> AppLoader::MustUpdate() {
    bool isDeveloper = GameDebugHelper::S().isEventDevelopMode;
    std::string address = Format(
        "{0}checkVersion.php?version=CN_{1}&platform={2}&systemLanguage={3}&channel=INLAND",
        GameServer::AddressOf(Deployment::Get().eventServer) + (isDeveloper ? "dev/" : "product/"),
        GlobalDefine::Get().hardVersionCode, EnumText(Device::Platform()), EnumText(Device::Language()));
    AnalyticsUtils::Debug2ServerTimeStamp("准备请求版本信息");
    HttpAnswer answer = co_await SendHttp({.url = address, .timeout = k_patience});
    if (answer.status != 200) co_return false;
    LoggerManager::GetLogger<AppLoader>().Debug(Format("request version {0} , {1}", address, answer.body));
    AnalyticsUtils::Debug2ServerTimeStamp("版本请求成功");
    co_return answer.body == "false";
}

bool& AppLoader::IsATE() {
    struct Tracking {
        bool isOn = false;
    };
    return Static<Tracking>().isOn;
}

void AppLoader::EnterGameLoader() {
    AuthMgr::Instance().Init(+[](bool) { Scenes::Load("Scene__GameLoader"); });
}
void AppLoader::OnHide(bool isShown) {
    Time::SetScale(isShown ? 1 : 0);
}
void AppLoader::LoadDebug() {
    PopupManager::Show("GameDebug");
}

IChannel& AppLoader::GameChannel() {
    return Static<PellanorChannel>();
}

Task<InitResult> AppLoader::InitSDK() {
    TaskSource<InitResult> answered;
    GameChannel().OnInit({&Static<PellanorChannel>(), [=](InitResult result) { answered.Set(result); }});
    return answered.GetTask();
}

/// Some shops can update the game at once.
Task<> AppLoader::JumpToUpdate() {
    IHalyardCombine& sdk = HalyardBridge::Instance();
    if (!sdk.HasJumpToUpdateGame()) co_return;
    int newest =
        co_await SimpleHttpRequestMgr::Instance().GetServerBuildVersionByChannel(sdk.GetChannelName());
    std::string version = NativeMgr::GetAppVersion();  // "1.2_37": the build number comes last
    auto parts = Split(version, '_');
    auto own = parts.size() == 2 ? TryParse<int>(parts[1]) : std::nullopt;
    if (!own) co_return;
    LoggerManager::GetLogger<AppLoader>().Debug(Format("版本:{0}-{1}", newest, *own));
    if (*own < newest) sdk.JumpToUpdateGame();
}

void AppLoader::RemoveSceneChanged() {
    Scenes::ActiveChanged().Remove(&MarkScene);
}
