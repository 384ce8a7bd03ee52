#include "account/AuthMgr.h"
#include "core/app/SROptions.h"
#include "core/app/Utils.h"
#include "core/game/Game.h"
#include "devtools/ConsoleCommands.h"
#include "engine/core/EngineRandom.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/net/Http.h"
#include "engine/platform/DeveloperPanel.h"
#include "engine/platform/DeviceAccounts.h"
#include "engine/script/Console.h"
#include "engine/text/DateTime.h"
#include "level/Level.h"
#include "platform/NativeMgr.h"
#include "popups/ToastMgr.h"
#include "save/cloud/ZoCloudSaveManager.h"
#include "save/engine/Register.h"
#include "save/engine/SaveFileKind.h"
#include "save/engine/SaveLoad.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/engine/ZoSyncManagerSQLite.h"
#include "save/records/TimeRecords.h"
#include "save/store/LocalBinaryDBMgr.h"
#include "save/store/SQLiteHelper.h"
#include "save/support/Logger.h"
#include "ui/settings/Modal_Settings.h"

namespace {
struct Options {
    std::string Path, FixUserID, CopyedDB, DevFiles;
    double HoldSeconds = 5;
    bool isTracing = false;
    bool StartSQLITEBugTest = false, isRunning = false;
    bool TestSqliteCrashEnabled = false;
    std::shared_ptr<SQLiteHelper> testDB;
    int cnt = 8'000'000;  // bytes of the next test row

    static Options& S() { return Static<Options>(); }
};

/// The folder of the current player or, at the login, of the signed-in account.
std::string SaveFolder() {
    return Files::Join(Places::Data(), AuthMgr::Instance().GetGameId());
}
std::string GetDBPath() {
    return Files::Join(SaveFolder(), std::string(ZoSyncManagerSQLite::DB_NAME) + ".db");
}
Ref<ZoSyncManagerSQLite> Store() {
    return ZoSyncManager::Instance().As<ZoSyncManagerSQLite>();
}

// ---- To servers and back ----

Task<> ToastAnswer(Task<std::string> answer, std::string before = "") {
    ToastMgr::Toast(before + co_await answer);
}

Task<> SendSave(std::string userId, std::string name) {
    if (std::optional<std::string> answer = co_await Logger::UploadSaveDataBin(name, userId))
        ToastMgr::Toast(*answer);
}
Task<> SendSaveAs() {
    const std::string& id = Options::S().FixUserID;
    if (id.empty()) co_return LogError("上传的id为空");
    co_await SendSave(id, "fc_" + ToText(DateTime::UtcNow().ToUnixSeconds()));
}

Task<> TakeOverSupportsSave() {
    std::optional<std::string> save = co_await Logger::DownloadSaveDataBin("");
    if (!save) co_return;
    LogInfo("收到存档");
    auto files = ZoSyncManager::DecodeBinary2SyncObjects(*save);
    if (files && co_await ZoSaveLoad::LoadDataFromZoKeyValueParis(*std::move(files)))
        LogInfo("下载存档成功");
    else
        LogError("下载存档失败");
}

Task<> LoadSlot() {
    if (auto problem = co_await Logger::LoadSaveDataFromServer(Options::S().Path, 60))
        NativeMgr::Toast("加载失败:" + *problem);
}
Task<> LoadSupportsSlot() {
    std::optional<std::string> save = co_await Logger::DownloadSaveDataBin(Options::S().Path);
    if (!save) co_return NativeMgr::Toast("加载失败:没有存档");
    co_await Utils::LoadBinaryDate(std::move(save), "从服务器载入新存档");
}

template <void (*use)(const std::string& file)>
void ForEachFile() {
    std::string folder = SaveFolder();
    bool isSomebodys = !AuthMgr::Instance().GetGameId().empty();
    if (!isSomebodys || !Files::IsFolder(folder)) return LogError("文件目录不存在:" + folder);
    for (const std::string& name : Files::List(folder))
        if (!Files::IsFolder(Files::Join(folder, name)) && name != DeviceAccounts::k_file)  // holds secrets
            use(Files::Join(folder, name));
}

void VerifyDatabase() {
    CheckDatabase::IsEqual(SaveData_TimeStamp{100});
    if (!ZoSyncManager::Instance()) return;
    for (const std::string& file : ZoSyncManager::Instance()->GetFilenames()) {
        if (ZoSaveLoad::IsBinary(file)) continue;
        if (!SaveFileKind::IsKnown(file)) {
            LogError("找不到该 文件对应的 类型 -> " + file);
            continue;
        }
        try {
            SaveFileKind::Of(file).verify(ZoSyncManager::Instance()->GetGameState(file));
        } catch (const std::exception& error) {
            LogError(file + ": " + error.what());
        }
    }
}

// ---- What is saved ----

void PrintRecords() {
    if (!ZoSyncManager::Instance()) return LogError("没有存档");
    for (const auto& file : ZoSyncManager::Instance()->GetSnapshot().GetFileData())
        LogWarning(file.key + " = " + SaveFileKind::Of(file.key).toText(file.value));
}
void PrintActions() {
    for (const ZoSyncObject& action : ZoSyncAction::JsonFileQueue()) LogWarning(action.WriteToJson());
    LogWarning("存档操作: " + ToText(ZoSyncAction::JsonFileQueue().size()));
}
void SetTracing(bool on) {
    if (!Store()) return LogError("没有存档");
    Options::S().isTracing = on;
    Store()->Connection()->Trace(on ? +[](std::string_view sql) { LogWarning("[SQL] " + std::string(sql)); }
                                    : nullptr);
}
Task<> HoldConnection() {
    if (!Store()) co_return LogError("没有存档");
    LogWarning("占用数据库连接");
    co_await SQLiteHelper::TestAsync(Store()->Connection(), Options::S().HoldSeconds);
    LogWarning("释放数据库连接");
}
/// As they are now; other files as last saved.
void SaveChosen() {
    if (!ZoSyncManager::Instance()) return LogError("没有存档");
    SaveFiles files;
    for (std::string_view name : Split(Options::S().DevFiles, ',')) {
        std::string fileId(name);
        if (ZoSaveLoad::Maker maker = ZoSaveLoad::MakerOf(fileId))
            files.trees.Set(fileId, maker());
        else if (ZoSaveLoad::HasGameData(fileId) && ZoSyncManager::IsEnabled())
            files.trees.Set(fileId, ZoSyncManager::Instance()->GetGameState(fileId));
        else
            LogError("没有存档文件 " + fileId);
    }
    LogWarning("保存存档: " + ToText(files.trees.Count()));
    if (!files.trees.IsEmpty()) ZoSaveLoad::SaveForDev(std::move(files));
}

// ---- Faults of the database ----

/// Returns whether there is a sound store to write to.
bool PutRow(const std::string& store, const std::string& file, const std::string& data) {
    SQLiteHelper database(store, false);
    if (database.Status() != SQLiteDBStatus::Opened) return false;
    database.Write({{file, [&] { return data; }}});
    return true;
}
void OverwriteRow(const char* file, const char* data, const char* done) {
    LogError(PutRow(GetDBPath(), file, data) ? done : "没有存档文件");
}
Task<> ReplaceData(std::string file, std::string data) {
    if (co_await RunOnWorker([=, store = GetDBPath()] { return PutRow(store, file, data); }))
        LogError("修改完成!");
}

void CopyAndPast() {
    std::string file = Files::Join(SaveFolder(), Options::S().CopyedDB);
    if (Options::S().CopyedDB.empty() || !Files::Exists(file)) return;
    Files::Copy(file, GetDBPath());
    LogError("已更新!");
}

std::string BrokenStore() {
    return Files::Join(SaveFolder(), "fc_db_invalid.db");
}
Task<> BreakStore() {
    std::string broken = BrokenStore();
    if (!Files::Exists(broken)) {
        LogError("没有损坏的文件,准备下载...");
        std::optional<std::string> bytes = co_await Logger::DownloadBrokenStore();
        if (!bytes) co_return;
        Files::Replace(broken, *bytes);
        LogError("下载完成!");
    }
    Files::Copy(broken, GetDBPath());
    LogError("使用无效的文件替换!");
}

/// Saves and changes scenes at random on a slow disk: from the camp into a level, out of it and back.
Task<> StartRunningBugTest() {
    struct Run {
        Run() {
            Options::S().isRunning = true;
            if (Store()) Store()->SetDelay();
        }
        ~Run() {
            Options::S().isRunning = false;
            if (Store()) Store()->UnSetDelay();
        }
    };
    if (Options::S().isRunning) co_return;
    Run run;
    while (Options::S().StartSQLITEBugTest) {
        co_await Frames(20);
        if (!Game::IsLoaded() || Game::S().IsChangingScenes) continue;
        if (EngineRandom::Int(1, 100) > 80) ZoSaveLoad::AutoSaveLevel();
        Game::SaveCurrentSceneAndPlayerData(false).Forget();
        if (EngineRandom::Int(1, 200) <= 130) continue;
        if (Game::InAwayLevel() && Game::S().CurrentLevel->m_state == LevelStateID::Playing)
            SROptionsSuperRoot::CompleteLevel();
        else if (Game::InAHomeArea() || !Game::IsCampUnlocked())
            DeveloperPanel::Use("EnterLevel");
        else
            Game::Request_LoadHome(false);
    }
}
void SetTravelling(bool on) {
    Options::S().StartSQLITEBugTest = on;
    if (!on) return;
    DeveloperPanel::Use("LevelId", "Level_Start_2");
    StartRunningBugTest().Forget();
}

Task<> WriteLongRow() {
    Options& o = Options::S();
    if (!Files::IsFolder(SaveFolder())) co_return LogError("没有存档文件");  // no player has played yet
    if (!o.testDB) {
        std::string path = GetDBPath() + ".tmp";  // the next login deletes it
        SQLiteHelper::DeleteFile(path);
        o.testDB = std::make_shared<SQLiteHelper>(path, true);
    }
    co_await RunOnWorker([database = o.testDB, length = o.cnt++] {
        database->Write({{"testLong", [=] {
                              return ToText(length + 1) +
                                     ZoSaveLoad::GetBase64FromBin(std::string(size_t(length), '\0'));
                          }}});
    });
    LogError("替换完成!" + ToText(Time::FrameNumber()));
}
Task<> TestSqliteCrashAsync() {
    WriteLongRow().Forget();
    co_await Frames(5);
    LogError("强制崩溃!" + ToText(Time::FrameNumber()));
    if (Options::S().TestSqliteCrashEnabled) NativeMgr::Ins().NativeOSCrash();
}
}  // namespace

void AddSaveOptions() {
    using O = Options;
    using S = SROptions;
    using Option = DeveloperOption;
    DeveloperPanel::Add("Debug", {{"Upload2Cloud", "上传云存档",
                                   [] {
                                       if (Game::IsLoaded()) Modal_Settings::SaveAllFile().Forget();
                                   }},
                                  {"DownloadFromCloud", "下载云存档", [] {
                                       if (Game::IsLoaded()) Modal_Settings::LoadCloudFile().Forget();
                                   }}});
    DeveloperPanel::Add(
        "测试",
        {{"UploadUserData", "上传本地存档(4小时自动触发的存档)",
          [] { return ToastAnswer(Logger::UploadUserData(false), "上传结果"); }},
         {"UpLoadData", "上传当前存档到服务器", [] { return SendSave("", "fc_bin"); }},
         Option("DownLoadSaveData", "下载服务器存档数据", [] { return TakeOverSupportsSave(); }).EndsPlay(),
         {"LoadLocalBinaryData", "加载本地二进制文件",
          [] {
              return Utils::LoadBinaryDate(
                  LocalBinaryDBMgr::ReadDataFromBin(AuthMgr::Instance().GetSaveOwner().BackupName()));
          }},
         {"CheckDatabase", "验证当前存档信息", &VerifyDatabase},
         {"RestCloudDB", "重置云存档时间", [] {
              ZoCloudSaveManager& cloud = ZoCloudSaveManager::Instance();
              cloud.cloudDBReadTime = cloud.cloudDBWriteTime = 0;
          }}});
    DeveloperPanel::Add(
        "加载指定存档",
        {{"Path", "存档路径", Field<&O::Path>},
         {"LoadBinaryDataFromServerNew", "从服务器加载指定存档(新)", [] { return LoadSlot(); }},
         {"LoadBinaryDataFromServer", "从服务器加载指定存档(旧)", [] { return LoadSupportsSlot(); }}});
    DeveloperPanel::Add("修复变气泡存档-上传",
                        {{"FixUserID", "上传的id", Field<&O::FixUserID>},
                         {"UploadFixSaveData", "上传存档", [] { return SendSaveAs(); }}});
    DeveloperPanel::Add(
        "开发测试",
        {{"PrintSaveFolderList", "打印存档目录信息",
          &ForEachFile<[](const std::string& file) { LogError(Files::NameOf(file)); }>},
         {"UploadSaveFiles", "上传存档目录所有文件",
          &ForEachFile<[](const std::string& file) { ToastAnswer(Logger::UploadSaveData(file)).Forget(); }>},
         {"DoNotLoadAutoSave", "不加载五分钟存档", Field<&S::DoNotLoadAutoSave>},
         {"UseOldSaveLevel", "使用之前的存储方式", Field<&S::UseOldSaveLevel>},
         {"SaveCurrentScene", "保存当前场景", [] { return Game::SaveCurrentSceneAndPlayerData(false); }}});

    DeveloperPanel::Add(
        "开发测试_SQLITE",
        {{"CopyedDB", "想要覆盖存档的文件名称", Field<&O::CopyedDB>, 99},
         Option("CopyAndPast", "覆盖", &CopyAndPast, 100).EndsPlay(),
         Option("SimulateHomeEmpty", "模拟家园数据为空", [] { OverwriteRow("Level_Home", "", "已修改 "); })
             .EndsPlay(),
         Option("SimulateHomeError", "模拟家园数据无法json",
                [] { OverwriteRow("Level_Home", "{", "已修改{"); })
             .EndsPlay(),
         Option("SimulateSqliteError", "模拟数据库损坏", [] { return BreakStore(); }).EndsPlay(),
         {"ClearSimulateFile", "删除数据库损坏文件缓存", [] { Files::Delete(BrokenStore()); }},
         {"StartSQLITEBugTest", "测试数据库BUG", [] { return O::S().StartSQLITEBugTest; },
          [](bool on) { SetTravelling(on); }},
         // Until it notices this, a minute later, the player can't leave the scene.
         Option("TestSqlLiteLongTimeNotSave", "异常_长时间不存储",
                [] {
                    if (Store()) Store()->Debug_SetExecuting();
                })
             .EndsPlay(),
         Option("TestSqlLiteAdjustSqliteTime", "异常_调整数据库的更新时间", [] {
             OverwriteRow("__timeStamp", "100", "已修改100");
         }).EndsPlay()});
    DeveloperPanel::Add(
        "开发测试_存档数据",
        {{"QueryAllData", "打印数据库所有数据",
          [] { ZoSyncManagerSQLite::DEBUG_QueryPlayerDatabase(GetDBPath()); }},
         {"PrintSnapshot", "打印内存中的存档",
          [] {
              if (ZoSyncManager::Instance()) ZoSyncManager::Instance()->GetSnapshot().Print();
          }},
         {"PrintRecords", "打印所有存档字段", &PrintRecords},
         {"PrintSyncActions", "打印最近30次存档操作", &PrintActions},
         {"TraceSQL", "打印SQL语句", [] { return O::S().isTracing; }, [](bool on) { SetTracing(on); }},
         {"HoldSeconds", "占用连接的秒数", Field<&O::HoldSeconds>},
         // A headless run waits for each write before it continues.
         Option("TestAsync", "占用数据库连接", [] { return HoldConnection(); }).EndsPlay(),
         {"SqliteVersion", "SQLite版本", [] { return SQLiteHelper::GetSqliteVersion(); }},
         {"DevFiles", "要保存的存档,以逗号分隔", Field<&O::DevFiles>},
         {"SaveForDev", "保存这些存档", &SaveChosen},
         {"TestSaveLevelAdv", "保存玩家和当前关卡", [] { ZoSaveLoad::TestSaveLevelAdv(); }}});
    DeveloperPanel::Add("原生测试",
                        {{"TestSqliteCrashEnabled", "测试SqliteCrash", Field<&O::TestSqliteCrashEnabled>},
                         {"TestSqliteCrash", "测试SqliteCrash", [] { return TestSqliteCrashAsync(); }}});

    DeveloperPanel::Add("BUG_长时间未存档",
                        {{"SimulateSyncIgnore", "模拟长时间未存档", Field<&S::SimulateSyncIgnore>}});
    DeveloperPanel::Add("BUG_SQLITE_Exception", {{"TestSQLiteException_IO_NO_SPACE", "异常_磁盘不足",
                                                  Field<&S::TestSQLiteException_IO_NO_SPACE>}});
    DeveloperPanel::Add("BUG_存档bug",
                        {{"TestSyncBug", "模拟同步存档错误", Field<&S::TestSyncBug>},
                         {"TestInvalidDBFile", "测试 损坏存档", Field<&GameDebugHelper::TestInvalidDBFile>},
                         {"PrintHasSyncDB", "打印是否有同步存档文件", [] {
                              LogError(!AuthMgr::Instance().IsLogin()         ? "还未登陆"
                                       : Files::Exists(GetDBPath() + ".sync") ? "有同步存档！！！！"
                                                                              : "没有同步存档");
                          }}});
    DeveloperPanel::Add(
        "BUG_精灵丢失_加载关卡时_切换后台",
        {{"OnApplicationPauseBug", "自动触发", Field<&S::OnApplicationPauseBug>},
         {"OnApplicationPauseBugReProduct", "复现bug", Field<&S::OnApplicationPauseBugReProduct>}});
}

void RegisterSaveEngine() {
    SaveLoad::Register();
    AddSaveOptions();
    // ReplaceData FILE DATA: replaces a file's contents in the store.
    Console::AddCommand("ReplaceData", [](const std::vector<std::string>& words) {
        ReplaceData(words.at(0), words.at(1)).Forget();
    });
}
