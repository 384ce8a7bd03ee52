#include "loot/views/BubbleSettings.h"

#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiToggle.h"
#include "loot/LootController.h"
#include "objects/merge/DrawnObject.h"
#include "save/engine/ZoSaveLoad.h"

// ---- Settings ----

void ComponentBubbleSettings::OnEnable() {
    const GameSettings& settings = GameSettings::S();
    SetChosen(toggleButtonNumber, settings.ShowOrbNumber);
    SetChosen(toggleButtonColor, settings.ShowOrbColor);
    SetChosen(toggleButtonLabel, settings.ShowOrbLabel);
    SetChosen(toggleButtonInfo, settings.ShowOrbInfo);
    SetChosen(toggleCrackAll, settings.CrackAll);
    SetChosen(toggleCrackSingle, settings.CrackSingle);
}
void ComponentBubbleSettings::OnDisable() {
    if (!Game::S().IsShuttingDown) ZoSaveLoad::SavePlayerData();
    Component_NGUI_ModalDialog_ThreeButton::OnDisable();
}

void ComponentBubbleSettings::OnToggleNumber(bool) {
    LootController::OnShowNumberToggle();
}
void ComponentBubbleSettings::OnToggleColor(bool) {
    LootController::OnOrbColorChange();
}
void ComponentBubbleSettings::OnToggleLabel(bool) {
    LootController::OnOrbTextChange();
}
void ComponentBubbleSettings::OnToggleInfo(bool isOn) {
    GameSettings::S().ShowOrbInfo = isOn;
}
void ComponentBubbleSettings::OnToggleCrackAll(bool isOn) {
    GameSettings::S().CrackAll = isOn;
}
void ComponentBubbleSettings::OnToggleCrackSingle(bool isOn) {
    GameSettings::S().CrackSingle = isOn;
}

void ComponentBubbleSettings::Describe(Fields<ComponentBubbleSettings>& fields) {
    using T = ComponentBubbleSettings;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Add<&T::toggleButtonNumber>().Handler<&T::OnToggleNumber>();
    fields.Add<&T::toggleButtonColor>().Handler<&T::OnToggleColor>();
    fields.Add<&T::toggleButtonLabel>().Handler<&T::OnToggleLabel>();
    fields.Add<&T::toggleButtonInfo>().Handler<&T::OnToggleInfo>();
    fields.Add<&T::toggleCrackAll>().Handler<&T::OnToggleCrackAll>();
    fields.Add<&T::toggleCrackSingle>().Handler<&T::OnToggleCrackSingle>();
}

// ---- Hiding ----

void Component_BubbleToggle::OnEnable() {
    SetChosen(toggleButton, !DrawnObject::S().m_hideOrbs);
}
void Component_BubbleToggle::OnToggleClick(bool isOn) {
    DrawnObject::S().m_hideOrbs = !isOn;
    LootController::ToggleOrbVisible();
}
void Component_BubbleToggle::Describe(Fields<Component_BubbleToggle>& fields) {
    using T = Component_BubbleToggle;
    fields.Require<&T::toggleButton>().Handler<&T::OnToggleClick>();
}

void OrbToggleVisible::Start() {
    Follow(DrawnObject::S().m_hideOrbs);
    LootController::S().OnOrbToggled.Add({this, &OrbToggleVisible::Follow});
}
void OrbToggleVisible::OnDestroy() {
    LootController::S().OnOrbToggled.Remove({this, &OrbToggleVisible::Follow});
}
void OrbToggleVisible::Follow(bool isHidden) {
    SetChosen(toggle, isHidden);
}
void OrbToggleVisible::ToggleOrb(bool) {
    Follow(DrawnObject::S().m_hideOrbs);  // the tap itself doesn't change it
    LootController::ShowTogglePanel();
}
void OrbToggleVisible::Describe(Fields<OrbToggleVisible>& fields) {
    using T = OrbToggleVisible;
    fields.Require<&T::toggle>().Handler<&T::ToggleOrb>();
}
