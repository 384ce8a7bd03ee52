#include "save/store/ZoLocalSaveManager.h"

#include <cstring>

#include "core/app/Faults.h"
#include "core/game/PlayCalls.h"
#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "save/store/ZoFileHandler.h"
#include "save/store/ZoSaveDirectory.h"

namespace {
constexpr const char *EXTENSION = "txt", *SUFFIX_TEMP = "_TEMP", *k_backup = "_BACKUP",
                     *k_damaged = ".txt.damaged";

std::string WithoutTemp(std::string name) {
    for (size_t at; (at = name.find(SUFFIX_TEMP)) != name.npos;) name.erase(at, std::strlen(SUFFIX_TEMP));
    return name;
}
List<std::string> FilesIn(const std::string& folder) {
    List<std::string> files;
    for (const std::string& name : Files::List(folder))
        if (ZoFileUtilities::HasExtension(name, EXTENSION)) files.Add(Files::Join(folder, name));
    return files;
}
}  // namespace

std::string ZoLocalSaveManager::GetSavePath() const {
    return ZoSaveDirectory::GetFullPath(m_saveDirectory);
}
std::string ZoLocalSaveManager::GetFilePath(const std::string& fileId) const {
    return Files::Join(GetSavePath(), ZoFileUtilities::AddExtension(fileId, EXTENSION));
}
std::string ZoLocalSaveManager::GetTempPath(const std::string& fileId) const {
    return GetFilePath(fileId + SUFFIX_TEMP);
}

bool ZoLocalSaveManager::SaveBinaryData(std::string_view bytes, const std::string& fileId) {
    std::string file = GetFilePath(fileId), temp = GetTempPath(fileId);
    if (!Files::IsFolder(GetSavePath())) {
        LogInfo("[Local Save] Creating save folder.");
        if (!ZoFileHandler::MakeFolder(GetSavePath())) return false;
    }
    const bool isNew = !HasBinaryFile(fileId);
    if (isNew) LogInfo("[Local Save] There is no save file or temp. Saving directly.");
    // The temporary file of a crash becomes the record first, to survive until the new one is complete.
    if (!isNew && !Files::Exists(file) && !ZoFileHandler::Move(temp, file))
        LogError("[Local Save] Move operation failed for " + fileId + ".");
    if (!ZoFileHandler::Write(file, bytes)) {
        LogError("[Local Save] Save operation failed for " + fileId + ".");
        return false;
    }
    if (Files::Exists(temp)) ZoFileHandler::Delete(temp);
    return true;
}

std::optional<std::string> ZoLocalSaveManager::LoadBinaryData(const std::string& fileId) {
    std::string file = GetFilePath(fileId), temp = GetTempPath(fileId);
    if (Files::Exists(file))
        if (auto bytes = ZoFileHandler::Read(file)) return bytes;
    if (!Files::Exists(temp)) return {};
    std::optional<std::string> bytes = ZoFileHandler::Read(temp);
    if (Files::Exists(file) || !ZoFileHandler::Move(temp, file))
        LogError("[Local Save] Moving operation failed while loading for " + fileId + ".");
    return bytes;
}

bool ZoLocalSaveManager::HasBinaryFile(const std::string& fileId) const {
    return Files::Exists(GetFilePath(fileId)) || Files::Exists(GetTempPath(fileId));
}
void ZoLocalSaveManager::DeleteBinaryFile(const std::string& fileId) {
    LogInfo("[Local Save] Deleting " + fileId);
    for (const std::string& path : {GetFilePath(fileId), GetTempPath(fileId)})
        if (Files::Exists(path)) ZoFileHandler::Delete(path);
}
int ZoLocalSaveManager::GetBinaryFileCount() const {
    return FilesIn(GetSavePath()).Count();
}

List<std::string> ZoLocalSaveManager::SaveFiles() const {
    List<std::string> records, twins;
    for (const std::string& path : FilesIn(GetSavePath()))
        if (ZoFileUtilities::HasSuffix(path, SUFFIX_TEMP))
            twins.Add(path);
        else if (!ZoFileUtilities::HasSuffix(path, k_backup))
            records.Add(path);
    for (const std::string& twin : twins.Items()) {
        if (records.Contains(Files::Join(Files::FolderOf(twin), WithoutTemp(Files::NameOf(twin))))) continue;
        ReportFault("Found temp file without save file: " + ZoFileUtilities::GetFilename(twin));
        records.Add(twin);
    }
    return records;
}

Map<std::string, std::string> ZoLocalSaveManager::LoadAllBinaryData() const {
    Map<std::string, std::string> all;
    for (const std::string& path : SaveFiles())
        if (auto bytes = ZoFileHandler::Read(path))
            all.Set(WithoutTemp(ZoFileUtilities::GetFilename(path)), *bytes);
    return all;
}
List<std::string> ZoLocalSaveManager::LoadAllFilenames() const {
    List<std::string> names;
    for (const std::string& path : SaveFiles()) names.Add(WithoutTemp(ZoFileUtilities::GetFilename(path)));
    return names;
}
void ZoLocalSaveManager::DeleteAllBinaryFiles() {
    LogWarning("[Local Save] Deleting all saves.");
    for (const std::string& path : FilesIn(GetSavePath())) ZoFileHandler::Delete(path);
    for (const std::string& name : Files::List(GetSavePath()))
        if (name.ends_with(k_damaged)) ZoFileHandler::Delete(Files::Join(GetSavePath(), name));
    PlayCalls::Get().SendSaveEvent("delete_binary");
}
bool ZoLocalSaveManager::DeleteFolder(bool recursive) const {
    if (m_saveDirectory.empty()) return false;
    LogInfo("[Local Save] Deleting save folder: " + GetSavePath());
    return (recursive || Files::List(GetSavePath()).empty()) && ZoFileHandler::Delete(GetSavePath());
}
void ZoLocalSaveManager::KeepDamaged(const std::string& fileId) const {
    ZoFileHandler::Copy(GetFilePath(fileId), Files::Join(GetSavePath(), fileId + k_damaged));
}
void ZoLocalSaveManager::BackupAllSaveFiles(const std::string& target) const {
    for (const std::string& path : FilesIn(GetSavePath())) {
        if (ZoFileUtilities::HasSuffix(path, SUFFIX_TEMP) || ZoFileUtilities::HasSuffix(path, k_backup))
            continue;
        std::string copy = Files::Join(target, Files::NameOf(path));
        if (Files::Exists(copy)) throw InvalidOperation("there is already a copy: " + copy);
        Files::Copy(path, copy);
    }
}
