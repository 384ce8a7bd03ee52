#pragma once
#include "commerce/purchases/QuickStore.h"

/// For developers: asks how a payment shall end.
class FakeProvider : public BaseStoreProvider {
public:
    static bool IsWanted();

    void RetrieveProducts(std::vector<StoreProduct> products) override;
    void Purchase(Ptr<PremiumCurrencyPackDefinition> pack, const StoreOffer& offer) override;
    void ConsumeOwnedPurchase(const std::string&, const QuickReceipt&) override {}
    void Finish(const std::string&) override {}
    std::string GetChannelId() override { return "Fake"; }

private:
    Task<> Ask(Ptr<PremiumCurrencyPackDefinition> pack);
};
