#pragma once
#include "commerce/shop/ShopTab.h"
#include "engine/core/List.h"
#include "foundation/Singleton.h"

class UiLabel;
class UiWidget;

/// What a button of the shop tells before it is pressed: how many things can be had, and that some are new.
class Component_NGUI_ShopButton : public Component {
public:
    void SetPipStatus(int count);
    void SetNewItemStatus(bool isNew);
    static void Describe(Fields<Component_NGUI_ShopButton>& fields);

private:
    Ref<Node> Button_Pip, NewItemSash;
    Ref<UiLabel> Button_PipCount;
};

class Component_NGUI_UberShop_Tab : public Component {
public:
    ShopButtonID Index() const { return m_index; }
    void SetSelected(bool isSelected);
    /// What its menu says of it now.
    void Refresh();
    void Event_Pressed();
    static void Describe(Fields<Component_NGUI_UberShop_Tab>& fields);

private:
    ShopButtonID m_index{};
    Ref<Node> SelectedSprite, m_deselectedSprite, LockedContainer, Icon;
};

/// The shop over a level: the frame with its tabs. Their pages are menus of their own, which tell it through
/// `ShopTab` what they have. It remembers the page that the player chose last.
class Component_NGUI_UberShop : public Singleton<Component_NGUI_UberShop> {
public:
    void ShowUberShop();
    // Open the page that sells for it, as its store is full.
    void SpendCoins() { ShowPage(ShopButtonID::EggShop); }
    void SpendStone() { ShowPage(ShopButtonID::BuildingShop); }
    /// Somebody has told the player what to get there.
    static void OpenNextAt(ShopButtonID tab);
    void CloseShopClicked();
    /// Another page takes its place at once.
    void GiveWay();
    void OnTabClicked(ShopButtonID tab);
    bool IsShown() const;
    bool IsAnyPageOpen() const { return m_openTab != ShopButtonID::None; }
    /// Counts anew what can be had, once in this frame: prices, balances or stars have changed.
    void RefreshUberShop();

    void Awake() override;
    void OnDisable() override;
    void Update() override;
    static void Describe(Fields<Component_NGUI_UberShop>& fields);

private:
    void ShowPage(ShopButtonID tab);
    void LeaveAfterimage();
    void Hide();
    void RefreshAllPips();
    void OpenTab(ShopButtonID tab);
    void SetTabActive(ShopButtonID tab, bool isActive);
    ShopButtonID FirstTab() const;

    Ref<Node> m_frame;
    Ref<Component_NGUI_ShopButton> m_hudButton;
    Ref<UiLabel> m_stars;                               // what the player has of them
    Ref<UiWidget> m_hudRecord;                          // where the shop shows them
    List<Ref<Component_NGUI_UberShop_Tab>> TabButtons;  // in the order in which they offer themselves
    ShopButtonID m_openTab = ShopButtonID::None;
    bool m_isDue = true;  // to be counted
    bool m_knowsPictures = false;
};
