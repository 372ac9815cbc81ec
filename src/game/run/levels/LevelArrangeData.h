#pragma once

#include <string>

#include "game/Prelude.h"

namespace game {

// A map in the pool that a level draws from.
struct LevelArrangeData {
    std::string name;
    int zoneNumber = 0;
    int difficulty = 0;  // orders the maps of a zone
    bool isMapMustAppear = false;

    void Describe(Fields& f) { FIELDS(name, zoneNumber, difficulty, isMapMustAppear); }
};

}  // namespace game
