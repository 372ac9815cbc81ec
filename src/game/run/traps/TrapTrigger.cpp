#include "game/run/traps/TrapTrigger.h"

#include "engine/drawing/models/Material.h"
#include "engine/drawing/renderers/Renderer.h"
#include "engine/motion/Animator.h"
#include "engine/navigation/Agent.h"
#include "engine/physics/Collider.h"
#include "game/actions/core/ActionManager.h"
#include "game/combat/enemies/Enemy.h"
#include "game/combat/units/Hero.h"
#include "game/run/rooms/Room.h"
#include "game/run/traps/Trap.h"

namespace game {

REGISTER(TrapTrigger);
REGISTER(LeverTrapTrigger);
REGISTER(TimeTrapTrigger);
REGISTER(StepTrapTrigger);
REGISTER(TrapTriggerHit);

void TrapTrigger::Init() {
    for (const Ref<Trap>& trap : traps) trap->Init();
}

void TrapTrigger::OnTriggerEnter(Collider& other) {
    const Ref<Hero> hero = LeaderOf(other);
    if (hero && !HeroTriggerCoroutine) HeroTriggerCoroutine = StartRoutine(Trigger(hero));
}

void TrapTrigger::OnTriggerExit(Collider& other) {
    if (LeaderOf(other)) StopRoutine(HeroTriggerCoroutine);
}

Routine TrapTrigger::Trigger(Ref<Hero> hero) {
    while (hasAnim && hero && hero->actionManager->actionState == ActionState::UseSkill) co_await NextFrame();
    if (hasAnim && hero) hero->charAnim->SetTrigger(playAnimation);
    co_await Seconds(delay);
    if (!hero) co_return;
    for (const Ref<Trap>& trap : traps)
        if (trap->object->Active()) trap->OnTrigger(hero);  // a RoomObstacle may have taken it away
}

Routine TrapTrigger::Trigger() {
    co_await Seconds(delay);
    SetOffTraps();
}

void TrapTrigger::SetOffTraps() {
    for (const Ref<Trap>& trap : traps) trap->OnTrigger();
}

void TrapTrigger::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(traps, delay, playAnimation);
    CALLS(Init);
}

// --- The lever ---

void LeverTrapTrigger::OnTriggerEnter(Collider& other) {
    const Ref<Hero> hero = LeaderOf(other);
    if (!hero || isActive) return;
    isActive = true;
    s = Sequence(this).Interval(delay).Append(Tween::TurnLocal(lever, {0, 0, -60}, 0.5f));
    s.Interval(1).Append(Tween::TurnLocal(lever, {0, 0, 0}, 0.5f)).Ease(Ease::OutCubic).Then([this] { isActive = false; });
    StartRoutine(Trigger(hero));
}

void LeverTrapTrigger::Describe(Fields& f) {
    TrapTrigger::Describe(f);
    FIELDS(lever);
}

// --- The timer ---

void TimeTrapTrigger::OnStart() {
    for (const Ref<Trap>& trap : traps) trap->isAuto = true;
    StartRoutine(KeepTime());
}

Routine TimeTrapTrigger::KeepTime() {
    co_await Seconds(delay);
    while (true) {
        OnTime();
        co_await Seconds(interval);
    }
}

void TimeTrapTrigger::Describe(Fields& f) {
    TrapTrigger::Describe(f);
    FIELDS(interval);
}

// --- The plate ---

void StepTrapTrigger::OnStart() {
    TrapTrigger::OnStart();
    if (!offMaterial) return;
    meshRenderer = GetComponentInChildren<Renderer>();
    onMaterial = meshRenderer->SharedMaterial();
    SetState(defaultState);
}

void StepTrapTrigger::OnTriggerEnter(Collider& other) {
    constexpr float DOWN = -0.11f;  // metres
    if (isActive || !(LeaderOf(other) || other.GetComponent<Enemy>())) return;
    Log::Info(other.object->name);
    isActive = true;
    sin.Kill();
    sin = Sequence(this).Interval(delay).Append(MovePlate(DOWN, 0.1f)).Interval(1).Ease(Ease::OutCubic);
    StartRoutine(Trigger());
    FlipState();
}

void StepTrapTrigger::OnTriggerExit(Collider&) {
    if (!std::exchange(isActive, false)) return;  // a minion that walks over it must not flip its state
    sin.Kill();
    sin = MovePlate(0, 0.2f);
    if (holdMethod == TrapHoldMethod::Hold) FlipState();
}

Tween StepTrapTrigger::MovePlate(float height, float seconds) const {
    return Tween::MoveLocal(step, {step->LocalPosition().x, height, step->LocalPosition().z}, seconds);
}

void StepTrapTrigger::FlipState() {
    if (!offMaterial) return;
    SetState(!currentState);
    for (const Ref<StepTrapTrigger>& other : syncTrap) other->SetState(currentState);
}

void StepTrapTrigger::SetState(bool on) {
    currentState = on;
    if (meshRenderer) meshRenderer->SetMaterial(on ? onMaterial : offMaterial);
}

void StepTrapTrigger::Describe(Fields& f) {
    TrapTrigger::Describe(f);
    FIELDS(step, offMaterial, defaultState, syncTrap, holdMethod);
}

// --- Standing still ---

void TrapTriggerHit::OnTriggerEnter(Collider& other) {
    if (!c_character) c_character = LeaderOf(other);
}

void TrapTriggerHit::OnTriggerExit(Collider& other) {
    if (LeaderOf(other) == c_character) c_character = nullptr;
}

void TrapTriggerHit::OnUpdate() {
    constexpr float STILL = 0.1f;  // metres a second
    if (c_character && !traps.at(0)->isActived && glm::length(c_character->agent->velocity) <= STILL)
        StartRoutine(Trigger(std::exchange(c_character, nullptr)));
}

}  // namespace game
