#include "game/combat/buffs/Buff.h"

#include "engine/drawing/models/Material.h"
#include "engine/text/Numbers.h"
#include "game/actions/displays/LightningManager.h"
#include "game/combat/buffs/AdditionalPassiveSkill.h"
#include "game/combat/units/Character.h"
#include "game/data/tables/MinionScriptData.h"

namespace game {

namespace {

constexpr float SMALLEST_AMOUNT = 8 * std::numeric_limits<float>::denorm_min();

bool CarriesItsAmountInItsBuff(const AdditionalPassiveSkill& passive) {
    return passive.type == AdditionalPassiveSkill::Type::Adrenaline || passive.type == AdditionalPassiveSkill::Type::SPLargerApplyBuff;
}

}  // namespace

void Buff::Init() {
    BuildIndex();
    if (passiveSkill && passiveSkill->type != AdditionalPassiveSkill::Type::None) {
        if (passiveSkill->appliedDebuff) passiveSkill->appliedDebuff->Init();
        if (passiveSkill->type == AdditionalPassiveSkill::Type::Lightning) LightningManager::Make();
    }
    if (!MaterialFXKey.empty() && !MaterialFX) MaterialFX = Material::Named(MaterialFXKey);
}

void Buff::ConvertToNewDataStructure() {
    Clear();
    const auto take = [this](BuffType type, float amount) {
        if (std::abs(amount) >= SMALLEST_AMOUNT) AddTypeValue(type, amount);
    };
    take(BuffType::Armour, armourBuff);
    take(BuffType::Attack, attackBuff);
    take(BuffType::Crit, critBuff);
    take(BuffType::CritDamage, critDamageBuff);
    take(BuffType::MeleeAttackReceiveRate, meleeAttackReceiveRateBuff);
    take(BuffType::RangeAttackReceiveRate, rangeAttackReceiveRateBuff);
    take(BuffType::Defense, defenseBuff);
    take(BuffType::MaxHP, hpBuff);
    if (isChangeRepelType) SetTypeValue(BuffType::RepelType, isEliteRepel ? 1.f : 0.f);
    take(BuffType::Repel, repelBuff);
    take(BuffType::RepelResist, repelResistBuff);
    take(BuffType::RepelReduce, repelReduceBuff);
    take(BuffType::ActionSpeed, actionSpeedBuff);
    take(BuffType::MovingSpeed, movingSpeedBuff);
    take(BuffType::AgentSpeed, agentSpeedBuff);
    take(BuffType::PeriodHeal, healHPPercentageBuff);
    if (IsContainBuffType(BuffType::PeriodHeal) && !isHealByHPPercentage) typesInitWhenApply.push_back(BuffType::PeriodHeal);
    take(BuffType::KeepGainingSP, keepGainingSPPercentageBuff);
    take(BuffType::SPRate, gainSPRateBuff);
    take(BuffType::SkillPower, skillPowerBuff);
    take(BuffType::Immune, immuneDuration);
    take(BuffType::PotionEffect, potionEffectBuff);
    take(BuffType::HealByKilling, killingHealPercentage);
    take(BuffType::AttackRestore, attackRestorePercentage);
    take(BuffType::ComboSPBuff, comboSPBuff);
    if (movingSpeedAttackMultiplier > 0) take(BuffType::MovingSpeedMultiplyAttack, movingSpeedAttackMultiplier);
    if (!passiveSkill) return;

    if (passiveSkill->appliedDebuff) {
        if (periodApplyBuffCoolDown > 0) SetTypeValue(BuffType::PeriodApplyBuffCooldownDuration, periodApplyBuffCoolDown);
        if (nonAttackApplyBuffWaitTime > 0) SetTypeValue(BuffType::NonAttackApplyBuffDuration, nonAttackApplyBuffWaitTime);
        if (keepAttackApplyBuffDuration > 0) SetTypeValue(BuffType::KeepAttackApplyBuffDuration, keepAttackApplyBuffDuration);
    }
    if (passiveSkill->type == AdditionalPassiveSkill::Type::None) return;
    float amount = passiveSkill->effectValue;
    if (CarriesItsAmountInItsBuff(*passiveSkill) && passiveSkill->appliedDebuff) {
        std::shared_ptr<Buff>& applied = passiveSkill->appliedDebuff;
        if (!applied->IsInited()) {
            applied = DeepCopyBuff(*applied);
            if (applied->properties.empty()) applied->ConvertToNewDataStructure();
        }
        amount = applied->properties.empty() ? 0 : applied->properties.front()->amount;
    }
    SetTypeValue(BuffType::PassiveSkill, amount);
}

// --- Minions' passives grow with their level ---

namespace {

// Both push in the same direction, so a level makes the amount stronger.
bool CheckUpgradeProperty(float value, float increaseRate) { return (value > 0 && increaseRate > 0) || (value < 0 && increaseRate < 0); }

}  // namespace

void Buff::Init(const MinionPassive& data, int level) {
    const float gain = data.skillIncreaseRate * static_cast<float>(level);
    bool isFirst = true;
    for (const auto& property : properties) {
        if (property->buffType == BuffType::PassiveSkill) {
            if (passiveSkill) ScalePassive(data, level);
        } else if (CheckUpgradeProperty(property->amount, gain) &&
                   (isFirst || property->buffType == BuffType::PeriodHeal || !data.levelAffectFirstPropertyOnly)) {
            property->amount += gain;
        }
        const bool isByValue = property->buffType == BuffType::PeriodHeal && !isHealByHPPercentage;
        if (isByValue && std::find(typesInitWhenApply.begin(), typesInitWhenApply.end(), BuffType::PeriodHeal) == typesInitWhenApply.end())
            typesInitWhenApply.push_back(BuffType::PeriodHeal);
        isFirst = false;
    }
}

void Buff::ScalePassive(const MinionPassive& data, int level) {
    const bool keepsObject = passiveSkill->type == AdditionalPassiveSkill::Type::GameObjectBuff;
    passiveSkill = passiveSkill->Clone();
    if (!keepsObject) passiveSkill->gameObjectApply = nullptr;
    if (passiveSkill->type == AdditionalPassiveSkill::Type::Execute)
        passiveSkill->effectValue += data.skillIncreaseRate * static_cast<float>(level);
    else if (passiveSkill->appliedDebuff) passiveSkill->appliedDebuff->Init(data, level);
}

float Buff::GetMinionAbilityValue(const MinionPassive& data) {
    if (properties.empty()) Init();
    if (properties.empty()) return 0;
    if (properties.size() == 1 || data.levelAffectFirstPropertyOnly) return properties.front()->amount;
    for (const auto& property : properties)
        if (CheckUpgradeProperty(property->amount, data.skillIncreaseRate)) return property->amount;
    return 0;
}

std::shared_ptr<Buff> Buff::DeepCopyBuff(const Buff& source) {
    auto copy = std::make_shared<Buff>(source);
    copy->ClearIndex();
    copy->buffIcon.clear();
    copy->MaterialFX = nullptr;
    if (source.passiveSkill) copy->passiveSkill = source.passiveSkill->Clone();
    return copy;
}

void Buff::ReInitWhenApply(const Ref<Character>& from) { ReInitWhenApply(from->Final(BuffType::Attack)); }

void Buff::ReInitWhenApply(float attack) {
    for (BuffType type : typesInitWhenApply)
        if (type == BuffType::PeriodHeal) healHPActualValue = GetTypeValue(type) * attack;
}

void Buff::NameAfter(const std::string& owner) {
    if (!buffName.empty() || properties.empty()) return;
    const BuffProperty& first = *properties.front();
    buffName = "ApplyDebuff_" + owner + "_" + std::string(NameOf(first.buffType)) + "_" + ToText(first.amount);
}

float Buff::GetMultiplierConvention(BuffMultiplier kind) {
    const auto number = static_cast<std::size_t>(kind);
    return number < MultiplierConvention.size() ? MultiplierConvention[number] : 1;
}

BuffType Buff::MultiplierToBuffType(BuffMultiplier kind) {
    switch (kind) {
        case BuffMultiplier::MaxHealth: return BuffType::MaxHP;
        case BuffMultiplier::Defense: return BuffType::Defense;
        case BuffMultiplier::SpRate: return BuffType::SPRate;
        case BuffMultiplier::ActionSpeed: return BuffType::ActionSpeed;
        case BuffMultiplier::SkillPower: return BuffType::SkillPower;
        case BuffMultiplier::Attack: return BuffType::Attack;
        case BuffMultiplier::MovingSpeed: return BuffType::MovingSpeed;
        case BuffMultiplier::OverCrit: return BuffType::Crit;
        default: return BuffType::None;
    }
}

BuffMultiplier Buff::BuffTypeToMultiplier(BuffType type) {
    if (type == BuffType::None) return BuffMultiplier::None;
    for (int kind = static_cast<int>(BuffMultiplier::MaxHealth); kind <= static_cast<int>(BuffMultiplier::OverCrit); ++kind)
        if (MultiplierToBuffType(static_cast<BuffMultiplier>(kind)) == type) return static_cast<BuffMultiplier>(kind);
    return BuffMultiplier::None;
}

float Buff::PeriodOf(BuffType type) {
    switch (type) {
        case BuffType::PeriodHeal: return healHPPeriod;
        case BuffType::KeepGainingSP: return keepGainingSPPeriod;
        case BuffType::Immune: return immuneCoolDown;
        default: return GetTypeValue(type);
    }
}

int Buff::GetStackingDropCount(int triggeredCount) const {
    switch (stackDropType) {
        case StackDropType::Constant: return stackRemoveOnceCount;
        case StackDropType::Addictive: return stackRemoveOnceCount * (triggeredCount + 1);
        case StackDropType::Multiplicative: {
            const double count = std::ldexp(static_cast<double>(stackRemoveOnceCount), triggeredCount);
            return static_cast<int>(std::min(count, static_cast<double>(std::numeric_limits<int>::max())));
        }
    }
    return 0;
}

void BuffPerStatFields::DescribePerStat(Fields& f) {
    FIELDS(armourBuff, attackBuff, critBuff, critDamageBuff, defenseBuff, hpBuff, isChangeRepelType, isEliteRepel, repelBuff,
           repelResistBuff, repelReduceBuff, actionSpeedBuff, movingSpeedBuff, agentSpeedBuff, meleeAttackReceiveRateBuff,
           rangeAttackReceiveRateBuff, gainSPRateBuff, keepGainingSPPercentageBuff, skillPowerBuff, immuneDuration, potionEffectBuff,
           killingHealPercentage, attackRestorePercentage, comboSPBuff, periodApplyBuffCoolDown, nonAttackApplyBuffWaitTime,
           keepAttackApplyBuffDuration, movingSpeedAttackMultiplier);
}

void Buff::Describe(Fields& f) {
    PropertyContainer::Describe(f);
    FIELDS(buffName);
    if (f.Reading()) FIELDS(buffIcon);
    FIELDS(useBuffNameFindParticle, particleOnlyWhenStacking, particleStopWithoutRemove, buffParticuleName, visualEffect,
           visualEffectAdditionalKey, subVisualEffect, subVisualEffectAdditionalKey, MaterialFXKey, neverStack, forceStack, maxStackCount,
           stackRemoveOnceCount, maxBuffAmount, maxStackFXKey, stackDropType, stackTimerSeparated, stackWithDistance,
           stackWithDistanceDecayDelay, stackWithDistanceDecayTime, equipmentBuff, rotateImmediatedly, removeBuffNames,
           healHPPercentageBuff, healHPPeriod, isHealByHPPercentage, isHealHideText, ignoreImmune, healHPActualValue, keepGainingSPPeriod,
           immuneCoolDown, passiveSkill, typesInitWhenApply, buffMultiplier);
    // Plain JSON has no infinity, so only limits that were set are written.
    if (f.Reading() || std::isfinite(minDefense)) FIELDS(minDefense);
    if (f.Reading() || std::isfinite(maxDefense)) FIELDS(maxDefense);
    DescribePerStat(f);
    FIELDS(types);
}

}  // namespace game
