#pragma once
#include "engine/core/Component.h"

class UiLabel;
class UiToggle;

/// Lets players pay for films instead of watching them.
class Component_SimpleAds : public Component {
public:
    void OnEnable() override;
    void OnToggleSkipAds();
    void OnToggleDontShow();

    static void Describe(Fields<Component_SimpleAds>& fields);

private:
    Ref<UiToggle> toggle, DontShowSuccessToggle;
    Ref<UiLabel> SilverNumber, CopperNumber;  // what the player has
};
