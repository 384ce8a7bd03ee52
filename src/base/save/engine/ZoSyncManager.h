#pragma once
#include "engine/core/Event.h"
#include "engine/core/Static.h"
#include "engine/core/Task.h"
#include "engine/platform/App.h"
#include "save/engine/ZoMutableSnapshot.h"
#include "save/store/SaveDataConvert.h"

/// The heart of the saves: holds every file in memory, applies changes at once and has a store write
/// them. Main thread only.
///
/// A flush returns true only if everything changed before is on disk, otherwise false, and it always
/// finishes. Nothing that couldn't be written is lost: the store keeps it for the next attempt.
class ZoSyncManager : public Object {
public:
    static constexpr double CONNECTION_TIMEOUT_WARNING = 30, CONNECTION_TIMEOUT_ERROR = 55,
                            CONNECTION_TIMEOUT_AUTO_RECONNECT = 10, CONNECTION_TIMEOUT_RETHROW = 15;

    /// The store's result. After `NotWritten` it keeps the changes, and applies later ones on top; any
    /// other failure is final.
    struct Answer {
        enum ReturnCode { Success, NotWritten, Error } returnCode = Success;
        std::string code, message;
    };

    struct Statics {
        Shared<ZoSyncManager> instance;
        bool isEnabled = false;
        bool enableFileProtection = true;
        /// A complete save is being loaded. Given; nothing in the game reads it.
        bool isLoadingSaveData = false;
        bool isSavingOver = false;  // the player's data must not be kept, so later changes stay in memory
    };
    static Statics& S() { return Static<Statics>(); }

    /// Installs the manager, opens its store and starts writing. Throws if the store does.
    static void CreateInstance(Shared<ZoSyncManager> instance);
    static Ref<ZoSyncManager> Instance() { return S().instance; }
    /// Whether the saves are in the store; otherwise each record has its own file.
    static bool IsEnabled() { return S().isEnabled; }
    static void SetEnabled(bool enabled) { S().isEnabled = enabled; }
    /// For the rest of the run, which continues for a few seconds after the player's data was deleted. Code
    /// that saves in other ways or places must check `IsSavingOver` first.
    static void EndSaving();
    static bool IsSavingOver() { return S().isSavingOver; }
    static void StartLoadSaveData() { S().isLoadingSaveData = true; }
    static void LoadSaveDataComplete() { S().isLoadingSaveData = false; }

    /// While on, the camp and the owned dragons can't be emptied.
    static bool EnableFileProtection();
    static void SetEnableFileProtection(bool on) { S().enableFileProtection = on; }
    /// While this exists, they can be emptied.
    struct Unprotected {
        Unprotected() { SetEnableFileProtection(false); }
        ~Unprotected() { SetEnableFileProtection(wasProtected); }
        const bool wasProtected = S().enableFileProtection;
    };
    static bool IsFileProtected(std::string_view fileId);
    /// Whether a file has its essential contents.
    static bool SyncObjectHasData(std::string_view fileId, const ZoSyncObject& file);
    bool GameStateHasData(std::string_view fileId) const;
    /// Whether saving this would empty a protected file.
    static bool WouldLose(std::string_view fileId, const ZoSyncObject& file);

    // Copying a tree is free; the game state can only be changed through actions.
    ZoSyncObject GetGameState(std::string_view fileId) const { return m_gameState.GetFile(fileId); }
    std::optional<std::string> GetGameStatBin(std::string_view fileId) const {
        return m_gameState.GetFileBin(fileId);
    }
    bool HasGameStateFile(std::string_view fileId) const { return m_gameState.HasFile(fileId); }
    std::vector<std::string> GetFilenames() const { return m_gameState.fileNames(); }
    const ZoMutableSnapshot& GetSnapshot() const { return m_gameState; }
    /// The store has the file but can't read it. It was saved once, so the caller must not start over.
    bool IsDamaged(std::string_view fileId) const { return m_damagedFiles.Contains(fileId); }
    /// Lasts until the file is saved or loaded.
    void SetDamaged(const std::string& fileId) { m_damagedFiles.Set(fileId, true); }
    /// The damaged files without which a copy of the save would be of little value.
    std::vector<std::string> DamagedProtectedFiles() const;
    /// The texts of all trees that aren't empty.
    std::vector<ZoKeyValuePair> GetAllSaveFile() const;
    /// The current state of all files, packed into one block for transfer. It is packed while the game
    /// continues, and shared, as a frame has no time for copies.
    using PackedSave = std::shared_ptr<SaveDataConvert::Blob>;
    Task<PackedSave> GetBinarySaveFile() const;
    /// The older binary form of each file; files without one are logged and left out.
    Map<std::string, std::string> GetAllSaveFileBin() const;
    /// The files in such a block; none if it isn't a save.
    static std::optional<std::vector<ZoKeyValuePair>> DecodeBinary2SyncObjects(std::string_view bytes) {
        return SaveDataConvert::ConvertDBFromBytes(bytes);
    }

    /// False if a change was refused. An action without changes succeeds. The callback is only called for
    /// a Synchronous action, like that of `Flush`.
    bool ApplyActionToGameState(ZoSyncAction action, Callback<void(bool)> flushed = {});
    bool ApplyActionToGameState(SyncType type, SyncAction action, Callback<void(bool)> flushed = {}) {
        return ApplyActionToGameState(ZoSyncAction(type, std::move(action)), std::move(flushed));
    }
    /// Synchronous writes and calls back before returning, Asynchronous in one of the next frames.
    /// Offline only calls back.
    void Flush(SyncType type, Callback<void(bool)> answer);
    Task<bool> FlushAsync();
    /// Completes once everything changed before is on disk, even if that fails at first, for example on a
    /// full disk. False if nothing is saved any more.
    Task<bool> UntilWritten();

    bool IsConnected() const { return m_isConnected && !m_isBroken; }
    static constexpr const char* k_diskFull = "DISK_FULL";  // the store itself tells the player about this
    /// The code of the last failure.
    const std::string& ErrorCode() const { return m_error.code; }
    const std::string& ErrorMessage() const { return m_error.message; }
    void Reconnect() { DoReconnect(); }

    Event<bool> OnConnectionWarningEvent;              // a write is taking long; false when it has ended
    Event<std::string> OnConnectionErrorEvent;         // the store can't be reached
    Event<std::string, std::string> OnSyncErrorEvent;  // code and message: saving has stopped for good

    /// Fills the game state from the store; returns false or throws if that isn't possible.
    virtual Task<bool> LoadGameState() = 0;
    /// Deletes every file, in memory and in the store.
    virtual void ClearAllData() = 0;
    virtual void DeleteBackUpFile() = 0;

protected:
    /// Opens the store; passes a failure to `ThrowInternalError`, or throws.
    virtual void DoStart() = 0;
    /// Tries to open the store again, and then sets `m_isConnected`.
    virtual void DoReconnect() = 0;
    /// Writes the changes, with later ones to the same file winning, and everything that was `NotWritten`
    /// before. The store has accepted them when the call returns; the task completes when they are on disk.
    virtual Task<Answer> ExecuteSyncCommand(std::vector<SyncAction> changes) = 0;
    /// The same before returning. Includes what the asynchronous form is still writing.
    virtual Answer ExecuteSyncCommandNow(std::vector<SyncAction> changes) = 0;
    /// Whether the store has changes that aren't on disk yet.
    virtual bool HasUnwritten() const = 0;

    /// Opens the store, for the first time or after a repair.
    void Start();

    /// From now on nothing is saved, except through Synchronous flushes.
    void ThrowInternalError(std::string code, std::string message);
    /// Also forgets what is waiting to be written.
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

    std::vector<SyncAction> m_pending;                              // applied, not yet passed to the store
    std::vector<Callback<void(bool)>> m_flushRequests, m_askedNow;  // the latter wait for the current write
    int m_actionCount = 0;
    double m_refusedAt = 0;  // when a write last failed
    bool m_isLoopRunning = false;
    bool m_isBroken = false;
    bool m_isReported = false;
    Answer m_error;
    std::optional<UnfinishedWork> m_unsaved;  // keeps the game running until its saves are written
};
