#pragma once
#include <string>

#include "engine/text/Decimal.h"

/// A payment that the server has verified.
struct BillingData {
    std::string REWARD_ID;   // the game's name of the product
    std::string CONTENT_ID;  // the store's name of it
    std::string CURRENCY;    // "CNY"
    Decimal REVENUE;
    std::string ORDER_ID;             // of the store
    std::string RECEIPT_ID, SHOP_ID;  // of the server, both the same
    std::string RECEIPT;              // stores keep it to themselves
    int QUANTITY = 1;
    std::string PayloadDevelopment;  // a product that is delivered instead, if any

    /// For logs.
    std::string Text() const;
};
