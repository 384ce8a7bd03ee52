#include "commerce/gold/GoldShop.h"

#include "commerce/Billing.h"
#include "commerce/PremiumCurrencyPackDefinition.h"
#include "commerce/gold/GoldShopPage.h"
#include "commerce/gold/MonthCardMgr.h"
#include "core/game/Game.h"
#include "data/FCConsts.h"
#include "engine/core/Scene.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiToggle.h"
#include "level/LevelDataManager.h"
#include "loot/Currencies.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "reports/ZoAnalyticsHelper.h"
#include "shop/UberShop.h"
#include "text/ScriptLocalization.h"
#include "ui/InLevel_UIEventHandler.h"
#include "worldmap/WorldMap_UIEventHandler.h"

namespace Texts = ScriptLocalization::Script;

namespace {
struct Visit : ModalDialogDefinition {
    explicit Visit(ShopTag kind) : ModalDialogDefinition("GoldShop"), kind(kind) { Persist = true; }
    const ShopTag kind;  // of the goods to show first; `Func` for all
};

/// Players who came from the camp's shop return there.
Task<> Visits(ShopTag kind) {
    Ref<Component_NGUI_UberShop> shop =
        Component_NGUI_UberShop::Exists() ? Component_NGUI_UberShop::Instance() : nullptr;
    if (shop && !shop->IsAnyPageOpen()) shop = nullptr;
    if (shop) shop->GiveWay();
    co_await PopupManager::ShowAsync(Make<Visit>(kind));
    if (shop) shop->ShowUberShop();
}

void Open(ShopTag kind) {
    if (!Billing::Ready()) return Billing::TriggerMenuError();
    Visits(kind).Forget();
}
}  // namespace

void GoldShop_Component::Describe(Fields<GoldShop_Component>& fields) {
    using T = GoldShop_Component;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&T::Recharge>().Require<&T::GoldShop>();
    fields.Require("RechargeTab", &T::m_rechargeTab);
    fields.Require("Products", &T::m_products).Require("Goods", &T::m_goods);
    fields.Handler<&T::OnToggleRecharge>().Handler<&T::OnToggleGoldShop>();
}
void GoldShop_Component::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    if (std::exchange(m_visit, definition) == definition) return;
    ShopTag kind = definition.As<Visit>()->kind;
    if (kind != ShopTag::Func) SetChosen(m_rechargeTab, true, true);
    m_products->Choose(kind);
    m_goods->Choose(ShopTag::Func);
}
void GoldShop_Component::OnToggleRecharge(bool isOn) {
    Show(Recharge, isOn);
}
void GoldShop_Component::OnToggleGoldShop(bool isOn) {
    Show(GoldShop, isOn);
}

// ---- Ways into the shop ----

void Component_NGUI_PremiumCurrencyMenu::TriggerMenu(bool, bool) {
    Open(ShopTag::Func);
}
void Component_NGUI_PremiumCurrencyMenu::TriggerLimitShop() {
    Open(ShopTag::YouZhi);
}

void Component_NGUI_PremiumPurchaseButton::Describe(Fields<Component_NGUI_PremiumPurchaseButton>& fields) {
    using T = Component_NGUI_PremiumPurchaseButton;
    fields.Add<&T::m_purchaseLockIcon>();
    fields.Handler<&T::PurchaseButtonPressed>().Handler<&T::RefillEnergyButtonPressed>();
}
void Component_NGUI_PremiumPurchaseButton::OnEnable() {
    Show(m_purchaseLockIcon, !Game::CanMakePurchase());
}
void Component_NGUI_PremiumPurchaseButton::UpdateStatusForCurrentNoPurchaseMode() {
    for (Ref<Component_NGUI_PremiumPurchaseButton> button :
         FindComponents<Component_NGUI_PremiumPurchaseButton>())
        button->OnEnable();
}
void Component_NGUI_PremiumPurchaseButton::PurchaseButtonPressed() {
    ZoAnalyticsHelper::SendUIEvent("PremiumCurrencyMenu", "Purchase");
    ZoAnalyticsHelper::SendStoreFunnelIAPEvent(FCConsts::STORE_TYPE__IAP,
                                               FCConsts::STORE_FUNNEL_EVENT_TYPE__STORE_OPEN, nullptr,
                                               Game::InWorld() ? "map" : "in_game");
    if (Game::CanMakePurchase()) return Component_NGUI_PremiumCurrencyMenu::TriggerMenu(false, false);
    PopupManager::Show(ModalGeneric1ButtonDefinition::Create(
        Texts::Dialog_PurchaseFail_NoPurchaseMode_Title(), Texts::Dialog_PurchaseFail_NoPurchaseMode_Body()));
}
void Component_NGUI_PremiumPurchaseButton::RefillEnergyButtonPressed() {
    ZoAnalyticsHelper::SendUIEvent("PremiumCurrencyMenu", "RefillEnergy");
    Currencies::ShowRefillEnergyDialog();
}

void Component_NGUI_WorldPremiumShortcut::Describe(Fields<Component_NGUI_WorldPremiumShortcut>& fields) {
    fields.Handler<&Component_NGUI_WorldPremiumShortcut::Pressed>();
}
void Component_NGUI_WorldPremiumShortcut::Awake() {
    if (LevelDataManager::S().TotalLevelStarsEarned < k_LEVEL_STARS_TO_UNLOCK) GetNode()->SetActive(false);
}
void Component_NGUI_WorldPremiumShortcut::Pressed() {
    ZoAnalyticsHelper::SendUIEvent("World", "PremiumShortcut");
    Component_NGUI_PremiumCurrencyMenu::TriggerMenu(false, false);
}

Ref<Node> Component_NGUI_DailyPassHudButton::DailyPassButtonObj() {
    if (Game::InWorld())
        return WorldMap_UIEventHandler::Exists() ? WorldMap_UIEventHandler::Instance()->DailyPassHudButton
                                                 : nullptr;
    return InLevel_UIEventHandler::Exists() ? InLevel_UIEventHandler::Instance()->DailyPassHudButton
                                            : nullptr;
}
void Component_NGUI_DailyPassHudButton::Describe(Fields<Component_NGUI_DailyPassHudButton>& fields) {
    fields.Handler<&Component_NGUI_DailyPassHudButton::Pressed>();
}
void Component_NGUI_DailyPassHudButton::Pressed() {
    MonthCardMgr::ShowMonthCardInfo(true).Forget();
}
