#pragma once
#include "engine/core/Component.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class UiToggle;

/// The player's preferences for bubbles: whether they show their number, colour, name, and contents.
class ComponentBubbleSettings : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void OnEnable() override;
    /// Saves the choice.
    void OnDisable() override;

    void OnToggleNumber(bool);
    void OnToggleColor(bool);
    void OnToggleLabel(bool);
    void OnToggleInfo(bool isOn);
    void OnToggleCrackAll(bool isOn);
    void OnToggleCrackSingle(bool isOn);
    static void Describe(Fields<ComponentBubbleSettings>& fields);

private:
    Ref<UiToggle> toggleButtonNumber, toggleButtonColor, toggleButtonLabel, toggleButtonInfo, toggleCrackAll,
        toggleCrackSingle;
};

/// A switch that is on while bubbles are shown in the camp.
class Component_BubbleToggle : public Component {
public:
    void OnEnable() override;
    void OnToggleClick(bool isOn);
    static void Describe(Fields<Component_BubbleToggle>& fields);

private:
    Ref<UiToggle> toggleButton;
};

/// Shows whether bubbles are hidden. A tap explains this, and offers the switch.
class OrbToggleVisible : public Component {
public:
    void Start() override;
    void OnDestroy() override;
    void ToggleOrb(bool);
    static void Describe(Fields<OrbToggleVisible>& fields);

private:
    void Follow(bool isHidden);

    Ref<UiToggle> toggle;
};
