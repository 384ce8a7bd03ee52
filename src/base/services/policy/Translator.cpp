#include "services/policy/Translator.h"

#include <set>

#include "engine/core/JsonCodec.h"
#include "engine/core/Static.h"
#include "engine/drawing/Fonts.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "foundation/logging/ZoLogger.h"
#include "services/policy/GDPRRecords.h"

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
LogWriter Logger() {
    return ZoLogger::GetLogWriter("Translator");
}
}  // namespace

Translator& Translator::Instance() {
    return Static<Translator>();
}

void Translator::SwitchTranslation(SupportedLanguage language) {
    if (std::exchange(Instance().m_language, language) == language) return;
    Instance().m_newer.Clear();
    Logger().Debug("Switching to language: " + EnumText(language));
}

void Translator::SwitchTranslationViaSystemLanguage(SystemLanguage language) {
    bool isSpoken = false;
    for (const EnumInfo::Value& spoken : EnumInfoOf(SupportedLanguage()).Values())
        isSpoken |= spoken.value == int(language);
    SwitchTranslation(isSpoken ? SupportedLanguage(language) : SupportedLanguage::EN);
}
void Translator::SwitchTranslationViaSystemLanguageString(std::string_view name) {
    if (auto language = ParseEnum<SystemLanguage>(name)) SwitchTranslationViaSystemLanguage(*language);
}

// ---- Phrases ----

std::string Translator::Find(std::string_view key) const {
    if (const std::string* newer = m_newer.Find(key)) return *newer;
    std::string code = CodeOf(m_language), own = Localization::LanguageCode();
    // The game supports some languages that the policy's service doesn't know.
    static const std::set<std::string> unknown{"pt", "nl", "sv", "zh-TW", "th"};
    if (m_language == SupportedLanguage::EN && unknown.contains(own)) code = own;
    return Localization::Get("Policy/" + std::string(key), code);
}

std::string Translator::GetPhrase(std::string_view key) const {
    return GetPhrase(key, {});
}
std::string Translator::GetPhrase(std::string_view key, const std::vector<std::string>& arguments) const {
    std::string phrase = Find(key);
    if (!phrase.empty()) {
        if (arguments.empty()) return phrase;
        std::vector<FormatValue> values(arguments.begin(), arguments.end());
        return FormatValues(phrase, values.data(), int(values.size()));
    }
    phrase = "{" + std::string(key);
    if (!arguments.empty()) phrase += " with ARGS ";
    for (size_t i = 0; i < arguments.size(); ++i) phrase += (i ? ", " : " ") + arguments[i];
    return phrase + "}";
}

void Translator::SetTranslationsFromJSON(const std::string& text) {
    auto answer = FromJsonText<GetLanguageContentRESTResponse>(text);
    if (!answer) return Logger().Warning("The new phrases can't be read: " + text);
    Map<std::string, std::string> phrases = answer->LanguageTextDict();
    SwitchTranslationViaSystemLanguageString(phrases.Get("language", answer->Language));
    phrases.Remove("language");
    for (const auto& [key, phrase] : phrases)
        if (Find(key).empty())
            Logger().Warning("Key is not exists in translation: " + key);
        else
            m_newer.Set(key, phrase);
}

// ---- Letters ----

char32_t Translator::Letter() const {
    switch (m_language) {
        case SupportedLanguage::CH: return U'\u4e2d';
        case SupportedLanguage::JP: return U'\u3042';
        case SupportedLanguage::KR: return U'\ud55c';
        case SupportedLanguage::RU: return U'\u0416';
        default: return 0;
    }
}
int Translator::GetCustomFontAsset() const {
    Fonts::Han han = m_language == SupportedLanguage::JP   ? Fonts::Han::Japanese
                     : m_language == SupportedLanguage::KR ? Fonts::Han::Korean
                                                           : Fonts::Han::Simplified;
    return Fonts::Get().Choose(NeedsCustomFont() ? Letter() : U'A', false, han, -1);
}
