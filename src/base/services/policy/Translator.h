#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Map.h"
#include "engine/platform/Device.h"

/// The languages of the data policy, numbered as the device numbers them.
ENUM(SupportedLanguage, EN = 10, DE = 15, ES = 34, FR = 14, IT = 21, CH = 40, JP = 22, KR = 23, RU = 30)

/// What the data policy says by itself, in the device's language: the player may not have chosen one for the
/// game yet. Its phrases are the terms of the category "Policy".
class Translator {
public:
    /// English until somebody switches.
    static Translator& Instance();
    static void SwitchTranslation(SupportedLanguage language);
    /// English for a language that the data policy doesn't speak.
    static void SwitchTranslationViaSystemLanguage(SystemLanguage language);
    /// By the device's name for it, such as "German". Nothing for a name that the device hasn't.
    static void SwitchTranslationViaSystemLanguageString(std::string_view name);

    SupportedLanguage Language() const { return m_language; }
    /// The key in braces for one that there isn't.
    std::string GetPhrase(std::string_view key) const;
    /// With these in its placeholders, or behind the key in the braces.
    std::string GetPhrase(std::string_view key, const std::vector<std::string>& arguments) const;
    /// Newer phrases, as the data policy's server sends them. They hold until the language changes.
    void SetTranslationsFromJSON(const std::string& text);

    /// Whether its letters are others than those of English.
    bool NeedsCustomFont() const { return Letter() != 0; }
    /// The number of the font that has them; see `Fonts`.
    int GetCustomFontAsset() const;

private:
    char32_t Letter() const;
    std::string Find(std::string_view key) const;  // empty for one that there isn't

    SupportedLanguage m_language = SupportedLanguage::EN;
    Map<std::string, std::string> m_newer;
};
