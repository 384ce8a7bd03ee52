#include "features/orders/ServerOrderMgr.h"

#include "core/game/LoadScript.h"
#include "core/services/ZoServices.h"
#include "engine/core/Waits.h"
#include "engine/text/Hashes.h"
#include "features/magicpool/MagicPoolMgr.h"
#include "loot/Currencies.h"
#include "save/engine/ZoSaveLoad.h"
#include "server/client/Fen_Server.h"
#include "server/client/MagicPool.h"
#include "server/client/QuickEggOrderCodec.h"
#include "services/AnalyticsTypes.h"

namespace {
constexpr const char* k_file = "ServerOrders";
constexpr int k_open = 0, k_charged = 1, k_settled = 4;
constexpr int k_queries = 6;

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

std::string Pack(const QuickEggOrders& orders) {
    msgpack::sbuffer bytes;
    msgpack::packer packer(bytes);
    packer.pack_array(2);
    PackOrders(packer, orders);
    packer.pack(ServerOrderMgr::S().ServerRewards.Items());
    return {bytes.data(), bytes.size()};
}

/// Settled orders leave the disk in the save that contains their effect. That save may still be abandoned, so
/// they are only forgotten once they are gone from the saved file.
void ForgetSaved() {
    auto saved = ZoSaveLoad::LoadIfSound<SaveData_ServerOrders>(k_file);
    if (!saved || !saved->orders) return;
    auto& orders = ServerOrderMgr::S().QuickEggOrders;
    List<std::string> gone;
    for (const auto& order : orders)
        if (order.value.OrderStatus == k_settled && !saved->orders->Contains(order.key)) gone.Add(order.key);
    for (const std::string& id : gone) orders.Remove(id);
}

struct ServerOrderDataLazySave : ILazySaveData {
    bool IsDirty() const override {
        if (ServerOrderMgr::S().QuickEggOrders.IsEmpty()) return false;
        ForgetSaved();
        for (const auto& order : ServerOrderMgr::S().QuickEggOrders)
            if (order.value.OrderStatus == k_charged || order.value.OrderStatus == k_settled) return true;
        return false;
    }
    SaveFiles::File GetSaveData() override {
        QuickEggOrders open;
        for (const auto& order : ServerOrderMgr::S().QuickEggOrders)
            if (order.value.OrderStatus != k_settled) open.Set(order.key, order.value);
        return Pack(open);
    }
};
}  // namespace

// ---- The life of an order ----

QuickEggOrder ServerOrderMgr::Create(const char* type, const std::string& name, int count, int featureId) {
    int64_t now = ZoServices::Now();
    return {.OrderId = name + "_" + std::to_string(now) + "_" + NewGuid(),
            .OrderType = type,
            .EggCnt = count,
            .Stamp = now,
            .FeatureId = uint16_t(featureId)};
}

Task<bool> ServerOrderMgr::Open(QuickEggOrder order) {
    S().QuickEggOrders.Set(order.OrderId, order);
    SaveOrders();
    if (co_await ZoSyncManager::Instance()->FlushAsync()) {
        TakeBackUnlessSettled(order.OrderId).Forget();
        co_return true;
    }
    S().QuickEggOrders.Remove(order.OrderId);
    co_return false;
}
Task<bool> ServerOrderMgr::OpenCharged(QuickEggOrder order) {
    order.OrderStatus = k_charged;
    S().QuickEggOrders.Set(order.OrderId, order);
    bool isSaved = co_await ZoSaveLoad::SaveAll();
    isSaved ? TakeBackUnlessSettled(order.OrderId).Forget() : Drop(order.OrderId);
    co_return isSaved;
}
bool ServerOrderMgr::Settle(const std::string& orderId) {
    QuickEggOrder* order = S().QuickEggOrders.Find(orderId);
    return order && std::exchange(order->OrderStatus, k_settled) != k_settled;
}
bool ServerOrderMgr::IsOpen(std::string_view type) {
    for (const auto& order : S().QuickEggOrders)
        if (order.value.OrderType == type && order.value.OrderStatus != k_settled) return true;
    return false;
}
void ServerOrderMgr::Drop(const std::string& orderId) {
    if (S().QuickEggOrders.Remove(orderId)) SaveOrders();
}

void ServerOrderMgr::SaveOrders() {
    ForgetSaved();
    SaveFiles files;
    files.Set(k_file, Pack(S().QuickEggOrders));
    ZoSaveLoad::Save(std::move(files));
}

void ServerOrderMgr::Load() {
    auto record = ZoSaveLoad::Load<SaveData_ServerOrders>(k_file);
    if (!record) return;
    if (record->orders) S().QuickEggOrders = std::move(*record->orders);
    if (record->rewards) S().ServerRewards = std::move(*record->rewards);
    // For a settled one, the effect would be in the save, and the order wouldn't.
    for (const auto& order : S().QuickEggOrders)
        if (order.value.OrderStatus == k_settled) S().QuickEggOrders.At(order.key).OrderStatus = 0;
}

// ---- What stayed open ----

Task<> ServerOrderMgr::TakeBackUnlessSettled(std::string orderId) {
    constexpr double k_patience = 60;  // seconds; by then, everybody has stopped waiting for an answer
    while (true) {
        co_await DelayUnscaled(k_patience);
        const QuickEggOrder* order = S().QuickEggOrders.Find(orderId);
        if (!order || order->OrderStatus == k_settled) co_return;
        co_await TakeBack({orderId});
    }
}

Task<> ServerOrderMgr::QueryUnConsumedOrder() {
    List<std::string> open;
    for (const auto& order : S().QuickEggOrders) open.Add(order.key);
    co_await TakeBack(open);
    for (const std::string& id : open) TakeBackUnlessSettled(id).Forget();
}

Task<> ServerOrderMgr::TakeBack(List<std::string> orders) {
    List<std::string> all;  // except those that the second request settles
    Map<std::string, List<std::string>> byType;
    for (const std::string& id : orders) {
        const QuickEggOrder& order = S().QuickEggOrders.At(id);
        const std::string& type = order.OrderType;
        if (type == QuickEggOrder::k_deeperPool) {
            MagicPoolMgr::Instance().SettleUpgrade(order).Forget();
            continue;
        }
        if (type != QuickEggOrder::k_sortOrb) all.Add(id);
        byType.GetOrAdd(type).Add(id);
    }
    const List<std::string> sorted = byType.Get(QuickEggOrder::k_sortOrb);
    int64_t now = ZoServices::Now();
    for (int i = 0; i < k_queries; ++i) {
        MagicPoolAction answer = co_await Fen_Server::GetInstance().QueryUnCompleteEggOrder(
            byType.Get(QuickEggOrder::k_quickEgg), byType.Get(QuickEggOrder::k_addOrb),
            byType.Get(QuickEggOrder::k_makeOrb), byType.Get(QuickEggOrder::k_mergeOrb), now);
        if (!answer.ErrorCode.empty()) continue;
        for (const std::string& id : all) S().QuickEggOrders.Remove(id);
        if (answer.Result) MagicPoolMgr::Instance().SetMagicAction(*answer.Result);
        if (answer.Currencies) {
            Currencies::SetCurrencyAmount(CurrencyID::Steam, answer.Currencies->Steam);
            Currencies::SetCurrencyAmount(CurrencyID::Orbs, answer.Currencies->Orbs);
        }
        SaveOrders();
        break;
    }
    auto [balances, error] = co_await Fen_Server::GetInstance().CLRecoveryFlow(sorted, now);
    if (!balances) co_return;
    Currencies::UpdateCurrenciesFromServer(*balances);
    for (const std::string& id : sorted) S().QuickEggOrders.Remove(id);
    if (!sorted.IsEmpty()) SaveOrders();
}

Task<> ServerOrderMgr::QueryUnlockOrders(List<std::string> orders, int64_t timeStamp) {
    std::optional<List<std::string>> held;
    for (int i = 0; i < k_queries && !held; ++i) {
        if (i > 0) co_await DelayUnscaled(1);
        held = co_await Fen_Server::GetInstance().QueryUnlockOrders(orders, timeStamp);
    }
    if (!held) co_return;
    for (const std::string& id : orders) {
        const QuickEggOrder* order = S().QuickEggOrders.Find(id);
        if (!order) continue;
        int price = order->EggCnt;
        bool isHeld = held->Contains(id);
        if (order->OrderStatus == k_open && isHeld)
            Currencies::Charge(CurrencyID::Premium, price, EnumEconSpendType::UNLOCK_EGG_CELL);
        else if (order->OrderStatus == k_charged && !isHeld)
            Currencies::Credit(CurrencyID::Premium, price, EnumEconEarnType::REFUND_EGG_CELL);
        else
            continue;
        Settle(id);
    }
    co_await ZoSaveLoad::SaveAll();
}

Task<bool> ServerOrderMgr::CompleteOrders(std::string orderId) {
    return Fen_Server::GetInstance().CompleteQuickEggOrder(std::move(orderId));
}

void ServerOrderMgr::Register() {
    LoadScript::Restore(LoadScriptID::LoadPlayerData, [] {
        ZoSaveLoad::S()._lazySaveDatas.Set(k_file, &Static<ServerOrderDataLazySave>());
        Clear();
        Load();
        if (!ZoServices::IsReady()) return;  // scripts can get here without a login
        S().settling = QueryUnConsumedOrder();
        S().settling.Forget();
    });
}
