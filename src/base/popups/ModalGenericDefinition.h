#pragma once
#include "engine/core/MathTypes.h"
#include "engine/drawing/TextLayout.h"
#include "popups/ModalDialogDefinition.h"

class Node;

ENUM(ButtonStyle, BlueButton, OrangeButton)

/// A dialog with a header, a text and a button. Without a label the button says "Okay". For another look, set
/// `PrefabName`: "ModalDialogGeneric1ButtonNoColor".
class ModalGeneric1ButtonDefinition : public ModalDialogDefinition {
public:
    ModalGeneric1ButtonDefinition(std::string header, std::string body,
                                  std::string_view prefabName = "ModalDialogGeneric1Button");
    static Shared<ModalGeneric1ButtonDefinition> Create(std::string header, std::string body) {
        return Make<ModalGeneric1ButtonDefinition>(std::move(header), std::move(body));
    }
    /// A message from a feature, with the usual title.
    static Shared<ModalGeneric1ButtonDefinition> CreatePlain(std::string body);
    /// For long texts.
    static Shared<ModalGeneric1ButtonDefinition> CreateScrollable(std::string header, std::string body) {
        return Make<ModalGeneric1ButtonDefinition>(std::move(header), std::move(body),
                                                   "ModalDialogGenericScrollableText");
    }

    std::string HeaderText, BodyText, ConfirmButtonLabel;
    ButtonStyle ConfirmButtonStyle = ButtonStyle::BlueButton;
    std::string FocalObject;  // the template of the object to show a picture of; may be empty
    bool ShowRaysForFocalObject = false;
    std::optional<Color> BodyColor;
    std::optional<std::pair<TextEffect, Color>> BodyEffect;
};

/// The same with a second, red button that cancels. For other looks, set `PrefabName`:
/// "ModalDialogGeneric2ButtonWithoutColor", "ModalDialogGeneric2ButtonWithoutColorCenter",
/// "ModalDialogGeneric2ButtonMute", "ModalDialogAdsWin", "BanHao_Tips".
class ModalGeneric2ButtonDefinition : public ModalGeneric1ButtonDefinition {
public:
    ModalGeneric2ButtonDefinition(std::string header, std::string body, std::string confirmLabel,
                                  std::string_view prefabName = "ModalDialogGeneric2Button");
    static Shared<ModalGeneric2ButtonDefinition> Create(std::string header, std::string body,
                                                        std::string confirmLabel = {}) {
        return Make<ModalGeneric2ButtonDefinition>(std::move(header), std::move(body),
                                                   std::move(confirmLabel));
    }
    /// A question from a feature, with the usual title.
    static Shared<ModalGeneric2ButtonDefinition> CreatePlain(
        std::string body, std::string_view prefabName = "ModalDialogGeneric2ButtonWithoutColor");

    std::string DeclineButtonLabel;
};

/// The same with a second text, for the views of particular features. Uses the usual title if none is given.
class ModalDialogDefinition_FocusObj : public ModalGeneric2ButtonDefinition {
public:
    ModalDialogDefinition_FocusObj(std::string title, std::string body,
                                   std::string_view prefabName = "UniversalWin");
    static Shared<ModalDialogDefinition_FocusObj> Create(std::string title, std::string body) {
        return Make<ModalDialogDefinition_FocusObj>(std::move(title), std::move(body));
    }
    std::string AdditionalLabel;
    Callback<void(Ref<Node>)> OnInitCallback;  // called once, when the view has started
};
