#pragma once
#include "engine/core/Callback.h"
#include "engine/core/Component.h"

/// The base of popups in a level's screen that ask for a yes or no.
class Component_NGUI_GenericPopup : public Component {
public:
    void Init(Callback<void()> confirm, Callback<void()> cancel) {
        onConfirm = std::move(confirm);
        onCancel = std::move(cancel);
    }
    void OnConfirmClicked() { onConfirm(); }
    void OnCancelClicked() { onCancel(); }

    static void Describe(Fields<Component_NGUI_GenericPopup>& fields) {
        fields.Handler<&Component_NGUI_GenericPopup::OnConfirmClicked>()
            .Handler<&Component_NGUI_GenericPopup::OnCancelClicked>();
    }

private:
    Callback<void()> onConfirm, onCancel;
};
