#pragma once
#include "data/CurrencyID.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class UiButton;
class UiLabel;
class UiProgressBar;
class UiToggle;

/// How much the player has of a currency, and how much of it fits.
class Component_NGUI_ModalCurrencyInfo : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    static void Describe(Fields<Component_NGUI_ModalCurrencyInfo>& fields);

private:
    CurrencyID m_currencyType{};
    Ref<UiLabel> Label_CurrentAmount;
    Ref<UiProgressBar> Slider_CurrencyBar;
};

/// When chalices come, and a way to fill them up at once.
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
    // How far to fill: to the cap, or with all that month cards add. Seen when these differ.
    Ref<Node> m_choice;
    Ref<UiToggle> ToggleMax, ToggleSeven;
    Ref<UiLabel> m_labelMax, m_labelSeven;
};
