#include "game/combat/extentions/EscapeDeath.h"

#include "engine/drawing/renderers/Particles.h"
#include "engine/text/Numbers.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/units/Character.h"
#include "game/control/input/SkillSystem.h"
#include "game/data/abilities/BuffScriptableObject.h"
#include "game/run/flow/QuestManager.h"

namespace game {

REGISTER(EscapeDeath);

void EscapeDeath::Init() {
    DamageExtention::Init();
    if (buffScriptObject) {
        BuffHandOut::Name(*buffScriptObject->buff, "EscapeDeathBuff_", character);
        buffScriptObject->buff->Init();
    }
    if (QuestManager::instance && QuestManager::instance->restartData)
        triggeredCount = RoundToInt(QuestManager::instance->restartData->LoadOtherParameters(Key(), 0));
}

float EscapeDeath::NearlyMaxHP(float HP) {
    // Seven digits are what a single holds; with more, the rest would round to the HP itself.
    const int wholeDigits = HP >= 1 ? static_cast<int>(std::log10(HP)) + 1 : 1;
    const std::string text = ToText(HP, "0." + std::string(static_cast<std::size_t>(std::max(7 - wholeDigits, 0)), '#'));
    const std::size_t point = text.find('.');
    float damage = HP >= 0.1f ? HP - 1 : HP - 0.0001f;
    if (point != std::string::npos) damage = HP - std::pow(0.1f, static_cast<float>(text.size() - point - 1));
    return std::min(damage, std::nextafter(HP, 0.f));
}

float EscapeDeath::DamageCalulate(const Ref<Character>& unit, float damage, DamageKind, bool) {
    const float before = unit->HP;
    if (damage <= before) return damage;
    if (cdTimer > cdTime - immuneTime) return NearlyMaxHP(before);
    if (cdTimer > 0 || (triggerLimit != 0 && triggeredCount >= triggerLimit)) return damage;

    ++triggeredCount;
    AddBuff();
    cdTimer = cdTime;
    if (QuestManager::instance && QuestManager::instance->restartData)
        QuestManager::instance->restartData->SaveOtherParameters(Key(), static_cast<float>(triggeredCount));
    if (hpHealPercentage <= 0) return NearlyMaxHP(before);
    unit->Heal(hpHealPercentage * unit->Final(BuffType::MaxHP), /*byPotion=*/false, /*displayText=*/true, /*healLink=*/false,
               /*triggerOnHealAction=*/true);
    RecoverSP();
    return immuneTime > 0 ? 0 : damage - before;
}

void EscapeDeath::RecoverSP() {
    if (!skillSystem) skillSystem = GetComponentInParent<SkillSystem>();
    if (skillSystem)
        skillSystem->ReduceSPByAnimation(-spRecoverPercentage * skillSystem->maxSP, 0.5f, /*forceReduce=*/false,
                                         /*StopAddSpWithinPeriod=*/false);
}

void EscapeDeath::AddBuff() {
    Log::Info("Escape Death activated.");
    if (buffScriptObject) handOut.Give(*buffScriptObject, buffScriptObject->buff, character, buffTime, /*asGroupBuff=*/false);
    if (particle) particle->Play();
}

void EscapeDeath::OnUpdate() {
    if (cdTime > 0 && cdTimer > 0) cdTimer -= Time::delta;
}

void EscapeDeath::Describe(Fields& f) {
    DamageExtention::Describe(f);
    FIELDS(immuneTime, buffTime, cdTime, triggerLimit, hpHealPercentage, spRecoverPercentage, particle, buffScriptObject);
}

}  // namespace game
