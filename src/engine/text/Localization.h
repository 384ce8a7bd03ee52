#pragma once
#include <string>
#include <string_view>

/// The texts that players read, by term ("Script/Button_Okay") and language. Terms come from the package, one
/// file of comma-separated text a category: "terms/Script.csv".
struct Localization {
    /// Loads the terms and the player's language; at the first start that is the device's, if the game speaks
    /// it, else English. Once done, it does nothing.
    static void Initialize();

    /// The term in the present language, else in English; empty for an unknown one. Case counts.
    static std::string Get(std::string_view term);
    /// In the language of that code, or else in English.
    static std::string Get(std::string_view term, std::string_view code);

    /// "en", "zh-CN" and so on. Kept between runs.
    static std::string LanguageCode();
    static void SetLanguageCode(std::string_view code);
    /// The next start takes the device's again.
    static void ForgetLanguage();
    /// As the preferences have it now.
    static void ReadLanguage();

    /// Adds a category's texts to those that are there, or replaces them. The first line names the columns:
    /// the term's name, then language codes; other columns are passed over, and an empty cell changes
    /// nothing.
    static void Import(std::string_view category, std::string_view csv);
};
