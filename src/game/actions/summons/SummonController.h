#pragma once

#include <vector>

#include "game/Prelude.h"

namespace game {

class ActionManager;

// Keeps the units that a unit has summoned.
class SummonController : public Component {
public:
    int ID = 0;
    std::vector<Ref<ActionManager>> sons;  // in the order they came; some may be gone

    void Describe(Fields& f) override;
};

class SummonControllerWithRemoteBomb : public SummonController {
public:
    // All bombs, marks and arrows; marks move to the given object instead.
    void onDeathRemoveAll(const Ref<Object>& markRepositionPoint = nullptr);
};

}  // namespace game
