#include "localserver/Calendar.h"

#include <algorithm>
#include <cstdio>
#include <ctime>
#include <fstream>
#include <nlohmann/json.hpp>

namespace localserver {
namespace {
using Json = nlohmann::ordered_json;  // the order of an event's tickets matters
}

int64_t MondayBefore(int64_t now) {
    constexpr int64_t k_firstMonday = 4 * k_day;
    return now - (now - k_firstMonday) % k_week;
}

std::string WorldMapEvents(int64_t now) {
    int64_t monday = MondayBefore(now);
    return "XMas:" + std::to_string(monday + 5 * k_day) + ":" + std::to_string(monday + k_week) + "|";
}

Calendar::Calendar(const std::string& package) {
    std::string path = package + "/events/Calendar.json";
    std::ifstream file(path, std::ios::binary);
    if (!file) return;
    try {
        for (const Json& each : Json::parse(file))
            m_events.push_back(
                {each.at("record").at("Name"), each.at("from"), each.at("days"), each["record"].dump()});
    } catch (const Json::exception& error) {
        fprintf(stderr, "local server, %s: %s; there are no events\n", path.c_str(), error.what());
        m_events.clear();
    }
}

/// Returns the start of the run that isn't over yet.
int64_t Calendar::Start(const Event& event, int64_t now) {
    int64_t start = MondayBefore(now) + event.from * k_day;
    return start + event.days * k_day > now ? start : start + k_week;
}

std::string Calendar::Record(const Event& event, int64_t now) {
    time_t start = Start(event, now);
    char date[16];
    tm parts;
    strftime(date, sizeof date, "_%Y-%m-%d", gmtime_r(&start, &parts));
    Json record = Json::parse(event.record);
    record["ID"] = event.name + date;
    record["TeaserStartDateTimestamp"] = start - k_day;
    record["StartDateTimestamp"] = start;
    record["EndDateTimestamp"] = start + event.days * k_day;
    return record.dump();
}

std::vector<std::string> Calendar::Records(int64_t now) const {
    std::vector<Event> coming = m_events;
    std::ranges::sort(coming, {}, [=](const Event& event) { return Start(event, now); });
    if (coming.size() > 2) coming.resize(2);
    std::vector<std::string> records;
    for (const Event& event : coming) records.insert(records.begin(), Record(event, now));
    return records;
}

std::string Calendar::Find(const std::string& name, int64_t now) const {
    for (const Event& event : m_events)
        if (event.name == name) return Record(event, now);
    return "";
}

}  // namespace localserver
