#include "game/actions/attacks/MeleeAttack.h"

#include "engine/physics/Collider.h"
#include "game/actions/core/ActionManager.h"
#include "game/combat/units/Character.h"

namespace game {

REGISTER(MeleeAttack);

void MeleeAttack::Cast(const Ref<Character>& target) {
    SetUpWhenCast();
    for (const DamageRange& range : damageRanges) DaulDamageInRange(range);
    if (damageRanges.empty() && target) HitTarget(target);
    ActionFinishHandle();
}

void MeleeAttack::HitTarget(const Ref<Character>& target) {
    const bool isNear = glm::distance(target->object->Position(), character->object->Position()) <= actionRange + 1;
    const Ref<Collider> body = target->GetComponent<Collider>();
    if (isNear && body) HitOne(target, {body, 1, false});
}

bool MeleeAttack::CheckIsAttack() const { return isAttack != IsAttack::NonAttack; }

void MeleeAttack::Describe(Fields& f) {
    SingleActionRateAction::Describe(f);
    FIELDS(damageRanges);
}

}  // namespace game
