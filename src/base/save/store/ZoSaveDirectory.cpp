#include "save/store/ZoSaveDirectory.h"

#include "core/services/ZoServices.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/text/DateTime.h"
#include "save/store/IPersistencyService.h"

namespace {
IPersistencyService& Store() {
    return ZoServices::GetDB();
}
bool IsFullPath(std::string_view path) {
    return path.starts_with('/');
}
}  // namespace

std::string ZoSaveDirectory::root() {
    return Places::Data();
}
std::string ZoSaveDirectory::current() {
    return Store().GetString(SAVE_CURRENT_FOLDER_KEY);
}
std::string ZoSaveDirectory::previous() {
    return Store().GetString(SAVE_PREVIOUS_FOLDER_KEY);
}
std::string ZoSaveDirectory::GetFullPath(const std::string& folder) {
    return folder.empty() ? root() : Files::Join(root(), folder);
}

void ZoSaveDirectory::Change(const std::string& newFolder) {
    std::string name = IsFullPath(newFolder) ? ExtractSaveDirectoryNameFromFullPath(newFolder) : newFolder;
    Store().SetString(SAVE_PREVIOUS_FOLDER_KEY, GetFullPath(current()));
    Store().SetString(SAVE_CURRENT_FOLDER_KEY, name);
    Store().PersistData();
}
void ZoSaveDirectory::DeletePrevious() {
    Store().SetString(SAVE_PREVIOUS_FOLDER_KEY, "", true);
}
void ZoSaveDirectory::Clear() {
    Store().Remove(SAVE_CURRENT_FOLDER_KEY);
    Store().Remove(SAVE_PREVIOUS_FOLDER_KEY);
    Store().PersistData();
}

std::string ZoSaveDirectory::GetNewName() {
    constexpr int64_t k_secondsFrom1601To1970 = 11'644'473'600;
    return "save_" + std::to_string(
                         (DateTime::UtcNow().ToUnixMilliseconds() + k_secondsFrom1601To1970 * 1000) * 10'000);
}

std::string ZoSaveDirectory::ExtractSaveDirectoryNameFromFullPath(std::string_view fullPath) {
    while (fullPath.size() > 1 && fullPath.ends_with('/')) fullPath.remove_suffix(1);
    return Files::NameOf(fullPath);
}

void ZoSaveDirectory::FixPersistedSaveDirectoryFullPaths() {
    for (const char* key : {SAVE_CURRENT_FOLDER_KEY, SAVE_PREVIOUS_FOLDER_KEY})
        if (std::string kept = Store().GetString(key); IsFullPath(kept))
            Store().SetString(key, ExtractSaveDirectoryNameFromFullPath(kept), true);
}
