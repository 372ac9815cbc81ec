#pragma once

#include "game/Prelude.h"

namespace game {

// The minion screen of the title scene.
class PartyViewController : public Component {
public:
    static inline Ref<PartyViewController> instance;

    void UnhideNewMinion(int id);
    void MinionCardUpdateLevel(int id);
    void UnuseMinion(int minionID);                                 // out of the party
    static bool SortingListCompareTo(int x, int y, int sortIndex);  // x comes first

    void OnCreate() override;
};

}  // namespace game
