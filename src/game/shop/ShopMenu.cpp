#include "shop/ShopMenu.h"

#include <algorithm>
#include <deque>

#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "core/game/LoadScript.h"
#include "data/RowReader.h"
#include "engine/core/Waits.h"
#include "engine/text/Format.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "level/Level.h"
#include "loot/PermaCostIncManager.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "shop/ShopSaveManager.h"
#include "text/ScriptLocalization.h"

using Item = ShopMenu_ItemDefinition;
using Menu = Component_NGUI_ShopMenu;

namespace {
struct Loaded {
    std::deque<Item> rows;
    Map<std::string, Menu::Items> perTag;
    Map<ShopButtonID, int> SlotShowCount;  // places for competing rows
    bool isLoaded = false;
};
}  // namespace

// ---- The catalogue ----

void Item::Describe(Fields<ShopMenu_ItemDefinition>& fields) {
    fields.Inherit<ShopRow>();
    fields.Add("Perma-Increment", &Item::PermaCostIncrement);
    fields.Add("Perma-Increment Tag", &Item::PermaIncrementTag).Add("Cost Cap", &Item::CostCap);
    fields.Add<&Item::Slot>().Add("Items", &Item::UseNewLimite).Add("Purchase Limit", &Item::Limit);
    fields.Add<&Item::TabIndex>().Add("Required Discovery", &Item::RequireDiscoveryOf);
    fields.Add("Icon Scale Factor", &Item::IconScaleFactor);
}

Task<> Item::Init_LoadDefinitions() {
    constexpr int k_rowsPerFrame = 500;
    Loaded& loaded = Static<Loaded>();
    if (std::exchange(loaded.isLoaded, true)) co_return;
    int read = 0;
    for (const ExcelRow& cells : ExcelTextDatabaseLoader(ExcelTextDatabase::kCatalogShop)) {
        if (!cells["Prefab"].HasValue()) continue;
        Item row = ReadRow<Item>(cells);
        if (row.HasPermaCostIncrement() && row.PermaIncrementTag.empty())
            ReportFault("Expected shop definition " + row.PrefabName +
                        " to have a Perma-Increment Tag because it has a Perma-Increment.");
        if (!row.RequireDiscoveryOf.empty() && !MatchObjectDefinition::Find(row.RequireDiscoveryOf)) {
            ReportFault("商店表里的[" + row.SaveID + "]_Required Discovery_ of: [" + row.RequireDiscoveryOf +
                        "]找不到定义");
            row.RequireDiscoveryOf.clear();
        }
        if (row.Slot == 1) ++loaded.SlotShowCount.GetOrAdd(row.Tab());
        if (row.Resolve("shop") && std::ranges::count(loaded.rows, row.SaveID, &Item::SaveID) == 0) {
            const Item& kept = loaded.rows.emplace_back(std::move(row));
            for (const std::string& tag : kept.Tags) loaded.perTag.GetOrAdd(tag).push_back(&kept);
        }
        if (++read % k_rowsPerFrame == 0) co_await NextFrame();
    }
}

ShopButtonID Item::Tab() const {
    switch (TabIndex) {
        case 2: return ShopButtonID::ChestShop;
        case 3: return ShopButtonID::NestShop;
        case 4: return ShopButtonID::PremiumNestShop;
        case 5: return ShopButtonID::PremiumShop;
        default: return ShopButtonID::EggShop;
    }
}

int Item::GetCurrentCost() const {
    int cost = ShopRow::GetCurrentCost();
    if (HasPermaCostIncrement()) cost += PermaCostIncManager::GetIncrementValue(PermaIncrementTag);
    return CostCap >= BaseCost && CostCap > 0 ? std::min(cost, CostCap) : cost;
}
int Item::NumLeft() const {
    return std::max(Limit - ShopSaveManager::LimitedPurchases(LimitKey()), 0);
}
bool Item::CanShowInShop() const {
    if (RequireDiscoveryOf.empty()) return true;
    DiscoveryItemStateID state = MatchObjectDefinition::Find(RequireDiscoveryOf)->m_discoveryState;
    return state == DiscoveryItemStateID::Discovered ||
           state == DiscoveryItemStateID::JustDiscoveredAndUnlockable;
}
void Item::Purchased() const {
    if (HasPermaCostIncrement())
        PermaCostIncManager::ItemPurchasedWithIncrementTag(PermaIncrementTag, PermaCostIncrement);
    if (HasLimit()) ShopSaveManager::CountLimitedPurchase(LimitKey());
}

// ---- What a tab offers ----

const Map<std::string, Menu::Items>& Menu::MenuItemDefinitionsPerTag() {
    return Static<Loaded>().perTag;
}

Menu::Items Menu::GetCandidateShopItemDefinitions(ShopButtonID tab) {
    Items items, competing;
    if (!Game::InLevelOrHome()) return items;
    for (const std::string& tag : Game::S().CurrentLevel->Data.ShopTags) {
        const Items* tagged = Static<Loaded>().perTag.Find(tag);
        if (!tagged) continue;
        for (const Ptr<const Item>& item : *tagged) {
            if (item->Tab() != tab || (item->HasLimit() && item->NumLeft() == 0)) continue;
            Items& group = item->Slot > 0 ? competing : items;
            if (std::ranges::count(group, item) == 0) group.push_back(item);
        }
    }
    // The first slot fills the tab's places; the next ones get the rest.
    std::ranges::stable_sort(competing, {},
                             [](const Ptr<const Item>& item) { return std::pair(item->Slot, item->order); });
    size_t places = size_t(Static<Loaded>().SlotShowCount.Get(tab));
    if (competing.size() > places) competing.resize(places);
    items.insert(items.end(), competing.begin(), competing.end());
    return items;
}

// ---- The page ----

std::vector<Ptr<const ShopRow>> Menu::Rows() const {
    std::vector<Ptr<const ShopRow>> rows;
    for (const Ptr<const Item>& item : GetCandidateShopItemDefinitions(Tab()))
        if (item->CanShowInShop()) rows.push_back(item);
    return rows;
}

void Component_NGUI_ShopMenu_Scroll_Item::Describe(Fields<Component_NGUI_ShopMenu_Scroll_Item>& fields) {
    fields.Inherit<ShopTicket>();
    fields.Add<&Component_NGUI_ShopMenu_Scroll_Item::QuantityLeftLabel>();
}
void Component_NGUI_ShopMenu_Scroll_Item::UpdateInfo() {
    ShopTicket::UpdateInfo();
    SetText(QuantityLeftLabel,
            Item().HasLimit()
                ? Format(ScriptLocalization::Script::Smart_Timed_Shop_Quantity_Left(), Item().NumLeft())
                : "");
}
const char* Component_NGUI_ShopMenu_Scroll_Item::StoreType() const {
    return ShopTab::StoreType(Item().Tab());
}
/// If the board has no room, it comes in a bubble.
Ref<DrawnObject> Component_NGUI_ShopMenu_Scroll_Item::Deliver() {
    Ref<DrawnObject> bought = DrawnObject::CreateInFreeCell(
        Item().PrefabName,
        {.particlesPrefab = "ParticleRoot_ShopBuyImpact",
         .shakeCameraVerticalImpact = true,
         .reason = IsInShop() ? CreateReason::BuyFromShop : CreateReason::BuyFromDragonBook});
    if (bought) Item().Purchased();
    return bought;
}
std::string Component_NGUI_ShopMenu_Scroll_Item::TextForBought() const {
    return "+" + Item().ObjectDef->Name() + "!";
}

namespace {
template <ShopButtonID tab>
PageStatus Count() {
    PageStatus status;
    if (tab != ShopButtonID::PremiumNestShop && Game::InAnEventArea()) return status;
    for (const Ptr<const Item>& item : Menu::GetCandidateShopItemDefinitions(tab))
        status.Add(*item, item->CanShowInShop());
    return status;
}
template <ShopButtonID... tabs>
void AddTabs() {
    (ShopPage::AddTab<tabs, &Count<tabs>>(), ...);
}
}  // namespace

void Menu::Register() {
    RegisterComponent<Menu>();
    RegisterComponent<Component_NGUI_ShopMenu_Scroll_Item>();
    RegisterTable<Item>(ExcelTextDatabase::kCatalogShop);
    LoadScript::Read(LoadScriptID::ShopMenu_ItemDefinitions, &Item::Init_LoadDefinitions);
    using enum ShopButtonID;
    AddTabs<EggShop, ChestShop, NestShop, PremiumNestShop, PremiumShop>();
}
