#include "ui/ModalDialogPlain.h"

#include "engine/ui/UiTouchBox.h"
#include "objects/PrefabDB.h"
#include "popups/Component_NGUI_UITransition.h"

void FocalObjectView::ShowObject(std::string_view prefabName, bool withRays) {
    Ptr<Sprite> picture = prefabName.empty() ? nullptr : PrefabDB::GetSpriteFromSpriteReference(prefabName);
    ::Show(GetNode(), bool(picture));
    if (!picture) return;
    Picture->SetSprite(picture);
    ::Show(SpinningRays, withRays);
}

void FocalObjectView::SetMirrored(bool isMirrored) {
    Picture->GetNode()->SetLocalScale({isMirrored ? -1.f : 1.f, 1, 1});
}

void Component_NGUI_ModalDialog1ButtonPlain::Describe(
    Fields<Component_NGUI_ModalDialog1ButtonPlain>& fields) {
    using T = Component_NGUI_ModalDialog1ButtonPlain;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&T::Header>().Require<&T::Body>().Require<&T::Button>();
    fields.Add<&T::BodyBottom>().Add<&T::DrawnFocalObject>();
    fields.Add<&T::Button_Blue>().Add<&T::Button_Orange>();
    fields.Add<&T::ScrollView>();
}

void Component_NGUI_ModalDialog1ButtonPlain::Awake() {
    m_bodyStyle = Body->Style();
    if (BodyBottom) m_bottomStyle = BodyBottom->Style();
}

void Component_NGUI_ModalDialog1ButtonPlain::Start() {
    if (Ref<UiTouchBox> box = Body->GetComponent<UiTouchBox>()) box->FitToText();
}

void Component_NGUI_ModalDialog1ButtonPlain::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    auto texts = definition.As<ModalGeneric1ButtonDefinition>();
    bool isBelow = BodyBottom && !texts->FocalObject.empty();
    SetText(Header, texts->HeaderText);
    SetText(Body, isBelow ? "" : texts->BodyText);
    SetText(BodyBottom, isBelow ? texts->BodyText : "");
    SetText(Button, texts->ConfirmButtonLabel);
    bool isOrange = texts->ConfirmButtonStyle == ButtonStyle::OrangeButton;
    Show(Button_Orange, isOrange);
    Show(Button_Blue, !isOrange);
    if (DrawnFocalObject) DrawnFocalObject->ShowObject(texts->FocalObject, texts->ShowRaysForFocalObject);
    if (ScrollView) ScrollView->ResetPosition();

    for (auto [label, style] : {std::pair(Body, m_bodyStyle), std::pair(BodyBottom, m_bottomStyle)}) {
        if (!label) continue;
        if (texts->BodyColor) style.color = *texts->BodyColor;
        if (texts->BodyEffect) std::tie(style.effect, style.effectColor) = *texts->BodyEffect;
        label->SetStyle(style);
    }
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
}

void Component_NGUI_ModalDialog2ButtonPlain::Describe(
    Fields<Component_NGUI_ModalDialog2ButtonPlain>& fields) {
    fields.Inherit<Component_NGUI_ModalDialog1ButtonPlain>();
    fields.Require<&Component_NGUI_ModalDialog2ButtonPlain::ButtonRedLabel>();
}

void Component_NGUI_ModalDialog2ButtonPlain::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    SetText(ButtonRedLabel, definition.As<ModalGeneric2ButtonDefinition>()->DeclineButtonLabel);
    Component_NGUI_ModalDialog1ButtonPlain::InitFromDefinition(definition);
}

void Component_NGUI_ModalDialog_ThreeButton_Obj::Describe(
    Fields<Component_NGUI_ModalDialog_ThreeButton_Obj>& fields) {
    fields.Inherit<Component_NGUI_ModalDialog2ButtonPlain>();
    fields.Add<&Component_NGUI_ModalDialog_ThreeButton_Obj::AdditionalLabel>();
}

void Component_NGUI_ModalDialog_ThreeButton_Obj::InitFromDefinition(
    Shared<ModalDialogDefinition> definition) {
    SetText(AdditionalLabel, definition.As<ModalDialogDefinition_FocusObj>()->AdditionalLabel);
    Component_NGUI_ModalDialog2ButtonPlain::InitFromDefinition(definition);
}

void Component_NGUI_ModalDialog_ThreeButton_Obj::Start() {
    Component_NGUI_ModalDialog2ButtonPlain::Start();
    if (m_definition) m_definition.As<ModalDialogDefinition_FocusObj>()->OnInitCallback(GetNode());
}
