#include "save/engine/SaveFileKind.h"

#include "engine/core/Map.h"

namespace {
struct Named {
    std::string name;
    SaveFileKind kind;
};
Map<std::string, Named>& Kinds() {
    static auto* kinds = new Map<std::string, Named>;
    return *kinds;
}
const Named* Find(std::string_view fileId) {
    if (const Named* own = Kinds().Find(fileId)) return own;
    for (const auto& each : Kinds())
        if (each.key.starts_with('*') && fileId.ends_with(std::string_view(each.key).substr(1)))
            return &each.value;
    return fileId.starts_with('_') ? nullptr : Kinds().Find("");
}
}  // namespace

void SaveFileKind::Add(std::string_view fileId, std::string name, SaveFileKind kind) {
    const Named* other = Kinds().Find(fileId);
    if (other && other->name != name)
        throw InvalidOperation("the file " + std::string(fileId) + " can't be both " + other->name + " and " +
                               name);
    Kinds().Set(std::string(fileId), {std::move(name), kind});
}
const SaveFileKind& SaveFileKind::Of(std::string_view fileId) {
    const Named* found = Find(fileId);
    if (!found)
        throw InvalidOperation("[ZoSyncManager] Detected unsupported save data: " + std::string(fileId));
    return found->kind;
}
bool SaveFileKind::IsKnown(std::string_view fileId) {
    return Find(fileId);
}
std::string SaveFileKind::NameOf(std::string_view fileId) {
    const Named* found = Find(fileId);
    return found ? found->name : "空";
}
