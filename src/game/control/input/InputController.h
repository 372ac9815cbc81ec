#pragma once

#include "game/Prelude.h"

namespace game {

class Character;
class HeroGroup;

// Turns the player's finger into the party's steps and skills, and updates the party.
//
// A finger that moves walks, a short touch fires the tap skills, one that rests fires the hold skills. Keys and a
// gamepad move the stick, and Space (the pad's A) is a finger that doesn't move.
class InputController : public Component {
public:
    static inline Ref<InputController> instance;
    // Of the stick's way: above these it walks, and walks out of a hold.
    static constexpr float WALK_JOYSTICK_MIN_MAGNITUDE = 0.2f;
    static constexpr float WALK_JOYSTICK_MIN_MAGNITUDE_ONHOLD = 0.6f;

    Ref<Joystick> joyStick;
    Ref<Object> cursor;  // in the world, where the finger steers to
    Ref<HeroGroup> players;
    Ref<Object> PlayerLeaderPrefab;  // template of the marker under the leader

    glm::vec3 currDir{0};          // of steering; length 1, or zero
    double clickTime = 0;          // game time of the last press
    bool holding = false;          // this press has started a hold skill
    bool blockUsingSkill = false;  // while a choice is open
    bool isPlayerWalking = false;  // its steps are heard

    static Ref<Character> Leader();  // none outside a run, and after a defeat

    void PlayerStartForceMoveCountDown();  // the party leaves what it does and follows the stick
    void OnHoldSkillEndHandle();           // a light push is enough to walk again
    void UpdateWalkingSound(bool isEnable);
    void UpdateWalkingSound(const Ref<Character>& player);  // and its legs; in every frame
    void GameEndHide(bool isWin);
    static void RepelHaptic(float repelRate);

    void OnCreate() override;
    void OnDestroy() override;
    void OnUpdate() override;
    void Describe(Fields& f) override;

private:
    struct Finger {
        bool wentDown = false, isDown = false, wentUp = false;  // all three may hold in one frame
    };
    Finger ReadFinger();
    void FollowFinger(const Finger& finger);
    void Press(bool isNew);
    void Hold();
    void Walk();
    void Release();
    bool IsHoldDue() const;
    bool PlayerTryHoldSkill(bool hold);
    void StopForceMove();
    glm::vec3 SteeringOffset() const;  // metres from the leader to the cursor

    glm::vec2 stick{0};
    float lastJoyMag = 0;  // of the frame before
    float currWalkOnHoldMinMagnitude = 0;
    bool isPressed = false;
    bool pressMayCast = false;  // not one that began before, or lasted through, a pause
    bool isKeyResting = false;  // Space is the finger, and the stick doesn't count
    bool stickWaits = false;    // was pushed anew since Space went down
};

}  // namespace game
