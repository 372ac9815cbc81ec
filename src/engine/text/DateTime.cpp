#include "engine/text/DateTime.h"

#include <algorithm>
#include <chrono>
#include <cmath>

#include "engine/text/SteadyClock.h"

namespace engine {

namespace {
constexpr std::int64_t DAY = 86400000;
constexpr std::int64_t LATEST = 3652059 * DAY - 1;  // the last millisecond of year 9999
constexpr int FIRST_DAY = -719162;                  // 0001-01-01, in days since 1970

std::chrono::year_month_day CalendarOf(std::int64_t value) { return std::chrono::sys_days(std::chrono::days(value / DAY + FIRST_DAY)); }

// Reads up to `most` digits; none when there are fewer than `least`.
std::optional<int> TakeNumber(std::string_view& text, std::size_t least, std::size_t most) {
    int number = 0;
    std::size_t digits = 0;
    while (digits < most && digits < text.size() && text[digits] >= '0' && text[digits] <= '9')
        number = number * 10 + (text[digits++] - '0');
    if (digits < least) return std::nullopt;
    text.remove_prefix(digits);
    return number;
}

struct Parts {
    int year = 1, month = 1, day = 1, hour = 0, minute = 0, second = 0, millisecond = 0;

    std::optional<DateTime> Make() const {
        const bool good = year >= 1 && year <= 9999 && month >= 1 && month <= 12 && day >= 1 && day <= DateTime::DaysInMonth(year, month) &&
                          hour <= 23 && minute <= 59 && second <= 59;
        if (!good) return std::nullopt;
        return DateTime(year, month, day, hour, minute, second, millisecond);
    }
    int* Field(char letter) {
        switch (letter) {
            case 'y': return &year;
            case 'M': return &month;
            case 'd': return &day;
            case 'H': return &hour;
            case 'm': return &minute;
            case 's': return &second;
            case 'f': return &millisecond;
            default: return nullptr;
        }
    }
};

// Calls `field` for each run of one letter and `literal` for each other character; false from either ends it.
template <class F, class L> bool WalkPattern(std::string_view pattern, F field, L literal) {
    bool quoted = false;
    for (std::size_t at = 0; at < pattern.size();) {
        const char c = pattern[at];
        if (c == '\'') {
            quoted = !quoted;
            ++at;
        } else if (!quoted && std::string_view("yMdHmsf").find(c) != std::string_view::npos) {
            std::size_t end = at;
            while (end < pattern.size() && pattern[end] == c) ++end;
            if (!field(c, end - at)) return false;
            at = end;
        } else {
            if (!literal(c)) return false;
            ++at;
        }
    }
    return true;
}
}  // namespace

TimeSpan TimeSpan::FromSeconds(double seconds) {
    constexpr double FARTHEST = 9e15;  // more than the whole calendar
    return {static_cast<std::int64_t>(std::llround(std::clamp(seconds * 1000, -FARTHEST, FARTHEST)))};
}

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second, int millisecond) {
    const std::chrono::year_month_day date{std::chrono::year(year), std::chrono::month(static_cast<unsigned>(month)),
                                           std::chrono::day(static_cast<unsigned>(day))};
    const std::int64_t days = std::chrono::sys_days(date).time_since_epoch().count() - FIRST_DAY;
    value = std::clamp<std::int64_t>(days * DAY + ((hour * 60LL + minute) * 60 + second) * 1000 + millisecond, 0, LATEST);
}

DateTime DateTime::FromMilliseconds(std::int64_t since1970) { return DateTime(1970, 1, 1) + TimeSpan{since1970}; }

DateTime DateTime::UtcNow() {
    if (SteadyClock::IsSimulated()) return SteadyClock::Now() + SteadyClock::deviceError;
    const auto now = std::chrono::system_clock::now().time_since_epoch();
    return FromMilliseconds(std::chrono::duration_cast<std::chrono::milliseconds>(now).count());
}

void DateTime::SetClock(std::optional<DateTime> start) { SteadyClock::Simulate(start); }

int DateTime::Year() const { return static_cast<int>(CalendarOf(value).year()); }
int DateTime::Month() const { return static_cast<int>(static_cast<unsigned>(CalendarOf(value).month())); }
int DateTime::Day() const { return static_cast<int>(static_cast<unsigned>(CalendarOf(value).day())); }
int DateTime::DayOfWeek() const { return static_cast<int>((value / DAY + 1) % 7); }  // year 1 began on a Monday

DateTime DateTime::Date() const { return *this - TimeOfDay(); }
TimeSpan DateTime::TimeOfDay() const { return {value % DAY}; }

int DateTime::DaysInMonth(int year, int month) {
    if (month == 2) return std::chrono::year(year).is_leap() ? 29 : 28;
    return month == 4 || month == 6 || month == 9 || month == 11 ? 30 : 31;
}

DateTime DateTime::AddMonths(int months) const {
    const std::int64_t index = std::clamp<std::int64_t>(Year() * 12LL + Month() - 1 + months, 12, 9999 * 12 + 11);
    const int year = static_cast<int>(index / 12), month = static_cast<int>(index % 12) + 1;
    return DateTime(year, month, std::min(Day(), DaysInMonth(year, month))) + TimeOfDay();
}

DateTime DateTime::operator+(TimeSpan span) const {
    DateTime sum;
    if (!__builtin_add_overflow(value, span.milliseconds, &sum.value)) sum.value = std::clamp<std::int64_t>(sum.value, 0, LATEST);
    else sum.value = span.milliseconds > 0 ? LATEST : 0;
    return sum;
}

// --- Texts ---

std::string DateTime::Format(std::string_view pattern) const {
    Parts parts{Year(), Month(), Day(), Hour(), Minute(), Second(), static_cast<int>(value % 1000)};
    std::string text;
    WalkPattern(
        pattern,
        [&](char letter, std::size_t count) {
            const std::string digits = std::to_string(letter == 'y' && count == 2 ? parts.year % 100 : *parts.Field(letter));
            if (digits.size() < count) text.append(count - digits.size(), '0');
            text += digits;
            return true;
        },
        [&](char c) {
            text += c;
            return true;
        });
    return text;
}

std::string DateTime::ToText() const { return Format(value % 1000 ? "yyyy-MM-ddTHH:mm:ss.fff" : "yyyy-MM-ddTHH:mm:ss"); }

std::optional<DateTime> DateTime::Parse(std::string_view text, std::string_view pattern) {
    Parts parts;
    const bool good = WalkPattern(
        pattern,
        [&](char letter, std::size_t count) {
            const std::optional<int> number = TakeNumber(text, count, std::max<std::size_t>(count, 2));
            if (number) *parts.Field(letter) = *number;
            return number.has_value();
        },
        [&](char c) {
            const bool same = !text.empty() && text.front() == c;
            if (same) text.remove_prefix(1);
            return same;
        });
    return good && text.empty() ? parts.Make() : std::nullopt;
}

// "2025-09-01", "2025-09-01T10:00", "…:00.1234567", each with "Z", "+08:00" or no zone; a blank may stand for the T.
std::optional<DateTime> DateTime::Parse(std::string_view text) {
    const std::size_t dateEnd = std::min<std::size_t>(text.find_first_of("T "), text.size());
    const std::optional<DateTime> date = Parse(text.substr(0, dateEnd), "yyyy-MM-dd");
    if (!date || dateEnd == text.size()) return date;
    text.remove_prefix(dateEnd + 1);

    const std::size_t zoneAt = std::min(text.find_first_of("Z+-"), text.size());
    std::string_view time = text.substr(0, zoneAt), zone = text.substr(zoneAt);
    TimeSpan fraction;
    if (const std::size_t dot = time.find('.'); dot != std::string_view::npos) {
        std::string_view digits = time.substr(dot + 1);
        const int length = static_cast<int>(digits.size());
        const std::optional<int> number = TakeNumber(digits, 1, 9);
        if (!number || !digits.empty()) return std::nullopt;
        fraction.milliseconds = static_cast<std::int64_t>(*number * std::pow(10.0, 3 - length) + 1e-6);
        time = time.substr(0, dot);
    }
    const std::optional<DateTime> clockTime = Parse(time, time.size() > 5 ? "HH:mm:ss" : "HH:mm");
    if (!clockTime) return std::nullopt;
    DateTime moment = *date + clockTime->TimeOfDay() + fraction;
    if (zone.empty() || zone == "Z") return moment;
    const std::optional<DateTime> offset = Parse(zone.substr(1), zone.size() > 5 ? "HH:mm" : "HHmm");
    if (!offset) return std::nullopt;
    return zone.front() == '+' ? moment - offset->TimeOfDay() : moment + offset->TimeOfDay();
}

}  // namespace engine
