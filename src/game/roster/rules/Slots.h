#pragma once

#include <array>

#include "game/data/equipment/Equipment.h"

// The places of a hero's items and looks.
namespace game::Slots {

constexpr int WORN = 8;  // the first ones hold items; all hold looks
constexpr int HAIR = 8, FACE = 9;
constexpr int COUNT = 10;
constexpr int NONE = -1;

using enum Equipment::Part;
constexpr std::array<Equipment::Part, COUNT> PARTS{Weapon, Head, Accessories, Accessories, Shoes, Chest, Ring, Ring, Hair, Face};

int Of(Equipment::Part part);  // for the leader: of a pair the free one, else the first. NONE for a breakthrough material
int OtherOfPair(int slot);     // NONE for a slot that stands alone
std::shared_ptr<Equipment> ItemIn(int heroID, int slot);  // may be none

}  // namespace game::Slots
