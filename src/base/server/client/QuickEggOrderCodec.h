#pragma once
#include <map>
#include <msgpack.hpp>

#include "engine/core/Map.h"
#include "server/client/QuickEggOrder.h"

// Packs orders by id: each is a list of its fields. Newer games may append more; missing
// ones keep their value.

using QuickEggOrders = Map<std::string, QuickEggOrder>;

/// Assigns the next item to a field, if there is one.
struct PackedItems {
    const msgpack::object_array& array;
    uint32_t next = 0;

    template <class T>
    void Read(T& value) {
        const msgpack::object* item = next < array.size ? &array.ptr[next++] : nullptr;
        if (item && !item->is_nil()) item->convert(value);
    }
};

inline void PackOrders(msgpack::packer<msgpack::sbuffer>& packer, const QuickEggOrders& orders) {
    packer.pack_map(uint32_t(orders.Count()));
    for (const auto& [id, order] : orders) {
        packer.pack(id);
        packer.pack_array(6);
        packer.pack(order.OrderId).pack(order.OrderType).pack(order.EggCnt);
        packer.pack(order.OrderStatus).pack(order.Stamp).pack(order.FeatureId);
    }
}

inline QuickEggOrders UnpackOrders(const msgpack::object& packed) {
    QuickEggOrders orders;
    std::map<std::string, msgpack::object> byId;
    if (!packed.is_nil()) packed.convert(byId);
    for (const auto& [id, fields] : byId) {
        if (fields.type != msgpack::type::ARRAY) continue;
        PackedItems items{fields.via.array};
        QuickEggOrder order;
        items.Read(order.OrderId);
        items.Read(order.OrderType);
        items.Read(order.EggCnt);
        items.Read(order.OrderStatus);
        items.Read(order.Stamp);
        items.Read(order.FeatureId);
        orders.Set(id, order);
    }
    return orders;
}
