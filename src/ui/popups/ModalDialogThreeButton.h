#pragma once
#include "ui/popups/ModalDialogPlain.h"

/// A dialog that is confirmed, declined or just closed. It may stay open after a confirmation until its
/// definition is removed.
class Component_NGUI_ModalDialog_ThreeButton : public Component, public IModalDialog {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override { m_definition = definition; }
    void OnDisable() override;
    void ConfirmButtonPressed();
    void CancelButtonPressed();
    void CloseButtonPressed();

    static void Describe(Fields<Component_NGUI_ModalDialog_ThreeButton>& fields);

protected:
    Shared<ModalDialogDefinition> m_definition;
};

/// With a title, texts and perhaps an object.
class Component_NGUI_ModalDialog_ThreeButton_Obj : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    static void Describe(Fields<Component_NGUI_ModalDialog_ThreeButton_Obj>& fields);

private:
    Ref<UiLabel> Title, BodyFull, BodyBottom, Confirm, Cancel, AdditionalLabel;
    Ref<FocalObjectView> IconContainer;
};

/// A button that opens a popup.
class Component_PopupBtn : public Component {
public:
    void ClickButton();
    static void Describe(Fields<Component_PopupBtn>& fields);

private:
    std::string PanelPath;  // the popup's template
    bool Persist = false;   // the present popup's view is kept meanwhile
    PopupAdditionMode Mode = PopupAdditionMode::STACK;
};
