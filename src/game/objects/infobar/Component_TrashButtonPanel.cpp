#include "objects/infobar/Component_TrashButtonPanel.h"

#include "core/events/GameEvents.h"
#include "core/game/GameSettings.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiToggle.h"

void Component_TrashButtonPanel::Describe(Fields<Component_TrashButtonPanel>& fields) {
    using T = Component_TrashButtonPanel;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&T::OldButton>().Require<&T::NewButton>();
    fields.Handler<&T::UseNewSellBtn>().Handler<&T::UseOldSellBtn>();
}
void Component_TrashButtonPanel::OnEnable() {
    UpdateButton();
}
void Component_TrashButtonPanel::UseNewSellBtn() {
    Use(true);
}
void Component_TrashButtonPanel::UseOldSellBtn() {
    Use(false);
}
void Component_TrashButtonPanel::Use(bool isNew) {
    if (std::exchange(GameSettings::S().UseNewSellBtn, isNew) != isNew) GameEventTrashBtnChanged::Fire();
    UpdateButton();
}
void Component_TrashButtonPanel::UpdateButton() {
    SetChosen(OldButton, !GameSettings::S().UseNewSellBtn);
    SetChosen(NewButton, GameSettings::S().UseNewSellBtn);
}
