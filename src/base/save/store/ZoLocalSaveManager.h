#pragma once
#include <optional>
#include <string>

#include "engine/core/List.h"
#include "engine/core/Map.h"

/// Keeps each save file as a file of its own: when the database can't be used, and as older versions left
/// them. A file that is written anew has a "_TEMP" twin until it is whole; after a crash the twin may be all
/// there is.
class ZoLocalSaveManager {
public:
    /// The folder's name below the player's data; empty for that itself.
    explicit ZoLocalSaveManager(std::string saveDirectory) : m_saveDirectory(std::move(saveDirectory)) {}

    std::string GetSavePath() const;
    std::string GetFilePath(const std::string& fileId) const;
    std::string GetTempPath(const std::string& fileId) const;

    bool SaveBinaryData(std::string_view bytes, const std::string& fileId);
    std::optional<std::string> LoadBinaryData(const std::string& fileId);
    bool HasBinaryFile(const std::string& fileId) const;
    void DeleteBinaryFile(const std::string& fileId);
    int GetBinaryFileCount() const;  // with twins and backups
    /// All that can be read, by file id. A twin counts where its file is missing.
    Map<std::string, std::string> LoadAllBinaryData() const;
    List<std::string> LoadAllFilenames() const;
    void DeleteAllBinaryFiles();
    /// With all that is in it, on request; else only an empty one. Never the player's data folder itself.
    bool DeleteFolder(bool recursive) const;
    /// Copies a file that can't be read to one beside it, which outlives the next save.
    void KeepDamaged(const std::string& fileId) const;
    /// Copies them to a folder; throws for one that is there already.
    void BackupAllSaveFiles(const std::string& target) const;

private:
    List<std::string> SaveFiles() const;  // whole paths, records first, then twins without one

    std::string m_saveDirectory;
};
