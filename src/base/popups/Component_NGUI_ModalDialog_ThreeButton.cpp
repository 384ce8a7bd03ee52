#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

#include "popups/Component_NGUI_UITransition.h"

void Component_NGUI_ModalDialog_ThreeButton::Describe(
    Fields<Component_NGUI_ModalDialog_ThreeButton>& fields) {
    using T = Component_NGUI_ModalDialog_ThreeButton;
    fields.Handler<&T::ConfirmButtonPressed>()
        .Handler<&T::CancelButtonPressed>()
        .Handler<&T::CloseButtonPressed>();
}

/// Two fingers can press in the same frame: a closing dialog ignores the second answer.
bool Component_NGUI_ModalDialog_ThreeButton::IsClosing() const {
    return !GetComponent<Component_NGUI_UITransition>()->IsShowing();
}

// An answered dialog closes before its callbacks run, so that it doesn't return if they show another one.

void Component_NGUI_ModalDialog_ThreeButton::ConfirmButtonPressed() {
    if (IsClosing()) return;
    if (m_definition->AutoClose_Confirm) m_definition->TryClosePanel();
    m_definition->Confirm();
}

void Component_NGUI_ModalDialog_ThreeButton::CancelButtonPressed() {
    if (IsClosing()) return;
    m_definition->TryClosePanel();
    m_definition->Cancel();
}

void Component_NGUI_ModalDialog_ThreeButton::CloseButtonPressed() {
    m_definition->TryClosePanel();
}

void Component_NGUI_ModalDialog_ThreeButton::OnDisable() {
    if (auto definition = std::exchange(m_definition, nullptr)) definition->CloseCallback();
}
