#pragma once
#include "features/farm/WorkDefinition.h"
#include "ui/popups/Component_NGUI_ModalDialog_ThreeButton.h"

class Component_NGUI_DrawnObjectIcon;
class DrawnObject;
class MatchObjectDefinition;
class UiLabel;
class UiProgressBar;
class UiSprite;

/// The work on a land: begins one, or ends it sooner.
class SetFarmDefinition : public ModalDialogDefinition {
public:
    explicit SetFarmDefinition(Ref<DrawnObject> land)
        : ModalDialogDefinition("work/ModalWorkDragon"), Target(land) {}

    Ref<DrawnObject> Target;
    Ptr<const OrderDefinition> Order;
    OrderDefinition::Goods Goods;  // as they were drawn when it was shown first
    double PaidAt = -1e9;          // on the frame's clock
};

/// One kind of things that an order asks for.
class Component_OrderItem : public Component {
public:
    void Init(const std::string& name, int count);
    void ShowItemInfo();
    static void Describe(Fields<Component_OrderItem>& fields);

private:
    Ref<Component_NGUI_DrawnObjectIcon> icon;
    Ref<UiLabel> labelName, lableCount, progressLabel;
    Ref<Node> SpCheck;
    Ptr<MatchObjectDefinition> m_kind;
};

class Component_VezWorkerPanel : public Component_NGUI_ModalDialog_ThreeButton {
public:
    static constexpr int k_wakeCost = 30;  // gems
    /// What it showed last, for developers.
    struct Statics {
        OrderDefinition::Goods latestGoods;
        std::string latestDragon;
    };
    static Statics& S() { return Static<Statics>(); }

    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void Update() override;
    void StartWork();
    void CompleteWithGem();
    void CompleteWithGolden();
    void CompleteWithOrder();
    void WatchVideo();
    void OnEffectToggle();
    static void Describe(Fields<Component_VezWorkerPanel>& fields);

private:
    Shared<SetFarmDefinition> Farm() const { return m_definition.As<SetFarmDefinition>(); }
    void ShowDragon(const WorkDefinition& work);
    void ShowGoods();
    void ShowTime(double seconds, float share);
    void Pay(CurrencyID currency, int cost);

    List<Ref<Component_OrderItem>> orders;
    Ref<UiSprite> vezHeader, Sp_Resource;
    Ref<UiLabel> vezCategory, vezLv, Cooldown_label, ExplorerNumber;
    List<Ref<UiLabel>> labelResources;
    Ref<UiProgressBar> Cooldown_Slider;
    Ref<Node> unknownVez, Start_Panel, SpeedUp_Panel, EffectOffSprite;
};
