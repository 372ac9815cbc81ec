// Buffs of a whole group, passives that follow its leader, and what the party finds.
#include "game/actions/core/ActionManager.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/displays/CharacterStateEffectControl.h"
#include "game/combat/units/Character.h"
#include "game/control/groups/EnemyGroup.h"
#include "game/control/input/SkillSystem.h"
#include "game/data/abilities/BuffScriptableObject.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

using Type = AdditionalPassiveSkill::Type;

void CharacterGroup::Init() {
    buffs.clear();
    independentBuffs.clear();
    buffsMultipliers.clear();
    passiveSkills.clear();
    buffTimes.clear();
    healBuffs.clear();
    groupPeriodHealBuffs.clear();
    keepGainingSPBuffs.clear();
    groupPeriodGainSPBuffs.clear();
    periodImmuneBuffs.clear();
    periodApplyBuffs.clear();
    leaderStatusReferenceBuffs.clear();
    dropRateDict.clear();
    ledger = {};
    for (PropertyContainer* sheet : {&buffProperties, &buffIndependentProperties, &restoreByDamage, &restoreByHP}) sheet->Clear();
    groupAttackRestoreBuff = groupAttackRestorePercentageBuff = 0;
    groupInGameExpBuff = groupReviveBuff = 1;  // those who gave them join again
}

std::vector<CharacterGroup::BuffRef>& CharacterGroup::ListFor(const Buff& buff) {
    if (buff.ShouldApplyBuffMultiplier()) return buffsMultipliers;
    return buff.buffMultiplier == BuffMultiplier::Independent ? independentBuffs : buffs;
}

bool CharacterGroup::Holds(const BuffRef& buff) {
    const std::vector<BuffRef>& list = ListFor(*buff);
    return std::find(list.begin(), list.end(), buff) != list.end();
}

template <class F> void CharacterGroup::Each(F&& call) {
    for (const Ref<Character>& member : std::vector(characters))
        if (member) call(*member);
}

// --- On ---

void CharacterGroup::AddGroupBuff(const BuffRef& buff, float time, const Ref<CharactorAction>& from, bool) {
    if (time > 0) {
        for (const auto& [timed, end] : buffTimes)
            if (timed->buffName == buff->buffName) return;
        buffTimes[buff] = Time::now + time;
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
        PutAmount(buff, *property, from);
        // A passive that follows the leader is all there is to the rest of its buff.
        if (property->buffType == BuffType::PassiveSkill && buff->passiveSkill && buff->passiveSkill->FollowsLeader()) break;
    }
    std::vector<BuffType> types;
    for (const auto& property : properties) types.push_back(property->buffType);
    GroupBuffMultiplierHandle(buff, types);
}

void CharacterGroup::PutAmount(const BuffRef& buff, const BuffProperty& property, const Ref<CharactorAction>& from) {
    const BuffType type = property.buffType;
    const double now = Time::now;
    PropertyContainer* sheet = buff->buffMultiplier == BuffMultiplier::Independent ? &buffIndependentProperties : &buffProperties;
    switch (type) {
        case BuffType::None:
        case BuffType::RecoverOnBeingHit:
        case BuffType::KeepAttackApplyBuffDuration:
        case BuffType::MovingSpeedMultiplyAttack: return;
        case BuffType::PassiveSkill:
            PutPassive(buff);
            sheet = nullptr;
            break;
        case BuffType::PeriodHeal:
            if (!healBuffs.contains(buff)) healBuffs[buff] = {from, buff->healHPActualValue};
            groupPeriodHealBuffs[buff] = now + buff->healHPPeriod;
            sheet = nullptr;
            break;
        case BuffType::KeepGainingSP:
            if (!groupPeriodGainSPBuffs.contains(buff)) keepGainingSPBuffs.push_back(buff);
            groupPeriodGainSPBuffs[buff] = now + buff->keepGainingSPPeriod;
            sheet = nullptr;
            break;
        case BuffType::Immune:
            if (!periodImmuneBuffs.contains(buff)) periodImmuneBuffs[buff] = {NEVER, now + buff->immuneCoolDown};
            sheet = nullptr;
            break;
        case BuffType::PeriodApplyBuffCooldownDuration:
            if (!periodApplyBuffs.contains(buff)) periodApplyBuffs[buff] = now + property.amount;
            sheet = nullptr;
            break;
        case BuffType::NonAttackApplyBuffDuration:
            Each([&](Character& member) { member.SetUpBuff(buff, nullptr, 0, /*forceStack=*/false, /*skipBasicRecalculate=*/false); });
            sheet = nullptr;
            break;
        case BuffType::HealByKilling: Each([](Character& member) { member.isHealByKilling = true; }); break;
        case BuffType::AttackRestore:
            Each([](Character& member) { member.isAttackRestoring = true; });
            sheet = buff->isHealByHPPercentage ? &restoreByHP : &restoreByDamage;
            break;
        case BuffType::RepelType:
            Each([&](Character& member) { member.isEliteRepel = property.amount > 0; });
            sheet = nullptr;
            break;
        default: break;
    }
    ledger.Put(buff, type, property.amount, sheet);
    ShowRestore();
}

void CharacterGroup::ShowRestore() {
    groupAttackRestoreBuff = restoreByDamage.GetTypeValue(BuffType::AttackRestore);
    groupAttackRestorePercentageBuff = restoreByHP.GetTypeValue(BuffType::AttackRestore);
}

void CharacterGroup::PutPassive(const BuffRef& buff) {
    const PassiveRef passive = buff->passiveSkill;
    if (!passive) return;
    if (passive->FollowsLeader()) {
        AddLeaderStatusBuff(buff, nullptr);
        return;
    }
    if (passive->type == Type::ApplyDebuff && passive->appliedDebuff) {
        if (passive->appliedDebuff->IsInited()) Log::Info(buff->buffName + "'s applyDebuff is inited already");
        else passive->appliedDebuff->Init();
        passive->appliedDebuff->NameAfter(object->name);
    }
    passiveSkills.push_back(passive);
    Each([&](Character& member) { member.ApplyPassiveSkillEffect(passive, /*isAdd=*/true); });
}

// --- Off ---

void CharacterGroup::RemoveGroupBuff(const BuffRef& held) {
    const BuffRef buff = held;
    std::vector<BuffRef>& list = ListFor(*buff);
    const auto found = std::find(list.begin(), list.end(), buff);
    if (found == list.end()) return;
    list.erase(found);
    // Held twice, with and without an end, the other one keeps its time.
    if (!Holds(buff)) buffTimes.erase(buff);
    RemoveGroupBuffProperties(buff);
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
    std::vector<BuffType> changed = ledger.TypesOf(buff);
    for (BuffType type : changed) {
        ledger.Take(buff, type);
        if (type == BuffType::PassiveSkill) TakePassive(buff);
        if (type == BuffType::NonAttackApplyBuffDuration)
            Each([&](Character& member) { member.RemoveBuff(buff, /*skipVisualRemove=*/false); });
        if (ledger.Count(buff, type) == 0) Unregister(buff, type);
    }
    ShowRestore();
    if (buff->ShouldApplyBuffMultiplier())
        for (const auto& property : buff->properties) changed.push_back(property->buffType);
    GroupBuffMultiplierHandle(buff, changed);
}

void CharacterGroup::TakePassive(const BuffRef& buff) {
    const PassiveRef passive = buff->passiveSkill;
    if (!passive) return;
    if (passive->FollowsLeader()) {
        RemoveLeaderStatusBuff(buff);
        return;
    }
    const auto found = std::find(passiveSkills.begin(), passiveSkills.end(), passive);
    if (found != passiveSkills.end()) passiveSkills.erase(found);
    Each([&](Character& member) { member.ApplyPassiveSkillEffect(passive, /*isAdd=*/false); });
}

void CharacterGroup::Unregister(const BuffRef& buff, BuffType type) {
    switch (type) {
        case BuffType::PeriodHeal:
            healBuffs.erase(buff);
            groupPeriodHealBuffs.erase(buff);
            break;
        case BuffType::KeepGainingSP:
            std::erase(keepGainingSPBuffs, buff);
            groupPeriodGainSPBuffs.erase(buff);
            break;
        case BuffType::Immune:
            if (periodImmuneBuffs.Get(buff, {NEVER, NEVER}).first < NEVER) ShowImmunity(false);
            periodImmuneBuffs.erase(buff);
            break;
        case BuffType::PeriodApplyBuffCooldownDuration: periodApplyBuffs.erase(buff); break;
        case BuffType::RepelType: Each([](Character& member) { member.isEliteRepel = false; }); break;
        default: break;
    }
}

void CharacterGroup::RemoveAllGroupBuff() {
    for (const BuffRef& buff : std::exchange(buffs, {})) RemoveGroupBuffProperties(buff);
    buffsMultipliers.clear();
    independentBuffs.clear();
    buffTimes.clear();
}

void CharacterGroup::GroupBuffMultiplierHandle(const BuffRef& buff, const std::vector<BuffType>& types) {
    const bool feedsMultipliers =
        buff->buffMultiplier != BuffMultiplier::SecondaryBuffCalculater_DontSelect && buff->buffMultiplier != BuffMultiplier::Independent;
    if (feedsMultipliers) Each([](Character& member) { member.BuffMultipliersCalculate(); });
    for (BuffType type : types) CharactersReCalculateBuff(type);
}

void CharacterGroup::CharactersReCalculateBuff(BuffType type) {
    Each([type](Character& member) { member.ReCalculateBuff(type); });
}

// --- Over time ---

void CharacterGroup::CheckBuffTimers() {
    std::vector<BuffRef> ended;
    for (const auto& [buff, end] : buffTimes)
        if (end < Time::now) ended.push_back(buff);
    for (const BuffRef& buff : ended) {
        buffTimes.erase(buff);
        RemoveGroupBuff(buff);
    }
}

void CharacterGroup::CheckPeriodicEffects() {
    if (!groupPeriodHealBuffs.empty()) HealPeriodically();
    const std::vector<BuffRef> gaining = keepGainingSPBuffs;
    for (const BuffRef& buff : gaining) {
        if (groupPeriodGainSPBuffs.Get(buff, NEVER) >= Time::now) continue;
        groupPeriodGainSPBuffs[buff] = Time::now + buff->keepGainingSPPeriod;
        const float share = buff->GetTypeValue(BuffType::KeepGainingSP);
        Each([share](Character& member) {
            if (member.skillSystem) member.skillSystem->AddSP(share * member.skillSystem->maxSP);
        });
    }
    if (!periodImmuneBuffs.empty()) BecomeImmunePeriodically();
    std::vector<BuffRef> applying;
    for (auto& [buff, next] : periodApplyBuffs)
        if (next < Time::now) {
            next = Time::now + buff->GetTypeValue(BuffType::PeriodApplyBuffCooldownDuration);
            applying.push_back(buff);
        }
    for (const BuffRef& buff : applying)
        AddGroupBuff(buff->passiveSkill->appliedDebuff, buff->passiveSkill->effectTime, nullptr, /*skipRecalculate=*/false);
}

void CharacterGroup::HealPeriodically() {
    std::vector<std::pair<BuffRef, PeriodHeal>> due;
    for (auto& [buff, next] : groupPeriodHealBuffs)
        if (next < Time::now) {
            next = Time::now + buff->healHPPeriod;
            due.emplace_back(buff, healBuffs.at(buff));
        }
    for (const auto& [buff, heal] : due) {
        const float share = buff->GetTypeValue(BuffType::PeriodHeal);
        const bool byHP = buff->isHealByHPPercentage;
        Each([&, &heal = heal](Character& member) {
            const float amount = byHP ? member.Final(BuffType::MaxHP) * share : heal.value;
            if (share > 0) member.Heal(amount, /*byPotion=*/false, /*displayText=*/true, /*healLink=*/true, /*triggerOnHealAction=*/true);
            else if (heal.action.IsSet())
                member.ITakeDamage(heal.action, -amount, DamageKind::None, 0, /*showText=*/true, /*ignoreImmune=*/false);
            else
                member.ITakeDamage(dynamic_cast<EnemyGroup*>(this) ? Side::Minion : Side::Enemy, -amount, DamageKind::None, 0,
                                   /*showText=*/true, /*ignoreImmune=*/false);
        });
    }
}

void CharacterGroup::BecomeImmunePeriodically() {
    for (auto& [buff, times] : periodImmuneBuffs) {
        auto& [end, start] = times;
        if (start < Time::now) {
            const float seconds = buff->GetTypeValue(BuffType::Immune);
            end = Time::now + seconds;
            start = Time::now + buff->immuneCoolDown;
            Each([seconds](Character& member) { member.immuneTimer = std::max(member.immuneTimer, seconds); });
            ShowImmunity(true);
        } else if (end < Time::now) {
            end = NEVER;
            ShowImmunity(false);
        }
    }
}

void CharacterGroup::ShowImmunity(bool isOn) {
    Each([isOn](Character& member) {
        if (!member.stateEffectControl) return;
        if (isOn) member.stateEffectControl->DisplayEffect(BuffVisualEffect::ImmuneBuff, "", /*particleStopWithoutRemove=*/false);
        else member.stateEffectControl->HideEffect(BuffVisualEffect::ImmuneBuff, "", /*particleStopWithoutRemove=*/false);
    });
}

// --- Buffs that come and go with a status ---

void CharacterGroup::HoldBuff(const BuffRef& held, bool isOn) {
    const BuffRef buff = held;
    // Its amounts make members check their status again, and two of them may disagree.
    if (isOn == Holds(buff) || std::find(changing.begin(), changing.end(), buff) != changing.end()) return;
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

// --- Minions' team buffs, and drops ---

void CharacterGroup::MinionAddGroupBuff(const std::shared_ptr<BuffScriptableObject>& script, float time, const Ref<CharactorAction>& from) {
    AddDropRate(script);
    groupInGameExpBuff += std::max(script->inGameExpBonusRate, 0.f);
    groupReviveBuff -= std::max(script->ReviveSpeedRate, 0.f);
    if (script->buff) AddGroupBuff(script->buff, time, from, /*skipRecalculate=*/false);
}

void CharacterGroup::MinionRemoveGroupBuff(const std::shared_ptr<BuffScriptableObject>& script) {
    ReduceDropRate(script);
    groupInGameExpBuff -= std::max(script->inGameExpBonusRate, 0.f);
    groupReviveBuff += std::max(script->ReviveSpeedRate, 0.f);
    if (script->buff) RemoveGroupBuff(script->buff);
}

bool CharacterGroup::IsCommonDropItem(const std::string& itemKey) {
    return itemKey == ReferenceAssets::AddCoinItemKey || itemKey == ReferenceAssets::PotionItemKey ||
           itemKey == ReferenceAssets::SPPotionItemKey;
}

void CharacterGroup::AddDropRate(const std::shared_ptr<BuffScriptableObject>& script) {
    const std::string& key = script->dropItemKey;
    if (script->dropItemRate <= 0 || key.empty()) return;
    if (!IsCommonDropItem(key)) dropRateDict[key] += script->dropItemRate;
    else if (dropRateDict.contains(key)) dropRateDict[key] *= 1 + script->dropItemRate;
}

void CharacterGroup::ReduceDropRate(const std::shared_ptr<BuffScriptableObject>& script) {
    const std::string& key = script->dropItemKey;
    if (script->dropItemRate <= 0 || !dropRateDict.contains(key)) return;
    if (IsCommonDropItem(key)) dropRateDict[key] /= 1 + script->dropItemRate;
    else dropRateDict[key] -= script->dropItemRate;
}

}  // namespace game
