#include "save/engine/ZoSaveLoad.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <utility>

#include "core/app/SROptions.h"
#include "core/events/GameEvents.h"
#include "core/game/GameSettings.h"
#include "core/game/PlayCalls.h"
#include "core/game/PlayState.h"
#include "core/services/ServiceLocator.h"
#include "engine/core/Waits.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/platform/CrashReports.h"
#include "engine/text/Codecs.h"
#include "engine/text/DateTime.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "foundation/ITimerService.h"
#include "foundation/logging/LoggerManager.h"
#include "popups/ToastMgr.h"
#include "save/engine/SaveFileKind.h"
#include "save/engine/ZoSyncManagerSQLite.h"
#include "save/records/ProgressRecords.h"
#include "save/store/AutoSaveDataMgr.h"
#include "save/store/IPersistencyService.h"
#include "save/store/LocalBinaryDBMgr.h"
#include "save/store/SaveDataConvert.h"
#include "save/store/SqliteUtilities.h"
#include "save/store/SyncDataFromDB.h"
#include "save/support/Logger.h"

std::string ZoSaveLoad::GetBase64FromBin(std::string_view bytes) {
    return "{" + ToBase64(bytes) + "}";
}

std::optional<std::string> ZoSaveLoad::GetSaveDataBinFromBase64(std::string_view text) {
    if (text.size() < 2 || !text.starts_with('{') || !text.ends_with('}')) return {};
    return FromBase64(text.substr(1, text.size() - 2));
}

std::optional<SyncAction> ZoSaveLoad::ReadStoredFile(const ZoKeyValuePair& file) {
    SyncAction change{SyncCommandType::save, file.key, {}, {}};
    if (IsBinary(file.key)) {
        change.Bytes = GetSaveDataBinFromBase64(file.value);
        if (!change.Bytes) return {};
    } else {
        std::optional<ZoSyncObject> tree = ZoSyncObject::ReadFromJson(file.value);
        if (!tree) return {};
        change.Tree = *std::move(tree);
    }
    return change;
}

// ---- Saving ----

void SaveFiles::Set(const std::string& fileId, File file) {
    if (auto* tree = std::get_if<ZoSyncObject>(&file))
        trees.Set(fileId, std::move(*tree));
    else
        bytes.Set(fileId, std::get<std::string>(std::move(file)));
}

namespace {
Map<std::string, ZoSaveLoad::Maker>& Makers() {
    static auto* makers = new Map<std::string, ZoSaveLoad::Maker>;
    return *makers;
}
Map<std::string, ZoSaveLoad::LateFile (*)()>& LargeRecords() {
    static auto* records = new Map<std::string, ZoSaveLoad::LateFile (*)()>;
    return *records;
}
}  // namespace

void ZoSaveLoad::RegisterEssential(const char* fileId, Maker maker) {
    Makers().Set(fileId, maker);
}
ZoSaveLoad::Maker ZoSaveLoad::MakerOf(const std::string& fileId) {
    return Makers().Get(fileId);
}

void ZoSaveLoad::RegisterLarge(const char* fileId, LateFile (*record)()) {
    LargeRecords().Set(fileId, record);
}

SaveFiles ZoSaveLoad::GetEssentialSaveObjects(LateFiles* late) {
    SaveFiles files;
    for (const char* fileId : essentialFiles) {
        auto large = late ? LargeRecords().Get(fileId) : nullptr;
        if (LateFile file = large ? large() : nullptr)
            late->Set(fileId, std::move(file));
        else if (Maker maker = MakerOf(fileId))
            files.trees.Set(fileId, maker());
    }
    AddLazySaveDataIfDirty(files);
    return files;
}
void ZoSaveLoad::AddLazySaveDataIfDirty(SaveFiles& files) {
    for (const auto& lazy : S()._lazySaveDatas)
        if (lazy.value->IsDirty()) files.Set(lazy.key, lazy.value->GetSaveData());
}

namespace {
void SavePoint(const char* key) {
    auto* store = ServiceLocator::Instance().TryGetService<IPersistencyService>();
    auto* clock = ServiceLocator::Instance().TryGetService<ITimerService>();
    if (!store || !clock) return;  // no reason for a save to fail
    store->SetString(key, clock->GetLocalTimeString());
    store->PersistDataSoon();
}

/// Warns the player that further progress could be lost.
void TellNotSaved() {
    ToastMgr::Toast(Format(Localization::Get("Script/SaveNotWritten"), Places::Data()));
}

/// Without the database: writes each file by itself. True when all are written.
bool SaveSingly(const SaveFiles& files) {
    auto& local = ZoSaveLoad::S().localManager;
    if (!local) {
        LogError("[Save] the folder for save files isn't known yet");
        return false;
    }
    bool isWhole = true;
    size_t unwritten = 0;  // bytes
    auto save = [&](const std::string& bytes, const std::string& fileId) {
        if (local->SaveBinaryData(bytes, fileId)) return;
        isWhole = false;
        unwritten += bytes.size();
    };
    auto saveTree = [&](const std::string& fileId, const ZoSyncObject& tree) {
        try {
            save(SaveFileKind::Of(fileId).toBytes(tree), fileId);
        } catch (const std::exception& error) {
            LogError("[Save] Failed to serialize " + fileId + ": " + error.what());
            isWhole = false;
        }
    };
    for (const auto& file : files.trees)
        if (file.key != ZoSaveLoad::BRING_HOME) saveTree(file.key, file.value);
    for (const auto& file : files.bytes) save(file.value, file.key);
    // Rewards keep waiting until the board that they are on is written.
    if (const ZoSyncObject* waiting = files.trees.Find(ZoSaveLoad::BRING_HOME); waiting && isWhole)
        saveTree(ZoSaveLoad::BRING_HOME, *waiting);
    if (isWhole) {
        GameEventFlushComplete::Fire();
        return true;
    }
    if (Files::HasRoom(Places::Data(), unwritten))
        TellNotSaved();
    else
        ToastMgr::Toast(Localization::Get("Script/NoSpaceLeftOnDevice"));
    return false;
}
}  // namespace

bool ZoSaveLoad::Save(SaveFiles files, SyncType syncType) {
    if (ZoSyncManager::IsSavingOver()) return false;
    if (PlayState::S().GameState == GameStateID::Error) return false;  // what is in memory may be half of it
    for (const std::string& fileId : S().keptFiles) {
        files.trees.Remove(fileId);
        files.bytes.Remove(fileId);
    }
    ++S().saveCount;
    if (!ZoSyncManager::IsEnabled()) return SaveSingly(files);
    Ref<ZoSyncManager> manager = ZoSyncManager::Instance();
    if (!manager) {
        LogError("[Save] no player's saves are open");
        return false;
    }
    ZoSyncAction action(SyncType::Asynchronous);
    std::vector<std::string> fileIds;
    for (const auto& file : files.trees) {
        action.Add(SyncAction_ReplaceFile(file.key, file.value));
        fileIds.push_back(file.key);
    }
    for (const auto& file : files.bytes) {
        action.Add(SyncAction_ReplaceBin(file.key, file.value));
        fileIds.push_back(file.key);
    }
    SavePoint("ZO_SAVE_POINT");
    Logger::LogBread(fmt::format("save: {}", fmt::join(fileIds, ", ")));
    // A refused save is neither backed up nor treated as saved.
    if (!manager->ApplyActionToGameState(std::move(action))) {
        LogError("the save was refused");
        return false;
    }
    manager->Flush(syncType, {manager.Get(), [fileIds](bool isWritten) { OnFlushed(fileIds, isWritten); }});
    return true;
}

Task<> ZoSaveLoad::MarkOnceSaved(std::string key) {
    UnfinishedWork marking("the mark " + key);  // the game may end with this save
    if (ZoSyncManager::IsEnabled() && !co_await ZoSyncManager::Instance()->UntilWritten()) co_return;
    if (auto* store = ServiceLocator::Instance().TryGetService<IPersistencyService>())
        store->SetBool(key, true, true);
}

namespace {
/// The player's own backup on this device. Its blob is packed while the game plays on.
Task<> BackUp() {
    std::optional<SaveOwner> player = ZoSyncManagerSQLite::Player();
    // Otherwise the next start would replace the unreadable save with a backup that lacks the camp.
    if (!player || !ZoSyncManager::Instance()->DamagedProtectedFiles().empty()) co_return;
    const std::string name = player->BackupName();
    LocalBinaryDBMgr& backups = LocalBinaryDBMgr::GetInstance();
    MetaInfoSaveData summary = ZoSaveLoad::GetMetaInfoSaveData();
    if (!backups.CanSave(name, summary)) co_return;
    // In a statement of its own, so that the worker frees the old state instead of a frame.
    Task<std::string> packing = RunOnWorker([state = ZoSyncManager::Instance()->GetSnapshot(), name] {
        auto blob = SaveDataConvert::ConvertZoSyncObject2Bytes(state.GetFileData(), state.GetFileDataBin());
        auto present = LocalBinaryDBMgr::ReadDataFromBin(name);
        return present && blob.IsPoorerThan(*present) ? std::string() : blob.bytes;
    });
    std::string blob = co_await packing;
    if (blob.empty() || ZoSyncManager::IsSavingOver()) co_return;
    bool isWritten = co_await backups.WriteSaveData(name, summary, blob);
    if (ZoSyncManager::IsSavingOver())
        backups.DeleteAllFile(name);
    else if (isWritten)
        SavePoint("ZO_SAVE_BIN_SUCCESS_POINT");
}
}  // namespace

namespace {
/// Sends the save to the game's server and to player support. A camp that has just begun is no loss.
void SendCopies() {
    constexpr int k_leastPower = 4, k_leastHealed = 10;
    MetaInfoSaveData summary = ZoSaveLoad::GetMetaInfoSaveData();
    if (summary.DragonPower >= k_leastPower && summary.Tiled >= k_leastHealed)
        AutoSaveDataMgr::Ins().Upload(summary).Forget();
    if (GameSettings::S().EnableOldServerCmd) Logger::OfferSave(summary.DragonPower, summary.Tiled);
}
}  // namespace

void ZoSaveLoad::OnFlushed(const std::vector<std::string>& fileIds, bool isWritten) {
    if (!isWritten) {
        constexpr const char* text = "ZoSyncManager Flush Result = false";
        CrashReports::Custom("SaveFailed", text, StackText());
        if (ZoSyncManager::Instance()->ErrorCode() != ZoSyncManager::k_diskFull) TellNotSaved();
        return LoggerManager::Logger().Error(text, LoggerManager::NetWorkEventID);
    }
    SavePoint("ZO_SAVE_SUCCESS_POINT");
    for (const std::string& fileId : fileIds)
        if (ILazySaveData* lazy = S()._lazySaveDatas.Get(fileId)) lazy->OnSaveComplete();
    if (!S().backup || S().backup->IsDone()) {
        S().backup = BackUp();
        S().backup->Forget();
    }
    SendCopies();
    if (std::exchange(S().NeedLogSaveResult, false))
        LoggerManager::Logger().Debug("存档完成", LoggerManager::NetWorkEventID);
    ToastMgr::ToastDebug("存档完成");
    if (!GameDebugHelper::S().isDebugMode || !SROptions::S().SimulateSyncIgnore)
        GameEventFlushComplete::Fire();
}

// ---- Asking and clearing ----

bool ZoSaveLoad::HasGameData(const std::string& fileId) {
    if (ZoSyncManager::IsEnabled()) return !ZoSyncManager::Instance()->GetGameState(fileId).IsEmpty();
    return S().localManager && S().localManager->HasBinaryFile(fileId);
}
namespace {
bool WasSaved(const std::string& fileId) {
    return ZoSyncManager::IsEnabled() ? ZoSyncManager::Instance()->HasGameStateFile(fileId)
                                      : ZoSaveLoad::HasGameData(fileId);
}
}  // namespace
bool ZoSaveLoad::HasLevelStats(const std::string& levelId) {
    return WasSaved(GetLevelStatsFileName(levelId));
}
bool ZoSaveLoad::HasHomeStats() {
    return WasSaved(HOME_STATS);
}
SaveData_HomeStats ZoSaveLoad::LoadHomeStats() {
    if (!ZoSyncManager::Instance()) return {};
    return LoadIfSound<SaveData_HomeStats>(HOME_STATS).value_or(SaveData_HomeStats());
}
void ZoSaveLoad::ClearGameDataAsync(const std::string& fileId) {
    if (ZoSyncManager::IsEnabled())
        ZoSyncManager::Instance()->ApplyActionToGameState(SyncType::Asynchronous,
                                                          SyncAction_ClearFile(fileId));
    else if (S().localManager)
        S().localManager->DeleteBinaryFile(fileId);
    PlayCalls::Get().CloudSave({fileId}, {});
}
Task<bool> ZoSaveLoad::ClearGameData(std::string fileId) {
    ClearGameDataAsync(fileId);
    co_return !ZoSyncManager::IsEnabled() || co_await ZoSyncManager::Instance()->FlushAsync();
}
Task<bool> ZoSaveLoad::ClearLevelData(std::string levelId) {
    GameEvent_LevelClearData::Fire(levelId);
    return ClearGameData(levelId);
}
bool ZoSaveLoad::HasDbFile() {
    return Files::Exists(SqliteUtilities::GetDBPath(ZoSyncManagerSQLite::DB_NAME));
}
MetaInfoSaveData ZoSaveLoad::GetMetaInfoSaveData() {
    MetaInfoSaveData summary;
    for (const char* fileId : {HOME_STATS, PLAYER})
        SyncDataFromDB::AddToSummary(summary, fileId, ZoSyncManager::Instance()->GetGameState(fileId));
    summary.Stars = PlayCalls::Get().TotalStarsEarned();
    summary.UnixDate = DateTime::UtcNow().ToUnixSeconds();
    return summary;
}
