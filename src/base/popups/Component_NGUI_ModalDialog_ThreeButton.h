#pragma once
#include "engine/core/Component.h"
#include "popups/ModalDialogDefinition.h"

/// A dialog with buttons to confirm, decline or just close it. Sufficient for a template with its own texts;
/// views with more contents derive from it.
class Component_NGUI_ModalDialog_ThreeButton : public Component, public IModalDialog {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override { m_definition = definition; }
    void OnDisable() override;
    void ConfirmButtonPressed();
    void CancelButtonPressed();
    void CloseButtonPressed();

    static void Describe(Fields<Component_NGUI_ModalDialog_ThreeButton>& fields);

protected:
    /// If so, it still gets taps, and must ignore them.
    bool IsClosing() const;

    Shared<ModalDialogDefinition> m_definition;  // none while it is off
};
