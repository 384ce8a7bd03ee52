// From pressing Play to the game: the player's saves are prepared, fetched if missing, and opened.
#include <algorithm>
#include <clocale>
#include <cstdlib>
#include <sstream>

#include "account/AuthMgr.h"
#include "account/IChannel.h"
#include "assets/IResolutionService.h"
#include "core/app/GlobalDefine.h"
#include "core/app/SROptions.h"
#include "core/app/Utils.h"
#include "core/game/Game.h"
#include "core/services/ServiceLocator.h"
#include "core/services/ZoServices.h"
#include "core/start/AppLoader.h"
#include "core/start/GameFlow.h"
#include "core/start/SceneSheet.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/files/Preferences.h"
#include "engine/platform/CrashReports.h"
#include "engine/platform/Device.h"
#include "engine/platform/DeviceAccounts.h"
#include "engine/text/DateTime.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiProgressBar.h"
#include "engine/ui/UiToggle.h"
#include "foundation/logging/LoggerManager.h"
#include "login/LoginMgr.h"
#include "login/UserIdentifyPanel.h"
#include "platform/sdk/IHalyardCombine.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "popups/RestoreNotice.h"
#include "popups/ToastMgr.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/engine/ZoSyncManagerSQLite.h"
#include "save/store/AutoSaveDataMgr.h"
#include "save/store/DatabaseCheck.h"
#include "save/store/IPersistencyService.h"
#include "save/store/LocalBinaryDBMgr.h"
#include "save/store/PlayersNotes.h"
#include "save/store/SQLiteHelper.h"
#include "save/store/StorageCard.h"
#include "save/store/SyncDataFromDB.h"
#include "save/support/Logger.h"
#include "server/client/Fen_Server.h"
#include "server/client/GameServer.h"
#include "services/IAnalyticsService.h"
#include "sound/AudioManager.h"
#include "text/ScriptLocalization.h"
#include "ui/settings/Modal_Settings.h"

namespace Texts = ScriptLocalization::Script;

namespace {
constexpr const char* k_database = LoginMgr::k_database;

DateTime ChangeTime(const std::string& path) {
    return DateTime(Files::ChangeTicks(path), DateTime::Kind::Utc).ToLocal();
}

/// Before there were accounts, one camp was played here. The first player to enter gets it.
void TakeOverFirstCamp(const std::string& folder) {
    LocalBinaryDBMgr::HandOver(LoginMgr::k_onlyPlayer, AuthMgr::Instance().GetSaveOwner().BackupName());
    std::string old = Files::Join(Places::Data(), LoginMgr::k_onlyPlayer);
    if (Files::Exists(old) && !Files::Exists(folder)) Files::Move(old, folder);
}

/// Deletes the remains of an interrupted write. If there are none, the side copy is an old one, and is
/// deleted: the database must not be repaired from it.
void DeleteLeftovers(const std::string& folder) {
    const CategoryLogger& log = LoggerManager::Logger();
    std::string kept = Preferences::GetText(DatabaseCheck::TMP_SQLITE_PATH);
    bool hasFound = false;
    log.Debug("存档目录:");
    for (const std::string& name : Files::List(folder)) {
        std::string path = Files::Join(folder, name);
        log.Debug(Format("{0} length:{1:F2}kb lastWriteTime:{2:yyyy-MM-dd HH:mm:ss}", path,
                         double(Files::Size(path)) / 1024, ChangeTime(path)));
        if (!name.ends_with(".tmp")) continue;
        hasFound = true;
        if (path != kept) SQLiteHelper::DeleteFile(path);
    }
    std::string side = Files::Join(folder, k_database) + ".sync";
    if (hasFound || !Files::Exists(side)) return;
    SQLiteHelper::DeleteFile(side);
    LogWarning("疑似旧版本Sync文件.删除!");
}

/// A copy of the accounts beside the camp: without them, nobody could get back to it.
void KeepAccounts(const std::string& folder) {
    try {
        DeviceAccounts::CopyTo(folder);
    } catch (const Error& error) {
        LogError("the accounts can't be copied: " + std::string(error.what()));
    }
}

/// Replaces a damaged or missing database with a sound copy, before it is opened.
Task<> CheckSQLiteDB(std::string db) {
    if (DatabaseCheck::IsEmpty(db) && !Files::Exists(db + ".sync") && !Files::Exists(db + ".ok"))
        co_return LogInfo(db + "没有检测到存档文件!");
    try {
        DatabaseCheck::Outcome outcome = co_await DatabaseCheck::TryCheckAndFixDB(db);
        std::string text = "检查存档文件结果:" + EnumText(outcome.result);
        if (outcome.result == SQLiteCheckResult::Normal) co_return LogInfo(text);
        LogInfo(text + ",error:" + outcome.message);
        CrashReports::Log(outcome.message);
        bool isFixed = outcome.result == SQLiteCheckResult::Invalid_ButFix;
        CrashReports::Custom(isFixed ? "FixDBSuccess" : "FixDBError", outcome.message, "");
        if (isFixed) RestoreNotice::AddSave(co_await RunOnWorker([db] { return DatabaseCheck::TimeOf(db); }));
    } catch (const DatabaseLocked&) {
        throw;
    } catch (...) {
        CrashReports::Exception(std::current_exception(), "FixDBError");
    }
}

/// For developers: makes the beginning of a database invalid.
void Damage(const std::string& db) {
    if (!Files::Exists(db)) return;
    Files::Replace(db, std::string(5, '\0') + Files::Read(db));
    LogError("测试 损坏存档");
}

Shared<ModalGeneric2ButtonDefinition> Question(std::string text) {
    auto question = ModalGeneric2ButtonDefinition::Create(
        ScriptLocalization::Dialogs::Settings_OpenTipsButton(), std::move(text));
    question->CloseWithExternalTap = false;
    question->IsUnexpected = true;  // a slow double click on Play could answer it
    return question;
}
/// None if the player just closes the question.
Task<std::optional<bool>> AskToFetchAgain() {
    auto question = Question(Texts::Login_Download_Failed());
    question->ConfirmButtonLabel = Texts::Login_Download_Again();
    question->DeclineButtonLabel = Texts::Login_Download_Skip();
    return PopupManager::ShowAsyncThird(question);
}

/// Replaces the missing database with the server's newest copy.
Task<bool> DownloadSave(std::string db) {
    auto [file, error] = co_await AutoSaveDataMgr::Ins().GetSaveData(AutoSaveDataMgr::k_newestSlot, "");
    if (!file) {
        LogError("下载自动存档失败,错误信息:" + error.value_or("空"));
        co_return false;
    }
    try {
        if (co_await SaveSyncDataToDBFile::Save(db, file->data)) co_return true;
        LogError("加载自动存档失败,空存档进入:the server's save can't be read");
    } catch (const std::exception&) {
        LogError("加载自动存档失败,空存档进入:" + CurrentErrorText());
    }
    ToastMgr::Toast("load auto savedata failed!");
    co_return false;
}

/// Everything that the game reads and writes from now on relies on it.
bool AreNumbersPlain() {
    std::ostringstream text;
    text << 1234.5;
    return text.str() == "1234.5" && std::strtod("1234.5", nullptr) == 1234.5;
}

void ReportEntry(const std::string& gameId, int64_t saveTime) {
    IPersistencyService& store = ZoServices::GetDB();
    const CategoryLogger& log = LoggerManager::Logger();
    log.Debug(
        Format("存储时间信息:<br>开始存档:{0}<br>存档成功:{1}<br>二进制存档成功:{2}<br>LastUpdateTime:{3}"
               "<br>",
               store.GetString("ZO_SAVE_POINT"), store.GetString("ZO_SAVE_SUCCESS_POINT"),
               store.GetString("ZO_SAVE_BIN_SUCCESS_POINT"), store.GetString("LastUpdateTime")));
    auto quality = ServiceLocator::Instance().GetService<IResolutionService>().QueryCurrentResolution();
    std::string text = "点击进入游戏<br>";
    if (saveTime > 10)
        text += Format("存档时间:{0:yyyy-MM-dd_HH:mm:ss}<br>", DateTime::FromUnixSeconds(saveTime).ToLocal());
    for (const auto& [name, value] : std::initializer_list<std::pair<const char*, std::string>>{
             {"installTime", Utils::GetInstallTime()},
             {"应用版本", Build::VersionWithNumber()},
             {"手机型号", Device::Model()},
             {"手机名称", Device::Name()},
             {"系统", Device::OperatingSystem()},
             {"Att", ToText(AppLoader::IsATE())},
             {"系统语言", EnumText(Device::Language())},
             {"游戏版本", std::to_string(GlobalDefine::Get().hardVersionCode)},
             {"渠道", HalyardBridge::Instance().GetChannelName()},
             {"分辨率", EnumText(quality)},
             {"内存", std::to_string(Device::MemoryMegabytes()) + "MB"},
             {"memoryOptions", ToText(store.GetBool(ZoServices::LowMemoryUseUnity))},
             {"GameId", gameId},
             {"astc", ToText(Logger::IsSupportAstc())},
             {"64bit", sizeof(void*) == 8 ? "True" : "False"},
             {"启动时长", ToText(Time::Reading())}})
        text += std::string(name) + ":" + value + "<br>";
    log.Debug(text, LoggerManager::NetWorkEventID);
}
}  // namespace

void LoginMgr::EnterPlayMode(bool isPlaying) {
    clickedPlayGame = isPlaying;
    Game::S().InLoginMode = !isPlaying;
}

bool LoginMgr::IsStillEntering(const std::string& id) const {
    return !IsLeaving() && AuthMgr::Instance().GetGameId() == id;
}

// ---- Whether the player may enter ----

void LoginMgr::ClickPlayGame() {
    if (clickedPlayGame) return LogWarning("拦截 重复点击开始游戏 按钮");
    AudioManager::Play("SFX_ButtonClick1");
    clickedPlayGame = true;
    TryToPlay().Forget();
}

Task<> LoginMgr::TryToPlay() {
    using Answer = ILoginController::Answer;
    Answer answer = Answer::Stay;
    try {
        if (HasServer() && co_await SignInAgain()) {
            if (!Toggle_YSXY->IsChosen()) {
                ToastMgr::Toast(Localization::Get("Misc/Login_AgreeFirst"));
            } else {
                Task<Answer> gate = _loginController->CanEnterGame();
                if (!gate.IsDone()) ShowBusyLoading(Texts::LogoinTips_3());
                answer = co_await gate;
            }
        }
        if (answer == Answer::Enter && !IsLeaving()) {
            EnterPlayMode(true);
            co_await PlayGame();
        }
    } catch (...) {
        if (IsLeaving()) co_return;
        CrashReports::Exception(std::current_exception(), "opening the saves");
        ToastMgr::Toast(Texts::LogoinTips_5());
    }
    if (IsLeaving() || isLoading) co_return;
    EnterPlayMode(false);
    HideBusyLoading();
    if (answer == Answer::TellName) GetComponent<UserIdentifyPanel>()->ShowRealName();
    if (answer == Answer::SignIn && !AuthMgr::Instance().IsLogin())
        ClickLogin(LoginPlatformId::Default, true);
}

/// The built-in server may have found no room on the disk at startup.
bool LoginMgr::HasServer() {
    if (GameServer::Problem().empty() || Fen_Server::GetInstance().TryToStart()) return true;
    TellServerProblem();
    return false;
}

/// At startup the server may not have answered who plays on this device. False while it doesn't.
Task<bool> LoginMgr::SignInAgain() {
    AuthMgr& accounts = AuthMgr::Instance();
    if (accounts.IsLogin()) co_return true;
    ShowBusyLoading(Texts::LogoinTips_1());
    std::string error = co_await accounts.SignInSilently();
    if (IsLeaving()) co_return false;
    HideBusyLoading();
    if (!error.empty()) GameAccount::TellFailure(error);
    co_return error.empty();
}

void LoginMgr::TellServerProblem() {
    PopupManager::Show(
        ModalGeneric1ButtonDefinition::CreatePlain(Format(Texts::Login_NoServer(), GameServer::Problem())));
}

// ---- Entering ----

Task<> LoginMgr::PlayGame() {
    const std::string id = AuthMgr::Instance().GetGameId();
    const std::string folder = Files::Join(Places::Data(), id), db = Files::Join(folder, k_database);
    CrashReports::SetUserId(id);
    ShowBusyLoading("");
    TakeOverFirstCamp(folder);
    DeleteLeftovers(folder);
    if (GameDebugHelper::S().TestInvalidDBFile) Damage(db);
    co_await CheckSQLiteDB(db);
    // Without a database, the player's progress is in single files.
    if (DatabaseCheck::IsEmpty(db) && !ZoLocalSaveManager(id).HasBinaryFile(ZoSaveLoad::PLAYER)) {
        HideBusyLoading();
        if (!co_await BeginCamp(db)) co_return;
    }
    if (!IsStillEntering(id) || !co_await AskAboutCard(db)) co_return;
    int64_t saveTime = co_await RunOnWorker([db] { return DatabaseCheck::TimeOf(db); });
    if (!IsStillEntering(id)) co_return;
    ReportEntry(id, saveTime);
    if (!AreNumbersPlain()) {
        LogError(std::string("CultureError: ") + std::setlocale(LC_NUMERIC, nullptr));
        co_return ToastMgr::Toast("[ErrorCode-001] CultureError");
    }
    if (SROptions::S().TestLevelEventError3) SyncDataFromDB(db).AddPatch({{"Level_Event_CNNY_2024", ""}});
    ShowBusyLoading(Texts::LogoinTips_4());
    if (!co_await GameFlow::LoadDB(id)) co_return ToastMgr::Toast(Texts::LogoinTips_5());
    KeepAccounts(folder);
    if (IsStillEntering(id)) EnterGame(id);
}

/// False if the player stays at the login.
Task<bool> LoginMgr::BeginCamp(std::string db) {
    AuthMgr& accounts = AuthMgr::Instance();
    SaveFolders saves(accounts.GetSaveOwner(), accounts.GetGameId());
    std::string other = saves.FromElsewhere();
    const UserInfo* player = accounts.GetGameAccount().GetUserInfo();
    if (!other.empty() && player && !player->AutoSaveData) co_return co_await OfferCopy(other, saves);
    if (other.empty() && saves.HasOtherPlayers() && !co_await ChooseAccount()) co_return false;
    co_return co_await FetchServersSave(db);
}

/// The card may have what this device has lost, or a different save.
Task<bool> LoginMgr::AskAboutCard(std::string db) {
    if (Places::Card().empty()) co_return true;
    AuthMgr& accounts = AuthMgr::Instance();
    try {
        co_await RunOnWorker([id = accounts.GetGameId(), player = accounts.GetSaveOwner()] {
            StorageCard::Arrange(id, player);
        });
    } catch (...) {  // the player can still play
        LogError("the saves on the card can't be arranged: " + CurrentErrorText());
    }
    HideBusyLoading();
    if (!DatabaseCheck::IsEmpty(db))
        co_return co_await Modal_Settings::DoMigrate(ZoSyncManagerSQLite::DB_NAME);
    // These are restored as the game loads; the next start asks about the card.
    bool hasOtherCopies = Files::Exists(Files::Join(Places::Data(), k_database)) ||
                          ZoLocalSaveManager(accounts.GetGameId()).HasBinaryFile(ZoSaveLoad::PLAYER) ||
                          LocalBinaryDBMgr::ReadDataFromBin(accounts.GetSaveOwner().BackupName());
    co_return hasOtherCopies || co_await Modal_Settings::CheckSdDb(ZoSyncManagerSQLite::DB_NAME);
}

/// The server isn't the one that the camp belongs to, or has lost its file.
Task<bool> LoginMgr::OfferCopy(std::string from, SaveFolders saves) {
    auto question = Question(Texts::Login_OtherServer());
    question->ConfirmButtonLabel = Texts::Login_OtherServer_Copy();
    question->DeclineButtonLabel = Texts::Login_OtherServer_Anew();
    std::optional<bool> wantsCopy = co_await PopupManager::ShowAsyncThird(question);
    if (!wantsCopy || !*wantsCopy) co_return wantsCopy.has_value();
    ShowBusyLoading(Texts::LogoinTips_4());
    co_await CheckSQLiteDB(from);
    co_await RunOnWorker([=] { saves.Copy(from); });
    co_return true;
}

/// A new player on a device with other players may just have picked the wrong account.
Task<bool> LoginMgr::ChooseAccount() {
    if (co_await PopupManager::ShowAsync(Question(Texts::Login_DB_Check()))) {
        EnterPlayMode(false);
        OnLogout();
        co_return false;
    }
    co_return co_await PopupManager::ShowAsync(Question(Texts::Login_DB_Check_2()));
}

/// False if the player doesn't want to enter without it.
Task<bool> LoginMgr::FetchServersSave(std::string db) {
    const UserInfo* player = AuthMgr::Instance().GetGameAccount().GetUserInfo();
    if (!player || !player->AutoSaveData) co_return true;
    if (GameDebugHelper::S().isDebugMode && SROptions::S().DoNotLoadAutoSave) co_return true;
    Files::Delete(db + ".sync");
    Files::Delete(db + ".ok");
    while (true) {
        ShowBusyLoading(Texts::Login_Downloading_Savedata());
        bool isThere = co_await DownloadSave(db);
        HideBusyLoading();
        if (isThere) break;
        // An empty camp would soon replace the server's copy.
        std::optional<bool> again = co_await AskToFetchAgain();
        if (!again || !*again) co_return again.has_value();
    }
    ToastMgr::Toast(Texts::Login_Auto_Download_Savedata());
    AutoSaveDataMgr::Ins().DownloadAutoSaveDataComplete();
    co_return true;
}

void LoginMgr::EnterGame(const std::string& id) {
    isLoading = true;
    HideBusyLoading();
    Show(UI, false);
    Show(loadingSlider, true);
    ZoServices::GetAnalytics().SetUserId(id);
    PlayersNotes::ChangeTo(AuthMgr::Instance().GetUserId());
    AppLoader::GameChannel().EnterGame();
    if (GameDebugHelper::S().isDebugMode && SROptions::S().FirebaseAutoLogout) AuthMgr::Instance().Logout();
    _loginController->PlayGame();
    _loadingScene = Scenes::LoadAsync("Scene__GameLoader");
    SceneSheet::CoverBefore(_loadingScene).Forget();
    ZoServices::GetDB().SetBool(AuthMgr::k_isFirstLogin, false);
}
