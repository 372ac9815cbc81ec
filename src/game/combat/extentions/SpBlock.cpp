#include "game/combat/extentions/SpBlock.h"

#include "engine/drawing/renderers/Particles.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/units/Character.h"
#include "game/control/input/SkillSystem.h"
#include "game/data/abilities/BuffScriptableObject.h"

namespace game {

REGISTER(SpBlock);

void SpBlock::Init() {
    DamageExtention::Init();
    if (!buffScriptObject) return;
    BuffHandOut::Name(*buffScriptObject->buff, "SPBlockBuff_", character);
    buffScriptObject->buff->Init();
}

void SpBlock::AddBuff() {
    if (buffScriptObject) handOut.Give(*buffScriptObject, buffScriptObject->buff, character, 0, /*asGroupBuff=*/false);
}

float SpBlock::DamageCalulate(const Ref<Character>& unit, float damage, DamageKind, bool isBlocked) {
    if (!Shielded || isBlocked || damage <= unit->Final(BuffType::MaxHP) * minHPRatio) return damage;
    AddBuff();
    const Ref<SkillSystem> skills = unit->skillSystem;
    const float cost = skills ? skills->maxSP * ratio : 0;
    if (!skills || skills->currSP <= cost) return damage;
    skills->ReduceSPByAnimation(cost, 0.5f, /*forceReduce=*/false, /*StopAddSpWithinPeriod=*/false);
    skills->UpdateSPBarView();
    Shielded = false;
    regenTimer = Time::now;
    onSuccess.Invoke();
    return ratio * damage;
}

void SpBlock::OnUpdate() {
    if (Shielded || Time::now <= regenTimer + regenTime) return;
    Shielded = true;
    handOut.TakeBack();
}

void SpBlock::OnDestroy() { handOut.TakeBack(); }

void SpBlock::Describe(Fields& f) {
    DamageExtention::Describe(f);
    FIELDS(ratio, regenTime, minHPRatio, shieldParticle, buffScriptObject);
    CALLS(SetUpShield, SetUpVisual);
}

}  // namespace game
