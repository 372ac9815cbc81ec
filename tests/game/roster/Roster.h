#pragma once

#include <gtest/gtest.h>

#include "engine/views/Views.h"
#include "engine/views/input/Finger.h"
#include "game/Play.h"
#include "game/data/equipment/Equipment.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"

namespace game {

// The title with the save Rich.json, and these fields in place of its own.
inline void ToRichTitle(const std::string& fields = "{}") {
    DateTime::SetClock(DateTime(2026, 3, 4, 10));
    Play("prepare saves/Rich.json; prepare " + fields + "; call parts/ToTitle.txt; home");
}

inline std::shared_ptr<Equipment> Item(int id) { return Save().eq_equipments.Get(id); }

}  // namespace game
