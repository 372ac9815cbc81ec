#include "game/control/behaviours/FightingBehaviours.h"

#include "engine/motion/Animator.h"
#include "game/actions/core/ActionManager.h"
#include "game/combat/units/Character.h"
#include "game/control/input/SkillSystem.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

REGISTER(DefaultBehaviour);
REGISTER(FightingBehaviour);
REGISTER(CastBehaviour);

Ref<ActionManager> UnitBehaviour::Find(Animator& animator) {
    if (!actionManager) actionManager = animator.GetComponent<ActionManager>();
    if (!actionManager) Remove();
    return actionManager;
}

void DefaultBehaviour::OnEnter(Animator& animator, const StateInfo&) {
    if (TitleViewMenuManager::instance) Remove();
    if (Removed() || !Find(animator)) return;
    casted = Delay <= 0;
    if (casted) ReturnToIdle();
    else startTime = Time::now + Delay;
}

void DefaultBehaviour::OnUpdate(Animator&, const StateInfo&) {
    if (!actionManager || Time::now <= startTime) return;
    actionManager->CheckCondition();
    if (!std::exchange(casted, true)) ReturnToIdle();
}

void DefaultBehaviour::ReturnToIdle() {
    actionManager->BackToIdle();
    actionManager->SetMoveEnable(true);
    if (const Ref<SkillSystem> skills = actionManager->character->skillSystem) skills->EndSkill();
}

void DefaultBehaviour::Describe(Fields& f) { FIELDS(Delay); }

void FightingBehaviour::OnEnter(Animator& animator, const StateInfo&) {
    if (!Find(animator)) return;
    actionManager->isTakingAction = true;
    actionManager->UpdateCachedPosition();
}

void FightingBehaviour::OnExit(Animator&, const StateInfo&) {
    if (actionManager) actionManager->UpdateCurrentTarget(false);
}

void CastBehaviour::OnEnter(Animator& animator, const StateInfo&) {
    if (!Find(animator)) return;
    startTime = Time::now + Delay;
    casted = false;
}

void CastBehaviour::Cast() {
    if (actionManager) actionManager->Cast(skillNo);
    else Remove();
    casted = true;
}

void CastBehaviour::OnUpdate(Animator&, const StateInfo&) {
    if (!casted && Time::now > startTime) Cast();
}

void CastBehaviour::OnExit(Animator&, const StateInfo&) {
    constexpr float AT_THE_END = 99;
    if (SetMoveWhenExit && actionManager) actionManager->SetMoveEnable(true);
    if (Delay > AT_THE_END && !casted) Cast();
}

void CastBehaviour::Describe(Fields& f) { FIELDS(skillNo, Delay, SetMoveWhenExit); }

}  // namespace game
