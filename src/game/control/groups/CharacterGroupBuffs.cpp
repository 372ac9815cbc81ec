// Buffs of a whole group, and passives that follow its leader.
#include "game/actions/core/ActionManager.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/buffs/PeriodicImmunity.h"
#include "game/combat/displays/CharacterStateEffectControl.h"
#include "game/combat/units/Character.h"
#include "game/control/groups/CharacterGroup.h"
#include "game/control/input/SkillSystem.h"

namespace game {

using Type = AdditionalPassiveSkill::Type;

void CharacterGroup::Init() {
    ForgetBuffs();
    leaderStatusReferenceBuffs.clear();
    buffProperties.Clear();
    buffIndependentProperties.Clear();
}

template <class F> void CharacterGroup::Each(F&& call) {
    for (const Ref<Character>& member : std::vector(characters))
        if (member) call(*member);
}

// --- On ---

void CharacterGroup::AddGroupBuff(const BuffRef& buff, float time, const Ref<CharactorAction>& from, bool) {
    if (time > 0) {
        for (const auto& [timed, record] : held)
            if (record.ends < NEVER && timed->buffName == buff->buffName) return;
        held[buff].ends = Time::now + time;
    }
    ListFor(*buff).push_back(buff);
    Each([&](Character& member) { member.RemoveExistedSameBuff(buff); });
    ApplyGroupBuff(buff, from, /*skipBasicRecalculate=*/false);
    Each([&](Character& member) {
        member.CheckBuffVisualEffect(buff, /*isAdd=*/true, /*subVisualEffect=*/false);
        member.IgnoreBuffNameHandle(buff);
    });
}

void CharacterGroup::ApplyGroupBuff(const BuffRef& buff, const Ref<CharactorAction>& from, bool) {
    if (!buff->IsInited()) buff->GetTypeValue(BuffType::None);
    const std::vector<std::shared_ptr<BuffProperty>> properties = buff->properties;
    for (const auto& property : properties) {
        if (buff->ShouldApplyBuffMultiplier()) break;
        PutProperty(buff, *property, from);
        // A passive that follows the leader is all there is to the rest of its buff.
        if (property->buffType == BuffType::PassiveSkill && buff->passiveSkill && buff->passiveSkill->FollowsLeader()) break;
    }
    std::vector<BuffType> types;
    for (const auto& property : properties) types.push_back(property->buffType);
    GroupBuffMultiplierHandle(buff, types);
}

void CharacterGroup::PutProperty(const BuffRef& buff, const BuffProperty& property, const Ref<CharactorAction>& from) {
    const BuffType type = property.buffType;
    if (type == BuffType::KeepAttackApplyBuffDuration || type == BuffType::MovingSpeedMultiplyAttack) return;
    if (type != BuffType::NonAttackApplyBuffDuration) return PutAmount(buff, type, property.amount, from);
    ledger.Put(buff, type, property.amount, nullptr);  // each member rests for itself
    Each([&](Character& member) { member.SetUpBuff(buff, nullptr, 0, /*forceStack=*/false, /*skipBasicRecalculate=*/false); });
}

void CharacterGroup::SwitchOn(BuffType type, float amount) {
    if (type == BuffType::HealByKilling) Each([](Character& member) { member.isHealByKilling = true; });
    if (type == BuffType::AttackRestore) Each([](Character& member) { member.isAttackRestoring = true; });
    if (type == BuffType::RepelType) Each([amount](Character& member) { member.isEliteRepel = amount > 0; });
}

void CharacterGroup::ApplyPassiveSkillEffect(const PassiveRef& skill, bool isAdd) {
    Each([&](Character& member) { member.ApplyPassiveSkillEffect(skill, isAdd); });
}

void CharacterGroup::FollowLeader(const BuffRef& buff, bool isOn) {
    if (isOn) AddLeaderStatusBuff(buff, nullptr);
    else RemoveLeaderStatusBuff(buff);
}

// --- Off ---

void CharacterGroup::RemoveGroupBuff(const BuffRef& given) {
    const BuffRef buff = given;
    std::vector<BuffRef>& list = ListFor(*buff);
    const auto found = std::find(list.begin(), list.end(), buff);
    if (found == list.end()) return;
    list.erase(found);
    // Held twice, with and without an end, the other one keeps its time.
    if (IsTimed(buff) && !CheckContainBuff(buff)) held[buff].ends = NEVER;
    RemoveGroupBuffProperties(buff);
    Settle(buff);
    Each([&](Character& member) {
        member.CheckBuffVisualEffect(buff, /*isAdd=*/false, /*subVisualEffect=*/false);
        member.RemoveIgnoreBuffNameHandle(buff);
    });
}

void CharacterGroup::RemoveGroupBuff(const std::string& buffName, bool clearAll) {
    std::vector<BuffRef> found;
    for (const std::vector<BuffRef>* list : {&buffs, &buffsMultipliers, &independentBuffs})
        for (const BuffRef& buff : *list)
            if (buff->buffName == buffName && (clearAll || found.empty())) found.push_back(buff);
    for (const BuffRef& buff : found) RemoveGroupBuff(buff);
}

void CharacterGroup::RemoveGroupBuffProperties(const BuffRef& buff) {
    if (ledger.Count(buff, BuffType::NonAttackApplyBuffDuration) > 0)
        Each([&](Character& member) { member.RemoveBuff(buff, /*skipVisualRemove=*/false); });
    GroupBuffMultiplierHandle(buff, TakeAmounts(buff, 1));
}

void CharacterGroup::SwitchOff(const BuffRef& buff, BuffType type) {
    if (type == BuffType::RepelType) Each([](Character& member) { member.isEliteRepel = false; });
    if (type == BuffType::Immune && held.contains(buff) && held.at(buff).effects.Get(type).ends < NEVER) ShowImmunity(false);
    EndEffect(buff, type);
}

void CharacterGroup::RemoveAllGroupBuff() {
    for (const BuffRef& buff : std::exchange(buffs, {})) RemoveGroupBuffProperties(buff);
    buffsMultipliers.clear();
    independentBuffs.clear();
    held.clear();
}

void CharacterGroup::GroupBuffMultiplierHandle(const BuffRef& buff, const std::vector<BuffType>& types) {
    if (buff->FeedsMultipliers()) Each([](Character& member) { member.BuffMultipliersCalculate(); });
    for (BuffType type : types) CharactersReCalculateBuff(type);
}

void CharacterGroup::CharactersReCalculateBuff(BuffType type) {
    Each([type](Character& member) { member.ReCalculateBuff(type); });
}

// --- Over time ---

void CharacterGroup::CheckBuffTimers() {
    for (const BuffRef& buff : TimedOut()) {
        held[buff].ends = NEVER;
        RemoveGroupBuff(buff);
        Settle(buff);
    }
}

void CharacterGroup::CheckPeriodicEffects() {
    EachDue(BuffType::PeriodHeal, [this](const BuffRef& buff, BuffEffect& effect) {
        effect.next = Time::now + buff->healHPPeriod;
        HealMembers(*buff, buff->GetTypeValue(BuffType::PeriodHeal), BuffEffect(effect));
    });
    EachDue(BuffType::KeepGainingSP, [this](const BuffRef& buff, BuffEffect& effect) {
        effect.next = Time::now + buff->keepGainingSPPeriod;
        const float share = buff->GetTypeValue(BuffType::KeepGainingSP);
        Each([share](Character& member) {
            if (member.skillSystem) member.skillSystem->AddSP(share * member.skillSystem->maxSP);
        });
    });
    EachDue(BuffType::Immune, [this](const BuffRef& buff, BuffEffect& effect) {
        const std::optional<float> seconds = SwitchImmunity(*buff, effect);
        if (seconds) Each([seconds](Character& member) { member.immuneTimer = std::max(member.immuneTimer, *seconds); });
        ShowImmunity(seconds.has_value());
    });
    EachDue(BuffType::PeriodApplyBuffCooldownDuration, [this](const BuffRef& buff, BuffEffect& effect) {
        effect.next = Time::now + buff->GetTypeValue(BuffType::PeriodApplyBuffCooldownDuration);
        AddGroupBuff(buff->passiveSkill->appliedDebuff, buff->passiveSkill->effectTime, nullptr, /*skipRecalculate=*/false);
    });
}

void CharacterGroup::HealMembers(const Buff& buff, float share, const BuffEffect& heal) {
    Each([&](Character& member) {
        const float amount = buff.isHealByHPPercentage ? member.Final(BuffType::MaxHP) * share : heal.value;
        if (share > 0) member.Heal(amount, /*byPotion=*/false, !buff.isHealHideText, /*healLink=*/true, /*triggerOnHealAction=*/true);
        else member.ITakeDamage(heal.action, -amount, DamageKind::None, 0, !buff.isHealHideText, /*ignoreImmune=*/false);
    });
}

void CharacterGroup::ShowImmunity(bool isOn) {
    Each([isOn](Character& member) {
        if (!member.stateEffectControl) return;
        if (isOn) member.stateEffectControl->DisplayEffect(BuffVisualEffect::ImmuneBuff, "", /*particleStopWithoutRemove=*/false);
        else member.stateEffectControl->HideEffect(BuffVisualEffect::ImmuneBuff, "", /*particleStopWithoutRemove=*/false);
    });
}

// --- Buffs that come and go with a status ---

void CharacterGroup::HoldBuff(const BuffRef& given, bool isOn) {
    const BuffRef buff = given;
    // Its amounts make members check their status again, and two of them may disagree.
    if (isOn == CheckContainBuff(buff) || std::find(changing.begin(), changing.end(), buff) != changing.end()) return;
    changing.push_back(buff);
    const std::shared_ptr<void> end(nullptr, [&](void*) { std::erase(changing, buff); });
    if (isOn) {
        ListFor(*buff).push_back(buff);
        ApplyGroupBuff(buff, nullptr, /*skipBasicRecalculate=*/false);
    } else {
        RemoveGroupBuff(buff);
    }
}

void CharacterGroup::AddLeaderStatusBuff(const BuffRef& buff, const Ref<Character>& target) {
    Log::Info("AddLeaderStatusBuff");
    if (leaderStatusReferenceBuffs.contains(buff->passiveSkill)) return;
    leaderStatusReferenceBuffs[buff->passiveSkill] = target;
    CheckLeaderStatusBuff(buff->passiveSkill->type);
}

void CharacterGroup::RemoveLeaderStatusBuff(const BuffRef& buff) {
    const PassiveRef passive = buff->passiveSkill;
    if (!leaderStatusReferenceBuffs.contains(passive)) return;
    const Ref<Character> target = leaderStatusReferenceBuffs.at(passive);
    leaderStatusReferenceBuffs.erase(passive);
    if (target) target->RemoveBuff(passive->appliedDebuff, /*skipVisualRemove=*/false);
    else HoldBuff(passive->appliedDebuff, /*isOn=*/false);
}

void CharacterGroup::ForgetLeaderStatusOf(const Ref<Character>& character) {
    std::vector<PassiveRef> its;
    for (const auto& [passive, target] : leaderStatusReferenceBuffs)
        if (target == character) its.push_back(passive);
    for (const PassiveRef& passive : its) leaderStatusReferenceBuffs.erase(passive);
}

void CharacterGroup::CheckLeaderStatusBuff(AdditionalPassiveSkill::Type passiveType) {
    if (leaderStatusReferenceBuffs.empty() || characters.empty() ||
        (passiveType != Type::Adrenaline && passiveType != Type::SPLargerApplyBuff))
        return;
    const Ref<Character> leader = characters.front();
    const bool byHP = passiveType == Type::Adrenaline;
    if (!byHP && !leader->skillSystem) return;
    const float share = byHP ? leader->HP / leader->Final(BuffType::MaxHP) : leader->skillSystem->currSP / leader->skillSystem->maxSP;
    const OrderedMap<PassiveRef, Ref<Character>> registered = leaderStatusReferenceBuffs;
    for (const auto& [passive, target] : registered) {
        if (passive->type != passiveType || !passive->appliedDebuff) continue;
        const BuffRef& buff = passive->appliedDebuff;
        const bool isOn = byHP ? share <= passive->effectValue : share >= passive->effectValue;
        if (!target.IsSet()) {
            HoldBuff(buff, isOn);
        } else if (target && isOn != target->CheckContainBuff(buff)) {
            if (isOn) target->SetUpBuff(buff, nullptr, 0, /*forceStack=*/false, /*skipBasicRecalculate=*/false);
            else target->RemoveBuff(buff, /*skipVisualRemove=*/false);
        }
    }
}

void CharacterGroup::CheckLeaderStatusTriggerAction(ActionSituation::ConditionStatusTarget paramType, BuffType buffType) {
    Each([&](Character& member) {
        if (member.actionManager) member.actionManager->CheckCharacterStatus(ActionSituation::Condition::LeaderStatus, paramType, buffType);
    });
}

}  // namespace game
