#pragma once

#include "game/Prelude.h"

namespace game {

class ActionManager;
class Character;
class EnemyFactory;

// Drives an enemy by its behaviour tree.
class BasicAI : public Component {
public:
    Ref<Character> character;
    Ref<ActionManager> actionManager;

    void ResetAI();  // starts the tree anew
    bool GetControlable() const;
    bool CheckMovable() const;
    void DestoryAI();
    void SetEnemyFactory(const Ref<EnemyFactory>& factory);

    void OnCreate() override;
    void Describe(Fields& f) override;
};

}  // namespace game
