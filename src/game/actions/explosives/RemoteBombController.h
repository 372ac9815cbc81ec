#pragma once

#include "game/Prelude.h"

namespace game {

// Turns a mark on a unit into a bomb.
class RemoteBombController : public Component {
public:
    void SpawnBomb(bool forceExplode);
};

}  // namespace game
