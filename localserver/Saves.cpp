#include "localserver/Saves.h"

#include <google/protobuf/util/json_util.h>

#include "localserver/Call.h"
#include "server/messages/savedata.pb.h"

namespace localserver {
namespace {
constexpr int k_newestSlot = 7, k_handSlot = 6;
constexpr int64_t k_pauseBetween = 300;  // seconds

std::string Numbers(const google::protobuf::RepeatedField<int64_t>& numbers) {
    std::string text;
    for (int64_t number : numbers) text += (text.empty() ? "" : ",") + std::to_string(number);
    return "[" + text + "]";
}
}  // namespace

int64_t Saves::NextTime(bool byHand) {
    Rows rows = m_database.Query("SELECT MAX(time) FROM saves WHERE player = ? AND type = ?", m_player,
                                 int64_t(byHand));
    return rows.Next() && rows.Int(0) ? rows.Int(0) + k_pauseBetween : 0;
}

std::string Saves::Upload(const std::string& header, const std::string& save, int64_t now) {
    pb::CLSaveData data;
    if (!google::protobuf::util::JsonStringToMessage(header, &data).ok()) throw Refusal{400, "E1"};
    bool byHand = data.type() == pb::HAND_SAVE;
    if (now < NextTime(byHand)) throw Refusal{400, "E3"};
    if (save.empty()) throw Refusal{400, "E4"};
    m_database.Run("INSERT INTO saves (player, type, time, data, caps, save) VALUES (?, ?, ?, ?, ?, ?)",
                   m_player, int64_t(byHand), now, Numbers(data.game_data()), Numbers(data.game_data_cap()),
                   Blob{save});
    int64_t id = m_database.LastId(), kept = byHand ? 1 : k_handSlot;
    m_database.Run(
        "DELETE FROM saves WHERE player = ?1 AND type = ?2 AND id NOT IN"
        " (SELECT id FROM saves WHERE player = ?1 AND type = ?2 ORDER BY id DESC LIMIT ?3)",
        m_player, int64_t(byHand), kept);
    return "{\"type\":" + std::to_string(byHand) + ",\"path\":\"" + m_player + "/" + std::to_string(id) +
           ".save\"}";
}

std::string Saves::List() {
    Rows rows = m_database.Query(
        "SELECT id, type, time, data, caps FROM saves WHERE player = ? ORDER BY type, id DESC", m_player);
    std::string text;
    for (int older = 0; rows.Next();) {
        bool byHand = rows.Int(1);
        int slot = byHand ? k_handSlot : older++ == 0 ? k_newestSlot : older - 1;
        text += (text.empty() ? "" : ",") + ("{\"id\":" + std::to_string(slot)) + ",\"path\":\"" + m_player +
                "/" + rows.Text(0) + ".save\",\"uTime\":" + rows.Text(2) + ",\"gameData\":" + rows.Text(3) +
                ",\"gameDataCap\":" + rows.Text(4) + "}";
    }
    return "{\"list\":[" + text + "]}";
}

Saves::Stored Saves::Download(int slot, const std::string& path) {
    if (!path.empty() && !path.starts_with(m_player + "/")) throw Refusal{403, "E2"};
    Rows rows = m_database.Query(
        "SELECT player || '/' || id || '.save', save FROM saves WHERE player = ? AND type = ?"
        " ORDER BY id DESC LIMIT 1 OFFSET ?",
        m_player, int64_t(slot == k_handSlot), int64_t(slot < k_handSlot ? slot : 0));
    if (slot < 1 || slot > k_newestSlot || !rows.Next()) throw Refusal{404, "E0"};
    return {rows.Text(0), rows.Text(1)};
}

Saves::Stored Saves::Download(const std::string& path) {
    Rows rows = m_database.Query(
        "SELECT save FROM saves WHERE player = ? AND player || '/' || id || '.save' = ?", m_player, path);
    if (!rows.Next()) throw Refusal{404, "E0"};
    return {path, rows.Text(0)};
}

}  // namespace localserver
