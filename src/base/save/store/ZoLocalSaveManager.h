#pragma once
#include <optional>
#include <string>

#include "engine/core/List.h"
#include "engine/core/Map.h"

/// Keeps each save file as a separate file: if the database can't be used, and as older versions left
/// them. While those wrote a file, it had a "_TEMP" twin until it was complete; after a crash the twin
/// may be the only one left.
class ZoLocalSaveManager {
public:
    /// The folder's name below the player's data; empty for the data folder itself.
    explicit ZoLocalSaveManager(std::string saveDirectory) : m_saveDirectory(std::move(saveDirectory)) {}

    std::string GetSavePath() const;
    std::string GetFilePath(const std::string& fileId) const;
    std::string GetTempPath(const std::string& fileId) const;

    bool SaveBinaryData(std::string_view bytes, const std::string& fileId);
    std::optional<std::string> LoadBinaryData(const std::string& fileId);
    bool HasBinaryFile(const std::string& fileId) const;
    void DeleteBinaryFile(const std::string& fileId);
    int GetBinaryFileCount() const;  // includes twins and backups
    /// All readable data, by file id. A twin is used if its file is missing.
    Map<std::string, std::string> LoadAllBinaryData() const;
    List<std::string> LoadAllFilenames() const;
    void DeleteAllBinaryFiles();
    /// Deletes its contents, too, on request; otherwise only an empty folder. Never the player's data folder.
    bool DeleteFolder(bool recursive) const;
    /// Copies a file that can't be read to one next to it, which outlives the next save.
    void KeepDamaged(const std::string& fileId) const;
    /// Copies the files to a folder; throws if one of them is already there.
    void BackupAllSaveFiles(const std::string& target) const;

private:
    List<std::string> SaveFiles() const;  // full paths: records first, then twins without a record

    std::string m_saveDirectory;
};
