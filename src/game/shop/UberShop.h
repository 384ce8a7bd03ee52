#pragma once
#include "engine/core/List.h"
#include "foundation/Singleton.h"
#include "shop/ShopTab.h"

class UiLabel;
class UiWidget;

/// What a shop button shows before it is pressed: how many things can be bought, and whether some are new.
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
    /// Updates it from its menu.
    void Refresh();
    void Event_Pressed();
    static void Describe(Fields<Component_NGUI_UberShop_Tab>& fields);

private:
    ShopButtonID m_index{};
    Ref<Node> SelectedSprite, m_deselectedSprite, LockedContainer, Icon;
};

/// The shop over a level: the frame with its tabs. Each page is a menu of its own, which reports through
/// `ShopTab` what it has. The shop remembers the last page that the player chose.
class Component_NGUI_UberShop : public Singleton<Component_NGUI_UberShop> {
public:
    void ShowUberShop();
    // These open the page for spending a currency whose store is full.
    void SpendCoins() { ShowPage(ShopButtonID::EggShop); }
    void SpendStone() { ShowPage(ShopButtonID::BuildingShop); }
    /// For when the player has just been told what to get there.
    static void OpenNextAt(ShopButtonID tab);
    void CloseShopClicked();
    /// Makes room for another page without closing first.
    void GiveWay();
    void OnTabClicked(ShopButtonID tab);
    bool IsShown() const;
    bool IsAnyPageOpen() const { return m_openTab != ShopButtonID::None; }
    /// Recounts what can be bought, once in this frame: prices, balances or stars have changed.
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
    Ref<UiLabel> m_stars;                               // the player's number of stars
    Ref<UiWidget> m_hudRecord;                          // the shop's own stars cover this
    List<Ref<Component_NGUI_UberShop_Tab>> TabButtons;  // in the order in which they are preferred
    ShopButtonID m_openTab = ShopButtonID::None;
    bool m_isDue = true;  // must be recounted
    bool m_knowsPictures = false;
};
