#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "engine/text/DateTime.h"
#include "engine/text/Texts.h"

using namespace engine;

namespace {

TEST(Numbers, ByPattern) {
    const std::tuple<std::string, std::string, std::string> cases[] = {
        {ToText(0.125f, "0.##"), "0.13", "halves away from zero"},
        {ToText(2.5f, "0"), "3", "not to even"},
        {ToText(-2.5f, "0"), "-3", "away from zero on both sides"},
        {ToText(12.f, "0.##"), "12", "no trailing zeros"},
        {ToText(1.f, "0.00"), "1.00", "fixed decimals"},
        {ToText(1.005f, "0.00"), "1.01", "7 digits first: the single is 1.00499998"},
        {ToText(999.96f, "0.#"), "1000", "carries into a new digit"},
        {ToText(0.04f, "0.#"), "0", ""},
        {ToText(-0.04f, "0.#"), "0", "zero has no sign"},
        {ToText(1234567, "N0"), "1,234,567", ""},
        {ToText(std::int64_t(-9007199254740993), "n0"), "-9,007,199,254,740,993", "whole numbers are exact"},
        {ToText(1234.5f, "#,##0.0"), "1,234.5", ""},
        {ToText(999, "N0"), "999", ""},
        {ToText(1.25f, "F1"), "1.3", ""},
        {ToText(7, "D2"), "07", ""},
        {ToText(7, "00"), "07", ""},
        {ToText(0.5f, "+0.#%"), "+0.5%", "other characters stay"},
    };
    for (const auto& [text, expected, why] : cases) EXPECT_EQ(text, expected) << why;
}

TEST(Numbers, ShortestAndBack) {
    EXPECT_EQ(ToText(0.1f), "0.1");
    EXPECT_EQ(ToText(100000.f), "100000");
    EXPECT_EQ(ToText(16777216.0), "16777216");
    EXPECT_EQ(ToText(true), "True");
    for (const float value : {0.3f, 1e-20f, 3.4e38f, 16777217.f}) EXPECT_EQ(ParseFloat(ToText(value)), value);
    EXPECT_EQ(ParseInt(" 42 "), 42);
    EXPECT_FALSE(ParseInt("42x"));
    EXPECT_FALSE(ParseInt("99999999999"));
    EXPECT_FALSE(ParseInt(""));
    EXPECT_EQ(RoundToInt(2.5f), 2);
    EXPECT_EQ(RoundToInt(3.5f), 4);
    EXPECT_EQ(RoundToInt(1e20f), std::numeric_limits<int>::max());
}

TEST(Format, FillsOnlyWhatItHas) {
    EXPECT_EQ(Format("{0} - {1}", 3, "a"), "3 - a");
    EXPECT_EQ(Format("{1}{0}{1}", "{1}", 2), "2{1}2");  // arguments aren't formats
    EXPECT_EQ(Format("{0:0.0}m {0:N0}", 1234.56f), "1234.6m 1,235");
    EXPECT_EQ(Format("{2} {x} { {0", 1), "{2} {x} { {0");
    EXPECT_EQ(Split("a||b", '|'), (std::vector<std::string>{"a", "", "b"}));
}

TEST(DateTime, KnowsTheCalendar) {
    const DateTime date(2024, 2, 29, 13, 5, 9, 250);
    EXPECT_EQ(date.Format("yyyy'-'MM'-'dd HH:mm:ss"), "2024-02-29 13:05:09");
    EXPECT_EQ(date.Format("MM-dd-yyyy"), "02-29-2024");
    EXPECT_EQ(date.ToText(), "2024-02-29T13:05:09.250");
    EXPECT_EQ(date.DayOfWeek(), 4);
    EXPECT_EQ(DateTime(2025, 9, 7).DayOfWeek(), 0);
    EXPECT_EQ(date.AddMonths(12), DateTime(2025, 2, 28, 13, 5, 9, 250));
    EXPECT_EQ(date.AddMonths(-2).Month(), 12);
    EXPECT_EQ(date.Date(), DateTime(2024, 2, 29));
    EXPECT_EQ(DateTime().ToText(), "0001-01-01T00:00:00");
    EXPECT_EQ(DateTime().AddDays(-1), DateTime());  // stays at the end
    EXPECT_EQ(DateTime::FromMilliseconds(INT64_MAX).Year(), 9999);
    EXPECT_EQ(DateTime::FromMilliseconds(0), DateTime(1970, 1, 1));
    EXPECT_EQ(DateTime::FromMilliseconds(-1).Milliseconds(), -1);
    EXPECT_EQ((DateTime(2022, 1, 17) - DateTime(2022, 1, 1)).TotalDays(), 16);
    const TimeSpan span = TimeSpan::FromSeconds(90061);
    EXPECT_EQ(std::make_tuple(span.Days(), span.Hours(), span.Minutes(), span.Seconds()), std::make_tuple(1, 1, 1, 1));
}

TEST(DateTime, ReadsTexts) {
    const std::pair<const char*, std::optional<DateTime>> cases[] = {
        {"2025-09-01", DateTime(2025, 9, 1)},
        {"2025-09-01T10:20:30", DateTime(2025, 9, 1, 10, 20, 30)},
        {"2025-09-01T10:20:30.1234567Z", DateTime(2025, 9, 1, 10, 20, 30, 123)},
        {"2025-09-01T10:20:30+08:00", DateTime(2025, 9, 1, 2, 20, 30)},
        {"2025-09-01 10:20", DateTime(2025, 9, 1, 10, 20)},
        {"2025-02-29", std::nullopt},
        {"2025-09-01T25:00:00", std::nullopt},
        {"tomorrow", std::nullopt},
        {"", std::nullopt},
    };
    for (const auto& [text, expected] : cases) EXPECT_EQ(DateTime::Parse(text), expected) << text;
    EXPECT_EQ(DateTime::Parse("09-30-2025", "MM-dd-yyyy"), DateTime(2025, 9, 30));
    EXPECT_FALSE(DateTime::Parse("09-30-2025 ", "MM-dd-yyyy"));

    DateTime date;
    FromJson("\"2025-09-01T00:00:00\"", date);
    EXPECT_EQ(ToJson(date), "\"2025-09-01T00:00:00\"");
    EXPECT_THROW(FromJson("\"soon\"", date), std::runtime_error);
}

TEST(DateTime, ClockRunsWithTheFrames) {
    DateTime::SetClock(DateTime(2025, 9, 10, 12));
    World::Run(90);
    EXPECT_EQ(DateTime::UtcNow(), DateTime(2025, 9, 10, 12, 1, 30));
}

}  // namespace
