#pragma once
#include "engine/core/Event.h"
#include "engine/core/Static.h"
#include "engine/core/Task.h"
#include "engine/platform/App.h"
#include "save/engine/ZoMutableSnapshot.h"
#include "save/store/SaveDataConvert.h"

/// The heart of the saves: holds every file in memory, applies changes at once and has a store write them.
/// All of it belongs to the main thread.
///
/// A flush answers true only when all that was changed before it is on disk, false when it isn't, and it
/// always answers. What could not be written is not lost: the store keeps it, and it is tried again.
class ZoSyncManager : public Object {
public:
    static constexpr double CONNECTION_TIMEOUT_WARNING = 30, CONNECTION_TIMEOUT_ERROR = 55,
                            CONNECTION_TIMEOUT_AUTO_RECONNECT = 10, CONNECTION_TIMEOUT_RETHROW = 15;

    /// How a store answers. After `NotWritten` it keeps the changes under those that come later; any other
    /// failure is final.
    struct Answer {
        enum ReturnCode { Success, NotWritten, Error } returnCode = Success;
        std::string code, message;
    };

    struct Statics {
        Shared<ZoSyncManager> instance;
        bool isEnabled = false;
        bool enableFileProtection = true;
        /// A whole save is being taken over. Given; nothing in the game reads it.
        bool isLoadingSaveData = false;
        bool isSavingOver = false;  // the player wants nothing kept: later changes stay in memory
    };
    static Statics& S() { return Static<Statics>(); }

    /// Installs the manager, opens its store and begins to write. Throws when the store does.
    static void CreateInstance(Shared<ZoSyncManager> instance);
    static Ref<ZoSyncManager> Instance() { return S().instance; }
    /// Whether the saves are in the store; else each record has a file of its own.
    static bool IsEnabled() { return S().isEnabled; }
    static void SetEnabled(bool enabled) { S().isEnabled = enabled; }
    /// For the rest of the run, which goes on for some seconds after the player's data was deleted. Whoever
    /// saves by other ways, or to other places, asks `IsSavingOver` first.
    static void EndSaving();
    static bool IsSavingOver() { return S().isSavingOver; }
    static void StartLoadSaveData() { S().isLoadingSaveData = true; }
    static void LoadSaveDataComplete() { S().isLoadingSaveData = false; }

    /// The camp and the owned dragons can't be emptied while this is on.
    static bool EnableFileProtection();
    static void SetEnableFileProtection(bool on) { S().enableFileProtection = on; }
    /// While it lives, they may go.
    struct Unprotected {
        Unprotected() { SetEnableFileProtection(false); }
        ~Unprotected() { SetEnableFileProtection(wasProtected); }
        const bool wasProtected = S().enableFileProtection;
    };
    static bool IsFileProtected(std::string_view fileId);
    /// Whether a file holds what it is there for.
    static bool SyncObjectHasData(std::string_view fileId, const ZoSyncObject& file);
    bool GameStateHasData(std::string_view fileId) const;
    /// Whether saving this would empty a protected file.
    static bool WouldLose(std::string_view fileId, const ZoSyncObject& file);

    // Copies of a tree cost nothing; changes get into the game state through actions only.
    ZoSyncObject GetGameState(std::string_view fileId) const { return m_gameState.GetFile(fileId); }
    std::optional<std::string> GetGameStatBin(std::string_view fileId) const {
        return m_gameState.GetFileBin(fileId);
    }
    bool HasGameStateFile(std::string_view fileId) const { return m_gameState.HasFile(fileId); }
    std::vector<std::string> GetFilenames() const { return m_gameState.fileNames(); }
    const ZoMutableSnapshot& GetSnapshot() const { return m_gameState; }
    /// The store has the file but can't read it. It was saved once: whoever asks must not begin it anew.
    bool IsDamaged(std::string_view fileId) const { return m_damagedFiles.Contains(fileId); }
    /// Until the file is saved or loaded.
    void SetDamaged(const std::string& fileId) { m_damagedFiles.Set(fileId, true); }
    /// Those without which a copy of the save would be worth little.
    std::vector<std::string> DamagedProtectedFiles() const;
    /// The texts of all trees that are not empty.
    std::vector<ZoKeyValuePair> GetAllSaveFile() const;
    /// All files as they are now in one block, in which they travel. It is packed while the game plays on,
    /// and shared, as a frame has no time for copies.
    using PackedSave = std::shared_ptr<SaveDataConvert::Blob>;
    Task<PackedSave> GetBinarySaveFile() const;
    /// The older binary form of each file; those that have none are logged and left out.
    Map<std::string, std::string> GetAllSaveFileBin() const;
    /// The files of such a block; none for what is no save.
    static std::optional<std::vector<ZoKeyValuePair>> DecodeBinary2SyncObjects(std::string_view bytes) {
        return SaveDataConvert::ConvertDBFromBytes(bytes);
    }

    /// False when a change was refused. An action without changes does nothing. The callback answers for a
    /// Synchronous action only, like that of `Flush`.
    bool ApplyActionToGameState(ZoSyncAction action, Callback<void(bool)> flushed = {});
    bool ApplyActionToGameState(SyncType type, SyncAction action, Callback<void(bool)> flushed = {}) {
        return ApplyActionToGameState(ZoSyncAction(type, std::move(action)), std::move(flushed));
    }
    /// Synchronous writes and answers inside the call, Asynchronous in one of the next frames. Offline only
    /// answers.
    void Flush(SyncType type, Callback<void(bool)> answer);
    Task<bool> FlushAsync();
    /// Ends once all that was changed before is on disk, also when that fails at first: the disk may be full.
    /// False when nothing is saved any more.
    Task<bool> UntilWritten();

    bool IsConnected() const { return m_isConnected && !m_isBroken; }
    static constexpr const char* k_diskFull = "DISK_FULL";  // the store tells the player this itself
    /// Of the last failure.
    const std::string& ErrorCode() const { return m_error.code; }
    const std::string& ErrorMessage() const { return m_error.message; }
    void Reconnect() { DoReconnect(); }

    Event<bool> OnConnectionWarningEvent;              // a write takes long; false when it has ended
    Event<std::string> OnConnectionErrorEvent;         // the store can't be reached
    Event<std::string, std::string> OnSyncErrorEvent;  // code and message: nothing is saved any more

    /// Fills the game state from the store; false, or a throw, when that isn't possible.
    virtual Task<bool> LoadGameState() = 0;
    /// Deletes every file, in memory and in the store.
    virtual void ClearAllData() = 0;
    virtual void DeleteBackUpFile() = 0;

protected:
    /// Opens the store; a failure goes to `ThrowInternalError` or is thrown.
    virtual void DoStart() = 0;
    /// Looks for the store anew and then sets `m_isConnected`.
    virtual void DoReconnect() = 0;
    /// Writes the changes, later ones of a file over earlier ones, and all that was `NotWritten` before. The
    /// store has taken them over when the call returns; the task ends when they are on disk.
    virtual Task<Answer> ExecuteSyncCommand(std::vector<SyncAction> changes) = 0;
    /// The same inside the call. It includes what the other form is still writing.
    virtual Answer ExecuteSyncCommandNow(std::vector<SyncAction> changes) = 0;
    /// Whether the store keeps changes that are not on disk.
    virtual bool HasUnwritten() const = 0;

    /// Opens the store, the first time or after a repair.
    void Start();

    /// From now on nothing is saved, except by Synchronous flushes.
    void ThrowInternalError(std::string code, std::string message);
    /// Forgets what waits to be written too.
    void ClearGameState();

    ZoMutableSnapshot m_gameState;
    Map<std::string, bool> m_damagedFiles;
    bool m_isConnected = true;

private:
    Task<> UpdateLoop();
    Task<Answer> Send(std::vector<SyncAction> changes);
    Task<> WaitForConnection();
    bool FlushNow();
    bool Accept(const Answer& answer);
    void ReportShutdown();
    bool HasUnsaved() const { return !m_pending.empty() || HasUnwritten(); }
    void FollowUnsaved();

    std::vector<SyncAction> m_pending;                              // applied, not yet handed to the store
    std::vector<Callback<void(bool)>> m_flushRequests, m_askedNow;  // the latter wait for the present write
    int m_actionCount = 0;
    double m_refusedAt = 0;  // when something last could not be written
    bool m_isLoopRunning = false;
    bool m_isBroken = false;
    bool m_isReported = false;
    Answer m_error;
    std::optional<UnfinishedWork> m_unsaved;  // the game doesn't end before its saves are written
};
