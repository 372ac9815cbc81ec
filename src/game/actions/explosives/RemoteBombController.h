#pragma once

#include "game/Prelude.h"

namespace game {

class CharactorAction;

// The bombs that stick on a unit. They become one bomb, so many times as strong.
class RemoteBombController : public Component {
public:
    Ref<Object> BombExistFX;  // template
    bool ExplodeWhenEnemyDied = false;
    Ref<Object> BombPrefab;
    Ref<CharactorAction> from;
    float RandomPositionRange = 0;  // metres
    int bombAmount = 1;

    void Init();
    void SpawnBomb(bool forceExplode);  // and goes
    void RemoveBomb();                  // goes without one

private:
    void HideEffect();

    Ref<Object> SpawnedFX;
};

}  // namespace game
