#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Map.h"
#include "engine/platform/Device.h"

/// The languages of the data policy, with the device's numbers.
ENUM(SupportedLanguage, EN = 10, DE = 15, ES = 34, FR = 14, IT = 21, CH = 40, JP = 22, KR = 23, RU = 30)

/// The data policy's own texts, in the device's language, as the player may not have chosen one for the game
/// yet. Its phrases are the terms of the category "Policy".
class Translator {
public:
    /// English until it is switched.
    static Translator& Instance();
    static void SwitchTranslation(SupportedLanguage language);
    /// Switches to English if the data policy lacks the language.
    static void SwitchTranslationViaSystemLanguage(SystemLanguage language);
    /// Takes the device's name for it, such as "German". An unknown name changes nothing.
    static void SwitchTranslationViaSystemLanguageString(std::string_view name);

    SupportedLanguage Language() const { return m_language; }
    /// Returns the key in braces if there is no such phrase.
    std::string GetPhrase(std::string_view key) const;
    /// Fills in the placeholders; without a phrase, the values follow the key inside the braces.
    std::string GetPhrase(std::string_view key, const std::vector<std::string>& arguments) const;
    /// Newer phrases from the data policy's server. They are used until the language changes.
    void SetTranslationsFromJSON(const std::string& text);

    /// Whether it needs other letters than English.
    bool NeedsCustomFont() const { return Letter() != 0; }
    /// The number of the font that has these letters; see `Fonts`.
    int GetCustomFontAsset() const;

private:
    char32_t Letter() const;
    std::string Find(std::string_view key) const;  // empty if there is no such phrase

    SupportedLanguage m_language = SupportedLanguage::EN;
    Map<std::string, std::string> m_newer;
};
