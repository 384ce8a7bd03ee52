#pragma once
#include "engine/core/Component.h"
#include "engine/core/List.h"
#include "engine/core/Ptr.h"

class CurrencyAmounts;
class PremiumCurrencyPackDefinition;
class UiGrid;
class UiLabel;
class UiSprite;

/// The offer of a month card, or the state of the player's card.
class Component_MonthCardFrame : public Component {
public:
    void SetInfo(Ptr<PremiumCurrencyPackDefinition> pack);
    void Update() override;
    Ptr<PremiumCurrencyPackDefinition> GetPackDefinition() const { return _packDefinition; }
    void OnBuy();
    void OnCollect();
    static void Describe(Fields<Component_MonthCardFrame>& fields);

private:
    Ptr<PremiumCurrencyPackDefinition> _packDefinition;
    Ref<UiSprite> m_mainIcon;
    Ref<UiLabel> Title, Cost, LeftDays, NextTime;
    Ref<CurrencyAmounts> m_amounts;
    Ref<UiGrid> ExtraRewards;
    Ref<Node> PriceContainer, WaitingForRecieve, AlreadyRecieved;
};

/// The offers of all month cards.
class RechargeComponent : public Component {
public:
    void Awake() override;
    void OnEnable() override { InitMonthCards(); }
    static void Describe(Fields<RechargeComponent>& fields);

private:
    void InitMonthCards();
    Ref<UiGrid> MonthCardGrid;
    List<Ref<Component_MonthCardFrame>> MonthCardFrames;
};
