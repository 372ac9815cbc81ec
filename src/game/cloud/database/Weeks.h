#pragma once

#include <array>
#include <cstddef>

#include "engine/text/DateTime.h"

namespace game {

// What changes by the week, from fixed tables.

// Never negative, so that a clock that is wrong or not set names an entry too.
inline int FloorModulo(int value, int count) { return (value % count + count) % count; }

inline int WeeksBetween(const engine::DateTime& first, const engine::DateTime& date) { return (date - first).Days() / 7; }

template <std::size_t N> int EntryOfWeek(const std::array<int, N>& pool, int week) {
    return pool[static_cast<std::size_t>(FloorModulo(week, static_cast<int>(N)))];
}

// The midnight that begins the next such day of the week (Sunday 0); a week ahead on that day itself.
inline engine::DateTime NextDay(const engine::DateTime& now, int dayOfWeek) {
    const int days = FloorModulo(dayOfWeek - now.DayOfWeek(), 7);
    return now.Date().AddDays(days == 0 ? 7 : days);
}

}  // namespace game
