#include "save/engine/ZoSyncAction.h"

#include "core/game/PlayCalls.h"
#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "engine/platform/CrashReports.h"
#include "save/engine/ZoSyncManager.h"

SyncAction_ReplaceFile::SyncAction_ReplaceFile(std::string fileId, ZoSyncObject file)
    : SyncAction{SyncCommandType::save, std::move(fileId), std::move(file), {}} {
    if (!ZoSyncManager::WouldLose(FileId, Tree)) return;
    // Applying it will be refused; this report shows who made it.
    std::string text = "Created a save action that would clear a protected file: " + FileId;
    LogError(text);
    CrashReports::Custom("ProgressLossException", text, StackText());
    PlayCalls::Get().SendSaveEvent("ploss_create");
}

SyncAction_ReplaceBin::SyncAction_ReplaceBin(std::string fileId, std::string bytes)
    : SyncAction{SyncCommandType::save, std::move(fileId), {}, std::move(bytes)} {}

SyncAction_ClearFile::SyncAction_ClearFile(std::string fileId)
    : SyncAction{SyncCommandType::clear_file, std::move(fileId), {}, {}} {}

SyncAction_PatchFile::SyncAction_PatchFile(std::string fileId, ZoSyncObject patch)
    : SyncAction{SyncCommandType::patch, std::move(fileId), std::move(patch), {}} {}

FakeSyncAction_Push::FakeSyncAction_Push(ZoSyncObject lastPayload, bool isFlush)
    : SyncAction{SyncCommandType::patch, isFlush ? "__flush__" : "__push__", {}, {}} {
    Tree.SetValue("Payload", std::move(lastPayload));
}

namespace {
struct Queue {
    std::deque<ZoSyncObject> actions;
};
}  // namespace

void ZoSyncAction::WriteToLog(int count) const {
    constexpr size_t k_kept = 30;
    ZoSyncObject action;
    action.SetValue("Count", count);
    for (size_t i = 0; i < Payload.size(); ++i) {
        const SyncAction& change = Payload[i];
        ZoSyncObject file;
        file.SetValue(change.FileId, change.Tree);
        action.SetValue(std::to_string(i) + "_" + EnumText(change.ServerActionType) +
                            (syncType == SyncType::Offline ? "_offline" : ""),
                        file);
    }
    std::deque<ZoSyncObject>& actions = Static<Queue>().actions;
    actions.push_back(std::move(action));
    if (actions.size() > k_kept) actions.pop_front();
}
const std::deque<ZoSyncObject>& ZoSyncAction::JsonFileQueue() {
    return Static<Queue>().actions;
}
