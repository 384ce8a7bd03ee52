#pragma once
#include "commerce/shop/ShopPage.h"
#include "commerce/shop/ShopTicket.h"
#include "engine/core/Map.h"

/// What the shop sells for what the player earns: a row of the table "DataCatalogShop".
struct ShopMenu_ItemDefinition : ShopRow {
    int PermaCostIncrement = 0;  // how much dearer each purchase makes all that has the same tag
    std::string PermaIncrementTag;
    int CostCap = 0;       // below the base price there is none
    int Slot = 0;          // 0 is always there; the others compete for the places of their tab
    int UseNewLimite = 0;  // 1: the limit counts this row alone, not all rows with its object
    int Limit = 0;         // how often it can be bought; 0 is always
    int TabIndex = 0;      // in the table's count
    ObjectName RequireDiscoveryOf;

    static Task<> Init_LoadDefinitions();
    ShopButtonID Tab() const;
    int GetCurrentCost() const override;
    bool HasPermaCostIncrement() const { return PermaCostIncrement > 0; }
    bool HasLimit() const { return Limit > 0; }
    int NumLeft() const;  // of a limited one
    bool CanShowInShop() const;
    /// Counts a purchase, which may make it dearer or use its limit up. The caller saves.
    void Purchased() const;
    static void Describe(Fields<ShopMenu_ItemDefinition>& fields);

private:
    const std::string& LimitKey() const { return UseNewLimite == 1 ? SaveID : PrefabName; }
};

/// The page of a tab with eggs, chests or nests.
class Component_NGUI_ShopMenu : public ShopPage {
public:
    using Items = std::vector<Ptr<const ShopMenu_ItemDefinition>>;
    /// In the table's order.
    static const Map<std::string, Items>& MenuItemDefinitionsPerTag();
    /// What the tab offers in this level.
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
