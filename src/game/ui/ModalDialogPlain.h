#pragma once
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiScrollView.h"
#include "engine/ui/UiSprite.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"
#include "popups/ModalGenericDefinition.h"

/// An object's picture in a dialog, with or without rays behind it.
class FocalObjectView : public Component {
public:
    /// Takes the template's name; an empty one hides the view.
    void ShowObject(std::string_view prefabName, bool withRays);
    void SetMirrored(bool isMirrored);
    static void Describe(Fields<FocalObjectView>& fields) {
        fields.Require<&FocalObjectView::Picture>().Add<&FocalObjectView::SpinningRays>();
    }

private:
    Ref<UiSprite> Picture;
    Ref<Node> SpinningRays;
};

/// The plain dialog with one button.
class Component_NGUI_ModalDialog1ButtonPlain : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void Awake() override;
    void Start() override;
    static void Describe(Fields<Component_NGUI_ModalDialog1ButtonPlain>& fields);

private:
    Ref<UiLabel> Header, Body, Button;
    Ref<UiLabel> BodyBottom;  // gets the text if there is an object above it
    Ref<Node> Button_Blue, Button_Orange;
    Ref<UiScrollView> ScrollView;
    Ref<FocalObjectView> DrawnFocalObject;
    TextStyle m_bodyStyle, m_bottomStyle;  // as in the template
};

/// Adds a second button to decline.
class Component_NGUI_ModalDialog2ButtonPlain : public Component_NGUI_ModalDialog1ButtonPlain {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    static void Describe(Fields<Component_NGUI_ModalDialog2ButtonPlain>& fields);

private:
    Ref<UiLabel> ButtonRedLabel;
};

/// Adds a second text.
class Component_NGUI_ModalDialog_ThreeButton_Obj : public Component_NGUI_ModalDialog2ButtonPlain {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void Start() override;
    static void Describe(Fields<Component_NGUI_ModalDialog_ThreeButton_Obj>& fields);

private:
    Ref<UiLabel> AdditionalLabel;
};
