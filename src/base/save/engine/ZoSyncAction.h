#pragma once
#include <deque>
#include <optional>

#include "engine/core/Enum.h"
#include "save/engine/ZoSyncObject.h"

/// When a change is written: Offline keeps it in memory, Synchronous writes it before returning, Asynchronous
/// in one of the next frames.
ENUM(SyncType, Undefined, Offline, Synchronous, Asynchronous)

ENUM(SyncCommandType, Undefined, save, patch, clear_file = 4)

/// A file's id, and the text in which it is stored: a tree's JSON, or "{", Base64 and "}" for binary files.
struct ZoKeyValuePair {
    std::string key, value;
};

/// One change of one save file.
struct SyncAction {
    SyncCommandType ServerActionType = SyncCommandType::Undefined;
    std::string FileId;
    ZoSyncObject Tree;                 // the new file, or the patch
    std::optional<std::string> Bytes;  // the new content of a binary file

    /// Whether it leaves the file with any contents.
    bool HasData() const { return Bytes || !Tree.IsEmpty() || ServerActionType == SyncCommandType::patch; }
};
struct SyncAction_ReplaceFile : SyncAction {
    SyncAction_ReplaceFile(std::string fileId, ZoSyncObject file);
};
struct SyncAction_ReplaceBin : SyncAction {
    SyncAction_ReplaceBin(std::string fileId, std::string bytes);
};
/// Empties the file at once; it leaves the store with the next write.
struct SyncAction_ClearFile : SyncAction {
    explicit SyncAction_ClearFile(std::string fileId);
};
struct SyncAction_PatchFile : SyncAction {
    SyncAction_PatchFile(std::string fileId, ZoSyncObject patch);
};

/// For the log of actions: marks what was passed to the store, or written with everything before it.
struct FakeSyncAction_Push : SyncAction {
    FakeSyncAction_Push(ZoSyncObject lastPayload, bool isFlush);
};

/// Changes that belong together: the store gets all of them or none.
struct ZoSyncAction {
    explicit ZoSyncAction(SyncType type) : syncType(type) {}
    ZoSyncAction(SyncType type, SyncAction action) : syncType(type) { Add(std::move(action)); }
    void Add(SyncAction action) { Payload.push_back(std::move(action)); }

    /// For developers: keeps its changes under that number, among those of the last 30 actions.
    void WriteToLog(int count) const;
    static const std::deque<ZoSyncObject>& JsonFileQueue();

    SyncType syncType;
    std::vector<SyncAction> Payload;
};
