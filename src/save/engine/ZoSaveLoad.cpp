#include "save/engine/ZoSaveLoad.h"

#include <utility>

#include "core/events/GameEvents.h"
#include "core/services/ZoServices.h"
#include "devtools/SROptions.h"
#include "engine/core/Waits.h"
#include "engine/files/Files.h"
#include "engine/text/Codecs.h"
#include "foundation/ITimerService.h"
#include "foundation/logging/LoggerManager.h"
#include "save/engine/SaveFileKind.h"
#include "save/engine/ZoSyncManagerSQLite.h"
#include "save/store/IPersistencyService.h"
#include "save/store/LocalBinaryDBMgr.h"
#include "save/store/SaveDataConvert.h"
#include "save/store/SqliteUtilities.h"
#include "ui/ToastMgr.h"

std::string ZoSaveLoad::GetBase64FromBin(std::string_view bytes) {
    return "{" + ToBase64(bytes) + "}";
}

std::optional<std::string> ZoSaveLoad::GetSaveDataBinFromBase64(std::string_view text) {
    if (text.size() < 2 || !text.starts_with('{') || !text.ends_with('}')) return {};
    return FromBase64(text.substr(1, text.size() - 2));
}

// ---- Saving ----

SaveFiles ZoSaveLoad::GetEssentialSaveObjects(bool withDirty) {
    SaveFiles files;
    for (const auto& accessor : S().saveAccessors) files.trees.Set(accessor.key, accessor.value());
    if (withDirty) AddLazySaveDataIfDirty(files);
    return files;
}
void ZoSaveLoad::AddLazySaveDataIfDirty(SaveFiles& files) {
    for (const auto& lazy : S()._lazySaveDatas)
        if (lazy.value->IsDirty()) files.trees.Set(lazy.key, lazy.value->GetSaveData());
}

namespace {
void SavePoint(const char* key) {
    ZoServices::GetDB().SetString(key, ZoServices::GetTimerService().GetLocalTimeString(), true);
}

/// Without the database: each file by itself.
void SaveSingly(const SaveFiles& files) {
    auto& local = ZoSaveLoad::S().localManager;
    if (!local) return LogError("[Save] there is no place for save files");
    for (const auto& file : files.trees) {
        try {
            local->SaveBinaryData(SaveFileKind::Of(file.key).toBytes(file.value), file.key);
        } catch (const std::exception& error) {
            LogError("[Save] Failed to serialize " + file.key + ": " + error.what());
        }
    }
    for (const auto& file : files.bytes) local->SaveBinaryData(file.value, file.key);
}
}  // namespace

void ZoSaveLoad::Save(SaveFiles files, SyncType syncType) {
    if (!ZoSyncManager::IsEnabled()) return SaveSingly(files);
    ZoSyncAction action(SyncType::Asynchronous);
    std::vector<std::string> fileIds;
    for (const auto& file : files.trees) {
        action.Add(SyncAction_ReplaceFile(file.key, file.value));
        fileIds.push_back(file.key);
    }
    for (const auto& file : files.bytes) action.Add(SyncAction_ReplaceBin(file.key, file.value));
    SavePoint("ZO_SAVE_POINT");
    Ref<ZoSyncManager> manager = ZoSyncManager::Instance();
    // What was refused is neither backed up nor taken for saved.
    if (!manager->ApplyActionToGameState(std::move(action))) return LogError("the save was refused");
    manager->Flush(syncType, {manager.Get(), [fileIds](bool isWritten) { OnFlushed(fileIds, isWritten); }});
}

namespace {
/// The player's own backup on this device. Its blob is packed while the game plays on.
Task<> BackUp(std::string userId, MetaInfoSaveData summary) {
    if (!LocalBinaryDBMgr::GetInstance().CanSave(userId, summary)) co_return;
    const ZoMutableSnapshot state = ZoSyncManager::Instance()->GetSnapshot();
    SaveDataConvert::Blob blob = co_await RunOnWorker([state] {
        return SaveDataConvert::ConvertZoSyncObject2Bytes(state.GetFileData(), state.GetFileDataBin());
    });
    if (blob.IsWhole() && LocalBinaryDBMgr::GetInstance().WriteSaveData(userId, summary, blob.bytes))
        SavePoint("ZO_SAVE_BIN_SUCCESS_POINT");
}
}  // namespace

void ZoSaveLoad::OnFlushed(const std::vector<std::string>& fileIds, bool isWritten) {
    if (!isWritten) return LogError("ZoSyncManager Flush Result = false");
    SavePoint("ZO_SAVE_SUCCESS_POINT");
    for (const std::string& fileId : fileIds)
        if (ILazySaveData* lazy = S()._lazySaveDatas.Get(fileId)) lazy->OnSaveComplete();
    auto userId = ZoSyncManagerSQLite::UserId();
    if (userId && S().GetMetaInfoSaveData) BackUp(*userId, S().GetMetaInfoSaveData()).Forget();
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
void ZoSaveLoad::ClearGameDataAsync(const std::string& fileId) {
    if (ZoSyncManager::IsEnabled())
        ZoSyncManager::Instance()->ApplyActionToGameState(SyncType::Asynchronous,
                                                          SyncAction_ClearFile(fileId));
    else if (S().localManager)
        S().localManager->DeleteBinaryFile(fileId);
}
Task<bool> ZoSaveLoad::ClearGameData(std::string fileId) {
    ClearGameDataAsync(fileId);
    co_return !ZoSyncManager::IsEnabled() || co_await ZoSyncManager::Instance()->FlushAsync();
}
bool ZoSaveLoad::HasDbFile() {
    return Files::Exists(SqliteUtilities::GetDBPath(ZoSyncManagerSQLite::DB_NAME));
}
