#pragma once
#include "engine/core/MathTypes.h"
#include "engine/drawing/TextLayout.h"
#include "ui/popups/ModalDialogDefinition.h"

ENUM(ButtonStyle, BlueButton, OrangeButton)

/// A dialog with a header, a text and a button. Without a label the button says "Okay".
class ModalGeneric1ButtonDefinition : public ModalDialogDefinition {
public:
    ModalGeneric1ButtonDefinition(std::string header, std::string body,
                                  std::string_view prefabName = "ModalDialogGeneric1Button");
    static Shared<ModalGeneric1ButtonDefinition> Create(std::string header, std::string body) {
        return Make<ModalGeneric1ButtonDefinition>(std::move(header), std::move(body));
    }
    /// For long texts.
    static Shared<ModalGeneric1ButtonDefinition> CreateScrollable(std::string header, std::string body) {
        return Make<ModalGeneric1ButtonDefinition>(std::move(header), std::move(body),
                                                   "ModalDialogGenericScrollableText");
    }

    std::string HeaderText, BodyText, ConfirmButtonLabel;
    ButtonStyle ConfirmButtonStyle = ButtonStyle::BlueButton;
    std::string FocalObject;  // the template of an object whose picture is shown; may be empty
    bool ShowRaysForFocalObject = false;
    std::optional<Color> BodyColor;
    std::optional<std::pair<TextEffect, Color>> BodyEffect;
};

/// The same with a second, red button that cancels.
class ModalGeneric2ButtonDefinition : public ModalGeneric1ButtonDefinition {
public:
    ModalGeneric2ButtonDefinition(std::string header, std::string body, std::string confirmLabel,
                                  std::string_view prefabName = "ModalDialogGeneric2Button");
    static Shared<ModalGeneric2ButtonDefinition> Create(std::string header, std::string body,
                                                        std::string confirmLabel = {}) {
        return Make<ModalGeneric2ButtonDefinition>(std::move(header), std::move(body),
                                                   std::move(confirmLabel));
    }
    std::string DeclineButtonLabel;
};

/// A dialog with two buttons and a close box, for answers of three kinds. It can show an object, and a second
/// text.
class ModalDialogDefinition_FocusObj : public ModalDialogDefinition {
public:
    ModalDialogDefinition_FocusObj(std::string title, std::string body,
                                   std::string_view prefabName = "UniversalWin");
    static Shared<ModalDialogDefinition_FocusObj> Create(std::string title, std::string body) {
        return Make<ModalDialogDefinition_FocusObj>(std::move(title), std::move(body));
    }
    std::string Title, Body, ConfirmButtonText, CancelButtonText;
    std::string AdditionalLabel;
    std::string FocalObject;
    bool ShowRaysForFocalObject = false;
};
