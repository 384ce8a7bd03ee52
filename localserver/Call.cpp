#include "localserver/Call.h"

#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/io/zero_copy_stream_impl_lite.h>
#include <google/protobuf/util/json_util.h>

#include <sys/random.h>

#include <algorithm>
#include <stdexcept>

#include "engine/text/Hashes.h"

namespace localserver {
namespace {
constexpr int64_t k_most = INT32_MAX;  // the game stores balances in 32 bits
constexpr int k_durationStep = 1800;   // seconds between two durations of a feature

/// Equal records must give equal bytes.
std::string Bytes(const google::protobuf::Message& message) {
    std::string bytes;
    google::protobuf::io::StringOutputStream stream(&bytes);
    google::protobuf::io::CodedOutputStream coded(&stream);
    coded.SetSerializationDeterministic(true);
    message.SerializeToCodedStream(&coded);
    coded.Trim();
    return bytes;
}

/// The total number of entries in all of its lists.
int Entries(const google::protobuf::Message& message) {
    const auto& reflection = *message.GetReflection();
    std::vector<const google::protobuf::FieldDescriptor*> fields;
    reflection.ListFields(message, &fields);
    int count = 0;
    for (const auto* field : fields) {
        int size = field->is_repeated() ? reflection.FieldSize(message, field) : 0;
        count += size;
        if (field->cpp_type() != field->CPPTYPE_MESSAGE || field->is_map()) continue;
        if (!field->is_repeated()) count += Entries(reflection.GetMessage(message, field));
        for (int i = 0; i < size; i++) count += Entries(reflection.GetRepeatedMessage(message, field, i));
    }
    return count;
}
}  // namespace

pb::ShopScoreInfo ForGame(pb::ShopScoreInfo score) {
    score.clear_ids();
    return score;
}

std::string RandomText() {
    char bytes[16];
    if (getrandom(bytes, sizeof bytes, 0) != sizeof bytes) throw std::runtime_error("no random numbers");
    return ToHex({bytes, sizeof bytes});
}

std::string NewPlayer(const Tables& tables, int64_t now, const std::string& player, const std::string& gameId,
                      const std::string& platform, const std::string& openId) {
    pb::CLUserInfo info;
    pb::DBPlayer& record = *info.mutable_player();
    record.set_user_id(player);
    record.set_game_id(gameId);
    record.mutable_created_at()->set_seconds(now);
    record.set_last_platform(platform);
    (*record.mutable_platform())[platform] = openId;
    auto& assets = *record.mutable_assets();
    for (auto asset : {pb::STEAMS, pb::ESTORE, pb::MACHIN}) assets[pb::AssetName_Name(asset)] = 0;
    assets[pb::AssetName_Name(pb::SLIVER)] = tables.Global("Silver_Initial_Value", 0);
    assets[pb::AssetName_Name(pb::COPPER)] = tables.Global("Copper_Initial_Value", 0);
    info.mutable_monthcard();
    info.mutable_magicpool()->set_energy_level(1);
    info.mutable_magicpool()->set_active_feature(-1);
    info.mutable_magicpool()->set_current_energy(int(tables.Global("MagicPool_Initial_Value", 0)));
    info.mutable_eggstorage()->set_size(int(tables.Global("EggStorage_InitialCellSize", 20)));
    return Bytes(info);
}

Call::Call(Database& database, const Tables& tables, int64_t now, const std::string& player)
    : database(database), tables(tables), now(now), player(player) {
    Rows rows = database.Query("SELECT info, events FROM players WHERE id = ?", player);
    if (!rows.Next() || !info.ParseFromString(m_info = rows.Text(0)) ||
        !events.ParseFromString(m_events = rows.Text(1)))
        throw std::runtime_error("player " + player + " can't be read");
    m_entries = Entries(info) + Entries(events);
    if (Pool().active_feature() != -1 && Pool().expiration() <= now) StopFeature();
    // Neither may last longer if the clock was set back.
    if (int64_t most = DurationOf(Pool().active_feature(), Pool().time_tier()))
        Pool().set_expiration(std::min(Pool().expiration(), now + most));
    auto& custom = *info.mutable_player()->mutable_custom();
    auto pause = custom.find(pb::CustomName_Name(pb::FORBID));
    if (pause != custom.end()) pause->second = std::min(pause->second, now + k_longestPause);
}

void Call::Save() {
    std::string newInfo = Bytes(info), newEvents = Bytes(events);
    if (newInfo == m_info && newEvents == m_events) return;
    // Numbers may still grow, so that players with full lists can play on.
    size_t most = Entries(info) + Entries(events) > m_entries ? share::k_record : 2 * share::k_record;
    if (newInfo.size() + newEvents.size() > std::max(most, m_info.size() + m_events.size()))
        throw Refusal{413, "E_FULL"};
    database.Run("UPDATE players SET info = ?, events = ? WHERE id = ?", Blob{newInfo}, Blob{newEvents},
                 player);
}

void Call::Give(pb::AssetName asset, int64_t amount) {
    int64_t& held = Assets()[pb::AssetName_Name(asset)];
    held = std::min(held + std::max<int64_t>(amount, 0), k_most);
}

void Call::Take(pb::AssetName asset, int64_t amount, const char* code) {
    int64_t& held = Assets()[pb::AssetName_Name(asset)];
    if (amount < 0 || held < amount) throw Refusal{400, code};
    held -= amount;
}

bool Call::IsPaid(const std::string& order, const char* code) {
    if (order.empty()) throw Refusal{400, code};
    Rows rows = database.Query("SELECT price FROM orders WHERE player = ? AND id = ?", player, order);
    bool isKnown = rows.Next();
    if (isKnown ? rows.Int(0) == 0 : !HasRoomIn("orders", order)) throw Refusal{400, code};
    return isKnown;
}

bool Call::IsHeld(const std::string& order) {
    return database.Query("SELECT 1 FROM orders WHERE player = ? AND id = ? AND price > 0", player, order)
        .Next();
}

void Call::Remember(const std::string& order, pb::AssetName asset, int feature, int64_t price) {
    database.Run("REPLACE INTO orders (player, id, asset, feature, price) VALUES (?, ?, ?, ?, ?)", player,
                 order, int64_t(asset), int64_t(feature), price);
}

void Call::Pay(const std::string& order, pb::AssetName asset, int64_t price, const char* code) {
    if (price < 1) throw Refusal{400, "E1"};
    if (IsPaid(order, "E1")) return;
    Take(asset, price, code);
    Remember(order, asset, 0, price);
}

void Call::Close(const std::string& order) {
    // If there is no room for the order, it can't be paid later either.
    if (HasRoomIn("orders", order)) return Remember(order, pb::AssetName(), 0, 0);
    database.Run("UPDATE orders SET price = 0 WHERE player = ? AND id = ?", player, order);
}

bool Call::HasRoomIn(const std::string& list, const std::string& name) {
    auto [length, isNew] = m_lists.try_emplace(list);
    if (isNew) {
        Rows rows = database.Query(("SELECT COUNT(*) FROM " + list + " WHERE player = ?").c_str(), player);
        if (rows.Next()) length->second = rows.Int(0);
    }
    return length->second < share::k_orders && name.size() <= share::k_longestName;
}

void Call::TakeBack(const std::string& order) {
    if (order.empty()) return;
    Rows rows =
        database.Query("SELECT asset, feature, price FROM orders WHERE player = ? AND id = ?", player, order);
    if (rows.Next()) {
        int feature = int(rows.Int(1));
        int64_t price = rows.Int(2);
        if (feature == 0)
            Give(pb::AssetName(rows.Int(0)), price);
        else if (Pool().active_feature() == feature &&
                 FeatureTimeLeft() + price <= DurationOf(feature, Pool().time_tier()))
            Pool().set_expiration(Pool().expiration() + price);
        else
            AddEnergy(price);
    }
    Close(order);
}

int Call::FeatureTimeLeft() {
    return Pool().active_feature() == -1 ? 0 : int(Pool().expiration() - now);
}

int64_t Call::PoolLimit() {
    const Row* level = tables.magicPool.Find("ID", std::to_string(Pool().energy_level()));
    return level ? level->Int("PoolLimit") : 0;
}

void Call::AddEnergy(int64_t seconds) {
    int64_t energy = Pool().current_energy();
    Pool().set_current_energy(int(std::max(energy, std::min(energy + seconds, PoolLimit()))));
}

void Call::RaisePool() {
    int next = Pool().energy_level() + 1;
    if (tables.magicPool.Find("ID", std::to_string(next))) Pool().set_energy_level(next);
    AddEnergy(PoolLimit());
}

void Call::StopFeature() {
    Pool().set_active_feature(-1);
    Pool().set_expiration(0);
    Pool().set_time_tier(0);
    Pool().clear_tickets();
}

/// The list of durations starts with the shortest and ends with the longest.
int64_t Call::DurationOf(int feature, int level) {
    const Row* row = tables.magicActions.Find("ID", std::to_string(feature));
    if (!row || level < 1) return 0;
    const std::string& durations = row->Text("Levels");
    int64_t shortest = std::atoll(durations.c_str());
    int64_t longest = std::atoll(durations.c_str() + durations.rfind(',') + 1);
    return std::min(shortest + int64_t(level - 1) * k_durationStep, longest);
}

Calls::Calls() {
    AddPlayerCalls(*this);
    AddPoolCalls(*this);
    AddStorageCalls(*this);
    AddShopCalls(*this);
    AddEventCalls(*this);
}

void Calls::Read(google::protobuf::Message& message, const std::string& body, bool isJson) {
    bool isRead = isJson ? google::protobuf::util::JsonStringToMessage(body, &message).ok()
                         : message.ParseFromString(body);
    if (!isRead || Entries(message) > share::k_longestList) throw Refusal{400, "E_BODY"};
}
std::string Calls::Write(const google::protobuf::Message& message, bool isJson) {
    std::string text;
    if (!isJson) return message.SerializeAsString();
    if (!google::protobuf::util::MessageToJsonString(message, &text).ok())
        throw std::runtime_error("a message can't be written as JSON");
    return text;
}

}  // namespace localserver
