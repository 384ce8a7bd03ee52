#include "engine/text/DateTime.h"

#include <gtest/gtest.h>

#include <cstdlib>

#include "engine/core/Errors.h"
#include "engine/core/JsonCodec.h"
#include "engine/core/Time.h"

namespace {
/// The tests run in a time zone with daylight saving time, whatever the machine's clock says.
struct Dates : testing::Test {
    void SetUp() override { SetZone("Europe/Berlin"); }
    void TearDown() override { SetZone(nullptr); }
    static void SetZone(const char* zone) {
        zone ? setenv("TZ", zone, 1) : unsetenv("TZ");
        tzset();
    }
};
using Kind = DateTime::Kind;
}  // namespace

TEST_F(Dates, UnixSecondsRoundHalvesToEven) {
    DateTime epoch(1970, 1, 1, 0, 0, 0, Kind::Utc);
    EXPECT_EQ(epoch.AddSeconds(1.5).ToUnixSeconds(), 2);
    EXPECT_EQ(epoch.AddSeconds(2.5).ToUnixSeconds(), 2);
    EXPECT_EQ(epoch.AddSeconds(-1.5).ToUnixSeconds(), -2);
    EXPECT_EQ(epoch.AddSeconds(-0.4).ToUnixSeconds(), 0);
    EXPECT_EQ(epoch.AddSeconds(0.0015).ToUnixMilliseconds(), 2);
    EXPECT_EQ(DateTime::FromUnixSeconds(1704067200), DateTime(2024, 1, 1));
    for (int64_t bad : {INT64_MIN, INT64_MAX, int64_t(-62135596801)})
        EXPECT_THROW(DateTime::FromUnixSeconds(bad), RangeError);
    EXPECT_EQ(DateTime(2024, 1, 1, 0, 0, 0, Kind::Utc).ToFileTime(), 133485408000000000);
    EXPECT_EQ(DateTime::FromFileTime(133485408000000000), DateTime(2024, 1, 1));
    EXPECT_THROW(DateTime::FromFileTime(-1), RangeError);
}

TEST_F(Dates, LocalTimeFollowsDaylightSaving) {
    DateTime winter(2024, 1, 15, 12, 0, 0, Kind::Utc), summer(2024, 7, 15, 12, 0, 0, Kind::Utc);
    EXPECT_EQ(winter.ToLocal().Hour(), 13);
    EXPECT_EQ(summer.ToLocal().Hour(), 14);
    EXPECT_EQ(summer.ToLocal().ToUtc(), summer);
    EXPECT_EQ(summer.ToLocal().ToUnixSeconds(), summer.ToUnixSeconds());
    // The night that loses an hour, just after the change.
    EXPECT_EQ(DateTime(2024, 3, 31, 3, 0, 0, Kind::Local).ToUtc(), DateTime(2024, 3, 31, 1));
    DateTime midnight = DateTime(2024, 12, 31, 23, 59, 59, Kind::Local).Date().AddDays(1);
    EXPECT_EQ(midnight.ToUtc().Text("yyyy-MM-dd HH:mm"), "2024-12-31 23:00");
    frameclock::SetFixedStep(1 / 60.0, summer.Ticks());
    EXPECT_EQ(DateTime::UtcNow(), summer);
    EXPECT_EQ(DateTime::Now().Text("yyyy-MM-dd_HH:mm:ss"), "2024-07-15_14:00:00");
}

TEST_F(Dates, ADayWithoutMidnightBeginsWhenTheClocksSkipIt) {
    SetZone("Atlantic/Azores");
    EXPECT_EQ(DateTime(2024, 3, 31, 0, 0, 0, Kind::Local).ToUtc(), DateTime(2024, 3, 31, 1));
    SetZone("Asia/Beirut");
    EXPECT_EQ(DateTime(2024, 3, 31, 0, 0, 0, Kind::Local).ToUtc(), DateTime(2024, 3, 30, 22));
}

TEST_F(Dates, PatternsFormatAndParse) {
    DateTime date(1994, 11, 6, 8, 49, 37, Kind::Utc);
    constexpr const char* k_header = "ddd, dd MMM yyyy HH:mm:ss 'GMT'";
    EXPECT_EQ(date.Text(k_header), "Sun, 06 Nov 1994 08:49:37 GMT");
    EXPECT_EQ(DateTime::Parse("Sun, 06 Nov 1994 08:49:37 GMT", k_header, Kind::Utc), date);
    EXPECT_EQ(date.Text("M/d/yy"), "11/6/94");
    EXPECT_EQ(date.Text(), "11/06/1994 08:49:37");
    EXPECT_EQ(DateTime(2024, 2, 29).Text("ddd"), "Thu");
    for (const char* bad : {"", "Sun, 06 Nov 1994", "Sun, 31 Feb 1994 08:49:37 GMT",
                            "Sun, 06 Nov 1994 28:49:37 GMT", "Sun, 06 Nov 1994 08:49:37 GMT+1"})
        EXPECT_FALSE(DateTime::Parse(bad, k_header)) << bad;
    EXPECT_THROW(DateTime(2023, 2, 29), RangeError);
}

TEST_F(Dates, IsoTextKeepsTheMomentAndItsKind) {
    struct Case {
        const char* text;
        const char* back;
    } cases[] = {{"2024-07-15T12:00:00Z", "2024-07-15T12:00:00Z"},
                 {"2024-07-15T12:00:00.0500000Z", "2024-07-15T12:00:00.05Z"},
                 {"2024-07-15T12:00:00.123456789Z", "2024-07-15T12:00:00.1234567Z"},
                 {"2024-07-15T12:00:00+09:30", "2024-07-15T04:30:00+02:00"},
                 {"2024-07-15 12:00:00", "2024-07-15T12:00:00"},
                 {"2024-07-15", "2024-07-15T00:00:00"}};
    for (const Case& each : cases) {
        auto date = DateTime::ParseIso(each.text);
        ASSERT_TRUE(date) << each.text;
        EXPECT_EQ(date->IsoText(), each.back);
    }
    for (const char* bad :
         {"", "Z", "2024", "2024-13-01", "2024-07-15T12:00:00+", "0001-01-01T00:00:00+14:00"})
        EXPECT_FALSE(DateTime::ParseIso(bad)) << bad;
    auto dates = FromJsonText<std::vector<DateTime>>(R"(["2024-07-15T12:00:00Z"])");
    ASSERT_TRUE(dates);
    EXPECT_EQ(ToJson(*dates).Text(), R"(["2024-07-15T12:00:00Z"])");
    EXPECT_FALSE(FromJsonText<DateTime>("12"));
}
