#include "game/actions/extensions/SkillAnimator.h"

#include "engine/motion/Animator.h"
#include "engine/text/Numbers.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/core/ActionUtility.h"
#include "game/actions/core/CharactorAction.h"
#include "game/combat/units/Character.h"

namespace game {

REGISTER(SkillAnimator);
REGISTER(MultiSkillAnimator);
REGISTER(SubAnimator);

void AnimatedSkill::OnCreate() {
    if (!animator) animator = GetComponent<Animator>();
}

void AnimatedSkill::Trigger(const std::string& trigger) { animator->SetTrigger(trigger); }
void AnimatedSkill::ResetPosition() { object->SetPosition(glm::vec3(0)); }

void AnimatedSkill::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(animator);
    CALLS(Trigger, ResetPosition);
}

// --- One action ---

void SkillAnimator::Cast() {
    if (!charactorAction) charactorAction = GetComponentInParent<CharactorAction>();
    charactorAction->CastAtCurrentTarget();
}

void SkillAnimator::Describe(Fields& f) {
    AnimatedSkill::Describe(f);
    FIELDS(charactorAction);
    CALLS(Cast);
}

// --- Several ---

void MultiSkillAnimator::RealCast(int index) {
    if (index >= 0 && index < std::ssize(charactorAction)) charactorAction[static_cast<std::size_t>(index)]->CastAtCurrentTarget();
}

void MultiSkillAnimator::CountCast() {
    if (Count + 1 >= std::ssize(charactorAction)) return;
    RealCast(Count);
    SetCount(Count + 1);
}

void MultiSkillAnimator::ResetCountCast(int index) {
    SetCount(0);
    RealCast(index);
}

void MultiSkillAnimator::RandomCast() { RealCast(Random::Range(0, std::max(static_cast<int>(charactorAction.size()) - 1, 0))); }

void MultiSkillAnimator::SetCount(int count) {
    Count = count;
    animator->SetInteger("Count", count);
}

void MultiSkillAnimator::Describe(Fields& f) {
    AnimatedSkill::Describe(f);
    FIELDS(charactorAction);
    CALLS(RealCast, CountCast, ResetCountCast, RandomCast);
}

// --- A part of a unit ---

bool SubAnimator::IsSwitchedOn() const { return object->ActiveSelf() && animator && animator->object->ActiveSelf(); }

void SubAnimator::Trigger(const std::string& trigger) {
    if (IsSwitchedOn()) animator->SetTrigger(trigger);
}

void SubAnimator::Cast(int index) {
    if (IsSwitchedOn()) actionManager->Cast(index);
}

void SubAnimator::LookUpdate(float rotationSpeed) {
    const Ref<Character> unit = actionManager->character;
    if (!unit->currTarget) return;
    const Ref<Object> from = Approximately(rotationSpeed, ActionUtility::TURN_AT_ONCE) ? object : unit->object;
    ActionUtility::TurnTowards(object, unit->currTarget->object->Position() - from->Position(), rotationSpeed);
}

void SubAnimator::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(animator, actionManager);
    CALLS(Trigger, Cast);
}

}  // namespace game
