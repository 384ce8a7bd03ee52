#pragma once
#include <cstdint>
#include <string>
#include <vector>

namespace localserver {

constexpr int64_t k_day = 24 * 3600, k_week = 7 * k_day;
/// Returns when the week of that moment began: Monday, 0:00 UTC.
int64_t MondayBefore(int64_t now);
/// The world maps that are only available at times, each as "NAME:START:END|": the snowy one at weekends.
std::string WorldMapEvents(int64_t now);

/// The live events. Each comes back every week, on its own days.
class Calendar {
public:
    /// Reads "events/Calendar.json" of the package. If that is missing or damaged, there are no events.
    explicit Calendar(const std::string& package);

    /// The records of the next event and, last, of the current one.
    std::vector<std::string> Records(int64_t now) const;
    /// The record of one event, current or upcoming; empty if there is none by that name.
    std::string Find(const std::string& name, int64_t now) const;

private:
    struct Event {
        std::string name;
        int64_t from, days;  // its first day, 0 for Monday, and how many
        std::string record;  // JSON
    };
    static int64_t Start(const Event& event, int64_t now);
    static std::string Record(const Event& event, int64_t now);

    std::vector<Event> m_events;
};

}  // namespace localserver
