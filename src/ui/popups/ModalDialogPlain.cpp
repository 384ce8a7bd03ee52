#include "ui/popups/ModalDialogPlain.h"

#include "assets/PrefabDB.h"
#include "ui/popups/Component_NGUI_UITransition.h"

void FocalObjectView::ShowObject(std::string_view prefabName, bool withRays) {
    Ptr<Sprite> picture = prefabName.empty() ? nullptr : PrefabDB::GetSpriteFromSpriteReference(prefabName);
    ::Show(GetNode(), bool(picture));
    if (!picture) return;
    Picture->SetSprite(picture);
    ::Show(SpinningRays, withRays);
}

void Component_NGUI_ModalDialog1ButtonPlain::Describe(
    Fields<Component_NGUI_ModalDialog1ButtonPlain>& fields) {
    using T = Component_NGUI_ModalDialog1ButtonPlain;
    fields.Require("Header", &T::Header).Require("Body", &T::Body).Require("Button", &T::Button);
    fields.Add("Button_Blue", &T::Button_Blue).Add("Button_Orange", &T::Button_Orange);
    fields.Add("ScrollView", &T::ScrollView).Add("DrawnFocalObject", &T::DrawnFocalObject);
    fields.Handler("MainButtonPressed", &T::MainButtonPressed)
        .Handler("Event_CloseBoxPressed", &T::Event_CloseBoxPressed);
}

void Component_NGUI_ModalDialog1ButtonPlain::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    m_definition = definition.As<ModalGeneric1ButtonDefinition>();
    SetText(Header, m_definition->HeaderText);
    SetText(Body, m_definition->BodyText);
    SetText(Button, m_definition->ConfirmButtonLabel);
    bool isOrange = m_definition->ConfirmButtonStyle == ButtonStyle::OrangeButton;
    if (Button_Blue && Button_Orange) {
        Show(Button_Orange, isOrange);
        Show(Button_Blue, !isOrange);
    }
    if (DrawnFocalObject)
        DrawnFocalObject->ShowObject(m_definition->FocalObject, m_definition->ShowRaysForFocalObject);
    if (ScrollView) ScrollView->ResetPosition();
    TextStyle style = Body->Style();
    if (m_definition->BodyColor) style.color = *m_definition->BodyColor;
    if (m_definition->BodyEffect) std::tie(style.effect, style.effectColor) = *m_definition->BodyEffect;
    Body->SetStyle(style);
}

void Component_NGUI_ModalDialog1ButtonPlain::Hide() {
    GetComponent<Component_NGUI_UITransition>()->Hide();
}

void Component_NGUI_ModalDialog1ButtonPlain::MainButtonPressed() {
    m_definition->Confirm();
    Hide();
}

void Component_NGUI_ModalDialog1ButtonPlain::Event_CloseBoxPressed() {
    Hide();
}

void Component_NGUI_ModalDialog1ButtonPlain::OnDisable() {
    if (auto definition = std::exchange(m_definition, nullptr)) definition->CloseCallback();
}

void Component_NGUI_ModalDialog2ButtonPlain::Describe(
    Fields<Component_NGUI_ModalDialog2ButtonPlain>& fields) {
    using T = Component_NGUI_ModalDialog2ButtonPlain;
    fields.Inherit<Component_NGUI_ModalDialog1ButtonPlain>();
    fields.Require("ButtonRedLabel", &T::ButtonRedLabel).Add("BodyBottom", &T::BodyBottom);
    fields.Handler("RedButtonPressed", &T::RedButtonPressed);
}

void Component_NGUI_ModalDialog2ButtonPlain::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog1ButtonPlain::InitFromDefinition(definition);
    SetText(ButtonRedLabel, definition.As<ModalGeneric2ButtonDefinition>()->DeclineButtonLabel);
    bool isBelow = BodyBottom && !m_definition->FocalObject.empty();
    SetText(BodyBottom, isBelow ? m_definition->BodyText : "");
    if (isBelow) SetText(Body, "");
}

void Component_NGUI_ModalDialog2ButtonPlain::RedButtonPressed() {
    auto definition = m_definition;
    Hide();
    definition->Cancel();
}
