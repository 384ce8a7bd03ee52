// How the cloud follows the game, and migration from an older cloud.
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "save/cloud/ZoCloudSaveManager.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/store/ZoPersistance.h"

namespace {
Task<> UploadPending(Callback<void(bool)> callback) {
    while (ZoCloudSaveManager::Instance().isSyncing) co_await NextFrame();
    bool isDone = true;  // the upload in progress may have sent everything
    if (ZoCloudSaveManager& cloud = ZoCloudSaveManager::Instance(); cloud.HasPending())
        isDone = (co_await ZoCloudSaveManager::Upload(cloud.KnownVersion())).isDone;
    callback(isDone);
}
}  // namespace

void ZoSaveLoad::CloudSave(const std::vector<std::string>& fileIds, Callback<void(bool)> callback) {
    ZoCloudSaveManager& cloud = ZoCloudSaveManager::Instance();
    if (!cloud.CanSave()) return LogInfo("[Save] Cannot do cloud save right now.");
    LogInfo("[Save] Will try doing cloud save for " + std::to_string(fileIds.size()) + " files.");
    cloud.SetPending(fileIds);
    CloudSavePending(std::move(callback));
}

void ZoSaveLoad::CloudSavePending(Callback<void(bool)> callback) {
    const ZoCloudSaveManager& cloud = ZoCloudSaveManager::Instance();
    if (!cloud.CanSave()) return LogInfo("[Save] Cannot do cloud save pending right now.");
    if (!cloud.HasPending()) return LogInfo("[Save] There is no pending data to save.");
    LogInfo("[Save] Saving " + std::to_string(cloud.GetPending().size()) + " pending data to cloud.");
    UploadPending(std::move(callback)).Forget();
}

void ZoSaveLoad::CloudSaveAll(Callback<void(bool)> callback) {
    ZoCloudSaveManager& cloud = ZoCloudSaveManager::Instance();
    if (!cloud.CanSave()) return LogInfo("[Save] Cannot do cloud save all right now.");
    LogInfo("[Save] Saving all save data to cloud.");
    cloud.SetPending(ZoSyncManager::Instance()->GetFilenames());
    UploadPending(std::move(callback)).Forget();
}

Task<bool> ZoSaveLoad::ReplaceLocalBinarySaveFilesWithCloudData(std::string cloudJson) {
    auto split =
        ZoCloudSaveManager::SplitMigratedData(ZoJson::Deserialize<Map<std::string, std::string>>(cloudJson));
    if (!split) co_return false;
    std::vector<ZoKeyValuePair> files;
    for (const auto& [fileId, tree] : split->dataSyncObject) files.push_back({fileId, tree.WriteToJson()});
    for (const auto& [fileId, bytes] : split->dataBinary) files.push_back({fileId, GetBase64FromBin(bytes)});
    co_return co_await LoadDataFromZoKeyValueParis(std::move(files));
}
