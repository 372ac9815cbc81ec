#pragma once

#include <array>
#include <cstdint>

#include "game/Prelude.h"

namespace game {

// An expedition on the day's board, as the save keeps it.
struct Expedition {
    static constexpr int EMPTY_SLOT = 8192;

    int ExpeditionID = 0;
    std::int64_t EndTime = 0;  // seconds since 1970; 0 or less: over
    std::array<int, 4> AssignedMinions{EMPTY_SLOT, EMPTY_SLOT, EMPTY_SLOT, EMPTY_SLOT};
    bool Started = false;

    int GetRemainSecond() const;  // never below 0; the largest whole number while the clock isn't set
    bool IsCompleted() const { return GetRemainSecond() <= 0; }

    void Describe(Fields& f);
};

}  // namespace game
