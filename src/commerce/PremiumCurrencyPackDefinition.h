#pragma once
#include <string>

/// A product that is sold for money.
class PremiumCurrencyPackDefinition {
public:
    std::string CindleID;  // its key
    std::string DebugAnalyticsStoreItemName;
};
