#include "commerce/purchases/FakeProvider.h"

#include "commerce/PremiumCurrencyPackDefinition.h"
#include "core/app/SROptions.h"
#include "engine/core/EngineRandom.h"
#include "engine/core/JsonCodec.h"
#include "engine/text/DateTime.h"
#include "engine/text/Format.h"
#include "platform/NativeMgr.h"
#include "popups/ToastMgr.h"

bool FakeProvider::IsWanted() {
    return GameDebugHelper::S().isDebugMode && SROptions::S().FakeStore;
}

void FakeProvider::RetrieveProducts(std::vector<StoreProduct> products) {
    _store->OnProductsRetrieved(GetProductsByExcel(products));
}

void FakeProvider::Purchase(Ptr<PremiumCurrencyPackDefinition> pack, const StoreOffer&) {
    Ask(pack).Forget();
}

Task<> FakeProvider::Ask(Ptr<PremiumCurrencyPackDefinition> pack) {
    const std::string& storeId = pack->GooglePlayProductID;
    std::string question = Format("花费{0},购买{1} ?", pack->Cost, storeId);
    if (!co_await NativeMgr::Ins().ShowDialog("内购", question, "确定", "取消")) {
        ToastMgr::Toast("取消购买");
        co_return _store->OnPurchaseFailed({storeId, PurchaseFailureReason::UserCancelled, "取消支付"});
    }
    if (!co_await NativeMgr::Ins().ShowDialog("内购", "测试结果?", "购买成功", "购买失败"))
        co_return _store->OnPurchaseFailed({storeId, PurchaseFailureReason::PaymentDeclined, "支付失败"});
    std::string number = std::to_string(DateTime::UtcNow().ToUnixSeconds() + EngineRandom::Int(0, 100));
    std::string order = "order_" + number, transaction = "trans_" + number;
    Json token =
        Json::MakeObject({{"orderId", order}, {"transactionId", transaction}, {"productId", storeId}});
    QuickReceipt receipt{.payOrderId = "payOrderId_" + number,
                         .orderId = order,
                         .itemId = storeId,
                         .transactionId = transaction,
                         .channel = "fake",
                         .token = token.Text()};
    _store->OnPurchaseSucceeded(storeId, ToJson(receipt).Text(), transaction);
}

namespace {
[[noreturn]] void Refuse() {
    throw InvalidOperation("Editor实现不应该触发该方法");
}
}  // namespace

void FakeProvider::Success(const PaymentResult&, ProductPack) {
    Refuse();
}
void FakeProvider::Failed(const PaymentResult&, ProductPack, const std::string&) {
    Refuse();
}
void FakeProvider::Cancel(const PaymentResult&, ProductPack) {
    Refuse();
}
