#pragma once

#include "game/roster/minions/MinionDetailView.h"

namespace game {

// The card of an owned minion, with what can be done with it.
class PartyViewMinionDetailView : public MinionDetailView {
public:
    void UseButtonOnClick();
};

}  // namespace game
