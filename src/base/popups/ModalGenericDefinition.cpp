#include "popups/ModalGenericDefinition.h"

#include "engine/text/Localization.h"

ModalGeneric1ButtonDefinition::ModalGeneric1ButtonDefinition(std::string header, std::string body,
                                                             std::string_view prefabName)
    : ModalDialogDefinition(prefabName),
      HeaderText(std::move(header)),
      BodyText(std::move(body)),
      ConfirmButtonLabel(Localization::Get("Script/Button_Okay")) {}

Shared<ModalGeneric1ButtonDefinition> ModalGeneric1ButtonDefinition::CreatePlain(std::string body) {
    return Create(Localization::Get("Dialogs/Settings_OpenTipsButton"), std::move(body));
}

ModalGeneric2ButtonDefinition::ModalGeneric2ButtonDefinition(std::string header, std::string body,
                                                             std::string confirmLabel,
                                                             std::string_view prefabName)
    : ModalGeneric1ButtonDefinition(std::move(header), std::move(body), prefabName),
      DeclineButtonLabel(Localization::Get("Script/Button_Cancel")) {
    if (!confirmLabel.empty()) ConfirmButtonLabel = std::move(confirmLabel);
}

Shared<ModalGeneric2ButtonDefinition> ModalGeneric2ButtonDefinition::CreatePlain(
    std::string body, std::string_view prefabName) {
    return Make<ModalGeneric2ButtonDefinition>(Localization::Get("Misc/Question_Title"), std::move(body),
                                               std::string(), prefabName);
}

ModalDialogDefinition_FocusObj::ModalDialogDefinition_FocusObj(std::string title, std::string body,
                                                               std::string_view prefabName)
    : ModalGeneric2ButtonDefinition(
          title.empty() ? Localization::Get("Misc/Question_Title") : std::move(title), std::move(body), {},
          prefabName) {}
