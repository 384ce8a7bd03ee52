#pragma once
#include "engine/core/List.h"
#include "objects/farm/WorkDefinition.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class Component_NGUI_DrawnObjectIcon;
class DrawnObject;
class MatchObjectDefinition;
class UiButton;
class UiLabel;

/// Everything that a land asks for.
class ShowOrderDefinition : public ModalDialogDefinition {
public:
    /// The goods are drawn when it is first shown, unless they are known.
    ShowOrderDefinition(Ref<DrawnObject> land, std::string order, OrderDefinition::Goods goods = {})
        : ModalDialogDefinition("work/ModalWorkOrder"),
          OrderId(std::move(order)),
          Target(land),
          Goods(std::move(goods)) {}

    const std::string OrderId;
    const Ref<DrawnObject> Target;
    OrderDefinition::Goods Goods;
};

/// One kind of thing that an order asks for.
class Component_OrderItem : public Component {
public:
    /// Fills one place after another, and hides the rest.
    static void Fill(const List<Ref<Component_OrderItem>>& places, const OrderDefinition::Goods& goods);
    void ShowItemInfo();
    static void Describe(Fields<Component_OrderItem>& fields);

private:
    void Init(const std::string& name, int count);

    Ref<Component_NGUI_DrawnObjectIcon> icon;
    Ref<UiLabel> labelName, lableCount, progressLabel;
    Ref<Node> SpCheck;
    Ptr<MatchObjectDefinition> m_kind;
};

class Component_ShowOrder : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void Update() override;
    void OnCommit();
    static void Describe(Fields<Component_ShowOrder>& fields);

private:
    List<Ref<Component_OrderItem>> items;
    Ref<UiButton> btn_Commit;
    bool m_isAllThere = false;
};

/// What "Hand it over" does on each screen. All screens about the work close afterwards.
Task<> HandOver(Shared<ModalDialogDefinition> screen, Ref<DrawnObject> land, OrderDefinition::Goods goods);
