#pragma once

#include "game/Prelude.h"

namespace game {

// The orbs around a mage, one for each skill ball.
class MageSkillDisplay : public Component {
public:
    Ref<Object> groundMagicMaster;
    Ref<Object> ballsMaster;
    int ball = 0;  // held now

    void Describe(Fields& f) override;
};

}  // namespace game
