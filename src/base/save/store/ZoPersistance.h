#pragma once
#include "engine/core/JsonCodec.h"
#include "engine/core/Log.h"
#include "engine/files/Preferences.h"

/// Converts values to JSON text and back. A failure is logged and returns nothing.
struct ZoJson {
    template <class T>
    static std::string Serialize(const T& value) {
        try {
            return ToJson(value).Text();
        } catch (const std::exception&) {
            LogError("Exception while serializing data: " + CurrentErrorText());
            return {};
        }
    }
    template <class T>
    static T Deserialize(std::string_view text) {
        std::optional<T> value = FromJsonText<T>(text);
        if (!value) LogError("Exception while deserialing data: " + std::string(text.substr(0, 100)));
        return value.value_or(T());
    }
};

/// One value per key in the preferences.
struct ZoPersistance {
    /// A value that can't be written leaves the old one unchanged.
    template <class T>
    static void SetObject(std::string_view key, const T& value) {
        std::string text = ZoJson::Serialize(value);
        if (text.empty()) return;
        Preferences::SetText(key, text);
        Preferences::Save();
    }
    template <class T>
    static T GetObject(std::string_view key) {
        return Has(key) ? ZoJson::Deserialize<T>(Preferences::GetText(key)) : T();
    }
    static bool Has(std::string_view key) { return Preferences::Has(key); }
    static void Delete(std::string_view key) { Preferences::Delete(key); }
};
