#pragma once
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiScrollView.h"
#include "engine/ui/UiSprite.h"
#include "ui/popups/ModalGenericDefinition.h"

/// The picture of an object in a dialog, with or without rays behind it.
class FocalObjectView : public Component {
public:
    /// The template's name; none hides the view.
    void ShowObject(std::string_view prefabName, bool withRays);
    static void Describe(Fields<FocalObjectView>& fields) {
        fields.Require("Picture", &FocalObjectView::Picture)
            .Add("SpinningRays", &FocalObjectView::SpinningRays);
    }

private:
    Ref<UiSprite> Picture;
    Ref<Node> SpinningRays;
};

/// The plain dialog of one button. Its close callback runs when it is gone from the screen.
class Component_NGUI_ModalDialog1ButtonPlain : public Component, public IModalDialog {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void OnDisable() override;
    void MainButtonPressed();
    void Event_CloseBoxPressed();

    static void Describe(Fields<Component_NGUI_ModalDialog1ButtonPlain>& fields);

protected:
    void Hide();
    Ref<UiLabel> Header, Body, Button;
    Shared<ModalGeneric1ButtonDefinition> m_definition;

private:
    Ref<Node> Button_Blue, Button_Orange;
    Ref<UiScrollView> ScrollView;
    Ref<FocalObjectView> DrawnFocalObject;
};

/// With a second button that declines.
class Component_NGUI_ModalDialog2ButtonPlain : public Component_NGUI_ModalDialog1ButtonPlain {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void RedButtonPressed();

    static void Describe(Fields<Component_NGUI_ModalDialog2ButtonPlain>& fields);

private:
    Ref<UiLabel> ButtonRedLabel;
    Ref<UiLabel> BodyBottom;  // takes the text when there is an object above it
};
