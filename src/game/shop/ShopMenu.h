#pragma once
#include "engine/core/Map.h"
#include "shop/ShopPage.h"
#include "shop/ShopTicket.h"

/// What the shop sells for currencies earned in play: a row of the table "DataCatalogShop".
struct ShopMenu_ItemDefinition : ShopRow {
    int PermaCostIncrement = 0;  // how much each purchase raises the price of everything with the same tag
    std::string PermaIncrementTag;
    int CostCap = 0;       // the highest price; ignored if below the base price
    int Slot = 0;          // 0: always there; the others compete for their tab's places
    int UseNewLimite = 0;  // 1: the limit applies to this row alone, not to all rows with its object
    int Limit = 0;         // how often it can be bought; 0 for no limit
    int TabIndex = 0;      // the table's number for its tab
    ObjectName RequireDiscoveryOf;

    static Task<> Init_LoadDefinitions();
    ShopButtonID Tab() const;
    int GetCurrentCost() const override;
    bool HasPermaCostIncrement() const { return PermaCostIncrement > 0; }
    bool HasLimit() const { return Limit > 0; }
    int NumLeft() const;  // How many are left of a limited one.
    bool CanShowInShop() const;
    /// Records a purchase, which may raise the price or reach the limit. The caller saves.
    void Purchased() const;
    static void Describe(Fields<ShopMenu_ItemDefinition>& fields);

private:
    const std::string& LimitKey() const { return UseNewLimite == 1 ? SaveID : PrefabName; }
};

/// The page for a tab of eggs, chests or nests.
class Component_NGUI_ShopMenu : public ShopPage {
public:
    using Items = std::vector<Ptr<const ShopMenu_ItemDefinition>>;
    /// In the table's order.
    static const Map<std::string, Items>& MenuItemDefinitionsPerTag();
    /// What the tab offers in the current level.
    static Items GetCandidateShopItemDefinitions(ShopButtonID tab);

    static void Register();

protected:
    std::vector<Ptr<const ShopRow>> Rows() const override;
};

class Component_NGUI_ShopMenu_Scroll_Item : public ShopTicket {
public:
    void UpdateInfo() override;
    static void Describe(Fields<Component_NGUI_ShopMenu_Scroll_Item>& fields);

protected:
    const char* StoreType() const override;
    Ref<DrawnObject> Deliver() override;
    std::string TextForBought() const override;

private:
    const ShopMenu_ItemDefinition& Item() const {
        return static_cast<const ShopMenu_ItemDefinition&>(*Row());
    }
    Ref<UiLabel> QuantityLeftLabel;
};
