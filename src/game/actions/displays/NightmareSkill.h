#pragma once

#include <string>

#include "game/Prelude.h"

namespace game {

// Above the normal difficulty, the action beside it takes the place of another one of its unit.
class NightmareSkill : public Component {
public:
    int replaceTarget = 0;         // among the unit's actions
    std::string newAnimationName;  // empty: the same

    void OnEnable() override;
    void Describe(Fields& f) override;

private:
    void Replace();
};

}  // namespace game
