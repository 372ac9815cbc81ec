#pragma once

#include "game/Prelude.h"

namespace game {

class Character;
class HeroGroup;

// Turns the player's finger into the party's steps and skills, and updates the party.
class InputController : public Component {
public:
    static inline Ref<InputController> instance;

    Ref<HeroGroup> players;
    glm::vec3 currDir{0};            // of steering; length 1, or zero
    Ref<Object> PlayerLeaderPrefab;  // template of the marker under the leader
    bool blockUsingSkill = false;

    void PlayerStartForceMoveCountDown();
    void UpdateWalkingSound(bool isEnable);
    void UpdateWalkingSound(const Ref<Character>& player);
    void GameEndHide(bool isWin);
    static void RepelHaptic(float repelRate);

    void OnCreate() override;
    void OnUpdate() override;
    void Describe(Fields& f) override;

private:
    bool isPlayerWalking = false;
};

}  // namespace game
