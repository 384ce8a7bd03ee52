#include "engine/text/DateTime.h"

#include <chrono>
#include <cmath>
#include <ctime>

#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/core/Time.h"

namespace {
constexpr int64_t k_second = DateTime::k_ticksPerSecond;
constexpr int64_t k_day = 86400 * k_second;
constexpr int64_t k_lastTick = 3652059 * k_day - 1;
constexpr int64_t k_unixEpoch = Time::k_unixEpochTicks;
constexpr int64_t k_fileEpoch = 504911232000000000;
constexpr std::string_view k_months[] = {"Jan", "Feb", "Mar", "Apr", "May", "Jun",
                                         "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};
constexpr std::string_view k_days[] = {"Sun", "Mon", "Tue", "Wed", "Thu", "Fri", "Sat"};

int64_t FloorDivide(int64_t value, int64_t by) {
    return value / by - (value % by < 0);
}

int64_t DivideHalfToEven(int64_t value, int64_t by) {
    int64_t whole = FloorDivide(value, by);
    int64_t twice = (value - whole * by) * 2;
    return whole + (twice > by || (twice == by && whole % 2 != 0));
}

std::chrono::year_month_day Calendar(int64_t ticks) {
    return std::chrono::sys_days(std::chrono::days(ticks / k_day - k_unixEpoch / k_day));
}

/// The offset of the device's local time from UTC at that moment, in our steps.
int64_t OffsetAt(int64_t utcTicks) {
    time_t seconds = FloorDivide(utcTicks - k_unixEpoch, k_second);
    tm local{};
    return localtime_r(&seconds, &local) ? local.tm_gmtoff * k_second : 0;
}

std::string Padded(int64_t value, int digits) {
    std::string text = std::to_string(value);
    return text.size() < size_t(digits) ? std::string(digits - text.size(), '0') + text : text;
}

/// Calls back for each piece of a pattern: a field letter with its count, or a literal character with 0.
template <class F>
void ForEachPiece(std::string_view pattern, F piece) {
    bool isQuoted = false;
    for (size_t i = 0; i < pattern.size();) {
        char c = pattern[i];
        if (c == '\'') {
            isQuoted = !isQuoted;
            ++i;
        } else if (isQuoted || std::string_view("yMdHmsf").find(c) == std::string_view::npos) {
            piece(c, 0);
            ++i;
        } else {
            size_t end = std::min(pattern.find_first_not_of(c, i), pattern.size());
            piece(c, int(end - i));
            i = end;
        }
    }
}
}  // namespace

DateTime::DateTime(int64_t ticks, Kind kind) : m_ticks(ticks), m_kind(kind) {
    if (ticks < 0 || ticks > k_lastTick) throw RangeError("a date outside the years 1 to 9999");
}

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second, Kind kind) : m_kind(kind) {
    std::chrono::year_month_day date{std::chrono::year(year), std::chrono::month(month),
                                     std::chrono::day(day)};
    bool isTime = hour >= 0 && hour < 24 && minute >= 0 && minute < 60 && second >= 0 && second < 60;
    if (!date.ok() || year < 1 || year > 9999 || !isTime) throw RangeError("this date doesn't exist");
    int64_t days = std::chrono::sys_days(date).time_since_epoch().count();
    m_ticks = k_unixEpoch + days * k_day + (hour * 3600 + minute * 60 + second) * k_second;
}

DateTime DateTime::UtcNow() {
    return DateTime(Time::UtcTicks(), Kind::Utc);
}
DateTime DateTime::Now() {
    return UtcNow().ToLocal();
}

DateTime DateTime::FromUnixSeconds(int64_t seconds) {
    // Extreme numbers are rejected before the multiplication can wrap.
    bool isPossible = seconds >= -k_unixEpoch / k_second && seconds <= k_lastTick / k_second;
    return DateTime(isPossible ? k_unixEpoch + seconds * k_second : -1, Kind::Utc);
}
DateTime DateTime::FromFileTime(int64_t fileTime) {
    return DateTime(fileTime < 0 || fileTime > k_lastTick ? -1 : k_fileEpoch + fileTime, Kind::Utc);
}

DateTime DateTime::ToUtc() const {
    if (m_kind == Kind::Utc) return *this;
    // The offset depends on the moment that we are looking for; a second pass settles clock changes.
    int64_t guess = m_ticks - OffsetAt(m_ticks), utc = m_ticks - OffsetAt(guess);
    // Times that the clocks skip are counted on from before the change. In some places midnight is one of
    // them, so the day begins with the change.
    if (utc + OffsetAt(utc) != m_ticks) utc = std::max(guess, utc);
    return DateTime(std::clamp<int64_t>(utc, 0, k_lastTick), Kind::Utc);
}
DateTime DateTime::ToLocal() const {
    if (m_kind == Kind::Local) return *this;
    return DateTime(std::clamp<int64_t>(m_ticks + OffsetAt(m_ticks), 0, k_lastTick), Kind::Local);
}

int64_t DateTime::ToUnixSeconds() const {
    return DivideHalfToEven(ToUtc().m_ticks - k_unixEpoch, k_second);
}
int64_t DateTime::ToUnixMilliseconds() const {
    return DivideHalfToEven(ToUtc().m_ticks - k_unixEpoch, k_second / 1000);
}
int64_t DateTime::ToFileTime() const {
    return ToUtc().m_ticks - k_fileEpoch;
}

int DateTime::Year() const {
    return int(Calendar(m_ticks).year());
}
int DateTime::Month() const {
    return int(unsigned(Calendar(m_ticks).month()));
}
int DateTime::Day() const {
    return int(unsigned(Calendar(m_ticks).day()));
}
int DateTime::DayOfWeek() const {
    return int((m_ticks / k_day + 1) % 7);
}
DateTime DateTime::Date() const {
    return DateTime(m_ticks - m_ticks % k_day, m_kind);
}

DateTime DateTime::AddSeconds(double seconds) const {
    double ticks = seconds * k_second;
    return DateTime(std::abs(ticks) <= double(k_lastTick) ? m_ticks + std::llround(ticks) : -1, m_kind);
}

std::string DateTime::Text(std::string_view pattern) const {
    std::string text;
    ForEachPiece(pattern, [&](char field, int count) {
        if (count == 0) {
            text += field;
            return;
        }
        switch (field) {
            case 'y': text += count < 3 ? Padded(Year() % 100, count) : Padded(Year(), count); break;
            case 'M': text += count < 3 ? Padded(Month(), count) : std::string(k_months[Month() - 1]); break;
            case 'd': text += count < 3 ? Padded(Day(), count) : std::string(k_days[DayOfWeek()]); break;
            case 'H': text += Padded(Hour(), count); break;
            case 'm': text += Padded(Minute(), count); break;
            case 's': text += Padded(Second(), count); break;
            case 'f': text += Padded(m_ticks % k_second, 7).substr(0, count); break;
        }
    });
    return text;
}

std::optional<DateTime> DateTime::Parse(std::string_view text, std::string_view pattern, Kind kind) {
    int year = 1, month = 1, day = 1, hour = 0, minute = 0, second = 0;
    int64_t fraction = 0;
    bool isValid = true;
    auto number = [&](int least, int most) {
        int value = 0, digits = 0;
        for (; digits < most && !text.empty() && text[0] >= '0' && text[0] <= '9'; ++digits) {
            value = value * 10 + (text[0] - '0');
            text.remove_prefix(1);
        }
        isValid = isValid && digits >= least;
        return value;
    };
    auto word = [&](auto& words) {
        for (int i = 0; i < int(std::size(words)); ++i)
            if (text.starts_with(words[i])) {
                text.remove_prefix(words[i].size());
                return i + 1;
            }
        isValid = false;
        return 0;
    };
    ForEachPiece(pattern, [&](char field, int count) {
        if (count == 0) {
            isValid = isValid && text.starts_with(field);
            if (isValid) text.remove_prefix(1);
            return;
        }
        int most = std::max(count, 2);
        switch (field) {
            case 'y': year = number(count, most) + (count < 3 ? 2000 : 0); break;
            case 'M': month = count < 3 ? number(count, most) : word(k_months); break;
            case 'd': count < 3 ? void(day = number(count, most)) : void(word(k_days)); break;
            case 'H': hour = number(count, most); break;
            case 'm': minute = number(count, most); break;
            case 's': second = number(count, most); break;
            case 'f': {
                size_t before = text.size();
                fraction = number(1, count);
                for (size_t digits = before - text.size(); digits < 7; ++digits) fraction *= 10;
                number(0, 9);  // more precise than our steps
                break;
            }
        }
    });
    if (!isValid || !text.empty()) return {};
    try {
        return DateTime(DateTime(year, month, day, hour, minute, second).Ticks() + fraction, kind);
    } catch (const RangeError&) {
        return {};
    }
}

std::string DateTime::IsoText() const {
    std::string text = Text("yyyy-MM-ddTHH:mm:ss");
    if (int64_t fraction = m_ticks % k_second) {
        text += "." + Padded(fraction, 7);
        text.erase(text.find_last_not_of('0') + 1);
    }
    if (m_kind == Kind::Utc) text += "Z";
    if (m_kind == Kind::Local) {
        int64_t minutes = (m_ticks - ToUtc().m_ticks) / k_second / 60;
        text += minutes < 0 ? "-" : "+";
        text += Padded(std::abs(minutes) / 60, 2) + ":" + Padded(std::abs(minutes) % 60, 2);
    }
    return text;
}

std::optional<DateTime> DateTime::ParseIso(std::string_view text) {
    Kind kind = Kind::Unspecified;
    std::optional<DateTime> offset;
    bool isWest = false;
    size_t time = std::min(text.find_first_of("T "), text.size());
    if (text.ends_with('Z')) {
        kind = Kind::Utc;
        text.remove_suffix(1);
    } else if (size_t sign = text.find_first_of("+-", time); sign != text.npos) {
        isWest = text[sign] == '-';
        std::string_view distance = text.substr(sign + 1);
        offset = Parse(distance, distance.size() == 5 ? "HH:mm" : distance.size() == 4 ? "HHmm" : "HH");
        if (!offset) return {};
        kind = Kind::Utc;
        text = text.substr(0, sign);
    }
    std::string pattern = "yyyy-MM-dd";
    if (time < text.size()) pattern += text[time] + std::string("HH:mm:ss");
    if (text.find('.') != text.npos) pattern += ".fffffff";
    auto date = Parse(text, pattern, kind);
    if (!date || !offset) return date;
    try {
        return date->AddSeconds(offset->SecondsSince(DateTime()) * (isWest ? 1 : -1)).ToLocal();
    } catch (const RangeError&) {
        return {};
    }
}

std::string ValueJson<DateTime>::Read(const Json& json, DateTime& value) {
    auto date = json.IsText() ? DateTime::ParseIso(json.AsText()) : std::nullopt;
    if (!date) return "expected a date such as \"2024-01-31T08:15:00Z\"";
    value = *date;
    return {};
}
Json ValueJson<DateTime>::Write(const DateTime& value) {
    return value.IsoText();
}
