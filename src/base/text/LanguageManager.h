#pragma once
#include <string>
#include <string_view>
#include <vector>

/// The languages of the game, and the player's choice among them.
struct LanguageManager {
    /// Shown by a drop-down before the player picks a language; choosing it changes nothing.
    static constexpr std::string_view k_defaultLanguageShownInDropdown = "...";

    struct Language {
        std::string_view name, code;
    };
    /// By the name that players read, in the order of the drop-down.
    static constexpr Language LocalizedLanguageNameToCode[] = {
        {"English", "en"}, {"Deutsch", "de"}, {"Русский", "ru"},  {"Português", "pt"},   {"Français", "fr"},
        {"Dutch", "nl"},   {"Swedish", "sv"}, {"中文", "zh-CN"},  {"繁体中文", "zh-TW"}, {"日本語", "ja"},
        {"Español", "es"}, {"한국어", "ko"},  {"Italiano", "it"}, {"ภาษาไทย", "th"},
    };

    /// Languages whose texts may have rich forms; none has any yet.
    static std::vector<std::string>& LanguageCodesThatSupportRichText();
    static bool LanguageSupportsRichText(std::string_view code);
    static bool CurrentLanguageSupportsRichText() { return LanguageSupportsRichText(CurrentLangaugeCode()); }

    /// Its index in the list above, by its name; -1 if it isn't offered.
    static int GetLanguageIndex(std::string_view name);
    static int EnglishIndex();  // -1 until the next function has run
    static void TrySetEnglishIndex();

    static void Initialize();
    static std::string CurrentLangaugeCode();
    static bool CurrentLanguageIsEnglish() { return CurrentLangaugeCode() == "en"; }
    /// Returns the code itself if the language isn't offered.
    static std::string GetCurrentLanguageName();
    /// Updates everything on the screen at once, then notifies the listeners.
    static void PlayerSelectedNewLanguage(std::string chosenLanguageWithLocalizedName);
    /// Shows the texts on the screen again after new translations.
    static void RefreshTexts();

    /// The name under which registries keep what a term names, in any language.
    static std::string GetEnglish(std::string_view key) { return std::string(key) + "(getvalue)"; }
};
