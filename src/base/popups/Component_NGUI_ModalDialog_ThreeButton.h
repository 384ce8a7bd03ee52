#pragma once
#include "engine/core/Component.h"
#include "popups/ModalDialogDefinition.h"

/// A dialog whose buttons confirm, decline or just close it. Enough for a template that brings its own texts;
/// views with more to show derive from it.
class Component_NGUI_ModalDialog_ThreeButton : public Component, public IModalDialog {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override { m_definition = definition; }
    void OnDisable() override;
    void ConfirmButtonPressed();
    void CancelButtonPressed();
    void CloseButtonPressed();

    static void Describe(Fields<Component_NGUI_ModalDialog_ThreeButton>& fields);

protected:
    /// It still hears taps then, and must not act on them.
    bool IsClosing() const;

    Shared<ModalDialogDefinition> m_definition;  // none while it is off
};
