#include "commerce/zozi/TimedShop.h"

#include <algorithm>
#include <set>

#include "board/camera/CameraManager.h"
#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "core/game/LoadScript.h"
#include "core/objects/Globals.h"
#include "core/services/ZoServices.h"
#include "data/RowReader.h"
#include "engine/script/Console.h"
#include "events/errands/DailyQuestManager.h"
#include "fx/FloatingText.h"
#include "loot/Currencies.h"
#include "loot/LootTable.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "reports/Track.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/store/IPersistencyService.h"
#include "save/store/PlayersNotes.h"
#include "services/AnalyticsTypes.h"
#include "shop/PurchaseHistoryManager.h"
#include "shop/ShopSaveManager.h"
#include "shop/ShopTab.h"
#include "sound/AudioManager.h"

using Row = TimedShopMenu_ItemDefinition;
using Menu = Component_NGUI_TimedShopMenu;

// ---- The table ----

namespace {
struct Loaded {
    List<Row> rows;  // in the table's order
};
std::vector<SaveData_TimedShopEntry>& Entries() {
    return ShopSaveManager::S().SmartTimedShopEntries;
}
}  // namespace

void Row::Describe(Fields<Row>& fields) {
    fields.Add("Timed Shop ID", &Row::TimedShopId).Add("Loot or Prefab ID", &Row::LootOrPrefabId);
    fields.Add("Price Tier", &Row::Slot).Add<&Row::Weight>();
    fields.Add("Sale Limit Range", &Row::SaleLimitRange).Add("Currency", &Row::CurrencyType);
    fields.Add("Base Cost", &Row::BaseCost).Add("Cost Increment", &Row::CostIncrement);
    fields.Add("Required Discovery", &Row::RequireDiscoveryOf);
}

void Row::Init_LoadDefinitions() {
    List<Row>& rows = Static<Loaded>().rows;
    rows.Clear();
    std::set<std::string> known;
    for (const ExcelRow& cells : ExcelTextDatabaseLoader(ExcelTextDatabase::kTimedShop)) {
        if (!cells["Timed Shop ID"].HasValue()) continue;
        Row row = ReadRow<Row>(cells);
        if (!known.insert(row.LootOrPrefabId).second) continue;
        if (!row.RequireDiscoveryOf.empty() && !MatchObjectDefinition::Find(row.RequireDiscoveryOf)) {
            ReportFault("Shop data has a bad entry in _Required Discovery_ of: " + row.RequireDiscoveryOf);
            row.RequireDiscoveryOf.clear();
        }
        rows.Add(row);
    }
}

// ---- What Zozi brings ----

namespace {
constexpr const char *k_slots[] = {"1", "2", "3", Row::k_mystery},
                     *k_seen = "have_new_timed_shop_items_been_seen";

bool IsFound(const Row& row) {
    return row.RequireDiscoveryOf.empty() ||
           MatchObjectDefinition::Find(row.RequireDiscoveryOf)->m_discoveryState !=
               DiscoveryItemStateID::Undiscovered;
}

void DrawOffer(std::string_view slot) {
    Map<Ptr<const Row>, float> weights;
    for (const Row& row : Static<Loaded>().rows)
        if (row.Slot == slot && row.Weight > 0 && IsFound(row)) weights.Set(&row, float(row.Weight));
    Ptr<const Row> row = Globals::RandomElementWeighted(weights);
    if (!row) return;
    std::string object = LootTable::DrawEvenly(row->LootOrPrefabId);
    if (MatchObjectDefinition::Find(object))
        Entries().push_back({row->TimedShopId, object, row->SaleLimitRange.Random(), 0});
}

void SetSeen(bool isSeen) {
    if (ZoServices::IsReady()) ZoServices::GetDB().SetBool(k_seen, isSeen, true);
    Currencies::UpdateShopPips();
}
}  // namespace

void Menu::GenerateItemsForSmartTimedShop() {
    Entries().clear();
    for (const char* slot : k_slots) DrawOffer(slot);
    if (Exists()) Instance()->NGUI_MenuItems.Clear();  // the new ones are shown when it opens
    ZoSaveLoad::SavePlayerData();
    SetSeen(false);
}
void Menu::LoadItemsForSmartTimedShopFromSave() {
    if (Offers().empty()) return GenerateItemsForSmartTimedShop();
    Currencies::UpdateShopPips();
}

std::vector<TimedShopOffer> Menu::Offers() {
    std::vector<TimedShopOffer> offers;
    for (std::string_view slot : k_slots)
        for (const SaveData_TimedShopEntry& entry : Entries())
            for (const Row& row : Static<Loaded>().rows)
                if (row.Slot == slot && row.TimedShopId == entry.m_timedShopId)
                    if (Ptr<MatchObjectDefinition> object = MatchObjectDefinition::Find(entry.m_prefabId))
                        offers.push_back({&row, object});
    return offers;
}

bool Menu::IsMysteryItemUnlocked() {
    std::vector<TimedShopOffer> offers = Offers();
    return std::ranges::all_of(offers,
                               [](const auto& offer) { return offer.IsMystery() || offer.IsSoldOut(); });
}

std::vector<Ptr<const Row>> Menu::SlotMysteryMenuItemDefinitions() {
    std::vector<Ptr<const Row>> rows;
    for (const Row& row : Static<Loaded>().rows)
        if (row.Slot == Row::k_mystery) rows.push_back(&row);
    return rows;
}

// ---- An offer ----

Ptr<SaveData_TimedShopEntry> TimedShopOffer::Saved() const {
    auto entry = std::ranges::find(Entries(), row->TimedShopId, &SaveData_TimedShopEntry::m_timedShopId);
    return entry == Entries().end() ? nullptr : &*entry;
}
int TimedShopOffer::NumLeft() const {
    Ptr<SaveData_TimedShopEntry> saved = Saved();
    return saved ? std::max(saved->m_saleLimit - saved->m_timesPurchased, 0) : 0;
}
int TimedShopOffer::GetCurrentCost() const {
    Ptr<SaveData_TimedShopEntry> saved = Saved();
    return row->BaseCost + (saved ? saved->m_timesPurchased * row->CostIncrement : 0);
}

bool TimedShopOffer::TryBuy() const {
    int cost = GetCurrentCost();
    if (IsSoldOut() || (cost > 0 && !Currencies::CanAfford(row->CurrencyType, cost))) return false;
    Ref<DrawnObject> bought =
        DrawnObject::CreateInFreeCell(object->PrefabName, {.particlesPrefab = "ParticleRoot_ShopBuyImpact",
                                                           .shakeCameraVerticalImpact = true,
                                                           .reason = CreateReason::BuyFromShop});
    if (!bought) return false;
    // All three changes are in the same save.
    ++Saved()->m_timesPurchased;
    Currencies::Charge(row->CurrencyType, cost, EnumEconSpendType::BUY_ITEM_ZOZI, {.definition = object});
    PurchaseHistoryManager::IncPurchaseCount(object->Name());
    Track::Tell("PurchasedStoreOrBuildItem", object->PrefabName, cost, EnumText(row->CurrencyType));
    ZoSaveLoad::SavePlayerData();
    FloatingText::CreateInfoText("+" + object->Name() + "!", InfoTextColorID::Green, bought,
                                 TextAppearLocationID::Right);
    AudioManager::Play("SFX_BuyFromShop");
    if (Ref<CameraManager> camera = CameraManager::Instance()) camera->SetFollowTarget(bought, true);
    return true;
}

// ---- For the shop's tab ----

bool Menu::IsActive() {
    return Game::InAHomeArea() && DailyQuestManager::IsEnabled() && !Offers().empty();
}
int Menu::TimedShopCount() {
    bool isOpen = IsMysteryItemUnlocked();
    std::vector<TimedShopOffer> offers = Offers();
    return int(std::ranges::count_if(offers, [=](const TimedShopOffer& offer) {
        return (isOpen || !offer.IsMystery()) && !offer.IsSoldOut() &&
               Currencies::CanAfford(offer.row->CurrencyType, offer.GetCurrentCost());
    }));
}
int Menu::TimedShopNewItemCount() {
    return ZoServices::IsReady() && !ZoServices::GetDB().GetBool(k_seen, false);
}
void Menu::MenuButtonPressed() {
    if (!Exists()) return;
    Instance()->Open();
    SetSeen(true);
}

void Menu::Register() {
    RegisterComponent<Menu>();
    RegisterComponent<Component_NGUI_TimedShopMenu_Scroll_Item>();
    RegisterTable<Row>(ExcelTextDatabase::kTimedShop);
    PlayersNotes::Add(k_seen);
    LoadScript::Read(LoadScriptID::TimedShopMenu_ItemDefinitions, &Row::Init_LoadDefinitions);
    Console::AddValue("cargo sold", [] {
        int sold = 0;
        for (const SaveData_TimedShopEntry& entry : Entries()) sold += entry.m_timesPurchased;
        return std::to_string(sold);
    });
    ShopTab::Add({.id = ShopButtonID::TimeShop,
                  .isActive = &IsActive,
                  .count = &TimedShopCount,
                  .newCount = &TimedShopNewItemCount,
                  .show = &MenuButtonPressed,
                  .hide = &HideTimedShopMenu});
}
