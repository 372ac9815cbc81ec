#pragma once

#include <array>

#include "game/roster/rules/Items.h"

namespace game {

// What lies on the anvil: a main item and its materials.
//
// Three items of one kind and rarity fuse to the next rarity. A Mythic item breaks through with one material: its
// breakthrough source, or another Mythic item of its kind.
class FuseChoice {
public:
    static constexpr int EMPTY = -1;

    std::shared_ptr<Equipment> main;                   // none: nothing is chosen
    std::array<int, 2> synthesisSource{EMPTY, EMPTY};  // item IDs

    bool IsBreakthrough() const { return main && main->rare == Equipment::Rare::Mythic; }
    int Needed() const { return IsBreakthrough() ? 1 : 2; }
    ItemList Materials() const;
    bool IsComplete() const { return main && static_cast<int>(Materials().size()) == Needed(); }
    bool Holds(int id) const;

    bool Allows(const Equipment& item) const;             // a tap on it does something; all others are veiled
    void Toggle(const std::shared_ptr<Equipment>& item);  // puts it down or takes it back; the main item takes all with it
    void DropWhatNoLongerFits();                          // gone or locked since it was chosen

    // Those that are listed while `item` is the main item or the previous record; of any rarity that can still be fused.
    static bool IsCandidate(const Equipment& candidate, const Equipment& item);

    bool operator==(const FuseChoice&) const = default;

private:
    bool Serves(const Equipment& material) const;
};

}  // namespace game
