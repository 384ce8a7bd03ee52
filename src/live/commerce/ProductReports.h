#pragma once
#include <optional>
#include <string>

#include "engine/core/Ptr.h"

class PremiumCurrencyPackDefinition;
struct BillingData;
struct PaidProduct;

/// What is reported to the analytics about products sold for money, like `ZoAnalyticsHelper` for everything
/// else.
struct ProductReports {
    using ProductPack = Ptr<PremiumCurrencyPackDefinition>;
    using Text = const std::string&;

    static void SendStoreFunnelIAPEvent(Text storeType, Text eventType, ProductPack pack, Text screen,
                                        const std::optional<std::string>& transactionId = {});

    // ---- Payments; nothing without a pack ----
    /// A payment that the server has verified. Works on any thread.
    static void SendRevenueEvent(ProductPack pack, const BillingData& billing);
    /// A payment with its receipt, as reported by the store.
    static void SendRevenueEvent(ProductPack pack, const PaidProduct& product);
    /// The same, as a text that the server can send.
    static std::optional<std::string> CreateServerRevenueEvent(ProductPack pack, const PaidProduct& product);
};
