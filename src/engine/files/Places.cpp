#include "engine/files/Places.h"

#include <sys/stat.h>

#include "engine/core/Errors.h"
#include "engine/files/Files.h"

namespace {
// Not one of the statics that a reset destroys: the folders belong to the process.
struct Folders {
    std::string package = "build/package", data, card;
    std::vector<std::string> overlays;
};
Folders& Get() {
    static auto* folders = new Folders;
    return *folders;
}
}  // namespace

const std::string& Places::Package() {
    return Get().package;
}
const std::vector<std::string>& Places::Overlays() {
    return Get().overlays;
}
void Places::AddOverlay(std::string folder) {
    Get().overlays.push_back(std::move(folder));
}
const std::string& Places::Data() {
    if (Get().data.empty()) throw InvalidOperation("the data folder is not set");
    return Get().data;
}
void Places::SetPackage(std::string folder) {
    Get().package = std::move(folder);
}
void Places::SetData(std::string folder) {
    if (!Files::Exists(folder)) {
        Files::MakeFolder(folder);
        chmod(folder.c_str(), 0700);
    }
    Get().data = std::move(folder);
}
const std::string& Places::Card() {
    return Get().card;
}
void Places::SetCard(std::string folder) {
    Get().card = std::move(folder);
}
