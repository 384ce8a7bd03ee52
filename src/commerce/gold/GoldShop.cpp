#include "commerce/gold/GoldShop.h"

#include "commerce/Billing.h"
#include "commerce/gold/MonthCardMgr.h"
#include "core/game/Game.h"
#include "engine/ui/Ui.h"
#include "services/ZoAnalyticsHelper.h"
#include "text/ScriptLocalization.h"
#include "ui/InLevel_UIEventHandler.h"
#include "ui/popups/ModalGenericDefinition.h"
#include "ui/popups/PopupManager.h"
#include "worldmap/WorldMap_UIEventHandler.h"

namespace Texts = ScriptLocalization::Script;

void GoldShop_Component::Describe(Fields<GoldShop_Component>& fields) {
    using T = GoldShop_Component;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require("Recharge", &T::Recharge).Require("GoldShop", &T::GoldShop);
    fields.Handler("OnToggleRecharge", &T::OnToggleRecharge)
        .Handler("OnToggleGoldShop", &T::OnToggleGoldShop);
}
void GoldShop_Component::OnToggleRecharge(bool isOn) {
    Show(Recharge, isOn);
}
void GoldShop_Component::OnToggleGoldShop(bool isOn) {
    Show(GoldShop, isOn);
}

// ---- The ways there ----

void Component_NGUI_PremiumCurrencyMenu::TriggerMenu(bool, bool) {
    if (!Billing::Ready()) return Billing::TriggerMenuError();
    auto shop = ModalDialogDefinition::Create("GoldShop");
    shop->Persist = true;
    PopupManager::Show(shop);
}

void Component_NGUI_PremiumPurchaseButton::Describe(Fields<Component_NGUI_PremiumPurchaseButton>& fields) {
    fields.Handler("PurchaseButtonPressed", &Component_NGUI_PremiumPurchaseButton::PurchaseButtonPressed);
}
void Component_NGUI_PremiumPurchaseButton::PurchaseButtonPressed() {
    ZoAnalyticsHelper::SendUIEvent("PremiumCurrencyMenu", "Purchase");
    ZoAnalyticsHelper::SendStoreFunnelIAPEvent("iap", "storeOpen", nullptr,
                                               Game::InWorld() ? "map" : "in_game");
    if (Game::CanMakePurchase()) return Component_NGUI_PremiumCurrencyMenu::TriggerMenu(false, false);
    PopupManager::Show(ModalGeneric1ButtonDefinition::Create(
        Texts::Dialog_PurchaseFail_NoPurchaseMode_Title(), Texts::Dialog_PurchaseFail_NoPurchaseMode_Body()));
}

Ref<Node> Component_NGUI_DailyPassHudButton::DailyPassButtonObj() {
    if (Game::InWorld())
        return WorldMap_UIEventHandler::Exists() ? WorldMap_UIEventHandler::Instance()->DailyPassHudButton
                                                 : nullptr;
    return InLevel_UIEventHandler::Exists() ? InLevel_UIEventHandler::Instance()->DailyPassHudButton
                                            : nullptr;
}
void Component_NGUI_DailyPassHudButton::Describe(Fields<Component_NGUI_DailyPassHudButton>& fields) {
    fields.Handler("Pressed", &Component_NGUI_DailyPassHudButton::Pressed);
}
void Component_NGUI_DailyPassHudButton::Pressed() {
    MonthCardMgr::ShowMonthCardInfo(true).Forget();
}
