// What buffs do to a unit's stats, and how they look on it.
#include "engine/drawing/renderers/Particles.h"
#include "engine/motion/Animator.h"
#include "engine/navigation/Agent.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/core/CharactorAction.h"
#include "game/combat/buffs/AdditionalPassiveSkill.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/displays/CharacterStateEffectControl.h"
#include "game/combat/units/Character.h"
#include "game/control/groups/CharacterGroup.h"

namespace game {

namespace {

bool IsSlowOrPoison(BuffVisualEffect effect) { return effect == BuffVisualEffect::SlowDown || effect == BuffVisualEffect::Posion; }

// Was it given by an action of somebody who is no enemy?
bool IsFromOutside(const Ref<CharactorAction>& from) { return from.IsSet() && !(from->character.IsSet() && from->character->IsEnemy()); }

bool FollowsStatus(const Character::PassiveRef& passive) {
    using Type = AdditionalPassiveSkill::Type;
    return passive && (passive->type == Type::Adrenaline || passive->type == Type::SPLargerApplyBuff);
}

// The last stack below a buff's limit only fills it up.
float ShareOfNextStack(const Character::BuffRef& buff, const BuffLedger& ledger) {
    if (buff->maxBuffAmount <= 0 || buff->properties.empty()) return 1;
    const BuffProperty& first = *buff->properties.front();
    const float reached = first.amount * static_cast<float>(ledger.Count(buff, first.buffType));
    return reached > 0 ? std::clamp((buff->maxBuffAmount - reached) / first.amount, 0.0f, 1.0f) : 1;
}

}  // namespace

bool Character::TakesSpeed(const Ref<CharactorAction>& from) const { return !IsPartOfBoss() && !(IsBoss() && IsFromOutside(from)); }

bool Character::ShowsSubEffect(const Buff& buff, const Ref<CharactorAction>& from) const {
    return IsSlowOrPoison(buff.visualEffect) && IsBoss() && IsFromOutside(from);
}

// --- On ---

void Character::AddBuffProperties(const BuffRef& buff, const Ref<CharactorAction>& from, bool skipBasicRecalculate, bool isPuppet) {
    if (!buff->IsInited()) buff->GetTypeValue(BuffType::None);  // also reads an older layout
    const std::vector<std::shared_ptr<BuffProperty>> properties = buff->properties;
    const float share = IsTimed(buff) ? 1 : ShareOfNextStack(buff, ledger);
    if (!buff->ShouldApplyBuffMultiplier())
        for (const auto& property : properties) AddAmount(buff, property->buffType, property->amount * share, from, isPuppet);
    if (!skipBasicRecalculate) {
        if (buff->FeedsMultipliers()) BuffMultipliersCalculate();
        for (const auto& property : properties) ReCalculateBuff(property->buffType);
    }
    if (from.IsSet()) buff->fromCharacter = from->character;
}

void Character::AddAmount(const BuffRef& buff, BuffType type, float amount, const Ref<CharactorAction>& from, bool isPuppet) {
    const bool isSpeed = type == BuffType::ActionSpeed || type == BuffType::MovingSpeed;
    if (isSpeed && !TakesSpeed(from)) return;
    const bool isForMaster = KindOf(type) == BuffKind::Effect || (type == BuffType::PassiveSkill && FollowsStatus(buff->passiveSkill));
    if (!isPuppet || !isForMaster) PutAmount(buff, type, amount, from);
}

void Character::SwitchOn(BuffType type, float amount) {
    if (type == BuffType::HealByKilling) isHealByKilling = true;
    if (type == BuffType::AttackRestore) isAttackRestoring = true;
    if (type == BuffType::MovingSpeedMultiplyAttack && !selfFinalBuff.IsContainBuffType(type)) InitProperty(type, 0);
    if (type != BuffType::RepelType) return;
    if (!ledger.Latest(type)) eliteRepelBefore = isEliteRepel;
    isEliteRepel = amount > 0;
}

void Character::FollowLeader(const BuffRef& buff, bool isOn) {
    if (!group) return;
    if (isOn) group->AddLeaderStatusBuff(buff, isLeader ? nullptr : Ref<Character>(this));
    else group->RemoveLeaderStatusBuff(buff);
}

// --- Off ---

void Character::RemoveBuffProperties(const BuffRef& buff) { TakeOff(buff, 1); }

void Character::TakeOff(const BuffRef& buff, int times) {
    const std::vector<BuffType> changed = TakeAmounts(buff, times);
    if (buff->FeedsMultipliers() && !changed.empty()) BuffMultipliersCalculate();
    for (const BuffType type : changed) ReCalculateBuff(type);
}

void Character::SwitchOff(const BuffRef& buff, BuffType type) {
    if (type == BuffType::RepelType) {
        const std::optional<float> latest = ledger.Latest(type);
        isEliteRepel = latest ? *latest > 0 : eliteRepelBefore;
    }
    const auto record = held.find(buff);
    if (record == held.end() || !record->second.effects.contains(type)) return;
    const BuffEffect effect = record->second.effects.at(type);
    EndEffect(buff, type);
    if (type == BuffType::Immune && effect.ends < NEVER) ShowImmunity(*buff, /*isOn=*/false);
    if (type == BuffType::NonAttackApplyBuffDuration && effect.ends < NEVER)
        RemoveBuff(buff->passiveSkill->appliedDebuff, /*skipVisualRemove=*/false);
    if (effect.gained > 0) RemoveStackBuff(buff->passiveSkill->appliedDebuff, effect.gained, /*removeAllStack=*/true);
}

// --- The stats that come of it ---

void Character::RefreshStat(BuffType type) {
    const float before = Final(type);
    selfFinalBuff.SetTypeValue(type, CalculatePropertyValue(type, /*baseProperty=*/true, /*primaryBuff=*/true, /*secondaryBuff=*/true));
    switch (type) {
        case BuffType::MaxHP:
            if (before > 0) HP = HP / before * Final(type);
            break;
        case BuffType::ActionSpeed:
            if (charAnim && !isActionFreezing) charAnim->SetFloat("speedMulti", Final(type));
            break;
        case BuffType::MovingSpeed:
        case BuffType::AgentSpeed: {
            finalMovingSpeed =
                Final(BuffType::MovingSpeed) + selfBaseProperties.GetTypeValue(BuffType::MovingSpeed) * Final(BuffType::AgentSpeed);
            float bonus = 0;
            for (PropertyContainer* sheet : {&selfPrimaryBuff, &selfIndependentBuff})
                bonus += sheet->GetTypeValue(BuffType::MovingSpeed) + sheet->GetTypeValue(BuffType::AgentSpeed);
            moveToDirMultiplier = 2 * (1 + bonus);
            break;
        }
        default: break;
    }
}

void Character::ReCalculateBuff(BuffType type) {
    if (KindOf(type) == BuffKind::Stat) RefreshStat(type);
    if (type == BuffType::MaxHP && Final(type) > 0)
        Heal(0, /*byPotion=*/false, /*displayText=*/false, /*healLink=*/true, /*triggerOnHealAction=*/true);  // shows the new share

    using Status = ActionSituation::ConditionStatusTarget;
    if (actionManager) actionManager->CheckCharacterStatus(ActionSituation::Condition::SelfStatus, Status::BuffPercentage, type);
    if (isLeader && group) group->CheckLeaderStatusTriggerAction(Status::BuffPercentage, type);
}

float Character::MultiplierBase(BuffMultiplier kind) {
    const auto bonus = [this](BuffType type) {
        return selfPrimaryBuff.GetTypeValue(type) + (group ? group->buffProperties.GetTypeValue(type) : 0);
    };
    switch (kind) {
        case BuffMultiplier::MovingSpeed: return bonus(BuffType::MovingSpeed) + 0.2f * bonus(BuffType::AgentSpeed);
        case BuffMultiplier::OverCrit: return std::max(bonus(BuffType::Crit) - 1, 0.f);
        default: return bonus(Buff::MultiplierToBuffType(kind));
    }
}

float Character::MultiplierBonus(const std::vector<BuffRef>& multipliers, BuffType type) {
    float bonus = 0;
    for (const BuffRef& buff : multipliers)
        if (buff->buffMultiplier != BuffMultiplier::Independent)
            bonus += MultiplierBase(buff->buffMultiplier) * buff->GetMultiplierConvention() * buff->GetTypeValue(type);
    return bonus;
}

void Character::BuffMultipliersCalculate() {
    std::vector<BuffRef> multipliers = buffsMultipliers;
    if (group) multipliers.insert(multipliers.end(), group->buffsMultipliers.begin(), group->buffsMultipliers.end());
    if (multipliers.empty() && selfSecondaryBuff.properties.empty()) return;

    std::vector<BuffType> types;
    const auto collect = [&types](BuffType type) {
        if (std::find(types.begin(), types.end(), type) == types.end()) types.push_back(type);
    };
    for (const auto& property : selfSecondaryBuff.properties) collect(property->buffType);
    for (const BuffRef& buff : multipliers) {
        if (buff->buffMultiplier == BuffMultiplier::Independent)
            Log::Error("Independent should not be added into multipliers: " + buff->buffName);
        for (const auto& property : buff->properties) collect(property->buffType);
    }
    selfSecondaryBuff.Clear();
    for (const BuffType type : types) {
        const CopiedBonus copied = copiedBonuses.Get(type);
        const float bonus = MultiplierBonus(multipliers, type) + (group ? copied.own : copied.whole);
        if (bonus != 0) selfSecondaryBuff.SetTypeValue(type, bonus);
    }
    BuffMultipliersCalculateApply(types);
}

// --- Looks ---

void Character::CheckBuffVisualEffect(const BuffRef& buff, bool isAdd, bool subVisualEffect) {
    if (!buff->useBuffNameFindParticle && buff->visualEffect == BuffVisualEffect::None && !buff->MaterialFX) return;
    if (!stateEffectControl || (subVisualEffect && buff->subVisualEffect == BuffVisualEffect::None)) return;
    if (buff->useBuffNameFindParticle) {
        SetParticuleByName(buff->buffName, isAdd);
        for (const std::string& name : buff->buffParticuleName) SetParticuleByName(name, isAdd);
    }
    const BuffVisualEffect effect = subVisualEffect ? buff->subVisualEffect : buff->visualEffect;
    const std::string& key = subVisualEffect ? buff->subVisualEffectAdditionalKey : buff->visualEffectAdditionalKey;
    if (isAdd) {
        if (effect != BuffVisualEffect::None) stateEffectControl->DisplayEffect(effect, key, buff->particleStopWithoutRemove);
        stateEffectControl->DisplayMaterialFX(buff->MaterialFX);
    } else {
        if (effect != BuffVisualEffect::None) stateEffectControl->HideEffect(effect, key, buff->particleStopWithoutRemove);
        stateEffectControl->HideMaterialFX(buff->MaterialFX);
    }
}

void Character::SetParticuleByName(const std::string& name, bool isAdd) {
    const Ref<Object> found = modelTrans ? modelTrans->FindDeep(name) : nullptr;
    const Ref<Particles> particles = found ? found->GetComponent<Particles>() : nullptr;
    if (!particles) return;
    if (isAdd) {
        visualEffectList.push_back(particles);
        particles->Play();
    } else {
        const auto listed = std::find(visualEffectList.begin(), visualEffectList.end(), particles);
        if (listed != visualEffectList.end()) visualEffectList.erase(listed);
        particles->Stop();
    }
}

void Character::ReloadVisualEffect() {
    for (const Ref<Particles>& particles : std::vector(visualEffectList)) {
        if (!particles) continue;
        Log::Info(particles->IsPlaying() ? "True" : "False");
        particles->Play();
    }
}

}  // namespace game
