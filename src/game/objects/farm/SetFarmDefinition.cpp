#include "objects/farm/SetFarmDefinition.h"

#include "creatures/Monster.h"
#include "objects/farm/Component_VezWorkerBar.h"
#include "objects/merge/DrawnObject.h"

SetFarmDefinition::SetFarmDefinition(Ref<DrawnObject> land, const char* view)
    : ModalDialogDefinition(view), Target(land) {
    const Component_VezWorkerBar& bar = *land->WorkBar;
    Selected =
        bar.Status == WorkStatus::None ? Monster::GetWorkMonsterByVezName(bar.Work().VezId) : bar.Worker();
}

bool SetFarmDefinition::CheckSelected() {
    const std::string& kind = Target->WorkBar->Work().VezId;
    for (const MonsterInfo& free : Monster::GetWorkMonsters(kind)) {
        if (!Selected || free.Guid != Selected->Guid) continue;
        Selected = free;  // it may have entered or left its home in the meantime
        return true;
    }
    Selected = Monster::GetWorkMonsterByVezName(kind);
    return false;
}
