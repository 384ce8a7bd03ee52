#include "save/engine/ZoMutableSnapshot.h"

#include <set>

#include "core/game/PlayCalls.h"
#include "engine/core/Log.h"
#include "engine/core/MainThread.h"
#include "save/engine/ZoSyncManager.h"

std::optional<std::string> ZoMutableSnapshot::GetFileBin(std::string_view fileId) const {
    const std::string* bytes = m_fileDataBin.Find(fileId);
    return bytes ? std::optional(*bytes) : std::nullopt;
}

std::vector<std::string> ZoMutableSnapshot::fileNames() const {
    std::vector<std::string> names;
    for (const auto& file : m_fileData) names.push_back(file.key);
    return names;
}

void ZoMutableSnapshot::Print() const {
    ZoSyncObject all;
    for (const auto& file : m_fileData) all.SetValue(file.key, file.value);
    LogWarning(all.WriteToJson());
}

void ZoMutableSnapshot::Clear() {
    m_fileData.Clear();
    m_fileDataBin.Clear();
}

bool ZoMutableSnapshot::ConsumeAction(ZoSyncAction& action) {
    for (SyncAction& change : action.Payload) {
        if (Apply(change) || action.syncType == SyncType::Offline) continue;
        LogError("sync_exception=ACTION_FAILED, message=Failed to apply action, action was rejected: " +
                 EnumText(change.ServerActionType));
        return false;
    }
    return true;
}

bool ZoMutableSnapshot::WouldBeEmptied(const std::vector<SyncAction>& changes) const {
    std::set<std::string_view> changed;
    for (auto change = changes.rbegin(); change != changes.rend(); ++change)  // the last of a file counts
        if (changed.insert(change->FileId).second && change->HasData()) return false;
    bool hadData = false;
    for (const auto& file : m_fileData) {
        if (file.value.IsEmpty()) continue;
        if (!changed.contains(file.key)) return false;
        hadData = true;
    }
    for (const auto& file : m_fileDataBin)
        if (!changed.contains(file.key)) return false;
    return hadData || !m_fileDataBin.IsEmpty();
}

bool ZoMutableSnapshot::Apply(SyncAction& change) {
    const std::string& id = change.FileId;
    if (change.ServerActionType == SyncCommandType::clear_file) {
        if (!m_fileDataBin.Remove(id)) m_fileData.Set(id, {});
        return true;
    }
    if (change.Bytes) {
        m_fileDataBin.Set(id, *change.Bytes);
        return true;
    }
    if (change.ServerActionType == SyncCommandType::patch) {
        ZoSyncObject file = GetFile(id);
        file.ApplyPatch(change.Tree);
        change.Tree = std::move(file);
        change.ServerActionType = SyncCommandType::save;
    }
    if (ZoSyncManager::WouldLose(id, change.Tree)) {
        LogError("Detected a save action that would clear a protected file: " + id);
        PlayCalls::Get().SendSaveEvent("ploss_apply");
        return false;
    }
    // Freeing a camp takes milliseconds: a worker does it.
    ZoSyncObject& file = m_fileData.GetOrAdd(id);
    background::RunOnPool(new WorkOf([replaced = std::exchange(file, change.Tree)] {}));
    return true;
}
