#include "save/store/ZoSaveDirectory.h"

#include "core/services/ZoServices.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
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
std::string ZoSaveDirectory::GetFullPath(const std::string& folder) {
    return folder.empty() ? root() : Files::Join(root(), folder);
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
