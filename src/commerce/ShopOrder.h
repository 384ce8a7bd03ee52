#pragma once
#include <cstdint>
#include <string>

/// A purchase in the event shop.
struct ShopOrder {
    std::string OrderId, OrderType, ProductId, EventID;
    int OrderStatus = 0;  // 1: paid, and to be delivered
    int64_t Stamp = 0;    // when the event began, in Unix seconds
};
