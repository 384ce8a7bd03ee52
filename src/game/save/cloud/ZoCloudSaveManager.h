#pragma once
#include <optional>

#include "engine/core/Static.h"
#include "save/cloud/ICloudDB.h"

/// A save in the cloud that is unknown to this device, and the local one.
struct ZoCloudSaveMismatch {
    ZoSaveMetaData localMetadata, remoteMetadata;
    std::string version;  // of the cloud's save
};

/// The relation between this device and the cloud.
struct ZoCloudSaveManager {
    static ZoCloudSaveManager& Instance() { return Static<ZoCloudSaveManager>(); }
    ZoCloudSaveManager();

    struct SyncInfo {
        DateTime time;
        bool didFail = false;
    };
    bool isSyncing = false;
    std::optional<SyncInfo> lastSync;  // in this run
    bool didLastSyncFail() const { return (CanSave() && HasPending()) || (lastSync && lastSync->didFail); }

    // Unix seconds of the last upload and download, 0 for none. Part of the player's save.
    uint64_t cloudDBWriteTime = 0, cloudDBReadTime = 0;

    /// Whether the player also keeps the save in the cloud: true from the first upload or download on.
    static bool isActive();
    static void Deactivate();

    /// Saves the game, and replaces a version in the cloud with it. One at a time.
    static Task<CloudAnswer> Upload(std::string version);

    // Whether the cloud follows the game automatically. For players it only changes by hand.
    bool followsGame = false;
    bool CanSave() const { return followsGame && isActive() && isReady(); }
    static bool isReady();  // somebody is signed in
    // The files that have changed since the last upload. Kept between runs.
    bool HasPending() const { return !m_pending.empty(); }
    const std::vector<std::string>& GetPending() const { return m_pending; }
    void SetPending(const std::vector<std::string>& fileIds);
    void ClearPending(const std::vector<std::string>& fileIds);
    void ClearPendingAll();
    void PersistPending() const;
    void OnPause();

    /// The cloud's version on which the current save is based; empty for none, for example after an
    /// older save was restored.
    std::string KnownVersion() const;
    void OnUploaded(const std::string& version) { Note(version, cloudDBWriteTime); }
    void OnDownloaded(const std::string& version) { Note(version, cloudDBReadTime); }

    /// What an older cloud has sent, by file.
    struct CloudSaveSplitData {
        Map<std::string, std::string> dataBinary;  // the few binary files
        Map<std::string, ZoSyncObject> dataSyncObject;
    };
    /// Each text is the Base64 of a gzipped tree or of an older binary form. None (reported) if one
    /// of them can't be read.
    static std::optional<CloudSaveSplitData> SplitMigratedData(const Map<std::string, std::string>& files);

private:
    std::string Stamps() const;
    void Note(const std::string& version, uint64_t& time);

    std::vector<std::string> m_pending;
};
