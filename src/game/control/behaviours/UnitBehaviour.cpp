#include "game/control/behaviours/UnitBehaviour.h"

#include "game/actions/core/ActionManager.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/units/Character.h"
#include "game/control/input/InputController.h"
#include "game/control/input/SkillSystem.h"

namespace game {

bool HasPassed(double moment) {
    constexpr double ROUNDING = 1e-4;  // seconds
    return Time::now > moment + ROUNDING;
}

float HealthShare(Character& unit) { return unit.HP / unit.Final(BuffType::MaxHP); }

bool CarriesBuff(const Ref<Character>& unit, const std::string& buffName) {
    return unit && std::ranges::any_of(unit->buffs, [&](const auto& buff) { return buff->buffName == buffName; });
}

bool BoundBehaviour::IsBound(Animator& animator) {
    if (!Bind(animator)) Remove();
    return !Removed();
}

void BoundBehaviour::OnEnter(Animator& animator, const StateInfo&) {
    if (IsBound(animator)) Enter(animator);
}

void BoundBehaviour::OnUpdate(Animator& animator, const StateInfo& state) {
    if (IsBound(animator)) Update(animator, state.time);
}

void BoundBehaviour::OnExit(Animator& animator, const StateInfo&) {
    if (IsBound(animator)) Exit(animator);
}

bool UnitBehaviour::Bind(Animator& animator) {
    if (!actionManager) actionManager = animator.GetComponent<ActionManager>();
    return bool(actionManager);
}

Character& UnitBehaviour::Unit() const { return *actionManager->character; }

Ref<Character> UnitBehaviour::UnitOrLeader(bool leader) const { return leader ? InputController::Leader() : actionManager->character; }

void UnitBehaviour::EndSkill() const {
    if (Unit().skillSystem) Unit().skillSystem->EndSkill();
}

void CastingBehaviour::Exit(Animator&) {
    if (SetMoveWhenExit) actionManager->SetMoveEnable(true);
}

void CastingBehaviour::Describe(Fields& f) { FIELDS(SetMoveWhenExit); }

}  // namespace game
