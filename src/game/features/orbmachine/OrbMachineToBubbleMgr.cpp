#include "features/orbmachine/OrbMachineToBubbleMgr.h"

#include "core/game/Game.h"
#include "core/game/TableValues.h"
#include "engine/core/Time.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "text/ScriptLocalization.h"

void OrbMachineToBubbleMgr::SetToBubbleMode(bool enabled) {
    if (enabled) ToOrbComplete();
    InBubbleMode = enabled;
}
void OrbMachineToBubbleMgr::ToOrbComplete() {
    _startTime = Time::GameTime();
}

void OrbMachineToBubbleMgr::OnTick(double time) {
    bool isIdle = time - _startTime >= TableValues::Get().OrbMachine_MakeBubbleIdleTime;
    if (InBubbleMode && isIdle && !Game::IsModalShowingInLevel() && !PopupManager::First())
        ShowAutoClosePanel().Forget();
}
Task<> OrbMachineToBubbleMgr::ShowAutoClosePanel() {
    auto question =
        ModalDialogDefinition_FocusObj::Create({}, ScriptLocalization::Script::BM_MergeBubble5MinTips());
    if (co_await PopupManager::ShowAsync(question))
        SetToBubbleMode(false);
    else
        ToOrbComplete();
}
