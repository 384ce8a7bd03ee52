#include "ui/InLevel_UIEventHandler.h"

#include "board/fog/Component_FogArea.h"
#include "board/grid/Board.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "level/Goal.h"
#include "loot/views/Component_CurrencyBar.h"
#include "ui/popups/Component_NGUI_UITransition.h"

void InLevel_UIEventHandler::Describe(Fields<InLevel_UIEventHandler>& fields) {
    using T = InLevel_UIEventHandler;
    fields.Add("Bar_Coins", &T::Bar_Coins).Add("Bar_Stone", &T::Bar_Stone);
    fields.Add("Bar_Premium", &T::Bar_Premium).Add("Bar_Energy", &T::Bar_Energy);
    fields.Add("ScorePointsFlyTarget", &T::ScorePointsFlyTarget);
    fields.Add("Obj_EggButtonSpendBannerTransitioner", &T::Obj_EggButtonSpendBannerTransitioner)
        .Add("Obj_BuildButtonSpendBannerTransitioner", &T::Obj_BuildButtonSpendBannerTransitioner);
}

void InLevel_UIEventHandler::ShowSpendBanner(CurrencyID currency) {
    if (!Exists()) return;
    Ref<Component_NGUI_UITransition> banner = currency == CurrencyID::Emblems
                                                  ? Instance()->Obj_EggButtonSpendBannerTransitioner
                                                  : Instance()->Obj_BuildButtonSpendBannerTransitioner;
    if (banner && !banner->IsShowing()) banner->Show();
}

void InLevel_UIEventHandler::TryShowFogGoalInfoPanel(Ref<Component_FogArea> area) {
    const Goal& goal = *area->FogGoal();
    Ref<Node> panel = Board::CreateInWorldUI("NGUI_InWorld_FogGoal", area->GetNode()->Position());
    if (auto label = panel ? panel->GetComponentInChildren<UiLabel>() : nullptr)
        SetText(label, goal.HelpText() + "\n" + goal.CountLabelText());
}

void InLevel_UIEventHandler::ShowCloudDungeonLockPanel(Ref<Component_FogArea> area) {
    Board::CreateInWorldUI("NGUI_InWorld_KeyFog", area->GetNode()->Position());
}
