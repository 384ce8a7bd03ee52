#include "text/LanguageManager.h"

#include <algorithm>

#include "core/app/Faults.h"
#include "core/events/GameEvents.h"
#include "engine/core/Scene.h"
#include "engine/core/Static.h"
#include "engine/text/Localization.h"
#include "foundation/GlobalHelpers.h"
#include "text/IFollowsLanguage.h"

namespace {
struct State {
    std::vector<std::string> richCodes;
    int englishIndex = -1;
};
}  // namespace

std::vector<std::string>& LanguageManager::LanguageCodesThatSupportRichText() {
    return Static<State>().richCodes;
}
bool LanguageManager::LanguageSupportsRichText(std::string_view code) {
    return std::ranges::count(LanguageCodesThatSupportRichText(), code) > 0;
}

int LanguageManager::GetLanguageIndex(std::string_view name) {
    auto language = std::ranges::find(LocalizedLanguageNameToCode, name, &Language::name);
    return language == std::end(LocalizedLanguageNameToCode) ? -1
                                                             : int(language - LocalizedLanguageNameToCode);
}
int LanguageManager::EnglishIndex() {
    return Static<State>().englishIndex;
}
void LanguageManager::TrySetEnglishIndex() {
    Static<State>().englishIndex = GetLanguageIndex("English");
}

void LanguageManager::Initialize() {
    Localization::Initialize();
}

std::string LanguageManager::CurrentLangaugeCode() {
    return Localization::LanguageCode();
}

std::string LanguageManager::GetCurrentLanguageName() {
    std::string code = CurrentLangaugeCode();
    for (const Language& language : LocalizedLanguageNameToCode)
        if (language.code == code) return std::string(language.name);
    ReportFault(
        "Could not find current language in LocalizedLanguageNameToCode dictionary for language code: " +
        code);
    return code;
}

void LanguageManager::PlayerSelectedNewLanguage(std::string name) {
    if (name == k_defaultLanguageShownInDropdown) return;
    std::erase(name, '\r');
    auto language = std::ranges::find(LocalizedLanguageNameToCode, name, &Language::name);
    if (language == std::end(LocalizedLanguageNameToCode))
        return ReportFault("Player was able to choose language: " + name +
                           " but it isn't in the LocalizedLanguageNameToCode dictionary in LanguageManager.");
    if (language->code == CurrentLangaugeCode()) return;
    Localization::SetLanguageCode(language->code);
    RefreshTexts();
    GameEventChangeLanguage::Fire();
    GameEventSoldOutChanged::Fire();
    GlobalHelpers::LogMessage("Language changed to: " + name + " (" + std::string(language->code) + ")");
}

void LanguageManager::RefreshTexts() {
    for (Ref<IFollowsLanguage> part : FindComponents<IFollowsLanguage>(true)) {
        try {
            part->ShowLanguage();
        } catch (...) {
            ReportCaughtError("a part that follows the language");
        }
    }
}
