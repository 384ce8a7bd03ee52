#pragma once
#include "objects/farm/SetFarmDefinition.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class Component_OrderItem;
class UiLabel;
class UiProgressBar;
class UiSprite;

/// The work on a land: starts it, or ends it sooner.
class Component_VezWorkerPanel : public Component_NGUI_ModalDialog_ThreeButton {
public:
    static constexpr int k_wakeCost = 30;  // gems
    /// For developers: what it last showed.
    struct Statics {
        OrderDefinition::Goods latestGoods;
        std::string latestDragon;
    };
    static Statics& S() { return Static<Statics>(); }

    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void Update() override;
    void ChooseDragon();
    void StartWork();
    void CompleteWithGem();
    void CompleteWithGolden();
    void CompleteWithOrder();
    void ShowOrder();
    void WatchVideo();
    void OnEffectToggle();
    static void Describe(Fields<Component_VezWorkerPanel>& fields);

private:
    Shared<SetFarmDefinition> Farm() const { return m_definition.As<SetFarmDefinition>(); }
    void ShowDragon();
    void ShowGoods();
    void ShowTime(double seconds, float share);
    void Pay(CurrencyID currency, int cost);

    List<Ref<Component_OrderItem>> orders;
    Ref<UiSprite> vezHeader, Sp_Resource;
    Ref<UiLabel> vezCategory, vezLv, Cooldown_label, ExplorerNumber, m_moreCount;
    List<Ref<UiLabel>> labelResources;
    Ref<UiProgressBar> Cooldown_Slider;
    Ref<Node> unknownVez, m_change, m_more, m_film, Start_Panel, SpeedUp_Panel, EffectOffSprite;
};
