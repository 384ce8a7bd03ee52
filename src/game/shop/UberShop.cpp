#include "shop/UberShop.h"

#include "ads/ReRir.h"
#include "core/game/Game.h"
#include "data/FCConsts.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiAfterimage.h"
#include "engine/ui/UiLabel.h"
#include "level/Level.h"
#include "level/LevelDataManager.h"
#include "loot/Currencies.h"
#include "loot/ModalConfirmPurchaseDefinition.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "reports/ZoAnalyticsHelper.h"
#include "save/engine/ZoSaveLoad.h"
#include "shop/LegendaryItemsShowcase.h"
#include "shop/ShopPage.h"
#include "ui/BouncingArrow.h"
#include "ui/InLevel_UIEventHandler.h"

using Shop = Component_NGUI_UberShop;
using Tab = Component_NGUI_UberShop_Tab;

namespace {
struct Remembered {
    ShopButtonID currentTabIndex = ShopButtonID::TimeShop;
};

bool IsActive(ShopButtonID id) {
    const ShopTab* tab = ShopTab::Find(id);
    return tab && tab->isActive();
}
void TellWhenItOpens(const ShopTab& tab) {
    // A challenge's shop has few tabs, and never gets the others.
    if (!Game::InAHomeArea()) return ToastMgr::Toast(Localization::Get("Misc/Shop_InCamp"));
    int stars = tab.starsToOpen ? tab.starsToOpen() : 0;
    ToastMgr::Toast(stars > 0 ? Format(Localization::Get("Misc/Shop_OpensWithStars"), stars)
                              : Localization::Get("Misc/Shop_OpensLater"));
}
}  // namespace

// ---- Buttons ----

void Component_NGUI_ShopButton::Describe(Fields<Component_NGUI_ShopButton>& fields) {
    using T = Component_NGUI_ShopButton;
    fields.Require<&T::Button_Pip>().Require<&T::Button_PipCount>();
    fields.Add<&T::NewItemSash>();
}
void Component_NGUI_ShopButton::SetPipStatus(int count) {
    Show(Button_Pip, count != 0);
    SetText(Button_PipCount, std::to_string(count));
}
void Component_NGUI_ShopButton::SetNewItemStatus(bool isNew) {
    Show(NewItemSash, isNew);
}

void Tab::Describe(Fields<Tab>& fields) {
    fields.Add("Tab", &Tab::m_index);
    fields.Require<&Tab::SelectedSprite>().Add("DeselectedSprite", &Tab::m_deselectedSprite);
    fields.Add<&Tab::LockedContainer>().Add<&Tab::Icon>();
    fields.Handler<&Tab::Event_Pressed>();
}
void Tab::SetSelected(bool isSelected) {
    Show(SelectedSprite, isSelected);
    Show(m_deselectedSprite, !isSelected);
}
void Tab::Refresh() {
    bool isActive = IsActive(m_index);
    Show(LockedContainer, !isActive);
    Show(Icon, isActive);
    if (!isActive) SetSelected(false);
    auto pips = GetComponent<Component_NGUI_ShopButton>();
    if (!pips) return;
    pips->SetPipStatus(isActive ? ShopTab::Find(m_index)->count() : 0);
    pips->SetNewItemStatus(isActive && ShopTab::Find(m_index)->newCount() > 0);
}
void Tab::Event_Pressed() {
    Shop::Instance()->OnTabClicked(m_index);
}

// ---- The frame ----

void Shop::Describe(Fields<Shop>& fields) {
    fields.Require("Frame", &Shop::m_frame).Require<&Shop::TabButtons>();
    fields.Require("HudButton", &Shop::m_hudButton).Add("Stars", &Shop::m_stars);
    fields.Add("HudRecord", &Shop::m_hudRecord);
    fields.Handler<&Shop::ShowUberShop>().Handler<&Shop::CloseShopClicked>();
    fields.Handler<&Shop::SpendCoins>().Handler<&Shop::SpendStone>();
}

void Shop::Awake() {
    Currencies::S().ShopPips.Add({this, &Shop::RefreshUberShop});
}
bool Shop::IsShown() const {
    return m_frame->IsActiveSelf();
}

void Shop::ShowUberShop() {
    if (IsShown()) return;
    constexpr int k_atShop = 3;
    BouncingArrow::Disable(HelpArrowTypeID::ShopButton);
    ReRir::ShowInsertAds(k_atShop);
    m_frame->SetActive(true);
    InLevel_UIEventHandler::HideBanner();
    SetAlpha(m_hudRecord, 0);
    ++Game::S().NumAndroidBackButtonHandlersShowing;
    if (const Shared<Level>& level = Game::S().CurrentLevel) level->ActivePausers.Add(this);
    SetEnabled(true);
    RefreshAllPips();
    for (const Ref<Tab>& tab : TabButtons) tab->SetSelected(false);
    OpenTab(FirstTab());
    LegendaryItemsShowcase::CheckToShowLegendaryShowcase();
}

void Shop::OpenNextAt(ShopButtonID tab) {
    if (IsActive(tab)) Static<Remembered>().currentTabIndex = tab;
}
void Shop::ShowPage(ShopButtonID tab) {
    OpenNextAt(tab);
    ShowUberShop();
}

/// The last one opened, or the first that has anything, or gems.
ShopButtonID Shop::FirstTab() const {
    ShopButtonID last = Static<Remembered>().currentTabIndex;
    if (IsActive(last)) return last;
    for (const Ref<Tab>& tab : TabButtons)
        if (tab->Index() != ShopButtonID::IapShop && IsActive(tab->Index())) return tab->Index();
    return ShopButtonID::IapShop;
}

void Shop::OpenTab(ShopButtonID tab) {
    if (tab == ShopButtonID::IapShop && !Game::CanMakePurchase())
        return PopupManager::Show(PurchasePresets::PurchasesAreOff());
    SetTabActive(m_openTab, false);
    SetTabActive(tab, true);
}

void Shop::SetTabActive(ShopButtonID tab, bool isActive) {
    const ShopTab* menu = ShopTab::Find(tab);
    if (!menu) return;
    (isActive ? menu->show : menu->hide)();
    if (!menu->isPage) return;
    for (const Ref<Tab>& button : TabButtons)
        if (button->Index() == tab) button->SetSelected(isActive);
    if (isActive)
        ZoAnalyticsHelper::SendStoreFunnelEvent(ShopTab::StoreType(tab),
                                                FCConsts::STORE_FUNNEL_EVENT_TYPE__STORE_OPEN, nullptr, -1,
                                                Game::InAnEventArea() ? "event" : "in_game");
    m_openTab = isActive ? tab : ShopButtonID::None;
}

void Shop::OnTabClicked(ShopButtonID tab) {
    if (tab == m_openTab) return;
    if (!IsActive(tab)) return TellWhenItOpens(*ShopTab::Find(tab));
    ToastMgr::Dismiss();
    OpenTab(tab);
    if (ShopTab::Find(tab)->isPage) Static<Remembered>().currentTabIndex = tab;
}

void Shop::CloseShopClicked() {
    if (IsShown()) LeaveAfterimage();
    GiveWay();
}
void Shop::GiveWay() {
    if (!IsShown()) return;
    Hide();
    if (Game::InAHomeArea()) ZoSaveLoad::SaveLevel(Game::S().CurrentLevel, SyncType::Asynchronous).Forget();
}
/// Leaves out the stars, because the HUD shows its own record in their place at once.
void Shop::LeaveAfterimage() {
    Ref<Node> stars = m_stars ? m_stars->GetNode()->Parent() : nullptr;
    Show(stars, false);
    UiAfterimage::Leave(m_frame);
    Show(stars, true);
}
void Shop::Hide() {
    SetTabActive(m_openTab, false);
    m_frame->SetActive(false);
    SetAlpha(m_hudRecord, 1);
    --Game::S().NumAndroidBackButtonHandlersShowing;
    if (const Shared<Level>& level = Game::S().CurrentLevel) level->ActivePausers.Remove(this);
}
/// The level is won, or the player has left.
void Shop::OnDisable() {
    if (!m_frame || !IsShown()) return;
    LeaveAfterimage();
    Hide();
}

void Shop::RefreshUberShop() {
    m_isDue = true;
    SetEnabled(true);
}

void Shop::RefreshAllPips() {
    m_isDue = false;
    int count = 0;
    bool isAnyActive = false, isAnyNew = false;
    for (const Ref<Tab>& button : TabButtons) {
        const ShopTab* tab = ShopTab::Find(button->Index());
        Show(button, tab);
        if (!tab) continue;
        if (tab->recount) tab->recount();
        button->Refresh();
        if (!tab->isActive()) continue;
        isAnyActive = true;
        count += tab->count();
        isAnyNew |= tab->newCount() > 0;
    }
    SetText(m_stars, std::to_string(LevelDataManager::TotalStarsEarned()));
    Show(m_hudButton, isAnyActive && InLevel_UIEventHandler::IsShopUnlocked());
    m_hudButton->SetPipStatus(count);
    m_hudButton->SetNewItemStatus(isAnyNew);
}

void Shop::Update() {
    const Shared<Level>& level = Game::S().CurrentLevel;
    if (!level) return;  // the player is leaving
    if (!std::exchange(m_knowsPictures, true))
        for (const Ref<ShopPage>& page : GetComponentsInChildren<ShopPage>(true)) page->AskForPictures();
    if (m_isDue) {
        RefreshAllPips();
        if (Ref<ShopPage> page = IsShown() ? ShopPage::Find(m_openTab) : nullptr) page->Refresh();
    }
    if (!IsShown()) SetEnabled(false);
}
