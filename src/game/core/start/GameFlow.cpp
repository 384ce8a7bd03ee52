#include "core/start/GameFlow.h"

#include "core/app/Utils.h"
#include "core/events/GameEventMgr.h"
#include "core/game/Game.h"
#include "core/start/InitializeServices.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/files/Files.h"
#include "engine/platform/CrashReports.h"
#include "engine/text/Localization.h"
#include "foundation/logging/LoggerManager.h"
#include "popups/ToastMgr.h"
#include "reports/ZoAnalyticsHelper.h"
#include "rewards/RewardActions.h"
#include "save/engine/SaveFileKind.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/engine/ZoSyncManagerSQLite.h"
#include "save/store/DatabaseCheck.h"
#include "save/store/LocalBinaryDBMgr.h"
#include "save/store/SQLiteHelper.h"
#include "save/store/SqliteUtilities.h"
#include "save/store/SyncDataFromDB.h"
#include "save/store/ZoSaveDirectory.h"
#include "save/support/Logger.h"
#include "server/client/Fen_Server.h"
#include "server/client/RequestManager.h"

namespace {
void ShowBusy(const std::string& text) {
    GameEventMgr::Instance().DispatchEventString(EVENT_ID::LOGIN_UPDATE_BUSY_TEXT, text);
}

int64_t BackupTime() {
    auto player = ZoSyncManagerSQLite::Player();
    return player ? LocalBinaryDBMgr::GetInstance().GetBinWriteTime(player->BackupName()) : 0;
}
std::optional<std::string> PackedBackup() {
    auto player = ZoSyncManagerSQLite::Player();
    return player ? LocalBinaryDBMgr::ReadDataFromBin(player->BackupName()) : std::nullopt;
}
/// The account's local backup, for the store's check and repair.
std::optional<ZoSyncManagerSQLite::Backup> ReadBackup() {
    auto blob = PackedBackup();
    auto files = blob ? SaveDataConvert::ConvertDBFromBytes(*blob) : std::nullopt;
    if (!files) return {};
    return ZoSyncManagerSQLite::Backup{*files, BackupTime()};
}
void RestoreLocalBackup() {
    Utils::LoadBinaryDate(PackedBackup()).Forget();
}
/// A save that can't be sent as it is never will be, but must not lock the player out.
bool MayUploadLater(int result) {
    return result == -3 || result == -4;
}
}  // namespace

GameFlow::Statics& GameFlow::S() {
    return Static<Statics>();
}

std::string GameFlow::ConvertDBPathNew(const std::string& oldPath, const std::string& dbName) {
    std::string suffix = dbName + ".db";
    return oldPath.substr(0, oldPath.size() - suffix.size()) + S().gameId + "/" + suffix;
}

Task<bool> GameFlow::LoadDB(std::string gameId) {
    // The server names the account. The name becomes a folder here, and must not lead out of it.
    if (gameId.empty() || gameId.find('/') != gameId.npos || gameId.starts_with('.'))
        throw InvalidOperation("an account can't be called \"" + gameId + "\"");
    S().gameId = gameId;
    SqliteUtilities::S().HookConnectString = nullptr;
    CategoryLogger log = LoggerManager::GetLogger("GameFlow");
    std::string old = SqliteUtilities::GetDBPath(ZoSyncManagerSQLite::DB_NAME);
    std::string current = ConvertDBPathNew(old, ZoSyncManagerSQLite::DB_NAME);
    bool hadFolder = Files::IsFolder(Files::FolderOf(current));
    Files::MakeFolder(Files::FolderOf(current));
    auto isHis = [player = ZoSyncManagerSQLite::Player()](const std::string& database) {
        return !player || player->Claim(database);
    };
    if (!isHis(current)) throw InvalidOperation("this save belongs to another player: " + current);
    bool hasOld = Files::Exists(old) && isHis(old);
    if (Files::Exists(current) && hasOld) {
        SQLiteHelper::DeleteFile(old);
        log.Debug("已有新的存档,删除旧存档");
    } else if (hasOld) {
        co_await DatabaseCheck::TryCheckAndFixDB(old);
        // The server's copy is an extra safeguard, only for players who are signed in.
        if (!RequestManager::Instance().Token.empty()) {
            log.Debug("准备上传旧存档");
            int result = co_await UploadDB2Server(old);
            log.Debug(result == 0 ? "旧存档上传成功" : "旧存档上传失败:" + std::to_string(result));
            if (MayUploadLater(result)) {
                ToastMgr::Toast(Localization::Get("Script/LogoinTips_5") + std::to_string(result));
                co_return false;
            }
            SQLiteHelper::DeleteFile(old + ".tmp");
        }
        SQLiteHelper::Install(old, current, false);
        log.Debug("转移存档");
    }
    std::exception_ptr failure;
    try {
        ShowBusy(Localization::Get("Script/LogoinTips_4"));
        co_await ConnectDB(hadFolder);
    } catch (const DatabaseLocked&) {
        throw;  // it is only locked, not damaged
    } catch (const std::exception& error) {
        log.Error(std::string("加载游戏存档失败:") + error.what());
        CrashReports::Exception(std::current_exception(), "ConnectDBException");
        Logger::UploadException("ConnectDBException", CurrentErrorText(), true);
        failure = std::current_exception();
    }
    if (failure && ZoSaveLoad::HasDbFile()) {
        if (!co_await ZoSyncManagerSQLite::MarkInRepair()) {
            if (Ref<InitializeServices> services = InitializeServices::Instance())
                services->ShowFatalFailurePopup();
            co_return false;
        }
        LogError("等待后续恢复数据");
    } else if (failure) {
        ZoAnalyticsHelper::SendSaveEvent("fallback_binary");
        ZoSyncManager::SetEnabled(false);
    }
    co_return true;
}

namespace {
/// Without a database, saves were kept in single files; these go into the new one. Unreadable ones stay, and
/// count as damaged until the database has something newer.
Task<> TakeOverSingleFiles(Shared<ZoSyncManagerSQLite> store, bool hadFolder) {
    ZoLocalSaveManager& local = *ZoSaveLoad::S().localManager;
    if (local.GetBinaryFileCount() == 0) {
        LogInfo("[MIGRATE] Player is already migrated or this is a new user.");
        co_return ZoAnalyticsHelper::SendSaveEvent(hadFolder ? "no_binary" : "no_directory");
    }
    std::set<std::string> stored = store->StoredFiles();
    ZoSyncAction action(SyncType::Asynchronous);
    List<std::string> taken;
    bool isDamaged = false;
    for (const auto& [fileId, bytes] : local.LoadAllBinaryData()) {
        if (stored.contains(fileId) || SaveFileKind::IsObsolete(fileId)) continue;
        try {
            if (ZoSaveLoad::IsBinary(fileId))
                action.Add(SyncAction_ReplaceBin(fileId, bytes));
            else
                action.Add(SyncAction_ReplaceFile(fileId, SaveFileKind::Of(fileId).toTree(bytes)));
            taken.Add(fileId);
        } catch (const std::exception& error) {
            LogError("the save file " + fileId + " stays as it is: " + error.what());
            store->SetDamaged(fileId);
            isDamaged = true;
        }
    }
    if (taken.Count() == 0 && isDamaged) ZoAnalyticsHelper::SendSaveEvent("syncdata_fail");
    if (taken.Count() == 0) co_return;
    if (!store->ApplyActionToGameState(std::move(action)) || !co_await store->FlushAsync()) {
        LogError(
            "[MIGRATE] Failed to migrate save files! Local binary files will be preserved for now. Error=" +
            store->ErrorCode());
        co_return ZoAnalyticsHelper::SendSaveEvent("apply_fail");
    }
    LogWarning("[MIGRATE] Migrated save files to local database.");
    for (const std::string& fileId : taken) local.DeleteBinaryFile(fileId);
}

/// Before there were accounts, such files were in one place. The first account to start here gets them.
void TakeOverFirstFiles(ZoLocalSaveManager& local) {
    ZoLocalSaveManager old(ZoSaveDirectory::current());
    if (ZoSaveLoad::HasDbFile()) return;
    for (const auto& [fileId, bytes] : old.LoadAllBinaryData())
        if (local.HasBinaryFile(fileId) || local.SaveBinaryData(bytes, fileId)) old.DeleteBinaryFile(fileId);
}
}  // namespace

Task<> GameFlow::ConnectDB(bool hadFolder) {
    SqliteUtilities::S().HookConnectString = &ConvertDBPathNew;
    ZoSyncManagerSQLite::S().readBackup = &ReadBackup;
    ZoSyncManagerSQLite::S().backupTime = &BackupTime;
    RewardActions::S().RestoreLocalBackup = &RestoreLocalBackup;
    RewardActions::S().RestoreServerSave = &Logger::LoadSaveDataFromServer;
    ZoSaveDirectory::FixPersistedSaveDirectoryFullPaths();
    TakeOverFirstFiles(ZoSaveLoad::S().localManager.emplace(S().gameId));
    ZoSaveLoad::S().LoadBinaryData = [](const std::string& fileId) {
        return ZoSaveLoad::S().localManager->LoadBinaryData(fileId);
    };
    ZoSyncManager::SetEnabled(true);
    auto store = Make<ZoSyncManagerSQLite>();
    ZoSyncManager::CreateInstance(store);
    if (!store->IsConnected() && !ZoSaveLoad::HasDbFile())
        throw InvalidOperation("a save database can't be made: " + store->ErrorMessage());
    if (Ref<InitializeServices> services = InitializeServices::Instance())
        store->OnSyncErrorEvent.Add({services.Get(), &InitializeServices::OnSyncError});
    store->OnConnectionWarningEvent.Add(+[](bool isSlow) {
        LogWarning(std::string("OnConnectionWarningEvent:") + (isSlow ? "True" : "False"));
    });
    store->OnConnectionErrorEvent.Add(
        +[](std::string reason) { LogWarning("OnConnectionErrorEvent:" + reason); });
    if (co_await ZoSyncManagerSQLite::CommonCheck()) {
        co_await TakeOverSingleFiles(store, hadFolder);
    } else {
        CrashReports::Custom("CommonCheckException", "CommonCheckException", "");
        Logger::UploadException("CommonCheckException", "CommonCheckException", true);
        ZoSyncManagerSQLite::S().inRepired = true;
    }
}

Task<int> GameFlow::UploadDB2Server(std::string path) {
    std::string copy = path + ".tmp";
    Files::Copy(path, copy);
    ShowBusy("backup");
    try {
        SyncDataFromDB save(copy);
        const auto& rows = save.GetData();
        if (!rows || rows->empty()) co_return -1;
        SaveDataConvert::Blob blob = SaveDataConvert::ConvertZoKeyValuePairs2Bytes(*rows);
        if (!blob.IsWhole()) co_return -2;
        ShowBusy(Localization::Get("Script/LogoinTips_2"));
        MetaInfoSaveData summary = save.Summary();
        save.DisConnect();
        if (!co_await Fen_Server::GetInstance().UploadSavedata(blob.bytes, summary.GetCurrencyAry(),
                                                               summary.GetCurrencyCapAry(), 1))
            co_return -3;
    } catch (const std::exception&) {
        LogError(CurrentErrorText());
        co_return -4;
    }
    SQLiteHelper::DeleteFile(copy);
    ShowBusy("Complete");
    co_return 0;
}
