#include "events/screens/Modal_FinalEventMissionReward.h"

#include <fmt/format.h>

#include "core/game/Game.h"
#include "engine/text/Format.h"
#include "engine/ui/FillRows.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiProgressBar.h"
#include "events/live/Modal_FinalEventMissionReward_Item.h"
#include "events/live/ZoEventManager.h"
#include "level/Level.h"
#include "level/LevelGoals.h"
#include "text/ScriptLocalization.h"

void Modal_FinalEventMissionReward::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    const Shared<ZoEventDefinition>& event = ZoEventManager::S().eventDefinition;
    if (!event || !Game::S().CurrentLevel) return CloseButtonPressed();
    const LevelGoals& goals = Game::S().CurrentLevel->Data.Goals();
    int done = goals.GoalsCompleteInAllChains(), total = goals.GoalChainTotalCount();
    Show(RewardsCollectedContainer, done == total);
    Show(ProgressContainer, done != total);
    SetValue(ProgressFill, total > 0 ? float(done) / float(total) : 0);
    SetText(ProgressLabel,
            Format(ScriptLocalization::Script::YourProgress(), fmt::format("{}/{}", done, total)));
    using Row = Modal_FinalEventMissionReward_Item;
    FillRows<Row>(items, "ModalEventReward_Item", event->zoEventCustomData().finalMissionRewards,
                  [](Row& row, const ZoEventRewardItem& item) { row.SetItem(item); });
    ZoEventManager::SetRewardPopupAutoShown();
}

void Modal_FinalEventMissionReward::Describe(Fields<Modal_FinalEventMissionReward>& fields) {
    using T = Modal_FinalEventMissionReward;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&T::items>().Require<&T::ProgressContainer>();
    fields.Require<&T::RewardsCollectedContainer>();
    fields.Add<&T::ProgressFill>().Add<&T::ProgressLabel>();
}
