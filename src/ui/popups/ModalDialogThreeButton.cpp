#include "ui/popups/ModalDialogThreeButton.h"

#include "ui/popups/PopupManager.h"

void Component_NGUI_ModalDialog_ThreeButton::Describe(
    Fields<Component_NGUI_ModalDialog_ThreeButton>& fields) {
    using T = Component_NGUI_ModalDialog_ThreeButton;
    fields.Handler("ConfirmButtonPressed", &T::ConfirmButtonPressed);
    fields.Handler("CancelButtonPressed", &T::CancelButtonPressed)
        .Handler("CloseButtonPressed", &T::CloseButtonPressed);
}

void Component_NGUI_ModalDialog_ThreeButton::ConfirmButtonPressed() {
    auto definition = m_definition;
    definition->Confirm();
    if (definition->AutoClose_Confirm) CloseButtonPressed();
}

void Component_NGUI_ModalDialog_ThreeButton::CancelButtonPressed() {
    m_definition->Cancel();
    CloseButtonPressed();
}

void Component_NGUI_ModalDialog_ThreeButton::CloseButtonPressed() {
    PopupManager::RemoveCurrentOrFromQueue(m_definition);
}

void Component_NGUI_ModalDialog_ThreeButton::OnDisable() {
    if (m_definition) m_definition->CloseCallback();
}

void Component_NGUI_ModalDialog_ThreeButton_Obj::Describe(
    Fields<Component_NGUI_ModalDialog_ThreeButton_Obj>& fields) {
    using T = Component_NGUI_ModalDialog_ThreeButton_Obj;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require("Title", &T::Title)
        .Require("BodyFull", &T::BodyFull)
        .Require("BodyBottom", &T::BodyBottom);
    fields.Require("Confirm", &T::Confirm).Require("Cancel", &T::Cancel);
    fields.Add("AdditionalLabel", &T::AdditionalLabel).Require("IconContainer", &T::IconContainer);
}

void Component_NGUI_ModalDialog_ThreeButton_Obj::InitFromDefinition(
    Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    auto texts = definition.As<ModalDialogDefinition_FocusObj>();
    bool hasObject = !texts->FocalObject.empty();
    IconContainer->ShowObject(texts->FocalObject, texts->ShowRaysForFocalObject);
    SetText(BodyFull, hasObject ? "" : texts->Body);
    SetText(BodyBottom, hasObject ? texts->Body : "");
    SetText(Title, texts->Title);
    SetText(Confirm, texts->ConfirmButtonText);
    SetText(Cancel, texts->CancelButtonText);
    SetText(AdditionalLabel, texts->AdditionalLabel);
}

void Component_PopupBtn::Describe(Fields<Component_PopupBtn>& fields) {
    using T = Component_PopupBtn;
    fields.Add("PanelPath", &T::PanelPath).Add("Persist", &T::Persist).Add("Mode", &T::Mode);
    fields.Handler("ClickButton", &T::ClickButton);
}

void Component_PopupBtn::ClickButton() {
    if (Persist && PopupManager::GetCurrentTransition())
        PopupManager::GetCurrentDefinition()->TransientPersist = true;
    PopupManager::Show(PanelPath, Mode);
}
