#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/JsonCodec.h"
#include "engine/core/Task.h"

/// What the game ships with, by name. The kind is the ending of the resource's file in the package. A missing
/// one, or one of another kind, gives none and no error; a damaged one is logged in one line and gives none
/// too.
struct Resources {
    static constexpr std::string_view k_text = ".txt", k_bytes = ".bytes", k_settings = ".json",
                                      k_picture = ".png", k_template = ".node", k_scene = ".scene";

    static bool Exists(std::string_view name, std::string_view kind);
    static std::optional<std::string> Load(std::string_view name, std::string_view kind);
    static Task<std::optional<std::string>> LoadAsync(std::string name, std::string_view kind);
    /// None is a value without members.
    static Json LoadJson(std::string_view name, std::string_view kind = k_settings);
    /// A settings asset, read afresh at each call.
    template <class T>
    static std::optional<T> LoadSettings(std::string_view name) {
        T value{};
        return ReadSettings(name, TypeOf<T>(), &value) ? std::optional<T>(std::move(value)) : std::nullopt;
    }
    /// Where the resource's file lies; empty for a name that leads out of the package.
    static std::string PathOf(std::string_view name, std::string_view kind);

private:
    static bool ReadSettings(std::string_view name, const TypeInfo& type, void* value);
};
