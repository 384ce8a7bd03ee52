#include "save/store/ZoFileHandler.h"

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/files/Files.h"

namespace {
template <class F>
bool Try(F step) {
    try {
        step();
        return true;
    } catch (const std::exception&) {
        LogError(CurrentErrorText());
        return false;
    }
}
}  // namespace

bool ZoFileHandler::Write(const std::string& path, std::string_view bytes) {
    return Try([&] { Files::Replace(path, bytes); });
}
std::optional<std::string> ZoFileHandler::Read(const std::string& path) {
    std::optional<std::string> bytes;
    Try([&] { bytes = Files::Read(path); });
    return bytes;
}
bool ZoFileHandler::Delete(const std::string& path) {
    return Try([&] { Files::Delete(path); });
}
bool ZoFileHandler::Move(const std::string& from, const std::string& to) {
    return Try([&] { Files::Move(from, to); });
}
bool ZoFileHandler::Copy(const std::string& from, const std::string& to) {
    return Try([&] { Files::Copy(from, to); });
}
bool ZoFileHandler::MakeFolder(const std::string& path) {
    return Try([&] { Files::MakeFolder(path); });
}

std::string ZoFileUtilities::GetFilename(std::string_view path) {
    std::string name = Files::NameOf(path);
    return name.substr(0, name.rfind('.'));
}
std::string ZoFileUtilities::AddExtension(std::string_view path, std::string_view extension) {
    return std::string(path) + "." + std::string(extension);
}
bool ZoFileUtilities::HasExtension(std::string_view path, std::string_view extension) {
    std::string name = Files::NameOf(path);
    size_t dot = name.rfind('.');
    if (dot == name.npos) return false;
    return LowerCase(name.substr(dot + 1)) == extension;
}
bool ZoFileUtilities::HasSuffix(std::string_view path, std::string_view suffix) {
    return GetFilename(path).ends_with(suffix);
}
