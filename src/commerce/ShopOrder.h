#pragma once
#include <cstdint>
#include <string>

#include "engine/core/Fields.h"

/// A purchase in the event shop.
struct ShopOrder {
    std::string OrderId, OrderType, ProductId, EventID;
    int OrderStatus = 0;  // 1: paid, and to be delivered
    int64_t Stamp = 0;    // when the event began, in Unix seconds

    static void Describe(Fields<ShopOrder>& fields) {
        using T = ShopOrder;
        fields.Add("OrderId", &T::OrderId).Add("OrderType", &T::OrderType);
        fields.Add("OrderStatus", &T::OrderStatus).Add("ProductId", &T::ProductId);
        fields.Add("EventID", &T::EventID).Add("Stamp", &T::Stamp);
    }
};
