#pragma once
#include "engine/core/Component.h"
#include "text/IFollowsLanguage.h"

/// Shows its node only in English, or only in the other languages.
class Localization_ObjectHiderShower : public Component, public IFollowsLanguage {
public:
    void Awake() override { ShowLanguage(); }
    void ShowLanguage() override;
    static void Describe(Fields<Localization_ObjectHiderShower>& fields);

private:
    bool m_showInEnglish = false, m_showInNonEnglish = true;
    bool m_isHidden = false;  // hidden by this component: nodes hidden by others stay hidden
};
