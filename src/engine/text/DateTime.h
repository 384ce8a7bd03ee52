#pragma once
#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/Fields.h"

/// A moment in steps of 100 ns since the year 1, with the clock that it was read from. Comparisons
/// only use the steps, so convert to the same kind first. Covers the years 1 to 9999; anything
/// beyond throws `RangeError`.
class DateTime {
public:
    enum class Kind : uint8_t { Unspecified, Utc, Local };
    static constexpr int64_t k_ticksPerSecond = 10'000'000;

    DateTime() = default;
    explicit DateTime(int64_t ticks, Kind kind = Kind::Unspecified);
    DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0,
             Kind kind = Kind::Unspecified);

    /// The device's clock, not corrected.
    static DateTime UtcNow();
    static DateTime Now();
    static DateTime FromUnixSeconds(int64_t seconds);
    /// Steps since 1601, as used in old records.
    static DateTime FromFileTime(int64_t fileTime);

    int64_t Ticks() const { return m_ticks; }
    Kind GetKind() const { return m_kind; }
    DateTime WithKind(Kind kind) const { return DateTime(m_ticks, kind); }
    DateTime ToUtc() const;    // an unspecified one counts as local
    DateTime ToLocal() const;  // an unspecified one counts as UTC
    /// Rounded to the nearest second, or millisecond; exact halves to the even one.
    int64_t ToUnixSeconds() const;
    int64_t ToUnixMilliseconds() const;
    int64_t ToFileTime() const;

    int Year() const;
    int Month() const;
    int Day() const;
    int DayOfWeek() const;  // Sunday is 0
    int Hour() const { return int(m_ticks / (k_ticksPerSecond * 3600) % 24); }
    int Minute() const { return int(m_ticks / (k_ticksPerSecond * 60) % 60); }
    int Second() const { return int(m_ticks / k_ticksPerSecond % 60); }
    /// Midnight of the same day. The next local midnight is `Now().Date().AddDays(1)`.
    DateTime Date() const;
    DateTime AddSeconds(double seconds) const;
    DateTime AddDays(double days) const { return AddSeconds(days * 86400); }
    double SecondsSince(DateTime earlier) const {
        return double(m_ticks - earlier.m_ticks) / k_ticksPerSecond;
    }

    /// Uses a pattern, such as "yyyy-MM-dd HH:mm:ss", "M/d/yy" or
    /// "ddd, dd MMM yyyy HH:mm:ss 'GMT'". Names are English.
    std::string Text(std::string_view pattern = "MM/dd/yyyy HH:mm:ss") const;
    /// "2024-01-31T08:15:00.5Z"; a local time ends with its offset from UTC, an unspecified one with nothing.
    std::string IsoText() const;
    static std::optional<DateTime> Parse(std::string_view text, std::string_view pattern,
                                         Kind kind = Kind::Unspecified);
    static std::optional<DateTime> ParseIso(std::string_view text);

    friend bool operator==(DateTime a, DateTime b) { return a.m_ticks == b.m_ticks; }
    friend auto operator<=>(DateTime a, DateTime b) { return a.m_ticks <=> b.m_ticks; }

private:
    int64_t m_ticks = 0;
    Kind m_kind = Kind::Unspecified;
};

VALUE_JSON(DateTime);  // ISO 8601
