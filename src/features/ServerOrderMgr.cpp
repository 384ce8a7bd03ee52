#include "features/ServerOrderMgr.h"

#include "features/QuickEggOrderCodec.h"
#include "save/engine/ZoSaveLoad.h"

namespace {
constexpr const char* k_file = "ServerOrders";

/// The saved form: the orders by id, and the rewards.
struct SaveData_ServerOrders {
    std::optional<QuickEggOrders> orders;
    std::optional<List<std::string>> rewards;

    static SaveData_ServerOrders ImportBin(std::string_view bytes);
};

SaveData_ServerOrders SaveData_ServerOrders::ImportBin(std::string_view bytes) {
    SaveData_ServerOrders record;
    msgpack::object_handle read = msgpack::unpack(bytes.data(), bytes.size());
    if (read->is_nil()) return record;
    if (read->type != msgpack::type::ARRAY) throw FormatError("the saved server orders are damaged");
    PackedItems parts{read->via.array};
    msgpack::object orders;
    std::vector<std::string> rewards;
    parts.Read(orders);
    parts.Read(rewards);
    record.orders = UnpackOrders(orders);
    record.rewards = List<std::string>(std::move(rewards));
    return record;
}
}  // namespace

void ServerOrderMgr::SaveOrders() {
    msgpack::sbuffer bytes;
    msgpack::packer packer(bytes);
    packer.pack_array(2);
    PackOrders(packer, S().QuickEggOrders);
    packer.pack(S().ServerRewards.Items());
    SaveFiles files;
    files.Set(k_file, std::string(bytes.data(), bytes.size()));
    ZoSaveLoad::Save(std::move(files));
}

void ServerOrderMgr::Load() {
    auto record = ZoSaveLoad::Load<SaveData_ServerOrders>(k_file);
    if (!record) return;
    if (record->orders) S().QuickEggOrders = std::move(*record->orders);
    if (record->rewards) S().ServerRewards = std::move(*record->rewards);
}
