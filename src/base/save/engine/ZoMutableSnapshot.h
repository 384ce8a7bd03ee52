#pragma once
#include "engine/core/Map.h"
#include "save/engine/ZoSyncAction.h"

/// Every save file in the game's current state: the trees, and the few binary files.
class ZoMutableSnapshot {
public:
    /// Applies the changes in order. A change that would empty a protected file is refused: an Offline
    /// action continues without it, any other ends there and returns false. Patches are turned into the
    /// complete files that result.
    bool ConsumeAction(ZoSyncAction& action);

    /// Whether there is data now, and these changes would leave none.
    bool WouldBeEmptied(const std::vector<SyncAction>& changes) const;

    bool HasFile(std::string_view fileId) const { return m_fileData.Contains(fileId); }
    /// An empty tree if there is no such file.
    ZoSyncObject GetFile(std::string_view fileId) const { return m_fileData.Get(fileId); }
    std::optional<std::string> GetFileBin(std::string_view fileId) const;
    std::vector<std::string> fileNames() const;

    const Map<std::string, ZoSyncObject>& GetFileData() const { return m_fileData; }
    const Map<std::string, std::string>& GetFileDataBin() const { return m_fileDataBin; }
    void Print() const;  // logs all trees as one

    int Count() const { return m_fileData.Count() + m_fileDataBin.Count(); }
    bool IsEmpty() const { return Count() == 0; }
    void Clear();

private:
    bool Apply(SyncAction& action);

    Map<std::string, ZoSyncObject> m_fileData;
    Map<std::string, std::string> m_fileDataBin;
};
