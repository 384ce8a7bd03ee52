#include "engine/files/Resources.h"

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"

std::string Resources::PathOf(std::string_view name, std::string_view kind) {
    std::string inside = "/" + std::string(name) + "/";
    bool leavesPackage = name.empty() || name.starts_with('/') || inside.find("/../") != inside.npos ||
                         name.find('\0') != name.npos;
    if (leavesPackage) return {};
    std::string file = std::string(name) + std::string(kind);
    for (const std::string& folder : Places::Overlays())
        if (Files::Exists(Files::Join(folder, file))) return Files::Join(folder, file);
    return Files::Join(Places::Package(), file);
}

bool Resources::Exists(std::string_view name, std::string_view kind) {
    std::string path = PathOf(name, kind);
    return !path.empty() && Files::Exists(path);
}

std::optional<std::string> Resources::Load(std::string_view name, std::string_view kind) {
    std::string path = PathOf(name, kind);
    return path.empty() ? std::nullopt : Files::TryRead(path);
}

Task<std::optional<std::string>> Resources::LoadAsync(std::string name, std::string_view kind) {
    return RunOnWorker([name, kind = std::string(kind)] { return Load(name, kind); });
}

Json Resources::LoadJson(std::string_view name, std::string_view kind) {
    auto text = Load(name, kind);
    if (!text) return {};
    try {
        return Json::Parse(*text);
    } catch (const FormatError& error) {
        LogError(PathOf(name, kind) + ", " + error.what());
        return {};
    }
}

bool Resources::ReadSettings(std::string_view name, const TypeInfo& type, void* value) {
    Json json = LoadJson(name);
    if (!json.IsObject()) return false;
    JsonReader reader;
    reader.reportUnknown = true;
    reader.Read(json, type, value);
    for (const std::string& problem : reader.problems) LogError(PathOf(name, k_settings) + ": " + problem);
    return true;
}
