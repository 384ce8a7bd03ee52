#include "commerce/gold/Register.h"

#include "account/AuthMgr.h"
#include "commerce/gold/BoughtGemsPopupDefinition.h"
#include "commerce/gold/BundleItemView.h"
#include "commerce/gold/DailyGems.h"
#include "commerce/gold/DailyPassConfirm.h"
#include "commerce/gold/GoldShop.h"
#include "commerce/gold/GoldShopDefinition.h"
#include "commerce/gold/GoldShopPage.h"
#include "commerce/gold/MonthCardFrame.h"
#include "commerce/gold/MonthCardMgr.h"
#include "commerce/gold/MonthCardTips.h"
#include "commerce/gold/RechargeFrame.h"
#include "core/events/GameEventMgr.h"
#include "core/game/SavedParts.h"
#include "data/FCConsts.h"
#include "loot/Currencies.h"
#include "reports/ZoAnalyticsHelper.h"
#include "rewards/RewardActions.h"
#include "save/records/PlayerRecord.h"
#include "shop/ShopSaveManager.h"
#include "shop/ShopTab.h"
#include "ui/HUDButtonSpotManager.h"

namespace {
/// Applies what the server said at the sign-in.
void TakeServerData() {
    if (const UserInfo* player = AuthMgr::Instance().GetGameAccount().GetUserInfo())
        Currencies::UpdateCurrenciesFromServer(player->Currencys);
    ShopSaveManager::InitServerData();
    MonthCardMgr::Ins().TakeServerData();
}

/// Must run after the products are loaded.
void Load() {
    GoldShopDefinition::LoadDefinitions();
    GoldShopDefinition::LoadDefinitionsForEvent();
    TakeServerData();
    GameEventMgr::Instance().AddEventListener(EVENT_ID::LOGIN_STATUS_CHANGED, &TakeServerData);
    MonthCardMgr::Ins().Init();
    RewardActions::S().GiveMonthCard = [] {
        return DailyPass::GiveDailyGemPackFromServer(
            PremiumCurrencyPackDefinition::Find("Google_MonCard").Get());
    };
}
void OpenFromShop() {
    ZoAnalyticsHelper::SendUIEvent("PremiumCurrencyMenu", "Purchase");
    ZoAnalyticsHelper::SendStoreFunnelIAPEvent(
        FCConsts::STORE_TYPE__IAP, FCConsts::STORE_FUNNEL_EVENT_TYPE__STORE_OPEN, nullptr, "camp");
    Component_NGUI_PremiumCurrencyMenu::TriggerMenu(true, false);
}
}  // namespace

void RegisterGoldShop() {
    GoldShopDefinition::Register();
    DailyPass::AddConsoleCommands();
    SavedParts<SaveData_PlayerData>::Add(
        [](SaveData_PlayerData& saved) { DailyPass::SavePart(saved.m_shopSaveData); },
        [](const SaveData_PlayerData& saved) { DailyPass::LoadPart(saved.m_shopSaveData); });
    LoadScript::Read(LoadScriptID::Billing, &Load);
    LoadScript::Read(LoadScriptID::LoadWorldMap, &GoldShopDefinition::DeliverOwed);
    // Only now is the player's record of received gifts loaded.
    LoadScript::Read(LoadScriptID::LoadWorldMap, [] { MonthCardMgr::Ins().TakeServerData(); });

    RegisterComponent<GoldShop_Component>();
    RegisterComponent<Component_RechargeScrollView>();
    RegisterComponent<Component_ShopScrollView>();
    RegisterComponent<RechargeFrame_Component>();
    RegisterComponent<RechargeComponent>();
    RegisterComponent<Component_MonthCardFrame>();
    RegisterComponent<CurrencyAmounts>();
    RegisterComponent<BundleItemView>();
    RegisterComponent<Component_NGUI_ModalBoughtGems>();
    RegisterComponent<Component_NGUI_ModalDailyPassConfirm>();
    RegisterComponent<Component_NGUI_ModalCollectDailyGems>();
    RegisterComponent<Component_NGUI_MonthCardTips>();
    RegisterComponent<Component_NGUI_PremiumPurchaseButton>();
    RegisterComponent<Component_NGUI_WorldPremiumShortcut>();
    RegisterComponent<Component_NGUI_DailyPassHudButton>();
    ShopTab::Add({.id = ShopButtonID::IapShop,
                  .isActive = [] { return true; },
                  .count = [] { return 0; },
                  .newCount = [] { return 0; },
                  .show = &OpenFromShop,
                  .hide = [] {},
                  .isPage = false});
    HUDButtonSpotManager::Add({HUDButtonSharedSpotIDs::DailyGems, &MonthCardMgr::AreThereGifts,
                               &Component_NGUI_DailyPassHudButton::DailyPassButtonObj});
}
