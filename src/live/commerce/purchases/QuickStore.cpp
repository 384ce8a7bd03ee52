#include "commerce/purchases/QuickStore.h"

#include "commerce/PremiumCurrencyPackDefinition.h"
#include "commerce/purchases/FakeProvider.h"
#include "commerce/purchases/HalyardProvider.h"
#include "commerce/purchases/StorePlugins.h"
#include "core/app/SROptions.h"
#include "core/start/AppLoader.h"
#include "engine/core/JsonCodec.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/text/Format.h"
#include "platform/sdk/IHalyardCombine.h"
#include "popups/ToastMgr.h"

using Pack = PremiumCurrencyPackDefinition;

std::vector<StoreOffer> BaseStoreProvider::GetProductsByExcel(const std::vector<StoreProduct>& products) {
    std::vector<StoreOffer> offers;
    for (const StoreProduct& product : products) {
        Ptr<Pack> pack = Pack::Find(product.id);
        if (!pack) continue;
        float cost = SROptions::S().IsBillingTestMode ? SROptions::S().BillingPrice : pack->Cost;
        offers.push_back({.storeId = product.storeId,
                          .priceText = ToText(pack->Cost) + "元",
                          .title = pack->ItemName,
                          .description = pack->ItemName,
                          .currency = "CNY",
                          .price = Decimal(cost)});
    }
    return offers;
}

Task<RestoreResult> BaseStoreProvider::RestoreTransactions() {
    co_return {.message = "RestorePurchases not supported on this platform. Current = " + GetChannelId()};
}

QuickStore::QuickStore() = default;
QuickStore::~QuickStore() = default;

void QuickStore::Initialize(Ref<Purchasing> purchasing) {
    _callback = purchasing;
    AppLoader::GameChannel().AddPayResultListener(Ref<IPayResultListener>(this));
    if (FakeProvider::IsWanted())
        _provider = Make<FakeProvider>();
    else
        _provider = Make<HalyardProvider>();
    if (HalyardBridge::Instance().GetChannelName() == "taptap")
        _storePlugin = Make<TapTapPlugin>();
    else
        _storePlugin = Make<StorePlugin>();
    if (_provider->UseGameLostOrderSystem()) _ReIssuePlugin = Make<ReIssueByGamePlugin>(_provider);
    _provider->Init(this);
}

void QuickStore::RetrieveProducts(const std::vector<StoreProduct>& products) {
    _provider->RetrieveProducts(products);
}
void QuickStore::OnProductsRetrieved(const std::vector<StoreOffer>& offers) {
    for (const StoreOffer& offer : offers) _productDescriptionsDict.Set(offer.storeId, offer);
    _callback->OnProductsRetrieved(offers);
}

Ptr<Pack> QuickStore::FindSold(const std::string& id) {
    Ptr<Pack> pack = Pack::Find(id);
    if (!pack) OnPurchaseFailed({"", PurchaseFailureReason::ProductUnavailable, "找不到该商品" + id});
    return pack;
}

void QuickStore::Purchase(const StoreProduct& product, const std::string&) {
    if (Ptr<Pack> pack = FindSold(product.id)) Pay(pack, product.storeId).Forget();
}

Task<> QuickStore::Pay(Ptr<Pack> pack, std::string storeId) {
    if (SROptions::S().DelayShowPurchase) {
        LogInfo("等待10s");
        for (int left = 5; left > 0; --left) {
            ToastMgr::Toast(Format("倒计时:{0}", left));
            co_await DelayUnscaled(1);
        }
        LogInfo("完成");
    }
    bool isWanted = false;
    try {
        isWanted = co_await _storePlugin->BeforePurchase(_provider);
    } catch (const CancelledError&) {  // its question was closed with the scene
    }
    if (!isWanted) co_return OnPurchaseFailed({storeId, PurchaseFailureReason::UserCancelled, "UserCancel"});
    _provider->Purchase(pack, _productDescriptionsDict.Get(storeId));
}

void QuickStore::FinishTransaction(const StoreProduct& product, const std::string& transactionId) {
    LogInfo("交易结束,删除" + product.id + "交易信息id" + transactionId);
    Finish(product, transactionId);
    if (_ReIssuePlugin) _ReIssuePlugin->OnPurchaseFinished(transactionId);
}

void QuickStore::ObtainOwnedPurchases() {
    if (_ReIssuePlugin)
        _ReIssuePlugin->ObtainOwnedPurchases();
    else
        _provider->ObtainOwnedPurchases();
}
Task<RestoreResult> QuickStore::RestoreTransactions() {
    return _ReIssuePlugin ? _ReIssuePlugin->RestoreTransactions() : _provider->RestoreTransactions();
}

// ---- Payments taken by a shop itself ----

void QuickStore::Success(const PaymentResult& payment, ProductPack) {
    if (Ptr<Pack> pack = FindSold(payment.ProductId)) _provider->Success(payment, pack);
}
void QuickStore::Failed(const PaymentResult& payment, ProductPack, const std::string& reason) {
    if (Ptr<Pack> pack = FindSold(payment.ProductId)) _provider->Failed(payment, pack, reason);
}
void QuickStore::Cancel(const PaymentResult& payment, ProductPack) {
    if (Ptr<Pack> pack = FindSold(payment.ProductId)) _provider->Cancel(payment, pack);
}
void QuickStore::Finish(const StoreProduct& product, const std::string& transactionId) {
    _provider->Finish(product, transactionId);
}
