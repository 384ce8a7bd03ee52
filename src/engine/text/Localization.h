#pragma once
#include <string>
#include <string_view>

/// The texts that players read, by term ("Script/Button_Okay") and language. Terms come from the package,
/// with one comma-separated file per category: "terms/Script.csv".
struct Localization {
    /// Loads the terms and the player's language; at the first start, the device's if the game supports it,
    /// otherwise English. Later calls do nothing.
    static void Initialize();

    /// The term in the current language, or else in English; empty if it is unknown. Case-sensitive.
    static std::string Get(std::string_view term);
    /// In the language with that code, or else in English.
    static std::string Get(std::string_view term, std::string_view code);

    /// "en", "zh-CN" and so on. Kept between runs.
    static std::string LanguageCode();
    static void SetLanguageCode(std::string_view code);
    /// Makes the next start use the device's language again.
    static void ForgetLanguage();
    /// Reads it again from the preferences.
    static void ReadLanguage();

    /// Adds a category's texts, replacing existing ones. The first line names the columns:
    /// the term's name, then language codes; other columns are ignored, and empty cells change nothing.
    static void Import(std::string_view category, std::string_view csv);
};
