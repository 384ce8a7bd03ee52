#include "shop/BuildMenu.h"

#include <algorithm>
#include <deque>

#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "core/game/LoadScript.h"
#include "data/RowReader.h"
#include "engine/text/Format.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "objects/behaviours/Component_Constructible.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "shop/ZoIAPStoreHelper.h"
#include "text/ScriptLocalization.h"
#include "text/TimeSpans.h"

using Item = BuildMenu_ItemDefinition;
using SiteTicket = Component_NGUI_BuildMenu_Scroll_Item;
namespace Texts = ScriptLocalization::Script;

namespace {
struct Loaded {
    std::deque<Item> rows;
    bool isLoaded = false;
};

std::vector<Ptr<const ShopRow>> RowsHere() {
    std::vector<Ptr<const ShopRow>> rows;
    if (!Game::InLevelOrHome()) return rows;
    for (const Item& row : Static<Loaded>().rows)
        if (Game::InAHomeArea() ? row.ShowInHomeMenu : row.ShowInLevelMenu) rows.push_back(&row);
    return rows;
}
PageStatus Count() {
    PageStatus status;
    for (const Ptr<const ShopRow>& row : RowsHere()) status.Add(*row);
    return status;
}
}  // namespace

void Item::Describe(Fields<BuildMenu_ItemDefinition>& fields) {
    fields.Inherit<ShopRow>();
    fields.Add("Build Hrs", &Item::BuildTime_Hours).Add("Build Mins", &Item::BuildTime_Mins);
    fields.Add("Build Secs", &Item::BuildTime_Seconds).Add("Build Site Prefab", &Item::BuildSitePrefabName);
    fields.Add("Show in Home Menu", &Item::ShowInHomeMenu);
    fields.Add("Show in Level Menu", &Item::ShowInLevelMenu).Add("Speed Up Cost", &Item::SpeedUpCost);
}

void Item::Init_LoadDefinitions() {
    Loaded& loaded = Static<Loaded>();
    if (std::exchange(loaded.isLoaded, true)) return;
    for (const ExcelRow& cells : ExcelTextDatabaseLoader(ExcelTextDatabase::kCatalogBuild)) {
        if (!cells["Prefab"].HasValue()) continue;
        Item row = ReadRow<Item>(cells);
        if (row.Resolve("build") && ZoIAPStoreHelper::IsValidTag(row.Tags) &&
            std::ranges::count(loaded.rows, row.SaveID, &Item::SaveID) == 0)
            loaded.rows.push_back(std::move(row));
    }
}

std::vector<Ptr<const ShopRow>> Component_NGUI_BuildMenu::Rows() const {
    return RowsHere();
}

// ---- A ticket ----

void SiteTicket::Describe(Fields<Component_NGUI_BuildMenu_Scroll_Item>& fields) {
    fields.Inherit<ShopTicket>();
    fields.Add<&SiteTicket::m_buildTime>();
}
void SiteTicket::UpdateInfo() {
    ShopTicket::UpdateInfo();
    int seconds = int(Item().BuildSeconds());
    bool isWhole = seconds >= 60 && seconds < 3600 && seconds % 60 == 0;  // minutes
    SetText(m_buildTime,
            isWhole ? Format(Texts::Time_Minute_Unit(), seconds / 60) : TimeSpans::FormatWithUnits(seconds));
}

Ref<DrawnObject> SiteTicket::Deliver() {
    Ref<DrawnObject> site = DrawnObject::CreateInFreeCell(Item().BuildSitePrefabName,
                                                          {.particlesPrefab = "ParticleRoot_ShopBuyImpact",
                                                           .shakeCameraVerticalImpact = true,
                                                           .allowLootOrb = false,
                                                           .reason = CreateReason::BuyFromShop});
    if (!site) {
        PopupManager::Show(ModalGeneric1ButtonDefinition::Create(Texts::Dialog_NotEnoughSpace_Title(),
                                                                 Texts::Dialog_NotEnoughSpace_Body()));
        return nullptr;
    }
    if (!site->Constructible) {
        ReportFault("Constructible component was NULL on purchased object: " + site->ToString());
        return nullptr;
    }
    site->Constructible->Init(Item().ObjectDef, Item().BuildSeconds(), Item().SpeedUpCost);
    return site;
}
std::string SiteTicket::TextForBought() const {
    return "+ " + Texts::FloatingText_BuildSite() + " " + Item().ObjectDef->Name();
}

void Component_NGUI_BuildMenu::Register() {
    RegisterComponent<Component_NGUI_BuildMenu>();
    RegisterComponent<SiteTicket>();
    RegisterTable<Item>(ExcelTextDatabase::kCatalogBuild);
    LoadScript::Read(LoadScriptID::BuildMenu_ItemDefinitions, &Item::Init_LoadDefinitions);
    ShopPage::AddTab<ShopButtonID::BuildingShop, &Count>();
}
