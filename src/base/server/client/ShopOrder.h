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
        fields.Add<&T::OrderId>().Add<&T::OrderType>();
        fields.Add<&T::OrderStatus>().Add<&T::ProductId>();
        fields.Add<&T::EventID>().Add<&T::Stamp>();
    }
};
