#pragma once
#include <string>

#include "engine/text/Decimal.h"

/// A payment that the server has verified.
struct BillingData {
    std::string REWARD_ID;   // the game's name for the product
    std::string CONTENT_ID;  // the store's name for it
    std::string CURRENCY;    // "CNY"
    Decimal REVENUE;
    std::string ORDER_ID;             // the store's order
    std::string RECEIPT_ID, SHOP_ID;  // the server's order, the same in both
    std::string RECEIPT;              // stores don't reveal it
    int QUANTITY = 1;
    std::string PayloadDevelopment;  // a product to deliver instead, if any

    /// For logs.
    std::string Text() const;
};
