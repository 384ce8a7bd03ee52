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
    ZoCloudSaveManager();

    struct SyncInfo {
        DateTime time;
        bool didFail = false;
    };
    bool isSyncing = false;
    std::optional<SyncInfo> lastSync;  // of this run
    bool didLastSyncFail() const { return (CanSave() && HasPending()) || (lastSync && lastSync->didFail); }

    // Unix seconds of the last upload and download, 0 for none. They belong to the player's save.
    uint64_t cloudDBWriteTime = 0, cloudDBReadTime = 0;

    /// The player keeps his save in the cloud, too: from his first upload or download on.
    static bool isActive();
    static void Deactivate();

    /// Saves what is played, and puts that in the place of a version in the cloud. One at a time.
    static Task<CloudAnswer> Upload(std::string version);

    // The cloud can follow the game by itself. For players it changes by hand alone.
    bool followsGame = false;
    bool CanSave() const { return followsGame && isActive() && isReady(); }
    static bool isReady();  // somebody is signed in
    // The files that changed since the last upload. They outlive the process.
    bool HasPending() const { return !m_pending.empty(); }
    const std::vector<std::string>& GetPending() const { return m_pending; }
    void SetPending(const std::vector<std::string>& fileIds);
    void ClearPending(const std::vector<std::string>& fileIds);
    void ClearPendingAll();
    void PersistPending() const;
    void OnPause();

    /// The version in the cloud that the present save goes on from; empty for none. An older save that was
    /// put in its place since doesn't go on from it.
    std::string KnownVersion() const;
    void OnUploaded(const std::string& version) { Note(version, cloudDBWriteTime); }
    void OnDownloaded(const std::string& version) { Note(version, cloudDBReadTime); }

    /// What an older cloud sent, by file.
    struct CloudSaveSplitData {
        Map<std::string, std::string> dataBinary;  // the few files that are bytes
        Map<std::string, ZoSyncObject> dataSyncObject;
    };
    /// Each text is the Base64 of a gzipped tree or of an older binary form. None, with a report, when one of
    /// them can't be read.
    static std::optional<CloudSaveSplitData> SplitMigratedData(const Map<std::string, std::string>& files);

private:
    std::string Stamps() const;
    void Note(const std::string& version, uint64_t& time);

    std::vector<std::string> m_pending;
};
