#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/motion/Tween.h"
#include "game/Prelude.h"

namespace game {

class Hero;
class Trap;

// A trigger volume that sets traps off when the leading hero has stayed in it for its delay.
class TrapTrigger : public Component {
public:
    std::vector<Ref<Trap>> traps;
    float delay = 0;            // seconds
    std::string playAnimation;  // trigger of the hero's animator; empty: none
    bool hasAnim = false;

    void Init();  // arms its traps anew
    Routine Trigger(Ref<Hero> hero);
    Routine Trigger();

    void OnStart() override { hasAnim = !playAnimation.empty(); }
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void Describe(Fields& f) override;

protected:
    void SetOffTraps();  // without a hero

private:
    Routine HeroTriggerCoroutine;
};

// A touch of the leading hero is enough.
class LeverTrapTrigger : public TrapTrigger {
public:
    Ref<Object> lever;
    bool isActive = false;  // until the lever is back

    void OnTriggerEnter(Collider& other) override;
    void Describe(Fields& f) override;

private:
    Sequence s;
};

// Sets its traps off after its delay, and then again and again.
class TimeTrapTrigger : public TrapTrigger {
public:
    float interval = 1;  // seconds

    void OnTime() { SetOffTraps(); }

    void OnStart() override;
    void Describe(Fields& f) override;

private:
    Routine KeepTime();
};

// A plate in the ground, which enemies press, too.
class StepTrapTrigger : public TrapTrigger {
public:
    enum class TrapHoldMethod { Hold, OnOff };  // its state flips while it is pressed, or with each press

    Ref<Object> step;
    std::shared_ptr<Material> offMaterial;  // none: it has no state to show
    bool defaultState = true;
    std::vector<Ref<StepTrapTrigger>> syncTrap;  // show the same state
    TrapHoldMethod holdMethod = TrapHoldMethod::Hold;

    bool isActive = false;  // it is down
    bool currentState = false;

    void OnStart() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void Describe(Fields& f) override;

private:
    Tween MovePlate(float height, float seconds) const;
    void FlipState();
    void SetState(bool on);

    Ref<Renderer> meshRenderer;
    std::shared_ptr<Material> onMaterial;
    Tween sin;
};

// Waits until the leading hero stands still in it.
class TrapTriggerHit : public TrapTrigger {
public:
    Ref<Hero> c_character;

    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void OnUpdate() override;
};

}  // namespace game
