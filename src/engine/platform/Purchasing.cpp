#include "engine/platform/Purchasing.h"

#include <algorithm>

#include "engine/core/Json.h"
#include "engine/core/Log.h"

Purchasing::Purchasing(std::string storeName, Shared<PaymentStore> store, std::vector<StoreProduct> catalogue,
                       Ref<PurchaseListener> listener)
    : m_storeName(std::move(storeName)), m_store(std::move(store)), m_listener(listener) {
    for (StoreProduct& product : catalogue) m_items.push_back({std::move(product), {}, false, {}, {}});
}

void Purchasing::Initialize() {
    m_store->Initialize(this);
    Refresh();
}
void Purchasing::Refresh() {
    std::vector<StoreProduct> products;
    for (const StoreItem& item : m_items) products.push_back(item.product);
    m_store->RetrieveProducts(products);
}

const StoreItem* Purchasing::ById(std::string_view id) const {
    auto found = std::ranges::find_if(m_items, [&](const StoreItem& item) { return item.product.id == id; });
    return found == m_items.end() ? nullptr : &*found;
}
const StoreItem* Purchasing::ByStoreId(std::string_view storeId) const {
    auto found =
        std::ranges::find_if(m_items, [&](const StoreItem& item) { return item.product.storeId == storeId; });
    return found == m_items.end() ? nullptr : &*found;
}
StoreItem* Purchasing::Find(std::string_view storeId) {
    return const_cast<StoreItem*>(ByStoreId(storeId));
}

void Purchasing::Buy(std::string_view id, const std::string& payload) {
    const StoreItem* item = ById(id);
    if (item && item->isAvailable) return m_store->Purchase(item->product, payload);
    OnPurchaseFailed({item ? item->product.storeId : std::string(id),
                      PurchaseFailureReason::ProductUnavailable, "the store does not offer it"});
}

void Purchasing::Confirm(const StoreItem& paid) {
    if (std::erase(m_open, paid.transactionId)) m_store->FinishTransaction(paid.product, paid.transactionId);
}

void Purchasing::OnSetupFailed(StoreSetupFailure reason, const std::string& message) {
    if (!m_isInitialized) m_listener->OnInitializeFailed(reason, message);
}

void Purchasing::OnProductsRetrieved(const std::vector<StoreOffer>& offers) {
    for (const StoreOffer& offer : offers)
        if (StoreItem* item = Find(offer.storeId)) {
            item->offer = offer;
            item->isAvailable = true;
        }
    if (m_isInitialized) return m_listener->OnOffersChanged(*this);
    if (std::ranges::none_of(m_items, &StoreItem::isAvailable))
        return m_listener->OnInitializeFailed(StoreSetupFailure::NoProductsAvailable, "");
    m_isInitialized = true;
    m_listener->OnInitialized(*this);
}

void Purchasing::OnPurchaseSucceeded(const std::string& storeId, const std::string& payload,
                                     const std::string& transactionId) {
    StoreItem* item = Find(storeId);
    if (!item) return LogError("a payment for the unknown product " + storeId + " stays open");
    Json receipt;
    receipt.Set("Store", m_storeName);
    receipt.Set("TransactionID", transactionId);
    receipt.Set("Payload", payload);
    item->transactionId = transactionId;
    item->receipt = receipt.Text();
    m_open.push_back(transactionId);
    StoreItem paid = *item;
    if (m_listener->ProcessPurchase(paid)) Confirm(paid);
}

void Purchasing::OnPurchaseFailed(const PurchaseFailure& failure) {
    const StoreItem* item = ByStoreId(failure.storeId);
    m_listener->OnPurchaseFailed(item ? *item : StoreItem(), failure);
}
