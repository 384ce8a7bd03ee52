#pragma once
#include <string>
#include <string_view>
#include <vector>

/// The languages of the game, and the player's choice among them.
struct LanguageManager {
    /// What a drop-down shows before the player picks; choosing it changes nothing.
    static constexpr std::string_view k_defaultLanguageShownInDropdown = "...";

    struct Language {
        std::string_view name, code;
    };
    /// By the name that players read, in the order in which they are offered.
    static constexpr Language LocalizedLanguageNameToCode[] = {
        {"English", "en"}, {"Deutsch", "de"}, {"Русский", "ru"},  {"Português", "pt"},   {"Français", "fr"},
        {"Dutch", "nl"},   {"Swedish", "sv"}, {"中文", "zh-CN"},  {"繁体中文", "zh-TW"}, {"日本語", "ja"},
        {"Español", "es"}, {"한국어", "ko"},  {"Italiano", "it"}, {"ภาษาไทย", "th"},
    };

    /// Those whose texts may have rich forms; none has yet.
    static std::vector<std::string>& LanguageCodesThatSupportRichText();
    static bool LanguageSupportsRichText(std::string_view code);
    static bool CurrentLanguageSupportsRichText() { return LanguageSupportsRichText(CurrentLangaugeCode()); }

    /// Its place above, by its name; -1 for one that is not offered.
    static int GetLanguageIndex(std::string_view name);
    static int EnglishIndex();  // -1 until the next has run
    static void TrySetEnglishIndex();

    static void Initialize();
    static std::string CurrentLangaugeCode();
    static bool CurrentLanguageIsEnglish() { return CurrentLangaugeCode() == "en"; }
    /// The code itself for one that is not offered.
    static std::string GetCurrentLanguageName();
    /// Everything on the screen changes at once, then the listeners hear of it.
    static void PlayerSelectedNewLanguage(std::string chosenLanguageWithLocalizedName);
    /// After new translations: what stands on the screen is shown afresh.
    static void RefreshTexts();

    /// The name under which registries keep what a term names, in whatever language.
    static std::string GetEnglish(std::string_view key) { return std::string(key) + "(getvalue)"; }
};
