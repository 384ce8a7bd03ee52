#pragma once
#include <optional>
#include <string>

#include "engine/core/Enum.h"
#include "engine/text/Decimal.h"

ENUM(ProductType, Consumable, NonConsumable, Subscription)

/// A product as the store knows it, with the receipt once it is paid for.
struct PaidProduct {
    struct Receipt {
        std::string purchaseData, signature;  // empty for a receipt of another platform
    };
    std::string id, storeSpecificId, transactionID, isoCurrencyCode;
    ProductType type{};
    Decimal localizedPrice;
    std::optional<Receipt> receipt;
};
