#pragma once
#include "commerce/gold/FrameData.h"

class Ticket;
class UiGrid;

/// The ticket of something in the gold shop. Shows a countdown until it can be bought again; one that is too
/// expensive waits for more money.
class RechargeFrame_Component : public Component {
public:
    void SetInfo(FrameData data);
    /// Its price or remaining wait, and the extras of the first purchase.
    void UpdateInfo();
    void Event_Pressed();

    void Update() override;
    static void Describe(Fields<RechargeFrame_Component>& fields);

private:
    std::optional<FrameData> m_packDefinition;
    int64_t m_shownWait = 0;  // seconds
    bool m_canPay = true;

    Ref<Ticket> m_ticket;
    Ref<UiSprite> m_mainIcon, PriceIcon;
    Ref<UiLabel> Title, ItemDescription, m_mainIconNum, m_limit;
    Ref<CurrencyAmounts> m_amounts;
    Ref<UiGrid> m_bundle;
    Ref<Node> m_price;  // for one of the game's currencies
    Ref<UiLabel> m_cost, m_word;
    Ref<Node> SoldOut_Icon;
    Ref<Node> DiscountContainer, DoubleContainer, FirstSilver;
    Ref<UiLabel> Value_Stamp, Double_Leaf_Label, FirstSilverLabel;
};
