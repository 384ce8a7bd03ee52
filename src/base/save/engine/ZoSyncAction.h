#pragma once
#include <deque>
#include <optional>

#include "engine/core/Enum.h"
#include "save/engine/ZoSyncObject.h"

/// What becomes of a change once the game state has it: Offline stays in memory, Synchronous is written
/// inside the call, Asynchronous in one of the next frames.
ENUM(SyncType, Undefined, Offline, Synchronous, Asynchronous)

ENUM(SyncCommandType, Undefined, save, patch, clear_file = 4)

/// A file id with the text in which the file is stored: a tree's JSON, or "{", Base64 and "}" around bytes.
struct ZoKeyValuePair {
    std::string key, value;
};

/// One change of one save file.
struct SyncAction {
    SyncCommandType ServerActionType = SyncCommandType::Undefined;
    std::string FileId;
    ZoSyncObject Tree;                 // the new file, or the patch
    std::optional<std::string> Bytes;  // the new content of a binary file

    /// Whether it leaves something in a file.
    bool HasData() const { return Bytes || !Tree.IsEmpty() || ServerActionType == SyncCommandType::patch; }
};
struct SyncAction_ReplaceFile : SyncAction {
    SyncAction_ReplaceFile(std::string fileId, ZoSyncObject file);
};
struct SyncAction_ReplaceBin : SyncAction {
    SyncAction_ReplaceBin(std::string fileId, std::string bytes);
};
/// The file is empty at once, and gone from the store when that is written.
struct SyncAction_ClearFile : SyncAction {
    explicit SyncAction_ClearFile(std::string fileId);
};
struct SyncAction_PatchFile : SyncAction {
    SyncAction_PatchFile(std::string fileId, ZoSyncObject patch);
};

/// For the log of actions: what was handed on to the store, or written with all before it.
struct FakeSyncAction_Push : SyncAction {
    FakeSyncAction_Push(ZoSyncObject lastPayload, bool isFlush);
};

/// Changes that belong together: the store has all of them or none.
struct ZoSyncAction {
    explicit ZoSyncAction(SyncType type) : syncType(type) {}
    ZoSyncAction(SyncType type, SyncAction action) : syncType(type) { Add(std::move(action)); }
    void Add(SyncAction action) { Payload.push_back(std::move(action)); }

    /// For developers: keeps what it changes, with the last others.
    void WriteToLog(int count) const;
    static const std::deque<ZoSyncObject>& JsonFileQueue();

    SyncType syncType;
    std::vector<SyncAction> Payload;
};
