#pragma once
#include "commerce/purchases/QuickStore.h"

/// For developers: asks how a payment should end.
class FakeProvider : public BaseStoreProvider {
public:
    static bool IsWanted();

    void RetrieveProducts(std::vector<StoreProduct> products) override;
    void Purchase(Ptr<PremiumCurrencyPackDefinition> pack, const StoreOffer& offer) override;
    void ConsumeOwnedPurchase(const std::string&, const QuickReceipt&) override {}
    std::string GetChannelId() override { return "Fake"; }

    // There is no shop to take its payments.
    void Success(const PaymentResult&, ProductPack) override;
    void Failed(const PaymentResult&, ProductPack, const std::string&) override;
    void Cancel(const PaymentResult&, ProductPack) override;

private:
    Task<> Ask(Ptr<PremiumCurrencyPackDefinition> pack);
};
