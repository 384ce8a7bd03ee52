#pragma once
#include "creatures/MonsterInfo.h"
#include "engine/ui/UiInput.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class FocalObjectView;

/// Asks the player to name a dragon.
class SetDragonNamePopupDefinition : public ModalDialogDefinition {
public:
    SetDragonNamePopupDefinition(bool isFirstDragon, MonsterInfo dragon)
        : ModalDialogDefinition("ModalSetDragonName"),
          IsFirstDragon(isFirstDragon),
          Dragon(std::move(dragon)) {
        CloseWithExternalTap = false;  // a click next to the window would lose the name
        IsUnexpected = isFirstDragon;  // opens after a film that the player may be trying to skip
    }

    bool IsFirstDragon;
    MonsterInfo Dragon;
    Callback<void(std::string)> Callback_;  // empty if the player gave none
};

/// Names are stored in quotes, as dragons' labels show them.
class Modal_SetDragonName : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    /// Checks it at each change from now on.
    void LimitLengthOfInputField();
    void Event_OkayPressed();
    void Event_ClosePressed();
    static void Describe(Fields<Modal_SetDragonName>& fields);

private:
    void GiveName(const std::string& name);

    Ref<UiLabel> Header;
    Ref<Node> FirstDragonLabel;
    Ref<UiInput> Input;
    Ref<FocalObjectView> DragonIconObj;
    int m_limit = 0;
};
