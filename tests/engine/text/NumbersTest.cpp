#include <gtest/gtest.h>

#include <cmath>

#include "engine/core/Errors.h"
#include "engine/text/DateTime.h"
#include "engine/text/Decimal.h"
#include "engine/text/Format.h"
#include "engine/text/Numbers.h"

namespace {
ENUM(Fruit, None, Pear)
}

TEST(Numbers, TextIsTheShortestThatReadsBack) {
    struct Case {
        double value;
        const char* text;
    } doubles[] = {{0, "0"},
                   {-0.0, "0"},
                   {5, "5"},
                   {-2.5, "-2.5"},
                   {0.1, "0.1"},
                   {0.0001, "0.0001"},
                   {0.00001, "1E-05"},
                   {1.5e20, "1.5E+20"},
                   {1e14, "100000000000000"},
                   {1e15, "1E+15"},
                   {1234567890123456, "1234567890123456"},
                   {1.0 / 3, "0.3333333333333333"},
                   {1e-300, "1E-300"},
                   {NAN, "NaN"},
                   {-INFINITY, "-Infinity"}};
    for (const Case& each : doubles) EXPECT_EQ(ToText(each.value), each.text);
    EXPECT_EQ(ToText(0.1f), "0.1");
    EXPECT_EQ(ToText(16777216.f), "16777216");
    EXPECT_EQ(ToText(1e7f), "1E+07");
    EXPECT_EQ(ToText(true), "True");
    EXPECT_EQ(ToText(~0ull), "18446744073709551615");
    for (double value : {0.1 + 0.2, 4.9e-324, 1.7976931348623157e308, -123.456})
        EXPECT_EQ(Parse<double>(ToText(value)), value);
}

TEST(Numbers, ParsingAcceptsOnlyWholeTexts) {
    EXPECT_EQ(TryParse<int>(" -12 "), -12);
    EXPECT_EQ(TryParse<int>("+7"), 7);
    EXPECT_EQ(TryParse<int>("1,234,567", true), 1234567);
    EXPECT_EQ(TryParse<float>("1E-05"), 1e-5f);
    EXPECT_EQ(TryParse<uint64_t>("18446744073709551615"), ~0ull);
    EXPECT_EQ(TryParse<bool>("TRUE"), true);
    for (const char* bad : {"", " ", "1,234", "12a", "1.5", "2147483648", "--1", "+-1", "0x10"})
        EXPECT_FALSE(TryParse<int>(bad)) << bad;
    for (const char* bad : {"", "nan", "inf", "1e999", "1.2.3"}) EXPECT_FALSE(TryParse<double>(bad)) << bad;
    EXPECT_FALSE(TryParse<uint8_t>("256"));
    EXPECT_FALSE(TryParse<unsigned>("-1"));
    EXPECT_THROW(Parse<int>("x"), FormatError);
}

TEST(Format, FillsPlaceholdersAndNeverFails) {
    EXPECT_EQ(Format("{0} of {1}, {0}", 3, "five"), "3 of five, 3");
    EXPECT_EQ(Format("{0:n0} {1:n0} {2:N2}", 1234567, -999.5f, 1234.5), "1,234,567 -1,000 1,234.50");
    EXPECT_EQ(Format("{0:F2} {1:F2} {2:0.0} {3:0.0}", 0.125, 2.675, 9.96f, 3), "0.13 2.68 10.0 3.0");
    EXPECT_EQ(Format("{0:n0} {0:F2} {1:F2}", 0.5, -0.001), "1 0.50 0.00");
    EXPECT_EQ(Format("{0:2d}:{1:2d}:{2:D3} {0:D}%", 5, 61, -7), "05:61:-007 5%");
    EXPECT_EQ(Format("{0:n0} {1:n0}", INT64_MIN, ~0ull),
              "-9,223,372,036,854,775,808 18,446,744,073,709,551,615");
    EXPECT_EQ(Format("{0:yyyy-MM-dd} {1} {2}", DateTime(2024, 2, 9), true, Fruit::Pear),
              "2024-02-09 True Pear");
    EXPECT_EQ(Format("{{0}}/{0}", 4), "{0}/4");
    EXPECT_EQ(Format("{1} {x} { {0", 4, 5, 6), "5 {x} { {0");
    EXPECT_EQ(Format("{0} {1} {99999999999}", 4), "4 {1} {99999999999}");
    EXPECT_EQ(Format("{0:what}", 4), "4");
    EXPECT_EQ(Format("{}", "{0}"), "{}");
}

TEST(Decimal, KeepsItsScaleAndRoundsToEven) {
    for (const char* text : {"4.99", "4.990", "-0.05", "0", "12"})
        EXPECT_EQ(Decimal::Parse(text)->Text(), text);
    EXPECT_EQ((*Decimal::Parse("0.995") * 100).Rounded(), 100);
    EXPECT_EQ((*Decimal::Parse("0.985") * 100).Rounded(), 98);
    EXPECT_EQ((*Decimal::Parse("-0.986") * 100).Rounded(), -99);
    EXPECT_EQ(Decimal(4.99).Text(), "4.99");
    EXPECT_EQ(*Decimal::Parse("4.990"), Decimal(4.99));
    EXPECT_EQ(Decimal::Parse(" 4.99 ")->Text(), "4.99");
    for (const char* bad : {"", "1.2.3", "x", "99999999999999999999"})
        EXPECT_FALSE(Decimal::Parse(bad)) << bad;
}
