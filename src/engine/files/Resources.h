#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/JsonCodec.h"
#include "engine/core/Task.h"

/// The files shipped with the game, by name. The kind is the file's extension in the package. A
/// missing resource, or one of another kind, gives none without an error; a damaged one also gives
/// none, and logs one line.
struct Resources {
    static constexpr std::string_view k_text = ".txt", k_bytes = ".bytes", k_settings = ".json",
                                      k_picture = ".png", k_template = ".node", k_scene = ".scene";

    static bool Exists(std::string_view name, std::string_view kind);
    static std::optional<std::string> Load(std::string_view name, std::string_view kind);
    static Task<std::optional<std::string>> LoadAsync(std::string name, std::string_view kind);
    /// None is returned as a value without members.
    static Json LoadJson(std::string_view name, std::string_view kind = k_settings);
    /// A settings asset, read again on each call.
    template <class T>
    static std::optional<T> LoadSettings(std::string_view name) {
        T value{};
        return ReadSettings(name, TypeOf<T>(), &value) ? std::optional<T>(std::move(value)) : std::nullopt;
    }
    /// The path of the resource's file; empty if the name leads out of the package.
    static std::string PathOf(std::string_view name, std::string_view kind);

private:
    static bool ReadSettings(std::string_view name, const TypeInfo& type, void* value);
};
