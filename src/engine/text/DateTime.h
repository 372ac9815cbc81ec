#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// A length of time; may be negative.
struct TimeSpan {
    std::int64_t milliseconds = 0;

    static TimeSpan FromDays(double days) { return FromSeconds(days * 86400); }
    static TimeSpan FromHours(double hours) { return FromSeconds(hours * 3600); }
    static TimeSpan FromSeconds(double seconds);

    // The whole length in one unit.
    double TotalDays() const { return static_cast<double>(milliseconds) / 86400000; }
    double TotalHours() const { return static_cast<double>(milliseconds) / 3600000; }
    double TotalMinutes() const { return static_cast<double>(milliseconds) / 60000; }
    double TotalSeconds() const { return static_cast<double>(milliseconds) / 1000; }
    // What a clock with days would show.
    int Days() const { return static_cast<int>(milliseconds / 86400000); }
    int Hours() const { return static_cast<int>(milliseconds / 3600000 % 24); }
    int Minutes() const { return static_cast<int>(milliseconds / 60000 % 60); }
    int Seconds() const { return static_cast<int>(milliseconds / 1000 % 60); }

    auto operator<=>(const TimeSpan&) const = default;
    TimeSpan operator+(TimeSpan other) const { return {milliseconds + other.milliseconds}; }
    TimeSpan operator-(TimeSpan other) const { return {milliseconds - other.milliseconds}; }
    TimeSpan operator-() const { return {-milliseconds}; }
};

// A moment in UTC, to the millisecond, from year 1 to 9999; what would lie beyond stays at the end.
// In records it is an ISO text, which is read as UTC when it names no zone.
class DateTime {
public:
    DateTime() = default;  // the smallest one: 0001-01-01 00:00
    DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0, int millisecond = 0);
    static DateTime FromMilliseconds(std::int64_t since1970);
    static DateTime UtcNow();  // by the device's clock

    std::int64_t Milliseconds() const { return value - UNIX_EPOCH; }  // since 1970; negative before
    int Year() const;
    int Month() const;  // 1 to 12
    int Day() const;    // 1 to 31
    int Hour() const { return TimeOfDay().Hours(); }
    int Minute() const { return TimeOfDay().Minutes(); }
    int Second() const { return TimeOfDay().Seconds(); }
    int DayOfWeek() const;  // Sunday 0
    DateTime Date() const;  // its midnight
    TimeSpan TimeOfDay() const;
    static int DaysInMonth(int year, int month);

    DateTime AddDays(double days) const { return *this + TimeSpan::FromDays(days); }
    DateTime AddHours(double hours) const { return *this + TimeSpan::FromHours(hours); }
    DateTime AddSeconds(double seconds) const { return *this + TimeSpan::FromSeconds(seconds); }
    DateTime AddMilliseconds(std::int64_t milliseconds) const { return *this + TimeSpan{milliseconds}; }
    DateTime AddMonths(int months) const;  // 31 January plus one is the last of February

    auto operator<=>(const DateTime&) const = default;
    DateTime operator+(TimeSpan span) const;
    DateTime operator-(TimeSpan span) const { return *this + -span; }
    TimeSpan operator-(DateTime other) const { return {value - other.value}; }

    // Patterns hold yyyy, MM, dd, HH, mm, ss, fff; 'quoted' and all other characters stand for themselves.
    std::string Format(std::string_view pattern) const;
    std::string ToText() const;  // "2025-09-01T00:00:00", with ".250" when needed
    // None when the text is no such date.
    static std::optional<DateTime> Parse(std::string_view text, std::string_view pattern);
    static std::optional<DateTime> Parse(std::string_view isoText);

    // From now on the device's clock starts here and runs with the frames; none: it is the system's.
    static void SetClock(std::optional<DateTime> start);

private:
    static constexpr std::int64_t UNIX_EPOCH = 719162LL * 86400000;

    std::int64_t value = 0;  // milliseconds since the start of year 1
};

}  // namespace engine
