#include "ui/InLevel_UIEventHandler.h"

#include "board/fog/Component_FogArea.h"
#include "board/grid/Board.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "level/Goal.h"

void InLevel_UIEventHandler::TryShowFogGoalInfoPanel(Ref<Component_FogArea> area) {
    const Goal& goal = *area->FogGoal();
    Ref<Node> panel = Board::CreateInWorldUI("NGUI_InWorld_FogGoal", area->GetNode()->Position());
    if (auto label = panel ? panel->GetComponentInChildren<UiLabel>() : nullptr)
        SetText(label, goal.HelpText() + "\n" + goal.CountLabelText());
}

void InLevel_UIEventHandler::ShowCloudDungeonLockPanel(Ref<Component_FogArea> area) {
    Board::CreateInWorldUI("NGUI_InWorld_KeyFog", area->GetNode()->Position());
}
