#pragma once
#include <vector>

#include "data/CurrencyID.h"
#include "data/TableNames.h"
#include "engine/core/Ptr.h"
#include "engine/core/Task.h"
#include "foundation/Ranges.h"
#include "foundation/Singleton.h"
#include "objects/merge/RarityName.h"

class Component_NGUI_LootInfoButton;
class Component_NGUI_UITransition;
class MatchObjectDefinition;
class Ticket;
class UiButton;
class UiGrid;
class UiLabel;
class UiSprite;
struct SaveData_TimedShopEntry;

/// Something that Zozi may bring: a row of the table "DataTimedShop".
struct TimedShopMenu_ItemDefinition {
    static constexpr const char* k_mystery = "Mystery";

    std::string TimedShopId;
    LootTableName LootOrPrefabId;
    std::string Slot;  // "1" to "3", or "Mystery"
    int Weight = 0;
    RangeI SaleLimitRange;
    CurrencyID CurrencyType{};
    int BaseCost = 0, CostIncrement = 0;  // added for each one bought
    ObjectName RequireDiscoveryOf;

    static void Init_LoadDefinitions();
    static void Describe(Fields<TimedShopMenu_ItemDefinition>& fields);
};

/// Something that Zozi has with him now.
struct TimedShopOffer {
    Ptr<const TimedShopMenu_ItemDefinition> row;
    Ptr<MatchObjectDefinition> object;

    /// How many there are, and how many were bought. None once he has other things.
    Ptr<SaveData_TimedShopEntry> Saved() const;
    bool IsMystery() const { return row->Slot == TimedShopMenu_ItemDefinition::k_mystery; }
    bool IsSoldOut() const { return NumLeft() <= 0; }
    int NumLeft() const;
    int GetCurrentCost() const;
    /// Pays for it and puts it on the board, or into a bubble. False if the player can't afford
    /// it, or nothing is left.
    bool TryBuy() const;
};

/// A ticket of Zozi's shop.
class Component_NGUI_TimedShopMenu_Scroll_Item : public Component {
public:
    void SetInfo(const TimedShopOffer& offer);
    void UpdateInfo();
    void Event_Pressed();
    static void Describe(Fields<Component_NGUI_TimedShopMenu_Scroll_Item>& fields);

private:
    enum class State { Waiting, Closed, SoldOut, Free, Costs };
    State GetState() const;
    bool CanPay() const;
    void ShowThing(State state);
    void ShowStub(State state);
    Task<> Buy();

    TimedShopOffer m_offer;
    bool m_isMysteryLocked = false;  // it can be opened, but hasn't been yet
    bool _purchaseInProgress = false;
    Ref<Ticket> m_button;
    Ref<UiSprite> m_drawnShopItemIcon, m_drawnCurrencyIcon;
    Ref<UiLabel> m_itemName, m_itemDesc, m_cost, m_word;
    RarityName m_name;
    Ref<Node> m_price, m_container_soldOut, m_ticks, m_rays;
    std::vector<Ref<Node>> TickGameObjects;
    Ref<Component_NGUI_LootInfoButton> m_lootInfo;
};

/// Zozi's shop: four things, the last one a surprise until the others are sold out. With each new
/// errand he brings others.
class Component_NGUI_TimedShopMenu : public Singleton<Component_NGUI_TimedShopMenu> {
public:
    static void GenerateItemsForSmartTimedShop();
    static void LoadItemsForSmartTimedShopFromSave();
    /// By slot, the mystery last.
    static std::vector<TimedShopOffer> Offers();
    static bool IsMysteryItemUnlocked();
    /// Everything that the surprise can be.
    static std::vector<Ptr<const TimedShopMenu_ItemDefinition>> SlotMysteryMenuItemDefinitions();

    // ---- For the shop's tab ----
    static bool IsActive();
    static int TimedShopCount();
    static int TimedShopNewItemCount();
    static void MenuButtonPressed();
    static void HideTimedShopMenu();

    void Awake() override;
    void Update() override;
    static void Describe(Fields<Component_NGUI_TimedShopMenu>& fields);
    static void Register();

private:
    void Open();
    void RefreshItems();

    Ref<Component_NGUI_UITransition> TimedShopMenu_Container;
    Ref<UiGrid> TimedShopMenu_Grid;
    Ref<UiLabel> ZoziCountdownText;
    List<Ref<Component_NGUI_TimedShopMenu_Scroll_Item>> NGUI_MenuItems;
};
