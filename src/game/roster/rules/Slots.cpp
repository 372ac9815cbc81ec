#include "game/roster/rules/Slots.h"

#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"

namespace game::Slots {

int Of(Equipment::Part part) {
    const auto found = std::ranges::find(PARTS, part);
    if (found == PARTS.end()) return NONE;
    const int first = static_cast<int>(found - PARTS.begin()), second = OtherOfPair(first);
    return second != NONE && ItemIn(Save().h_leader, first) && !ItemIn(Save().h_leader, second) ? second : first;
}

int OtherOfPair(int slot) {
    for (int other = 0; other < COUNT; ++other)
        if (other != slot && PARTS.at(other) == PARTS.at(slot)) return other;
    return NONE;
}

std::shared_ptr<Equipment> ItemIn(int heroID, int slot) {
    const int id = slot < WORN ? Save().TryGetEquippings(heroID).at(slot) : 0;
    return id > 0 ? Save().eq_equipments.Get(id) : nullptr;
}

}  // namespace game::Slots
