#include "text/Register.h"

#include "engine/script/Console.h"
#include "engine/templates/SceneLoader.h"
#include "text/HideLanguage.h"
#include "text/LanguageManager.h"
#include "text/Localization_ObjectHiderShower.h"
#include "text/Localization_TextObjectToggler.h"
#include "text/TermLabel.h"

void RegisterText() {
    Scenes::BeforeFirst(LanguageManager::Initialize);
    RegisterComponent<TermLabel>();
    RegisterComponent<Localization_ObjectHiderShower>();
    RegisterComponent<Localization_TextObjectToggler>();
    RegisterComponent<HideCN>();
    RegisterComponent<HideEN>();
    Console::AddValue("language", LanguageManager::CurrentLangaugeCode);
    // language NAME: switches to a language by the name that players choose, such as Deutsch.
    Console::AddCommand("language", [](const std::vector<std::string>& words) {
        LanguageManager::PlayerSelectedNewLanguage(words.at(0));
    });
}
