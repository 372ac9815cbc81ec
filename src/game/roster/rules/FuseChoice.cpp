#include "game/roster/rules/FuseChoice.h"

#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"

namespace game {

ItemList FuseChoice::Materials() const {
    ItemList materials;
    for (const int id : synthesisSource)
        if (auto item = Save().eq_equipments.Get(id)) materials.push_back(std::move(item));
    return materials;
}

bool FuseChoice::Holds(int id) const { return (main && main->ID == id) || std::ranges::find(synthesisSource, id) != synthesisSource.end(); }

bool FuseChoice::Allows(const Equipment& item) const {
    if (Holds(item.ID)) return true;
    if (main) return !IsComplete() && Serves(item);
    if (Items::IsLent(item)) return false;  // nothing that stays is spent on it
    return item.rare != Equipment::Rare::Mythic || (Items::CanBreakThrough(item) && !Items::IsLocked(item));
}

// A lent item never pays for something that stays.
bool FuseChoice::Serves(const Equipment& material) const {
    if (Items::IsLocked(material) || Items::IsLent(material)) return false;
    if (IsBreakthrough() && material.dataTreeID == main->GetBreakthroughSource()) return true;
    return material.dataTreeID == main->dataTreeID && material.rare == main->rare;
}

void FuseChoice::Toggle(const std::shared_ptr<Equipment>& item) {
    if (!Items::IsOwned(item) || !Allows(*item)) return;
    if (!main) main = item;
    else if (item == main) *this = {};
    else if (Holds(item->ID)) std::ranges::replace(synthesisSource, item->ID, EMPTY);
    else *std::ranges::find(synthesisSource, EMPTY) = item->ID;
}

void FuseChoice::DropWhatNoLongerFits() {
    if (!Items::IsOwned(main)) *this = {};
    for (int& id : synthesisSource) {
        const std::shared_ptr<Equipment> material = Save().eq_equipments.Get(id);
        if (!material || !Serves(*material)) id = EMPTY;
    }
}

bool FuseChoice::IsCandidate(const Equipment& candidate, const Equipment& item) {
    const bool isMythic = candidate.rare == Equipment::Rare::Mythic;
    if (!Items::CanBreakThrough(item)) return candidate.dataTreeID == item.dataTreeID && !isMythic;
    return candidate.dataTreeID == item.GetBreakthroughSource() || (candidate.dataTreeID == item.dataTreeID && isMythic);
}

}  // namespace game
