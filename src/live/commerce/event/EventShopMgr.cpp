#include "commerce/event/EventShopMgr.h"

#include <set>

#include "account/AuthMgr.h"
#include "commerce/gold/GoldShopDefinition.h"
#include "commerce/purchases/ProductDeliverManager.h"
#include "core/events/GameEvents.h"
#include "core/game/Game.h"
#include "core/services/ZoServices.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "events/currency/EventCurrencyMgr.h"
#include "events/live/ZoEventManager.h"
#include "foundation/GlobalHelpers.h"
#include "loot/Currencies.h"
#include "loot/ModalConfirmPurchaseDefinition.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "save/engine/ZoSaveLoad.h"
#include "server/client/ErrorMessage.h"
#include "server/client/Fen_Server.h"
#include "server/client/Outcome.h"
#include "server/client/ShopRecords.h"
#include "services/AnalyticsTypes.h"
#include "shop/ShopSaveManager.h"
#include "sound/AudioManager.h"
#include "text/ScriptLocalization.h"

using Goods = GoldShopDefinition;
namespace Texts = ScriptLocalization::Script;

namespace {
constexpr int k_toDeliver = 1, k_delivered = 2;  // an order's status
constexpr const char* k_notEnough = "E2";

struct State {
    std::set<std::string> requestingList;  // limited goods
    std::set<std::string> orders;          // orders of this run
};
State& S() {
    return Static<State>();
}

void TellRefusal(std::string_view code) {
    if (code == "E1") ToastMgr::Toast(Texts::ShopEvent_NoProduct());
    if (code == k_notEnough) ToastMgr::Toast(Texts::ShopEvent_ResourceNotEnough());
    if (code == "E3") ToastMgr::Toast(Texts::ShopEvent_BuyCntLimit());
    if (code == "timeout") ToastMgr::Toast(Texts::Server_TimeOut());
}

/// Repeats a request whose answer got lost: the server only charges an order once.
Task<Outcome<ShopPurchaseResult, ErrorMessage>> Send(ShopOrder order) {
    auto outcome = co_await Fen_Server::GetInstance().PurchaseEventShopItem(order);
    if (outcome.error && outcome.error->ErrorCode == "timeout")
        outcome = co_await Fen_Server::GetInstance().PurchaseEventShopItem(order);
    co_return outcome;
}

bool IsKeptByServer(CurrencyID currency) {
    return currency == CurrencyID::Sliver || currency == CurrencyID::Copper || currency == CurrencyID::Steam;
}

bool CanBeDelivered(const Goods& goods) {
    if (goods.Type == GoldShopType::Currency) return true;
    if (goods.Type == GoldShopType::Item) return bool(MatchObjectDefinition::Find(goods.Prefabs));
    LogError("暂未支持该类型的道具发放:" + EnumText(goods.Type));
    return false;
}

// ---- The question ----

std::string WhatItGives(const Goods& goods) {
    if (goods.Type != GoldShopType::Currency) return Localization::Get(goods.ItemName);
    return std::to_string(goods.NumberOfCurrency) + " " +
           Localization::Get(Currencies::CurrencyName(Goods::WalletOf(goods.Currency)));
}

Shared<ModalDialogDefinition> QuestionFor(const Goods& goods) {
    if (goods.CostCurrencyType != GoldShopCurrency::EventBonus) return goods.Question();
    auto question = Make<ModalDialogDefinition_FocusObj>(
        Texts::Dialog_ConfirmPurchase_Header(),
        Format(Texts::EventPointConfirm(), goods.Cost, WhatItGives(goods)), "BuyConfirm2");
    question->FocalObject = goods.IconPrefab;
    question->ShowRaysForFocalObject = true;
    return question;
}

Task<> Ask(Ptr<Goods> goods) {
    bool isLimited = goods->LimitNumber > 0;
    if (EventShopMgr::CloudByItem(goods->CindleID, isLimited) &&
        co_await PopupManager::ShowAsync(QuestionFor(*goods)))
        co_await EventShopMgr::Purchase(goods->CindleID, isLimited);
}
}  // namespace

bool EventShopMgr::CloudByItem(const std::string& id, bool limit) {
    return !limit || !S().requestingList.contains(id);
}
void EventShopMgr::TryMakePurchase(Ptr<Goods> goods) {
    Ask(goods).Forget();
}

void EventShopMgr::SellAnew(const ZoEventDefinition& event) {
    ShopSaveManager& sold = ShopSaveManager::S();
    for (const Ptr<Goods>& goods : Goods::EventDefinitions()) {
        bool isThere = goods->LevelName.empty() || goods->LevelName == event.GetLevelId();
        auto last = int64_t(ShopSaveManager::GetPurchaseTimeStamp(goods->SaveID, true));
        if (!isThere || last >= event.StartTimeStamp()) continue;
        sold.BonusShopBuyTime.Remove(goods->SaveID);
        sold.BonusShopBuyCnt.Remove(goods->SaveID);
    }
}

// ---- An order ----

Task<> EventShopMgr::Purchase(std::string id, bool limitItem) {
    Shared<ZoEventDefinition> event = ZoEventManager::S().eventDefinition;
    if (!event || !CloudByItem(id, limitItem)) co_return;
    if (limitItem) S().requestingList.insert(id);
    ShopOrder order{.ProductId = id, .EventID = event->GetID(), .Stamp = event->StartTimeStamp()};
    do {  // repeat until it is new: the server would mistake it for another, paid order of this second
        order.OrderId = Format("{0}_{1}_{2}", ZoServices::Now(), AuthMgr::Instance().GetGameId(),
                               GlobalHelpers::RandomInt(0, 999));
    } while (!S().orders.insert(order.OrderId).second);
    auto [result, error] = co_await Send(order);
    if (limitItem) S().requestingList.erase(id);
    if (error) co_return TellRefusal(error->ErrorCode);
    Currencies::UpdateCurrenciesFromServer(result->Currencies);
    if (result->EventCurrency) EventCurrencyMgr::Instance().UpdateData(*result->EventCurrency);
    co_await Deliver(result->OrderInfo, false);
}

Task<> EventShopMgr::Deliver(ShopOrder order, bool isCounted) {
    co_await Until(&Game::IsSettled);
    bool isDelivered = DeliverOrder(order, isCounted);
    if (order.OrderStatus != k_toDeliver) co_return;
    if (isDelivered) {
        order.OrderStatus = k_delivered;
        ShopSaveManager::S().EventShopOrder.Set(order.OrderId, order);
        if (!co_await ZoSaveLoad::SaveAll()) co_return;
    }
    co_await CompleteOrder(order, isDelivered);
}

bool EventShopMgr::DeliverOrder(const ShopOrder& order, bool isCounted) {
    Ptr<Goods> goods = Goods::FindOfEvent(order.ProductId);
    if (!goods) {
        LogError("EventShopMgr DeliverOrder def == null");
        return false;
    }
    if (!CanBeDelivered(*goods)) return false;
    if (!CheckCost(*goods)) {
        if (goods->CostCurrencyType == GoldShopCurrency::Gold)
            Currencies::ShowNotEnoughPremiumCurrency(false, false);
        else
            TellRefusal(k_notEnough);
        return false;
    }
    if (!isCounted) ShopSaveManager::SavePurchaseTimeStamp_Server(goods->SaveID);
    if (goods->Type == GoldShopType::Item)
        ProductDeliverManager::DoDeliverItem(goods->Prefabs, goods->NumberOfCurrency, order.EventID);
    else
        goods->GiveCurrency(EnumEconEarnType::EVENT_SHOP);
    AudioManager::Play("SFX_BuyFromShop");
    GameEventGoldShopDefinition::Fire(goods);
    return true;
}

bool EventShopMgr::CheckCost(const Goods& goods) {
    CurrencyID currency = Goods::WalletOf(goods.CostCurrencyType);
    if (currency == CurrencyID::NONE || IsKeptByServer(currency)) return true;
    if (!Currencies::CanAfford(currency, goods.Cost)) return false;
    Currencies::Charge(currency, goods.Cost, EnumEconSpendType::BUY_TIME);
    return true;
}

Task<> EventShopMgr::CompleteOrder(ShopOrder order, bool complete) {
    if (!co_await Fen_Server::GetInstance().CompleteEventShopOrder(order.OrderId, complete)) co_return;
    ShopSaveManager::S().EventShopOrder.Remove(order.OrderId);
    Ptr<Goods> goods = Goods::FindOfEvent(order.ProductId);
    if (!complete || !goods || goods->Type != GoldShopType::Currency) co_return;
    // The server has already credited currencies that it keeps; its next answer confirms this.
    if (CurrencyID currency = Goods::WalletOf(goods->Currency); IsKeptByServer(currency))
        Currencies::Credit(currency, goods->NumberOfCurrency);
}

Task<> EventShopMgr::SettleOrders() {
    if (!AuthMgr::Instance().IsLogin()) co_return;
    const Map<std::string, ShopOrder> delivered = ShopSaveManager::S().EventShopOrder;
    auto open = co_await Fen_Server::GetInstance().RevertEventShopOrder();
    if (!open) co_return;
    for (const auto& [id, order] : delivered)
        if (!open->Find(id)) ShopSaveManager::S().EventShopOrder.Remove(id);
    for (const auto& [id, order] : *open) {
        if (!S().orders.insert(id).second) continue;
        if (delivered.Find(id))
            co_await CompleteOrder(order, true);
        else
            co_await Deliver(order, true);  // the server reported it at the sign-in
    }
}
