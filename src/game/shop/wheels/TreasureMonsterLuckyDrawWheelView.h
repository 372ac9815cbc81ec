#pragma once

#include "game/Prelude.h"

namespace game {

// The prize wheel that a treasure monster leaves behind.
class TreasureMonsterLuckyDrawWheelView : public Component {
public:
    void Init(bool isEvent);
    void SpinSubWheel();  // an advert's reward
};

}  // namespace game
