#pragma once
#include <string>
#include <string_view>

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

    SupportedLanguage Language() const { return m_language; }
    /// The key in braces for one that there isn't.
    std::string GetPhrase(std::string_view key) const;

private:
    SupportedLanguage m_language = SupportedLanguage::EN;
};
