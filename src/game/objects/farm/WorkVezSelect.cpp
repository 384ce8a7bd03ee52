#include "objects/farm/WorkVezSelect.h"

#include "creatures/Monster.h"
#include "engine/text/Format.h"
#include "engine/ui/FillRows.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiSprite.h"
#include "objects/PrefabDB.h"
#include "objects/farm/Component_VezWorkerBar.h"
#include "objects/merge/DrawnObject.h"
#include "text/ScriptLocalization.h"

WorkVezSelectDefinition::WorkVezSelectDefinition(Shared<SetFarmDefinition> farm)
    : ModalDialogDefinition("work/ModalWorkSelect"),
      WorkDefinition(farm),
      Monsters(Monster::GetWorkMonsters(farm->Target->WorkBar->Work().VezId)) {}

// ---- A dragon ----

void SetFarmVez_Item::SetVez(const MonsterInfo& dragon, bool selectMode) {
    _monsterInfo = dragon;
    SetText(vez_name, dragon.NameToShow());
    SetText(vez_lv,
            Format(ScriptLocalization::Script::ObjectLevelLabel_WithNumber(), dragon.Definition->ItemLevel));
    icon->SetSprite(PrefabDB::GetSpriteFromSpriteReference(dragon.Definition->PrefabName));
    Show(btn_work, !selectMode);
    Show(btn_change, !selectMode);
    Show(btn_select, selectMode);
}
void SetFarmVez_Item::OnSelect() {
    OnSelectMonster(this);
}
void SetFarmVez_Item::SetIndicator(Ref<Node> indicator) const {
    indicator->SetParent(IndicatorTransform, false);
    indicator->SetLocalPosition({});
    Show(indicator, true);
}

void SetFarmVez_Item::Describe(Fields<SetFarmVez_Item>& fields) {
    using T = SetFarmVez_Item;
    fields.Require<&T::vez_name>().Require<&T::icon>().Require<&T::vez_lv>();
    fields.Add<&T::btn_work>().Add<&T::btn_select>().Add<&T::btn_change>();
    fields.Add<&T::IndicatorTransform>().Handler<&T::OnSelect>();
}

// ---- All of them ----

void Component_WorkVezSelect::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    auto choice = definition.As<WorkVezSelectDefinition>();
    if (!choice) throw InvalidOperation("there is no dragon to choose");
    ActiveMonster = choice->WorkDefinition->Selected;
    FillRows<SetFarmVez_Item>(grid, "Farm_Dragon", choice->Monsters,
                              [this](SetFarmVez_Item& item, const MonsterInfo& dragon) {
                                  item.SetVez(dragon, true);
                                  item.OnSelectMonster = {this, &Component_WorkVezSelect::Select};
                                  if (ActiveMonster && ActiveMonster->Guid == dragon.Guid) Select(&item);
                              });
}

void Component_WorkVezSelect::Select(Ref<SetFarmVez_Item> item) {
    ActiveMonster = item->Dragon();
    item->SetIndicator(Indicator);
}

void Component_WorkVezSelect::UseCurrentVez() {
    if (IsClosing()) return;
    if (ActiveMonster) m_definition.As<WorkVezSelectDefinition>()->ChangeMonster(*ActiveMonster);
    CloseButtonPressed();
}

void Component_WorkVezSelect::Describe(Fields<Component_WorkVezSelect>& fields) {
    using T = Component_WorkVezSelect;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&T::grid>().Require<&T::Indicator>().Handler<&T::UseCurrentVez>();
}
