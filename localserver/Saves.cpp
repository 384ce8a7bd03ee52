#include "localserver/Saves.h"

#include <google/protobuf/util/json_util.h>

#include <algorithm>
#include <nlohmann/json.hpp>
#include <vector>

#include "engine/text/Codecs.h"
#include "localserver/Call.h"
#include "localserver/ReadJson.h"
#include "localserver/Share.h"
#include "server/messages/savedata.pb.h"

namespace localserver {
namespace {
constexpr int64_t k_pauseBetween = 300;  // seconds

std::string Numbers(const google::protobuf::RepeatedField<int64_t>& numbers) {
    std::string text;
    for (int64_t number : numbers) text += (text.empty() ? "" : ",") + std::to_string(number);
    return "[" + text + "]";
}
}  // namespace

/// Later times were stored before the clock was set back.
int64_t Saves::NextTime(bool byHand, int64_t now) {
    Rows rows = m_database.Query("SELECT MAX(time) FROM saves WHERE player = ? AND type = ? AND time <= ?",
                                 m_player, int64_t(byHand), now);
    return rows.Next() && rows.Int(0) ? rows.Int(0) + k_pauseBetween : 0;
}

std::string Saves::Upload(const std::string& header, const std::string& save, int64_t now) {
    ReadJson(header, "E1");
    pb::CLSaveData data;
    if (!google::protobuf::util::JsonStringToMessage(header, &data).ok()) throw Refusal{400, "E1"};
    bool byHand = data.type() == pb::HAND_SAVE;
    if (now < NextTime(byHand, now)) throw Refusal{400, "E3"};
    if (save.empty()) throw Refusal{400, "E4"};
    m_database.Run("INSERT INTO saves (player, type, time, data, caps, save) VALUES (?, ?, ?, ?, ?, ?)",
                   m_player, int64_t(byHand), now, Numbers(data.game_data()), Numbers(data.game_data_cap()),
                   Blob{save});
    int64_t id = m_database.LastId();
    auto slots = Slots();
    Rows rows = m_database.Query("SELECT id FROM saves WHERE player = ?", m_player);
    std::vector<int64_t> dropped;
    while (rows.Next())
        if (std::ranges::count(slots, rows.Int(0)) == 0) dropped.push_back(rows.Int(0));
    for (int64_t old : dropped) m_database.Run("DELETE FROM saves WHERE id = ?", old);
    share::CheckFiles(m_database, m_player);
    return "{\"type\":" + std::to_string(byHand) + ",\"path\":\"" + m_player + "/" + std::to_string(id) +
           ".save\"}";
}

std::array<int64_t, Saves::k_newestSlot + 1> Saves::Slots() {
    std::array<int64_t, k_newestSlot + 1> slots{};
    Rows hand = m_database.Query("SELECT MAX(id) FROM saves WHERE player = ? AND type = 1", m_player);
    if (hand.Next()) slots[k_handSlot] = hand.Int(0);
    // The first two numbers are dragon power and healed land.
    Rows best = m_database.Query(
        "SELECT id FROM saves WHERE player = ? AND type = 0"
        " ORDER BY json_extract(data, '$[0]') DESC, json_extract(data, '$[1]') DESC, id DESC LIMIT 1",
        m_player);
    if (best.Next()) slots[k_bestSlot] = best.Int(0);
    Rows rows =
        m_database.Query("SELECT id FROM saves WHERE player = ? AND type = 0 ORDER BY id DESC", m_player);
    if (rows.Next()) slots[k_newestSlot] = rows.Int(0);
    for (int slot = k_bestSlot + 1; slot < k_handSlot && rows.Next();)
        if (rows.Int(0) != slots[k_bestSlot]) slots[slot++] = rows.Int(0);
    return slots;
}

std::string Saves::List() {
    auto slots = Slots();
    std::string text;
    bool isEmpty = true;
    for (int slot = k_bestSlot; slot <= k_newestSlot; slot++) {
        text += text.empty() ? "" : ",";
        Rows rows = m_database.Query("SELECT id, time, data, caps FROM saves WHERE id = ?", slots[slot]);
        if (!rows.Next()) {
            text += R"({"id":0})";
            continue;
        }
        isEmpty = false;
        text += "{\"id\":" + std::to_string(slot) + ",\"path\":\"" + m_player + "/" + rows.Text(0) +
                ".save\",\"uTime\":" + rows.Text(1) + ",\"gameData\":" + rows.Text(2) +
                ",\"gameDataCap\":" + rows.Text(3) + "}";
    }
    return "{\"list\":[" + (isEmpty ? "" : text) + "]}";
}

Saves::Stored Saves::Download(int slot, const std::string& path) {
    if (!path.empty() && !path.starts_with(m_player + "/")) throw Refusal{403, "E2"};
    int64_t id = slot >= k_bestSlot && slot <= k_newestSlot ? Slots()[slot] : 0;
    Rows rows = m_database.Query("SELECT player || '/' || id || '.save', save FROM saves WHERE id = ?", id);
    if (!rows.Next()) throw Refusal{404, "E0"};
    return {rows.Text(0), rows.Text(1)};
}

Saves::Stored Saves::Download(const std::string& path) {
    Rows rows = m_database.Query(
        "SELECT save FROM saves WHERE player = ? AND player || '/' || id || '.save' = ?", m_player, path);
    if (!rows.Next()) throw Refusal{404, "E0"};
    return {path, rows.Text(0)};
}

std::string Saves::DownloadForDevelopers(const std::string& path) {
    using Json = nlohmann::json;
    Json slot{{"data", ToBase64(Download(path).save)}, {"fullPath", path}};
    return Json{{"Success", true}, {"ErrCode", ""}, {"Data", slot.dump()}}.dump();
}

}  // namespace localserver
