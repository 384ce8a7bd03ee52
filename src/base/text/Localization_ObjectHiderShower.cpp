#include "text/Localization_ObjectHiderShower.h"

#include "engine/core/Fields.h"
#include "text/LanguageManager.h"

void Localization_ObjectHiderShower::Describe(Fields<Localization_ObjectHiderShower>& fields) {
    fields.Add<&Localization_ObjectHiderShower::m_showInEnglish>()
        .Add<&Localization_ObjectHiderShower::m_showInNonEnglish>();
}

void Localization_ObjectHiderShower::ShowLanguage() {
    bool isShown = LanguageManager::CurrentLanguageIsEnglish() ? m_showInEnglish : m_showInNonEnglish;
    if (isShown ? !m_isHidden : !GetNode()->IsActiveSelf()) return;
    m_isHidden = !isShown;
    GetNode()->SetActive(isShown);
}
