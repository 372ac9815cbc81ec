#include "game/actions/melee/MeleeAOEAttackWithSummon.h"

#include "engine/motion/Animator.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/core/ActionUtility.h"
#include "game/actions/summons/SummonController.h"
#include "game/combat/units/Character.h"
#include "game/control/input/PuppetSkillSystem.h"

namespace game {

REGISTER(MeleeAOEAttackWithSummon);

Ref<ActionManager> MeleeAOEAttackWithSummon::PickPuppet() {
    const Ref<ActionManager> son = summonController ? summonController->GetRandomSon() : nullptr;
    if (son && !puppetSkillSystem) puppetSkillSystem = son->GetComponentInParent<PuppetSkillSystem>();
    return puppetSkillSystem ? son : nullptr;
}

void MeleeAOEAttackWithSummon::ActionBeforeCast() {
    MeleeAOEAttack::ActionBeforeCast();
    if (PickPuppet() && character->charAnim)
        character->charAnim->SetFloat("SummonDistance", glm::distance(puppetSkillSystem->TempPos, object->Position()));
}

void MeleeAOEAttackWithSummon::Cast(const Ref<Character>& target) {
    constexpr float PUPPET_REACH = 1.5f;  // metres
    swing.Finish();
    const Ref<ActionManager> puppet = PickPuppet();
    if (!puppet) return;
    const float radius = glm::distance(character->object->Position(), puppetSkillSystem->TempPos) + PUPPET_REACH;
    isSkill = true;
    charge = baseActionValue + DistanceDamage * baseActionValue * std::min(radius / maxDistance, 1.f);
    object->SetLocalScale(radius);
    Swing(puppet, target);
}

// The puppet is moved, not carried as a child: it must neither grow with the volumes nor end with its master.
void MeleeAOEAttackWithSummon::Swing(const Ref<ActionManager>& puppet, const Ref<Character>& target) {
    constexpr float SECONDS = 0.2f;
    swung = puppet;
    const Ref<Object> body = puppet->character->object;
    Opos = body->Position();
    puppet->SetIsTakeAction();
    puppet->character->ForceStopRepel();
    puppet->SetMoveEnable(0);
    puppet->ForceStopDashing();

    const auto turn = [this, body, arm = Opos - object->Position(), facing = body->Rotation()](float degrees) {
        if (!body) return;
        body->SetPosition(object->Position() + ActionUtility::Yaw(degrees) * arm);
        body->SetRotation(ActionUtility::Yaw(degrees) * facing);
    };
    swing = Tween::Value<float>(this, 0, 360, SECONDS, turn).Then([this, target] {
        LetGo();
        MeleeAOEAttack::Cast(target);
    });
}

void MeleeAOEAttackWithSummon::LetGo() {
    const Ref<ActionManager> puppet = std::exchange(swung, nullptr);
    if (!puppet) return;
    puppet->character->object->SetPosition(Opos);
    puppet->SetMoveEnable(1);
    puppet->SetIsTakeAction(false);
}

void MeleeAOEAttackWithSummon::OnDisable() {
    MeleeAOEAttack::OnDisable();
    swing.Kill();
    LetGo();
}

void MeleeAOEAttackWithSummon::Describe(Fields& f) {
    MeleeAOEAttack::Describe(f);
    FIELDS(summonController, baseActionValue, DistanceDamage, maxDistance);
}

}  // namespace game
