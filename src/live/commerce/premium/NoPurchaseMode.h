#pragma once
#include <string>

#include "engine/ui/UiInput.h"
#include "engine/ui/UiLabel.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

/// Shows whether anything can be bought, and leads to the switch.
class Modal_NoPurchaseModeEntry : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void TogglePressed();
    static void Describe(Fields<Modal_NoPurchaseModeEntry>& fields);

private:
    Ref<UiLabel> m_currentSettingLabel, m_toggleButtonText;
};

/// Switches purchases off or on, for players who can read: it spells out four digits and asks for them.
class Modal_NoPurchaseModeToggle : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void TryEnterValidCode();
    static void Describe(Fields<Modal_NoPurchaseModeToggle>& fields);

private:
    void MakeCode();

    Ref<UiLabel> m_headerLabel, m_bodyLabel, m_codeLabel;
    Ref<UiInput> m_input;
    std::string m_code;
};
