#include "creatures/Component_DragonSleepControl.h"

#include "board/grid/Board.h"
#include "core/app/FablecrestAppConfig.h"
#include "creatures/Component_MonsterHome.h"
#include "creatures/Monster.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiButton.h"
#include "reports/ZoAnalyticsHelper.h"
#include "sound/AudioManager.h"
#include "worldmap/tips/TomeTip.h"

namespace {
constexpr Vector3 PositionOffset{0, 0.6f, -1};
}

Ref<Component_DragonSleepControl> Component_DragonSleepControl::AttachTo(Ref<Component_MonsterHome> home) {
    Ref<Node> panel = Board::CreateInWorldUI("NGUI_InWorld_DragonSleepControl", home->GetNode()->Position());
    auto control = panel ? panel->GetComponent<Component_DragonSleepControl>() : nullptr;
    if (control) control->_target = home;
    return control;
}

void Component_DragonSleepControl::Update() {
    if (!_target || !FablecrestAppConfig::MANUAL_WAKE_SLEEP_ENABLED()) return Destroy(GetNode());
    if (!Component_MonsterHome::FocusedHome()) Monster::SetHomeFocus();
    bool isFocused = Component_MonsterHome::FocusedHome() == _target;
    Show(Panel, isFocused);
    if (!isFocused) return;
    GetNode()->SetPosition(_target->GetNode()->Position() + PositionOffset);
    SetUsable(ButtonWake, !_target->Sleepers().IsEmpty() || !_target->Relaxers().IsEmpty());
    SetUsable(ButtonForceSleeping, Monster::AnyAwake());
}

void Component_DragonSleepControl::OnWake() {
    if (!_target) return;
    Monster::KeepOutOf(_target->GetComponent<DrawnObject>());
    float slept = _target->SecondsSlept();
    int count = _target->WakeAllSleepers();
    AudioManager::Play("SFX_ForceDragonsWakeUp");
    TomeTip::ShowGameTip(GameTipTypeID::Tip_WakeTest_WakeButton);
    ZoAnalyticsHelper::SendManualWakeEvent(count, slept);
}

void Component_DragonSleepControl::OnForceSleeping() {
    int count = Monster::ForceAllToSleep();
    AudioManager::Play("SFX_ForceDragonsGoToSleep");
    TomeTip::ShowGameTip(GameTipTypeID::Tip_WakeTest_SendToSleepButton);
    ZoAnalyticsHelper::SendManualSleepEvent(count);
}

void Component_DragonSleepControl::Describe(Fields<Component_DragonSleepControl>& fields) {
    using T = Component_DragonSleepControl;
    fields.Require<&T::Panel>().Require<&T::ButtonWake>().Require<&T::ButtonForceSleeping>();
    fields.Handler<&T::OnWake>().Handler<&T::OnForceSleeping>();
}
