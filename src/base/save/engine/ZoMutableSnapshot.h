#pragma once
#include "engine/core/Map.h"
#include "save/engine/ZoSyncAction.h"

/// Every save file as the game has it now: the trees, and the few files that are bytes.
class ZoMutableSnapshot {
public:
    /// Applies the changes in their order. One that would empty a protected file is refused: an Offline
    /// action goes on without it, any other ends there with false. Patches become the whole files that they
    /// made.
    bool ConsumeAction(ZoSyncAction& action);

    /// Whether there is something now, and nothing in any file after these changes.
    bool WouldBeEmptied(const std::vector<SyncAction>& changes) const;

    bool HasFile(std::string_view fileId) const { return m_fileData.Contains(fileId); }
    /// An empty tree for a missing file.
    ZoSyncObject GetFile(std::string_view fileId) const { return m_fileData.Get(fileId); }
    std::optional<std::string> GetFileBin(std::string_view fileId) const;
    std::vector<std::string> fileNames() const;

    const Map<std::string, ZoSyncObject>& GetFileData() const { return m_fileData; }
    const Map<std::string, std::string>& GetFileDataBin() const { return m_fileDataBin; }
    void Print() const;  // all trees as one, to the log

    int Count() const { return m_fileData.Count() + m_fileDataBin.Count(); }
    bool IsEmpty() const { return Count() == 0; }
    void Clear();

private:
    bool Apply(SyncAction& action);

    Map<std::string, ZoSyncObject> m_fileData;
    Map<std::string, std::string> m_fileDataBin;
};
