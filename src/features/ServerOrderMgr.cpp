#include "features/ServerOrderMgr.h"

#include <msgpack.hpp>

#include "save/engine/ZoSaveLoad.h"

namespace {
constexpr const char* k_file = "ServerOrders";

/// The saved form: the orders by id, and the rewards. Newer games may add more behind them; what is missing
/// stays as it is.
struct SaveData_ServerOrders {
    std::optional<Map<std::string, QuickEggOrder>> orders;
    std::optional<List<std::string>> rewards;

    static SaveData_ServerOrders ImportBin(std::string_view bytes);
    void Read(ZoBinaryReader&) {}  // there is no older form
};

/// Gives a field the next item, if there is one.
struct Items {
    const msgpack::object_array& array;
    uint32_t next = 0;

    template <class T>
    void Read(T& value) {
        const msgpack::object* item = next < array.size ? &array.ptr[next++] : nullptr;
        if (item && !item->is_nil()) item->convert(value);
    }
};

SaveData_ServerOrders SaveData_ServerOrders::ImportBin(std::string_view bytes) {
    SaveData_ServerOrders record;
    msgpack::object_handle read = msgpack::unpack(bytes.data(), bytes.size());
    if (read->is_nil()) return record;
    if (read->type != msgpack::type::ARRAY) throw FormatError("the saved server orders are damaged");
    Items parts{read->via.array};
    std::map<std::string, msgpack::object> orders;
    std::vector<std::string> rewards;
    parts.Read(orders);
    parts.Read(rewards);
    record.rewards = List<std::string>(std::move(rewards));
    record.orders.emplace();
    for (const auto& [id, packed] : orders) {
        if (packed.type != msgpack::type::ARRAY) continue;
        Items fields{packed.via.array};
        QuickEggOrder order;
        fields.Read(order.OrderId);
        fields.Read(order.OrderType);
        fields.Read(order.EggCnt);
        fields.Read(order.OrderStatus);
        fields.Read(order.Stamp);
        fields.Read(order.FeatureId);
        record.orders->Set(id, order);
    }
    return record;
}
}  // namespace

void ServerOrderMgr::SaveOrders() {
    msgpack::sbuffer bytes;
    msgpack::packer packer(bytes);
    packer.pack_array(2);
    packer.pack_map(uint32_t(S().QuickEggOrders.Count()));
    for (const auto& [id, order] : S().QuickEggOrders) {
        packer.pack(id);
        packer.pack_array(6);
        packer.pack(order.OrderId).pack(order.OrderType).pack(order.EggCnt);
        packer.pack(order.OrderStatus).pack(order.Stamp).pack(order.FeatureId);
    }
    packer.pack(S().ServerRewards.Items());
    if (auto store = ZoSyncManager::Instance())
        store->ApplyActionToGameState(SyncType::Asynchronous,
                                      SyncAction_ReplaceBin(k_file, {bytes.data(), bytes.size()}));
}

void ServerOrderMgr::Load() {
    auto record = ZoSaveLoad::Load<SaveData_ServerOrders>(k_file);
    if (!record) return;
    if (record->orders) S().QuickEggOrders = std::move(*record->orders);
    if (record->rewards) S().ServerRewards = std::move(*record->rewards);
}
