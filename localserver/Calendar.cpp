#include "localserver/Calendar.h"

#include <google/protobuf/util/json_util.h>

#include <algorithm>
#include <ctime>
#include <fstream>
#include <iterator>
#include <stdexcept>

namespace localserver {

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
    std::string text{std::istreambuf_iterator<char>(file), {}};
    google::protobuf::ListValue events;
    if (!google::protobuf::util::JsonStringToMessage(text, &events).ok())
        throw std::runtime_error(path + " can't be read");
    for (google::protobuf::Value& each : *events.mutable_values()) {
        auto& fields = *each.mutable_struct_value()->mutable_fields();
        m_events.push_back({int64_t(fields["from"].number_value()), int64_t(fields["days"].number_value()),
                            fields["record"].struct_value()});
    }
}

/// Of the run that isn't over yet.
int64_t Calendar::Start(const Event& event, int64_t now) {
    int64_t start = MondayBefore(now) + event.from * k_day;
    return start + event.days * k_day > now ? start : start + k_week;
}

std::string Calendar::Record(const Event& event, int64_t now) {
    time_t start = Start(event, now);
    char date[16];
    tm parts;
    strftime(date, sizeof date, "_%Y-%m-%d", gmtime_r(&start, &parts));
    google::protobuf::Struct record = event.record;
    auto& fields = *record.mutable_fields();
    fields["ID"].set_string_value(fields["Name"].string_value() + date);
    fields["TeaserStartDateTimestamp"].set_number_value(double(start - k_day));
    fields["StartDateTimestamp"].set_number_value(double(start));
    fields["EndDateTimestamp"].set_number_value(double(start + event.days * k_day));
    std::string text;
    (void)google::protobuf::util::MessageToJsonString(record, &text);
    return text;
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
        if (event.record.fields().at("Name").string_value() == name) return Record(event, now);
    return "";
}

}  // namespace localserver
