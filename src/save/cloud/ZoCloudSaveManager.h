#pragma once
#include <optional>

#include "engine/core/Static.h"
#include "save/cloud/ICloudDB.h"

/// A save in the cloud that this device hasn't seen, and the one that is here.
struct ZoCloudSaveMismatch {
    ZoSaveMetaData localMetadata, remoteMetadata;
    std::string version;  // of the one in the cloud
};

/// How this device and the cloud stand to each other.
struct ZoCloudSaveManager {
    static ZoCloudSaveManager& Instance() { return Static<ZoCloudSaveManager>(); }

    struct SyncInfo {
        DateTime time;
        bool didFail = false;
    };
    bool isSyncing = false;
    std::optional<SyncInfo> lastSync;  // of this run
    bool didLastSyncFail() const { return lastSync && lastSync->didFail; }

    // Unix seconds of the last upload and download, 0 for none. They belong to the player's save.
    uint64_t cloudDBWriteTime = 0, cloudDBReadTime = 0;

    /// The player keeps his save in the cloud, too: from his first upload or download on.
    static bool isActive();
    static void Deactivate();

    /// The version in the cloud that the present save goes on from; empty for none. An older save that was
    /// put in its place since doesn't go on from it.
    std::string KnownVersion() const;
    void OnUploaded(const std::string& version) { Note(version, cloudDBWriteTime); }
    void OnDownloaded(const std::string& version) { Note(version, cloudDBReadTime); }

private:
    std::string Stamps() const;
    void Note(const std::string& version, uint64_t& time);
};
