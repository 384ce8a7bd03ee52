#pragma once
#include "engine/core/Callback.h"
#include "objects/farm/SetFarmDefinition.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class UiGrid;
class UiLabel;
class UiSprite;

/// Lets the player choose which dragon goes to work.
class WorkVezSelectDefinition : public ModalDialogDefinition {
public:
    explicit WorkVezSelectDefinition(Shared<SetFarmDefinition> farm);
    void ChangeMonster(const MonsterInfo& dragon) { WorkDefinition->Selected = dragon; }

    const Shared<SetFarmDefinition> WorkDefinition;
    const std::vector<MonsterInfo> Monsters;  // the dragons that can go, lowest first
};

/// A dragon that can go to work: one of several choices, or the proposed one.
class SetFarmVez_Item : public Component {
public:
    void SetVez(const MonsterInfo& dragon, bool selectMode);
    const MonsterInfo& Dragon() const { return _monsterInfo; }
    void OnSelect();
    void SetIndicator(Ref<Node> indicator) const;
    static void Describe(Fields<SetFarmVez_Item>& fields);

    Callback<void(Ref<SetFarmVez_Item>)> OnSelectMonster;

private:
    MonsterInfo _monsterInfo;
    Ref<UiLabel> vez_name, vez_lv;
    Ref<UiSprite> icon;
    Ref<Node> btn_work, btn_select, btn_change, IndicatorTransform;
};

class Component_WorkVezSelect : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void UseCurrentVez();
    static void Describe(Fields<Component_WorkVezSelect>& fields);

private:
    void Select(Ref<SetFarmVez_Item> item);

    std::optional<MonsterInfo> ActiveMonster;
    Ref<UiGrid> grid;
    Ref<Node> Indicator;
};
