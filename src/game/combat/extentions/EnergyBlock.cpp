#include "game/combat/extentions/EnergyBlock.h"

#include "engine/drawing/renderers/Particles.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/units/Character.h"
#include "game/data/abilities/BuffScriptableObject.h"

namespace game {

REGISTER(EnergyBlock);
REGISTER(DegenerateShield);

void EnergyBlock::Init() {
    DamageExtention::Init();
    if (buffScriptObject) {
        SetUpNewBuff();
        buff->Init();
    }
    SetUpShield();
}

void EnergyBlock::SetUpNewBuff() {
    if (handOut.IsGiven()) return;  // the standing shield's buff goes on
    const std::shared_ptr<Buff>& authored = buffScriptObject->buff;
    buff = AmountChangeWithShieldHealth ? Buff::DeepCopyBuff(*authored) : authored;
    BuffHandOut::Name(*buff, "EnergyBlock_", character);
}

void EnergyBlock::SetUpShield() {
    if (!character) return;
    if (ID.empty()) {
        Init();
        return;
    }
    currStackCount = std::max(currStackCount, 1);
    const float perStack = character->Final(BuffType::MaxHP) * (hpPercent + levelRelatedHPPercent * static_cast<float>(character->level));
    health = std::min(perStack * static_cast<float>(currStackCount), std::max(health, 0.f) + perStack);
    maxHealth = health;
    if (shieldParticle) shieldParticle->Play();
    AddBuff();
    character->CalculateShieldBar();
    OnSetUp.Invoke();
}

void EnergyBlock::AddBuff() {
    if (!buffScriptObject || !buff) return;
    if (AmountChangeWithShieldHealth && health > 0) {
        currHealthPercentage = health / maxHealth;
        const float amount = minBuffAmount + (maxBuffAmount - minBuffAmount) * currHealthPercentage;
        RemoveShieldBuff();  // what is held keeps its old amounts
        for (const auto& property : buff->properties) property->amount = amount;
    }
    handOut.Give(*buffScriptObject, buff, character, 0, /*asGroupBuff=*/true);
}

void EnergyBlock::RemoveShieldBuff() { handOut.TakeBack(); }

float EnergyBlock::DamageCalulate(const Ref<Character>& unit, float damage, DamageKind, bool) {
    if (health <= 0 || !unit) return damage;
    health -= damage;
    if (health > 0) {
        if (AmountChangeWithShieldHealth) AddBuff();
        return 0;
    }
    const float overflow = -health;
    Break();
    return overflow;
}

void EnergyBlock::Break() {
    health = 0;
    Log::Info("-- Shield Stop: " + character->object->name);
    if (shieldParticle && clearWhenStop) shieldParticle->StopAndClear();
    else if (shieldParticle) shieldParticle->Stop();
    RemoveShieldBuff();
    OnBreak.Invoke();
    if (regenTime > 0) {
        regenTimer = regenTime;
        currStackCount = 0;
    } else {
        SetEnabled(false);
    }
}

void EnergyBlock::OnUpdate() {
    if (regenTime <= 0 || regenTimer <= 0) return;
    regenTimer -= Time::delta;
    if (regenTimer > 0) return;
    ++currStackCount;
    SetUpShield();
}

void EnergyBlock::OnDestroy() {
    RemoveShieldBuff();
    if (character) character->CalculateShieldBar();
}

void EnergyBlock::CopyDataTo(DamageExtention& copy) const {
    DamageExtention::CopyDataTo(copy);
    EnergyBlock* shield = dynamic_cast<EnergyBlock*>(&copy);
    if (!shield) return;
    shield->hpPercent = hpPercent;
    shield->regenTime = regenTime;
    shield->buffScriptObject = buffScriptObject;
    shield->currStackCount = currStackCount;
    shield->health = health;
    shield->regenTimer = regenTimer;
}

void EnergyBlock::Describe(Fields& f) {
    DamageExtention::Describe(f);
    FIELDS(hpPercent, levelRelatedHPPercent, regenTime, shieldParticle, clearWhenStop, OnSetUp, OnBreak, buffScriptObject,
           AmountChangeWithShieldHealth, minBuffAmount, maxBuffAmount);
    CALLS(SetUpShield, SetUpVisual);
}

void DegenerateShield::OnUpdate() {
    if (health <= 0) return;
    health -= character->Final(BuffType::MaxHP) * hpPercent / regenTime * Time::delta;
    character->CalculateShieldBar();
    if (health <= 0 && shieldParticle) shieldParticle->Stop();
}

}  // namespace game
