// Replaces the current save with another one.
#include "core/game/PlayCalls.h"
#include "core/game/PlayState.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/engine/ZoSyncManagerSQLite.h"
#include "save/store/DatabaseCheck.h"
#include "save/store/LocalBinaryDBMgr.h"

namespace {
using Changes = std::vector<SyncAction>;

/// Throws if a file can't be read or the save has no files.
Changes Read(const std::vector<ZoKeyValuePair>& stored) {
    Changes files;
    bool isEmpty = true;
    for (const ZoKeyValuePair& file : stored) {
        if (DatabaseCheck::IsReserved(file.key)) continue;
        auto change = ZoSaveLoad::ReadStoredFile(file);
        if (!change) throw FormatError("the save contains a damaged " + file.key);
        isEmpty &= !change->HasData();
        files.push_back(*std::move(change));
    }
    if (isEmpty) throw FormatError("the save contains no files");
    return files;
}
Changes FilesOf(const ZoMutableSnapshot& state) {
    Changes files;
    for (const auto& file : state.GetFileData())
        files.push_back(SyncAction_ReplaceFile(file.key, file.value));
    for (const auto& file : state.GetFileDataBin())
        files.push_back(SyncAction_ReplaceBin(file.key, file.value));
    return files;
}

/// True when these files, and no others, are on disk.
bool Replace(const Changes& files) {
    ZoSyncManager::Unprotected scope;  // another save has its own camp and dragons, or none yet
    Ref<ZoSyncManager> store = ZoSyncManager::Instance();
    ZoSyncAction action(SyncType::Synchronous);
    for (const auto& old : store->GetSnapshot().GetFileData()) action.Add(SyncAction_ClearFile(old.key));
    for (const auto& old : store->GetSnapshot().GetFileDataBin()) action.Add(SyncAction_ClearFile(old.key));
    for (const SyncAction& file : files) action.Add(file);
    bool isWritten = false;
    store->ApplyActionToGameState(std::move(action),
                                  {store, [&isWritten](bool written) { isWritten = written; }});
    return isWritten;
}

bool Reload() {
    try {
        PlayCalls::Get().ReloadFromSave();
    } catch (...) {
        LogError("the new save can't be read: " + CurrentErrorText());
        return false;
    }
    return PlayState::S().GameState != GameStateID::Error;
}

Task<bool> TakeOver(std::vector<ZoKeyValuePair> stored) {
    Ref<ZoSyncManager> store = ZoSyncManager::Instance();
    Changes files = Read(stored);
    co_await store->FlushAsync();
    auto& backup = ZoSaveLoad::S().backup;
    if (backup) co_await WhenAny(*backup);  // it would finish after the new save
    ZoSyncManagerSQLite::KeepCopy(ZoSyncManagerSQLite::k_replaced);
    ZoMutableSnapshot before = store->GetSnapshot();
    if (!Replace(files)) {
        Replace(FilesOf(before));
        co_return false;
    }
    if (!Reload()) {
        Replace(FilesOf(before));
        Reload();
        co_return false;
    }
    // Copies of the old save must not come back and replace the new one.
    store->DeleteBackUpFile();
    if (auto& files = ZoSaveLoad::S().localManager) files->DeleteAllBinaryFiles();
    if (auto player = ZoSyncManagerSQLite::Player())
        LocalBinaryDBMgr::GetInstance().DeleteAllFile(player->BackupName());
    PlayCalls::Get().SavePlayerData();
    co_return true;
}
}  // namespace

Task<bool> ZoSaveLoad::LoadDataFromZoKeyValueParis(std::vector<ZoKeyValuePair> files) {
    if (!ZoSyncManager::IsEnabled() || PlayState::S().GameState == GameStateID::Error) co_return false;
    bool isTakenOver = false;
    ZoSyncManager::StartLoadSaveData();
    try {
        isTakenOver = co_await TakeOver(std::move(files));
    } catch (...) {
        LogError("the save can't be taken over: " + CurrentErrorText());
    }
    ZoSyncManager::LoadSaveDataComplete();
    co_return isTakenOver;
}
