#include "ui/InLevel_UIEventHandler.h"

#include "board/fog/Component_FogArea.h"
#include "level/Goal.h"
#include "ui/ToastMgr.h"

void InLevel_UIEventHandler::TryShowFogGoalInfoPanel(Ref<Component_FogArea> area) {
    const Goal& goal = *area->FogGoal();
    ToastMgr::Toast(goal.Text() + " " + goal.CountLabelText());
}
