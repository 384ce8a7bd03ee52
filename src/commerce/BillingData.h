#pragma once
#include <string>

#include "engine/text/Decimal.h"

/// A payment that the server has verified.
struct BillingData {
    std::string CONTENT_ID;  // the store's name of the product
    std::string ORDER_ID;    // of the store
    std::string RECEIPT_ID;  // of the server
    std::string CURRENCY;    // "CNY"
    Decimal REVENUE;
};
