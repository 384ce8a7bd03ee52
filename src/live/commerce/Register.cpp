#include "commerce/Register.h"

#include "commerce/Billing.h"
#include "commerce/PremiumCurrencyPackDefinition.h"
#include "commerce/event/Register.h"
#include "commerce/gold/Register.h"
#include "commerce/limit/LimitShopViews.h"
#include "commerce/offers/GiftPacks.h"
#include "commerce/offers/Register.h"
#include "commerce/premium/NoPurchaseMode.h"
#include "commerce/premium/PremiumLand.h"
#include "commerce/purchases/ProductDeliverManager.h"
#include "commerce/zozi/TimedShop.h"
#include "core/app/Faults.h"
#include "core/game/LoadScript.h"
#include "core/game/SceneScript.h"
#include "engine/script/Console.h"
#include "engine/text/Numbers.h"
#include "rewards/RewardActions.h"
#include "shop/ShopSaveManager.h"

namespace {
void AddConsoleCommands() {
    using Words = const std::vector<std::string>&;
    Console::AddCommand("ChangeIapTimeStamp", [](Words words) {
        ShopSaveManager::Debug_ChangeIapTimeStamp(words.at(0), Parse<int>(words.at(1)));
    });
    // TestPurchase [STORE-ID]: buys the product "tiny", or the one with that store id.
    Console::AddCommand("TestPurchase", [](Words words) {
        auto pack = words.empty() ? PremiumCurrencyPackDefinition::Find("tiny")
                                  : PremiumCurrencyPackDefinition::GetDefinitions(words[0]);
        if (!pack) return ReportFault("there is no product " + (words.empty() ? "tiny" : words[0]));
        Billing::TryMakePurchase(pack->CindleID);
    });
    // buy ID: skips the game's question, but not that of the device's store.
    Console::AddCommand("buy", [](Words words) { Billing::TryMakePurchase(words.at(0)); });
}
}  // namespace

void RegisterCommerce() {
    AddPurchaseOptions();
    AddConsoleCommands();

    PremiumCurrencyPackDefinition::Register();
    LoadScript::Read(LoadScriptID::Billing, &GiftPackDefinition::LoadPredefinedBundles);
    LoadScript::Read(LoadScriptID::Billing, &Billing::Initialize);
    RewardActions::S().GivePremiumLand = &ProductDeliverManager::GivePremiumLand;
    RegisterComponent<Component_LimitShopLabel>();
    RegisterComponent<Component_LimitShopButton>();
    RegisterComponent<Component_NGUI_PremiumLand>();
    RegisterComponent<Modal_NoPurchaseModeEntry>();
    RegisterComponent<Modal_NoPurchaseModeToggle>();
    Component_NGUI_TimedShopMenu::Register();
    for (SceneMoment moment : {SceneMoment::CampLoaded, SceneMoment::MapBegun})
        SceneScript::At(moment, [] { Billing::ObtainOwnedPurchasesSoon().Forget(); });
    SceneScript::At(SceneMoment::LevelBegun, &Billing::CheckOrder);
    RegisterOffers();
    RegisterGoldShop();
    RegisterEventShop();
}
