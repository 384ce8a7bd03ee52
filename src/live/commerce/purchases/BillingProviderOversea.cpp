#include "commerce/purchases/BillingProviderOversea.h"

#include "commerce/BillingData.h"
#include "commerce/PremiumCurrencyPackDefinition.h"
#include "commerce/purchases/ProductDeliverManager.h"
#include "commerce/purchases/QuickStore.h"
#include "core/game/Game.h"
#include "engine/core/JsonCodec.h"
#include "engine/core/Waits.h"
#include "engine/text/Format.h"
#include "foundation/logging/LoggerManager.h"
#include "level/Level.h"
#include "loot/Currencies.h"
#include "save/engine/ZoSaveLoad.h"
#include "server/client/Fen_Server.h"
#include "server/client/ShopRecords.h"
#include "shop/ShopSaveManager.h"

using Provider = BillingProviderOversea;
using Reason = PurchaseFailureReason;

namespace {
constexpr double k_secondsBetweenTries = 3;

CategoryLogger Logger() {
    return LoggerManager::GetLogger<Provider>();
}

std::string PlaceName() {
    if (Game::InWorld()) return "世界地图";
    if (Game::InAHomeArea()) return "家园";
    return "关卡:" + (Game::S().CurrentLevel ? Game::S().CurrentLevel->ID : "");
}

Task<PurchaseResult> Validate(PaymentProof proof, std::string storeId) {
    for (int tries = 0;; ++tries) {
        auto [result, error] =
            co_await Fen_Server::GetInstance().Purchase(proof.platformId, proof.token, storeId);
        if (result) co_return *result;
        const std::string code = error && !error->InternalError ? error->ErrorCode : "";
        if (code == "E01" || code == "E02") throw RecipeErrorException(code, Reason::SignatureInvalid, true);
        if (code == "E03") throw RecipeErrorException(code, Reason::DuplicateTransaction, true);
        if (code != "E99" || tries >= proof.retries) throw RecipeErrorException(code);
        co_await DelayUnscaled(k_secondsBetweenTries);
    }
}
}  // namespace

// ---- What is sold ----

std::vector<StoreProduct> Provider::GetConfiguration(const std::string& ItemIdPrefix) {
    using Type = PremiumCurrencyPackDefinition;
    std::vector<StoreProduct> products;
    for (const Pack& pack : Type::Definitions()) {
        const std::string& storeId = pack->GooglePlayProductID;
        if (pack->IsSlave || !storeId.starts_with(ItemIdPrefix)) continue;
        if (storeIapMap.Contains(storeId)) {
            Logger().Error(pack->CindleID + " has the store id of another product: " + storeId);
            continue;
        }
        storeIapMap.Add(storeId, pack);
        products.push_back({pack->CindleID, storeId, StoreProductType(pack->ProductType)});
    }
    return products;
}

// ---- The player buys ----

Provider::Pack Provider::PrepareBuy(Pack pack) const {
    Pack registered = storeIapMap.Get(pack->GooglePlayProductID);
    if (!registered) Logger().Error(Format("找不到StoreId={0}的礼包", pack->GooglePlayProductID));
    return registered;
}

Task<bool> Provider::StartPurchase(Pack pack) {
    m_started = pack->GooglePlayProductID;
    const std::string* before = ShopSaveManager::S().IapIndicator.Find(m_started);
    m_indicatorBefore = before ? std::optional(*before) : std::nullopt;
    ShopSaveManager::PreparePayForPack(*pack);
    Logger().Debug("尝试购买道具:" + pack->CindleID);
    // Otherwise a payment could outlive the game's note about it.
    co_return !pack->IsSlave || co_await ZoSaveLoad::SaveAll();
}

void Provider::ForgetPurchase(const std::string& storeId, bool mayBePaid) {
    if (storeId != m_started) return;  // another shop reports its own payment
    if (m_indicatorBefore)
        ShopSaveManager::AddIapIndicator(storeId, *m_indicatorBefore);
    else if (!mayBePaid)
        ShopSaveManager::PayComplete(storeId);
}

void Provider::OnBillingFailed(BillingFailureId failure, Pack pack, const std::string& message) const {
    Logger().Error(Format("{0}购买失败,场景:{1},原因{2}", pack ? pack->CindleID : "未知商品", PlaceName(),
                          EnumText(failure) + ":" + message));
}

Provider::Pack Provider::QueryPremiumPackByProduct(const StoreItem& product) {
    Pack pack = PremiumCurrencyPackDefinition::Find(product.product.id);
    return pack ? ShopSaveManager::GetPremiumPackFromMasterPack(pack) : nullptr;
}

// ---- A payment ----

PaymentProof Provider::ProofOf(const StoreItem& paid) {
    Json receipt = Json::Parse(paid.receipt);
    if (!receipt["Store"].IsText()) throw RecipeErrorException("收据中未找到Store信息");
    if (!receipt["Payload"].IsText()) throw RecipeErrorException("收据中未找到Payload信息");
    const std::string &store = receipt["Store"].AsText(), &payload = receipt["Payload"].AsText();
    auto orderOf = [&](const std::string& id) {
        return Json::MakeObject({{"orderId", id}, {"productId", paid.product.id}}).Text();
    };
    if (store == "AppleAppStore") return {"apple", paid.receipt};
    if (store == "GooglePlay") return {"google", payload};
    if (store == "fake") return {"fake", orderOf(receipt["TransactionID"].AsText())};
    if (store != "MainLand") throw RecipeErrorException("未支持的商店:" + store);

    auto quick = FromJsonText<QuickReceipt>(payload);
    if (!quick) throw RecipeErrorException("收据中未找到Payload信息");
    const std::string& channel = quick->channel;
    if (channel == "huawei" || channel == "honor" || channel == "honor_abroad")
        return {channel, quick->token};
    return {channel, orderOf(quick->orderId), 10};
}

Task<bool> Provider::VerifyPurchase(StoreItem paid) {
    const std::string& storeId = paid.product.storeId;
    PurchaseResult result = co_await Validate(ProofOf(paid), storeId);
    Currencies::UpdateCurrenciesFromServer(result.currencys);
    BillingData data{.REWARD_ID = paid.product.id,
                     .CONTENT_ID = storeId,
                     .CURRENCY = paid.offer.currency,
                     .REVENUE = paid.offer.price,
                     .ORDER_ID = paid.transactionId,
                     .RECEIPT_ID = result.orderId,
                     .SHOP_ID = result.orderId};
    co_return co_await ProcessDeliverProduct(data);
}

Provider::Pack Provider::PackToDeliver(const BillingData& data) const {
    Pack sold = storeIapMap.Get(data.CONTENT_ID);
    if (!sold) {
        Logger().Error(Format("内购,获取商店ID{0}对应的礼包失败", data.CONTENT_ID));
        return nullptr;
    }
    if (data.PayloadDevelopment.empty()) {
        Pack chosen = ShopSaveManager::GetPremiumPackFromMasterPack(sold);
        if (!chosen) Logger().Error(Format("内购,获取主礼包{0}对应的从属礼包失败", sold->CindleID));
        return chosen;
    }
    ShopSaveManager::PayComplete(data.CONTENT_ID);
    Pack instead = PremiumCurrencyPackDefinition::Find(data.PayloadDevelopment);
    if (!instead)
        Logger().Error(Format("内购,获取PayloadDevelopment:{0}对应的礼包失败", data.PayloadDevelopment));
    return instead;
}

Task<bool> Provider::ProcessDeliverProduct(BillingData data) {
    Logger().Debug("Billing:" + data.Text());
    Pack pack = PackToDeliver(data);
    if (!pack || !co_await ProductDeliverManager::DeliverProduct(data, pack)) co_return false;

    Logger().Debug(Format("购买商品{0}成功，结束订单(完成)", data.CONTENT_ID));
    if (co_await Fen_Server::GetInstance().PurchaseDeliver(data.RECEIPT_ID))
        ShopSaveManager::RemoveCompletedOrder(data.RECEIPT_ID);
    co_return true;
}

std::string BillingData::Text() const {
    return Json::MakeObject({{"REWARD_ID", REWARD_ID},
                             {"CONTENT_ID", CONTENT_ID},
                             {"CURRENCY", CURRENCY},
                             {"REVENUE", REVENUE.Text()},
                             {"ORDER_ID", ORDER_ID},
                             {"RECEIPT_ID", RECEIPT_ID},
                             {"SHOP_ID", SHOP_ID},
                             {"RECEIPT", RECEIPT},
                             {"QUANTITY", QUANTITY},
                             {"PayloadDevelopment", PayloadDevelopment}})
        .Text();
}
