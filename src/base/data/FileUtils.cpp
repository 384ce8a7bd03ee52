#include "data/FileUtils.h"

#include <algorithm>

#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "engine/core/Waits.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"

Shared<FileUtils> FileUtils::Instance() {
    struct Statics {
        Shared<FileUtils> instance = Make<FileUtils>();
    };
    return Static<Statics>().instance;
}

std::string FileUtils::DataPath() {
    return Places::Data() + "/fen";
}

void FileUtils::SetVersion(int hardVersionCode, int buildTime) {
    m_version = hardVersionCode;
    m_buildTime = buildTime;
}

std::string FileUtils::GetFilePath(const std::string& fileName) const {
    std::string version = DataPath() + GetVersionFolderName();
    // Without room on the disk for copies, players still get to their save: the package's own files will do.
    for (const std::string& folder : {version + "/update", version, Places::Package()})
        if (std::string path = folder + "/" + fileName; Files::Exists(path)) return path;
    return {};
}

bool FileUtils::AreCopiesSound() const {
    return std::ranges::all_of(m_paths, [&](const std::string& name) {
        auto copy = Files::TryRead(DataPath() + GetVersionFolderName() + "/" + name);
        return !copy || copy == Files::TryRead(Files::Join(Places::Package(), name));
    });
}

void FileUtils::DropCopies() {
    Files::Delete(DataPath() + GetVersionFolderName());
}

Task<> FileUtils::TrySave2DataPath() {
    const std::string versionsFile = DataPath() + "/vers", folder = DataPath() + GetVersionFolderName();
    const std::string buildTime = std::to_string(m_buildTime);
    Json versions = Json::MakeArray();
    if (auto text = Files::TryRead(versionsFile)) {
        try {
            versions = Json::Parse(*text);
        } catch (const FormatError&) {  // everything is copied again then
        }
    }
    bool isKnown = false;
    for (const Json& version : versions.Items()) isKnown |= version.AsInt() == m_version;
    if (isKnown && Files::TryRead(folder + "/BuildTime") == buildTime) co_return;

    std::string failure, source;
    try {
        Files::MakeFolder(folder);
        for (const std::string& name : std::set(m_paths)) {
            source = Files::Join(Places::Package(), name);
            std::string bytes = co_await Files::ReadAsync(source);
            std::string target = folder + "/" + name;
            Files::MakeFolder(Files::FolderOf(target));
            // Must be on disk before the marks below say so, in case of a power cut.
            co_await Files::ReplaceAsync(target, std::move(bytes));
        }
        for (const Json& version : versions.Items())
            if (version.AsInt() != m_version)
                Files::Delete(DataPath() + GetVersionFolderName(int(version.AsInt())));
        Files::Replace(folder + "/BuildTime", buildTime);
        Files::Replace(versionsFile, Json::MakeArray({m_version}).Text());
    } catch (const Error& error) {
        failure = error.what();
    }
    if (failure.empty()) co_return;
    LogError("加载文件失败:" + failure);
    LogError("urlPath:" + source + " " + failure);
}
