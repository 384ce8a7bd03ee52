#include "core/app/LanguageExtensions.h"

std::string LanguageExtensions::GetName(Language language) {
    switch (language) {
        case Language::DE: return "Deutsch";
        case Language::ES: return "Español";
        case Language::FR: return "Français";
        case Language::IT: return "Italiano";
        case Language::PT_BR: return "Português (BR)";
        case Language::RU: return "русский язык";
        case Language::TR: return "Türkçe";
        default: return "English";
    }
}

Language LanguageExtensions::ToLanguage(SystemLanguage language) {
    switch (language) {
        case SystemLanguage::French: return Language::FR;
        case SystemLanguage::German: return Language::DE;
        case SystemLanguage::Portuguese: return Language::PT_BR;
        case SystemLanguage::Russian: return Language::RU;
        default: return Language::EN;
    }
}
