#pragma once
#include "data/CurrencyID.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class UiButton;
class UiLabel;
class UiProgressBar;
class UiToggle;

/// Shows how much of a currency the player has, and how much fits.
class Component_NGUI_ModalCurrencyInfo : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    static void Describe(Fields<Component_NGUI_ModalCurrencyInfo>& fields);

private:
    CurrencyID m_currencyType{};
    Ref<UiLabel> Label_CurrentAmount;
    Ref<UiProgressBar> Slider_CurrencyBar;
};

/// Shows when chalices come back, and offers an instant refill.
class Component_NGUI_ModalEnergyInfo : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void Update() override;
    void OkayButtonPressed();
    void RefillButtonPressed();
    void ToggleMaxChanged(bool isOn);
    static void Describe(Fields<Component_NGUI_ModalEnergyInfo>& fields);

private:
    Ref<UiLabel> EnergyCount, EnergyCountdown;
    Ref<UiButton> ButtonRefill;
    // How far to refill: to the cap, or including what month cards add. Shown if these differ.
    Ref<Node> m_choice;
    Ref<UiToggle> ToggleMax, ToggleSeven;
    Ref<UiLabel> m_labelMax, m_labelSeven;
};
