#pragma once
#include <set>
#include <string>
#include <vector>

#include "engine/core/Shared.h"
#include "engine/core/Task.h"

/// Copies the build's data files once into their own folder below the player's data, and finds them there.
class FileUtils : public Object {
public:
    static Shared<FileUtils> Instance();

    static std::string DataPath();
    /// "/Ver12", for this build or another.
    std::string GetVersionFolderName() const { return GetVersionFolderName(m_version); }
    static std::string GetVersionFolderName(int version) { return "/Ver" + std::to_string(version); }
    void RegisterPath(const std::string& fileName) { m_paths.insert(fileName); }
    /// The file's path, or an empty text. Files in the version's "update" folder come first.
    std::string GetFilePath(const std::string& fileName) const;
    /// Copies the registered files unless this build has already done so. After a failure the
    /// next start tries again.
    Task<> TrySave2DataPath();
    /// Whether each copy still matches the package.
    bool AreCopiesSound() const;
    /// For copies that turn out to be damaged: deletes them and their updates. The next `TrySave2DataPath`
    /// makes new ones.
    void DropCopies();

    /// Sets the build's numbers, from its settings.
    void SetVersion(int hardVersionCode, int buildTime);

private:
    int m_version = 0, m_buildTime = 0;
    std::set<std::string> m_paths;
};
