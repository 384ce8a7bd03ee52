#pragma once
#include "data/TableNames.h"
#include "engine/core/Component.h"
#include "popups/ModalDialogDefinition.h"

/// Makes the button on its node open a popup.
class Component_PopupBtn : public Component {
public:
    Callback<bool()> filter;  // set by the button's screen: whether the popup can open now

    void Awake() override;
    static void Describe(Fields<Component_PopupBtn>& fields);

private:
    void ClickWithFilter();

    TemplateName PanelPath;  // the popup's
    bool Persist = false;    // keeps the current popup's view
    PopupAdditionMode Mode = PopupAdditionMode::STACK;
};
