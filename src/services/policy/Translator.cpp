#include "services/policy/Translator.h"

#include "engine/core/Static.h"
#include "engine/text/Localization.h"
#include "foundation/logging/ZoLogger.h"

namespace {
const char* CodeOf(SupportedLanguage language) {
    switch (language) {
        case SupportedLanguage::DE: return "de";
        case SupportedLanguage::ES: return "es";
        case SupportedLanguage::FR: return "fr";
        case SupportedLanguage::IT: return "it";
        case SupportedLanguage::CH: return "zh-CN";
        case SupportedLanguage::JP: return "ja";
        case SupportedLanguage::KR: return "ko";
        case SupportedLanguage::RU: return "ru";
        default: return "en";
    }
}
}  // namespace

Translator& Translator::Instance() {
    return Static<Translator>();
}

void Translator::SwitchTranslation(SupportedLanguage language) {
    if (std::exchange(Instance().m_language, language) == language) return;
    ZoLogger::GetLogWriter("Translator").Debug("Switching to language: " + EnumText(language));
}

void Translator::SwitchTranslationViaSystemLanguage(SystemLanguage language) {
    bool isSpoken = false;
    for (const EnumInfo::Value& spoken : EnumInfoOf(SupportedLanguage()).Values())
        isSpoken |= spoken.value == int(language);
    SwitchTranslation(isSpoken ? SupportedLanguage(language) : SupportedLanguage::EN);
}

std::string Translator::GetPhrase(std::string_view key) const {
    std::string phrase = Localization::Get("Policy/" + std::string(key), CodeOf(m_language));
    return phrase.empty() ? "{" + std::string(key) + "}" : phrase;
}
