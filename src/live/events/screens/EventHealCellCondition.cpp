#include "events/screens/EventHealCellCondition.h"

#include "board/grid/Board.h"
#include "engine/core/Scene.h"
#include "engine/ui/Ui.h"
#include "events/live/ZoEventManager.h"
#include "events/screens/EventScreen.h"

void EventHealCellCondition::Describe(Fields<EventHealCellCondition>& fields) {
    using T = EventHealCellCondition;
    fields.Add<&T::Shop>().Add<&T::Gacha>().Add<&T::cellCnt>();
}

void EventHealCellCondition::Start() {
    if (const Shared<ZoEventDefinition>& event = ZoEventManager::S().eventDefinition) {
        const ZoEventCustomData& data = event->zoEventCustomData();
        if (Shop) cellCnt = std::max(cellCnt, data.shopUnlockThreshold);
        if (Gacha) cellCnt = std::max(cellCnt, data.gachaUnlockThreshold);
    }
    Show(GetNode(), false);
    if (Ref<EventScreen> screen = EventScreen::Instance()) screen->AddEventStatusChecker(this);
    CheckTriggers(true);
}
void EventHealCellCondition::OnDestroy() {
    if (EventScreen::Exists()) EventScreen::Instance()->RemoveEventStatusChecker(this);
}

void EventHealCellCondition::CheckTriggers(bool) {
    if (Board::Instance()->GetHealedCellCount() <= cellCnt) return;
    Show(GetNode(), true);
    Destroy(Ref<Component>(this));
}
