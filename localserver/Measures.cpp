#include "localserver/Measures.h"

#include <functional>
#include <nlohmann/json.hpp>

#include "localserver/Call.h"
#include "localserver/ReadJson.h"
#include "localserver/Share.h"

namespace localserver {
namespace {
using Json = nlohmann::json;
constexpr const char* k_events = "events";

std::string Success(Json data) {
    return Json{{"data", std::move(data)}, {"success", true}}.dump();
}
/// The same device always gets the same number.
int NumberOf(const std::string& device) {
    return int(std::hash<std::string>()(device) % 0x7ffffffe) + 1;
}
}  // namespace

std::string Measures::Answer(const std::string& path, const std::string& body) {
    const std::string call = path.substr(std::string(k_route).size());
    Json sent = ReadJson(body, "E_BODY");
    if (!sent.is_structured()) throw Refusal{400, "E_BODY"};
    try {
        if (call == "api/user/init") return Success({{"id", NumberOf(sent.at("device_id2"))}, {"msg", "ok"}});
        if (call == "api/user/set_user_id") return Success({{"msg", "ok"}});
        if (call == "api/product/pay_report" || call == "api/product/restore_pay_report") {
            // A report whose answer got lost comes again. The first one stays, as anybody can name an order.
            const Json reports = sent.is_array() ? sent : Json::array({sent});
            Rows kept = m_database.Query("SELECT COUNT(*) FROM measured_purchases");
            bool isFull = kept.Next() && kept.Int(0) + int64_t(reports.size()) > share::k_reports;
            for (const Json& report : reports) {
                std::string text = report.dump();
                // The game gives up reports that are refused with this status.
                if (isFull || text.size() > share::k_longestReport) throw Refusal{500, "E_FULL"};
                m_database.Run("INSERT OR IGNORE INTO measured_purchases VALUES (?, ?)",
                               report.at("order_id").get<std::string>(), text);
            }
            return Success({{"msg", "ok"}, {"state", "ok"}});
        }
        if (call == k_events || call == k_events + std::string("/id-mapping")) {
            std::string name = sent.at("d").value("ev", sent.at("e").get<std::string>()), text = sent.dump();
            // If it were refused, the game would send it again and again.
            if (text.size() > share::k_longestReport) return "ok";
            m_database.Run("INSERT INTO measured_events (name, report) VALUES (?, ?)", name, text);
            m_database.Run("DELETE FROM measured_events WHERE id <= ?",
                           m_database.LastId() - share::k_reports);
            return "ok";
        }
    } catch (const Json::exception&) {
        throw Refusal{400, "E_BODY"};
    }
    throw Refusal{404, "E_NOROUTE"};
}

int64_t Measures::Count(const std::string& event, const std::string& key, const std::string& value) {
    Rows rows = m_database.Query(
        "SELECT COUNT(*) FROM measured_events WHERE name = ?1 AND"
        " (?2 = '' OR (SELECT value FROM json_each(report, '$.p') WHERE key = ?2) = ?3)",
        event, key, value);
    return rows.Next() ? rows.Int(0) : 0;
}

}  // namespace localserver
