#pragma once

#include "game/Prelude.h"

namespace game {

// Present while the first run teaches the player.
class TutorialManager : public Component {
public:
    static inline Ref<TutorialManager> instance;

    void OnCreate() override { instance = this; }
};

}  // namespace game
