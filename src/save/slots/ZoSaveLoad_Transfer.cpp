// Another save in the place of the present one.
#include "core/game/Game.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/engine/ZoSyncManagerSQLite.h"

Task<bool> ZoSaveLoad::LoadDataFromZoKeyValueParis(std::vector<ZoKeyValuePair> files) {
    Ref<ZoSyncManager> store = ZoSyncManager::Instance();
    ZoSyncAction action(SyncType::Synchronous);
    for (const auto& old : store->GetSnapshot().GetFileData()) action.Add(SyncAction_ClearFile(old.key));
    for (const auto& old : store->GetSnapshot().GetFileDataBin()) action.Add(SyncAction_ClearFile(old.key));
    for (const ZoKeyValuePair& file : files) {
        auto change = ReadStoredFile(file);
        if (!change) throw FormatError("the save holds a damaged " + file.key);
        action.Add(*std::move(change));
    }
    co_await store->FlushAsync();
    ZoSyncManagerSQLite::KeepCopy(ZoSyncManagerSQLite::k_replaced);
    ZoSyncManager::Unprotected scope;  // another save has its own camp and dragons, or none yet
    if (!store->ApplyActionToGameState(std::move(action))) co_return false;
    Game::ReloadFromSave();
    SavePlayerData();
    co_return true;
}
