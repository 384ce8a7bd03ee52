#pragma once
#include "commerce/gold/FrameData.h"
#include "engine/core/List.h"

class RechargeFrame_Component;
class UiGrid;
class UiScrollView;
class UiToggle;

/// The goods of one half of the gold shop: a ticket for each, and a filter for each kind of goods. What can't
/// be bought now comes last, or is hidden, as the player prefers.
class Component_GoldShopScrollView : public Component {
public:
    void Awake() override;
    void OnEnable() override;
    /// Shows the goods of one kind; `Func` means all. Called by whatever opens the shop.
    void Choose(ShopTag kind);
    void OnChoice(bool isOn);
    static void Describe(Fields<Component_GoldShopScrollView>& fields);

protected:
    virtual std::vector<FrameData> QueryData() const = 0;

private:
    struct Choice {
        Ref<UiToggle> toggle;
        ShopTag tag{};
        static void Describe(Fields<Choice>& fields);
    };
    void Refresh();
    void BuildAnew();

    Ref<UiGrid> Grid;
    Ref<UiScrollView> m_scrollView;
    Ref<Node> m_whenEmpty;
    std::vector<Choice> Toggles;
    std::vector<std::string> m_shown;  // save ids of the goods
    ShopTag m_kind{};                  // the kind of these goods
    List<Ref<RechargeFrame_Component>> Items;
};

/// What the store sells.
class Component_RechargeScrollView : public Component_GoldShopScrollView {
    std::vector<FrameData> QueryData() const override;
};
/// What costs copper.
class Component_ShopScrollView : public Component_GoldShopScrollView {
    std::vector<FrameData> QueryData() const override;
};
