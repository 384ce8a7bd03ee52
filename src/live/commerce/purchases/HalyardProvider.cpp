#include "commerce/purchases/HalyardProvider.h"

#include "account/AuthMgr.h"
#include "commerce/PremiumCurrencyPackDefinition.h"
#include "engine/core/JsonCodec.h"
#include "engine/core/Waits.h"
#include "engine/text/Format.h"
#include "foundation/logging/LoggerManager.h"
#include "login/ChannelHelper.h"
#include "platform/sdk/IHalyardCombine.h"
#include "popups/ToastMgr.h"
#include "save/engine/ZoSaveLoad.h"
#include "server/client/Fen_Server.h"
#include "shop/ShopSaveManager.h"

using Pack = PremiumCurrencyPackDefinition;
using Reason = PurchaseFailureReason;

namespace {
CategoryLogger Logger() {
    return LoggerManager::GetLogger<HalyardProvider>();
}

/// The SDK's names for products. Not every game sells them all.
std::vector<std::string> SdkProducts(const std::string& channel) {
    std::vector<std::string> ids{"China_Gem_648_D", "premium_land"};
    ids.push_back("premium_land_2b");
    for (int land = 3; land <= 7; ++land) ids.push_back("premium_land_" + std::to_string(land));
    for (const char* id :
         {"event_offer", "starter_pack", "timelimit_offer_3", "timelimit_offer_4", "timelimit_offer_5",
          "timelimit_offer_1", "timelimit_offer_2", "MoonCard_A", "MoonCard_B", "MoonCard_C"})
        ids.push_back(id);
    for (const char* variant : {"_D", "_C", "_B", "_A"})
        for (int amount : {648, 518, 418, 328, 198, 128, 98, 68, 30, 18, 12, 6})
            ids.push_back("Gold_" + std::to_string(amount) + variant);
    for (const char* id :
         {"MP_Upgrade",       "MP_Refill",        "ZQ_Silver_648_B",  "ZQ_Silver_328_B",  "ZQ_Silver_128_A",
          "ZQ_Silver_68_A",   "ZQ_Silver_12_A",   "ZQ_Copper_648_B",  "ZQ_Copper_328_B",  "ZQ_Copper_128_A",
          "ZQ_Copper_68_A",   "ZQ_Copper_12_A",   "SL_ZQSilver_648C", "SL_ZQSilver_328C", "SL_ZQSilver_128C",
          "SL_ZQCopper_648C", "SL_ZQCopper_328C", "SL_ZQCopper_128C", "SL_ZQGold_128C",   "SL_ZQGold_328C",
          "SL_ZQGold_648C"})
        ids.push_back(id);
    if (channel == "honor" || channel == "honor_abroad") return ids;
    for (const char* id : {"MonCard", "Gem_6_A", "Gem_6_B", "Gem_12_A", "Gem_30_A", "Gem_68_A", "Gem_68_B",
                           "Gem_68_C", "Gem_128_A", "Gem_128_B", "Gem_128_C", "Gem_328_A", "Gem_328_B",
                           "Gem_328_C", "Gem_648_A", "Gem_648_B", "Gem_648_C"})
        ids.push_back(std::string("China_") + id);
    return ids;
}

/// The game's own name for such a product.
std::string KeyOf(std::string sdkId) {
    constexpr std::string_view prefix = "China_";
    if (sdkId.starts_with(prefix)) sdkId.erase(0, prefix.size());
    return sdkId == "Gem_30_A" ? "Gem_30_B" : sdkId == "MonCard" ? "Google_MonCard" : sdkId;
}
}  // namespace

HalyardProvider::HalyardProvider()
    : instance(HalyardBridge::Instance()),
      _queryFromStore(instance.IsQueryProductInfoFromSdkServer()),
      checkOwnedCount(_queryFromStore ? 999999 : 3) {
    ListenToPayments();
}

void HalyardProvider::ListenToPayments() {
    PayCallback pay;
    pay.OnCreateOrderIdCallback = {
        this, [](std::string order) {
            if (!ShopSaveManager::AddOnce(ShopSaveManager::S().UncheckedOrders, order)) return;
            Logger().Warning("记录订单" + order);
            ZoSaveLoad::SavePlayerData();
        }};
    pay.OnPayCompleteCallback = {this, [this](std::string, std::optional<PayCompleteInfo> payment) {
                                     if (!payment) return Fail(Reason::Unknown, "unreadable", true);
                                     Deliver(*payment).Forget();
                                 }};
    pay.OnPaySuccessCallback = {this, [](std::string id) { Logger().Debug("支付成功" + id); }};
    pay.OnPayFailedCallback = {this, [this](std::string, std::string code) { Fail(Reason::Unknown, code); }};
    pay.OnHaveUnconsumedProductsCallback = {this, [this] {
                                                Logger().Debug("存在未消耗的商品");
                                                ObtainOwnedPurchases();
                                                Fail(Reason::DuplicateTransaction, "Unconsumed");
                                            }};
    pay.OnPayCancelCallback = {this, [this](std::string) { Fail(Reason::UserCancelled, "UserCancel"); }};
    pay.OnPayLimitCallback = {this, [this](std::string message, std::optional<PayLimitInfo> limit) {
                                  std::string why = limit ? ToJson(*limit).Text() : message;
                                  ToastMgr::ToastDebug("支付失败:" + why);  // a dialog tells the player
                                  Fail(Reason::Unknown, limit ? "J:" + why : why);
                              }};
    instance.SetPay(pay);

    QueryOwnedPurchasesCallback owned;
    owned.OnSuccessCallback = {this, [this](std::optional<std::vector<PayCompleteInfo>> payments) {
                                   if (!payments)
                                       return void(m_restored.Set(RestoreResult{.message = "unreadable"}));
                                   for (const PayCompleteInfo& payment : *payments) Deliver(payment).Forget();
                                   m_restored.Set(RestoreResult{.success = true});
                               }};
    owned.OnFailedCallback = {this, [this](std::string message) {
                                  Logger().Error("获取未消耗的物品失败:" + message);
                                  m_restored.Set(RestoreResult{.message = message});
                              }};
    instance.SetQueryOwnedPurchase(owned);
}

void HalyardProvider::Fail(Reason reason, std::string message, bool mayBePaid) {
    ChannelHelper::Instance().BuyComplete();
    _store->OnPurchaseFailed(
        {CurrentPayed ? CurrentPayed->GooglePlayProductID : "", reason, std::move(message), mayBePaid});
}

// ---- Products ----

void HalyardProvider::RetrieveProducts(std::vector<StoreProduct> products) {
    if (!_queryFromStore) return _store->OnProductsRetrieved(GetProductsByExcel(products));
    QueryProductInfoCallback query;
    query.OnSuccessCallback = {this, [this](std::optional<std::vector<ProductInfo>> answer) {
                                   if (answer) TakeProducts(*std::move(answer));
                               }};
    query.OnFailedCallback = {this, [](std::string message) { Logger().Debug("获取商品错误:" + message); }};
    instance.SetQueryProductInfo(query);

    std::vector<std::string> ids = SdkProducts(instance.GetChannelName());
    std::erase_if(ids, [](const std::string& id) { return !Pack::Find(KeyOf(id)); });
    // Products that only this game sells have the game's own name there.
    for (const StoreProduct& product : products)
        if (std::ranges::none_of(ids, [&](const std::string& id) { return KeyOf(id) == product.id; }))
            ids.push_back(product.id);
    instance.QueryProductInfo(ids);
}

void HalyardProvider::TakeProducts(std::vector<ProductInfo> products) {
    QudaoIdDict.Clear();
    std::vector<StoreOffer> offers;
    for (const ProductInfo& product : products) {
        std::string key = KeyOf(product.id);
        Ptr<Pack> pack = Pack::Find(key);
        if (!pack) {
            Logger().Error("找不到id为" + key + "的产品");
            continue;
        }
        QudaoIdDict.Set(product.id, key);
        pack->QUDAO_ID = product.id;
        offers.push_back({.storeId = pack->GooglePlayProductID,
                          .priceText = product.priceStr,
                          .title = product.name.empty() ? pack->Name() : product.name,
                          .description = product.desc,
                          .currency = product.currency,
                          .price = Decimal(product.price)});
    }
    _store->OnProductsRetrieved(offers);
}

// ---- Payments ----

void HalyardProvider::Purchase(Ptr<Pack> pack, const StoreOffer& offer) {
    std::string gameId = AuthMgr::Instance().GetGameAccount().GetPureGameId(),
                server = Fen_Server::GetInstance().GetServerName();
    Logger().Debug("支付:Channel:" + instance.GetChannelName());
    if (UseGameLostOrderSystem()) {
        std::string userId = server + ":" + gameId;
        instance.SetUserId(userId);
        instance.SetPayType(_payMode == PayMode::AliPay);
        Logger().Debug(Format("支付:设置userId:{0},PayMode = {1}", userId, _payMode));
    }
    CurrentPayed = pack;
    ChannelHelper::Instance().BuyProduct(*pack);
    Json payload = Json::MakeObject({{"CindleID", pack->CindleID}, {"UserID", gameId}, {"Server", server}});
    instance.Pay(_queryFromStore ? pack->QUDAO_ID : pack->CindleID, float(offer.price.ToDouble()),
                 pack->Name(), offer.description, payload.Text());
}

Task<> HalyardProvider::Deliver(PayCompleteInfo payment) {
    if (_lostModeOn) co_return Logger().Warning("测试掉单模式");
    std::string key = QudaoIdDict.Get(payment.productId, payment.productId);
    Logger().Debug(
        Format("[Pay]: <color=green>支付-支付完成 id = {0} info = {1}</color>\n", key, payment.Text()));
    Ptr<Pack> pack = Pack::Find(key);
    if (!pack || pack == CurrentPayed) ChannelHelper::Instance().BuyComplete();  // otherwise an older payment
    if (!pack) co_return;
    Json token =
        Json::MakeObject({{"productId", payment.productId}, {"purchaseToken", payment.purchaseToken}});
    QuickReceipt receipt{.payOrderId = payment.payOrderId,
                         .orderId = payment.orderId,
                         .itemId = payment.productId,
                         .transactionId = payment.orderId.empty() ? payment.payOrderId : payment.orderId,
                         .channel = instance.GetChannelName(),
                         .token = token.Text()};
    if (receipt.transactionId.empty())
        Logger().Error("错误:订单的交易ID位空");
    else
        Logger().Debug("订单ID:" + receipt.transactionId);
    if (!transactionIdDict.Contains(receipt.transactionId))
        transactionIdDict.Add(receipt.transactionId, payment.iapData);
    co_await NextFrame();
    _store->OnPurchaseSucceeded(pack->GooglePlayProductID, ToJson(receipt).Text(), receipt.transactionId);
}

void HalyardProvider::Success(const PaymentResult& payment, ProductPack pack) {
    _store->OnPurchaseSucceeded(pack->GooglePlayProductID, "", payment.OrderId);
}
void HalyardProvider::Failed(const PaymentResult&, ProductPack pack, const std::string&) {
    _store->OnPurchaseFailed({pack->GooglePlayProductID, Reason::Unknown, "UnknownError"});
}
void HalyardProvider::Cancel(const PaymentResult&, ProductPack pack) {
    _store->OnPurchaseFailed({pack->GooglePlayProductID, Reason::UserCancelled, "UserCancel"});
}

void HalyardProvider::Finish(const StoreProduct&, const std::string& transactionId) {
    const std::string* iapData = transactionIdDict.Find(transactionId);
    if (!iapData) return;
    instance.ConsumeOwnedPurchase(transactionId, *iapData);
    transactionIdDict.Remove(transactionId);
}

void HalyardProvider::ObtainOwnedPurchases() {
    if (checkOwnedCount <= 0) return;
    --checkOwnedCount;
    instance.QueryOwnedPurchase();
}
Task<RestoreResult> HalyardProvider::RestoreTransactions() {
    if (m_restored.IsDone()) m_restored.Rearm();
    instance.QueryOwnedPurchase();
    return m_restored.GetTask();
}
void HalyardProvider::ConsumeOwnedPurchase(const std::string& itemId, const QuickReceipt& receipt) {
    PayCompleteInfo payment;
    payment.productId = itemId;
    payment.orderId = receipt.orderId;
    payment.payOrderId = receipt.payOrderId;
    payment.purchaseToken = receipt.token;
    Deliver(payment).Forget();
}

bool HalyardProvider::UseGameLostOrderSystem() {
    return instance.GetChannelName() == "taptap";
}
std::string HalyardProvider::GetChannelId() {
    return UseGameLostOrderSystem() ? "Offical" : instance.GetChannelName();
}
