// What buffs do to a unit over time, and the passives that it holds through them.
#include "engine/navigation/Agent.h"
#include "engine/text/Numbers.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/core/CharactorAction.h"
#include "game/combat/buffs/AdditionalPassiveSkill.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/displays/CharacterStateEffectControl.h"
#include "game/combat/enemies/Enemy.h"
#include "game/combat/extentions/DamageExtention.h"
#include "game/combat/units/Character.h"
#include "game/control/groups/CharacterGroup.h"
#include "game/control/input/ComboPanel.h"
#include "game/control/input/SkillSystem.h"

namespace game {

namespace {

// Those whose time has passed. What they do may change the map.
template <class Map, class Time> std::vector<Character::BuffRef> Due(const Map& map, Time&& timeOf) {
    std::vector<Character::BuffRef> due;
    for (const auto& [buff, entry] : map)
        if (timeOf(entry) < engine::Time::now) due.push_back(buff);
    return due;
}
constexpr auto ITSELF = [](double time) { return time; };

}  // namespace

void Character::CheckHealPeriod() {
    HealPeriodically();
    GainSPPeriodically();
    BecomeImmunePeriodically();
    ApplyBuffsPeriodically();
    StackByWalking();
    ApplyNonAttackBuffs();
    EndAttackStreaks();
}

void Character::HealPeriodically() {
    if (antiHealing) return;
    for (const BuffRef& buff : Due(periodHealBuffs, ITSELF)) {
        if (isDying || !periodHealBuffs.contains(buff)) continue;
        periodHealBuffs[buff] = Time::now + buff->healHPPeriod;
        const PeriodHeal heal = healBuffs.at(buff);
        const float share = buff->GetTypeValue(BuffType::PeriodHeal);
        if (share > 0) {
            if (!antiPositiveHealing)
                Heal(buff->isHealByHPPercentage ? Final(BuffType::MaxHP) * share : heal.value, /*byPotion=*/false, !buff->isHealHideText,
                     /*healLink=*/true, /*triggerOnHealAction=*/true);
            continue;
        }
        const float damage = buff->isHealByHPPercentage ? selfBaseProperties.GetTypeValue(BuffType::MaxHP) * -share : -heal.value;
        if (heal.action.IsSet()) ITakeDamage(heal.action, damage, DamageKind::Pure, 0, !buff->isHealHideText, buff->ignoreImmune);
        else
            ITakeDamage(dynamic_cast<Enemy*>(this) ? Side::Minion : Side::Enemy, damage, DamageKind::Pure, 0, !buff->isHealHideText,
                        buff->ignoreImmune);
    }
}

void Character::GainSPPeriodically() {
    if (!skillSystem) return;
    for (const BuffRef& buff : Due(periodGainSPBuffs, ITSELF)) {
        if (!periodGainSPBuffs.contains(buff)) continue;
        periodGainSPBuffs[buff] = Time::now + buff->keepGainingSPPeriod;
        skillSystem->AddSP(buff->GetTypeValue(BuffType::KeepGainingSP) * skillSystem->maxSP);
    }
}

void Character::BecomeImmunePeriodically() {
    const auto next = [](const std::pair<double, double>& times) { return std::min(times.first, times.second); };
    for (const BuffRef& buff : Due(periodImmuneBuffs, next)) {
        auto& [end, start] = periodImmuneBuffs[buff];
        if (start < Time::now) {
            const float seconds = buff->GetTypeValue(BuffType::Immune);
            end = Time::now + seconds;
            start = Time::now + buff->immuneCoolDown;
            immuneTimer = std::max(immuneTimer, seconds);
            if (stateEffectControl)
                stateEffectControl->DisplayEffect(BuffVisualEffect::ImmuneBuff, buff->visualEffectAdditionalKey,
                                                  /*particleStopWithoutRemove=*/false);
        } else {
            end = NEVER;
            if (stateEffectControl)
                stateEffectControl->HideEffect(BuffVisualEffect::ImmuneBuff, buff->visualEffectAdditionalKey,
                                               /*particleStopWithoutRemove=*/false);
        }
    }
}

void Character::ApplyBuffsPeriodically() {
    for (const BuffRef& buff : Due(periodApplyBuffs, ITSELF)) {
        if (!periodApplyBuffs.contains(buff)) continue;
        periodApplyBuffs[buff] = Time::now + buff->GetTypeValue(BuffType::PeriodApplyBuffCooldownDuration);
        const AdditionalPassiveSkill& passive = *buff->passiveSkill;
        SetUpBuff(passive.appliedDebuff, nullptr, passive.effectTime, passive.appliedDebuff->forceStack, /*skipBasicRecalculate=*/false);
    }
}

void Character::StackByWalking() {
    if (movedDistanceBuffs.empty() || !agent || !agent->IsActive() || agent->velocity == glm::vec3(0)) return;
    const float before = movedDistanceBeforeAttack;
    movedDistanceBeforeAttack += glm::length(agent->velocity) * Time::delta;
    for (const BuffRef& buff : std::vector(movedDistanceBuffs)) {
        if (buffTimes.erase(buff)) stackingBuffDroppedCount.erase(buff);  // walking ends the decay
        if (std::floor(movedDistanceBeforeAttack) > std::floor(before))
            SetUpBuff(buff, nullptr, 0, buff->forceStack, /*skipBasicRecalculate=*/false);
    }
}

void Character::ApplyNonAttackBuffs() {
    const auto next = [](const std::pair<double, double>& times) {
        return times.first > 0 ? std::min(times.first, times.second) : times.second;
    };
    for (const BuffRef& buff : Due(nonAttackApplyBuffs, next)) {
        if (!nonAttackApplyBuffs.contains(buff)) continue;
        auto& [removal, application] = nonAttackApplyBuffs[buff];
        const BuffRef applied = buff->passiveSkill->appliedDebuff;
        if (application < Time::now) {
            const bool isHeld = removal < NEVER;  // it outlasted the wait for the next one
            removal = -1;
            application = NEVER;
            if (!isHeld) SetUpBuff(applied, nullptr, 0, applied->forceStack, /*skipBasicRecalculate=*/false);
        } else {
            removal = NEVER;
            application = Time::now + buff->GetTypeValue(BuffType::NonAttackApplyBuffDuration);
            RemoveBuff(applied, /*skipVisualRemove=*/false);
        }
    }
}

void Character::EndAttackStreaks() {
    for (const BuffRef& buff : Due(keepAttackApplyBuffs, [](const std::pair<double, int>& streak) { return streak.first; })) {
        const int gained = keepAttackApplyBuffs[buff].second;
        keepAttackApplyBuffs[buff] = {NEVER, 0};
        if (gained > 0) RemoveStackBuff(buff->passiveSkill->appliedDebuff, gained, /*removeAllStack=*/true);
    }
}

void Character::UpdateNonAttackTimer(bool isSkill) {
    for (auto& [buff, times] : nonAttackApplyBuffs) {
        if (times.first < 0) times.first = Time::now + buff->passiveSkill->effectTime;
        times.second = Time::now + buff->GetTypeValue(BuffType::NonAttackApplyBuffDuration);
    }

    std::vector<BuffRef> gaining;
    for (auto& [buff, streak] : keepAttackApplyBuffs) {
        streak.first = Time::now + buff->GetTypeValue(BuffType::KeepAttackApplyBuffDuration);
        if (isSkill || streak.second >= RoundToInt(buff->passiveSkill->effectValue)) continue;
        ++streak.second;
        gaining.push_back(buff->passiveSkill->appliedDebuff);
    }
    for (const BuffRef& buff : gaining) SetUpBuffCore(buff, nullptr, /*skipBasicRecalculate=*/false);

    movedDistanceBeforeAttack = 0;
    for (const BuffRef& buff : std::vector(movedDistanceBuffs)) {
        if (otherStackBuffs.Get(buff, 0) <= 0) continue;
        if (buff->stackWithDistanceDecayTime <= 0) {
            RemoveStackBuff(buff, otherStackBuffs[buff], /*removeAllStack=*/true);
            otherStackBuffs[buff] = 0;
        } else if (!buffTimes.contains(buff)) {
            buffTimes[buff] = Time::now + buff->stackWithDistanceDecayDelay;
        }
    }
}

// --- Held passives ---

void Character::ApplyPassiveSkillEffect(const PassiveRef& skill, bool isAdd) {
    using Type = AdditionalPassiveSkill::Type;
    if (skill->type == Type::Execute) {
        const std::pair<float, bool> entry{skill->effectValue, skill->BossImmune};
        if (isAdd) executeList.push_back(entry);
        else if (const auto found = std::find(executeList.begin(), executeList.end(), entry); found != executeList.end())
            executeList.erase(found);
        UpdateExecuteRates();
        return;
    }
    if (skill->type != Type::Adrenaline && skill->type != Type::SPLargerApplyBuff) return;
    std::vector<PassiveRef>& held = skill->type == Type::Adrenaline ? adrenalines : SPLargerApplyBuffs;
    if (isAdd) {
        held.push_back(skill);
        if (skill->type == Type::Adrenaline) CheckAdrenalines();
        else if (skillSystem) skillSystem->CheckSPLargerApplyBuff();
        return;
    }
    if (const auto found = std::find(held.begin(), held.end(), skill); found != held.end()) held.erase(found);
    if (std::find(held.begin(), held.end(), skill) != held.end() || !skill->appliedDebuff) return;
    if (CheckContainBuff(skill->appliedDebuff)) RemoveBuff(skill->appliedDebuff, /*skipVisualRemove=*/false);
    if (skill->AdrenalineTeamBuff && group) group->RemoveGroupBuff(skill->appliedDebuff);
}

void Character::UpdateExecuteRates() {
    executeRate = bossExecuteRate = 0;
    for (const auto& [rate, sparesBosses] : executeList) {
        executeRate = std::max(executeRate, rate);
        if (!sparesBosses) bossExecuteRate = std::max(bossExecuteRate, rate);
    }
}

void Character::CheckAdrenalines() {
    for (const Ref<DamageExtention>& extension : std::vector(damageExtention))
        if (extension && extension->Enabled()) extension->OnHealthChange();
    using Status = ActionSituation::ConditionStatusTarget;
    if (isLeader && group) {
        group->CheckLeaderStatusBuff(AdditionalPassiveSkill::Type::Adrenaline);
        group->CheckLeaderStatusTriggerAction(Status::HP, BuffType::None);
    }
    if (actionManager) actionManager->CheckCharacterStatus(ActionSituation::Condition::SelfStatus, Status::HP, BuffType::None);

    if (isCheckingPassives) return;
    isCheckingPassives = true;
    const std::shared_ptr<void> end(nullptr, [this](void*) { isCheckingPassives = false; });
    for (const PassiveRef& passive : std::vector(adrenalines)) {
        const BuffRef& buff = passive->appliedDebuff;
        if (!buff) continue;
        const bool isOn = HP / Final(BuffType::MaxHP) <= passive->effectValue;
        if (passive->AdrenalineTeamBuff) {
            if (group) group->HoldBuff(buff, isOn);
        } else if (isOn != CheckContainBuff(buff)) {
            if (isOn) SetUpBuff(buff, nullptr, 0, buff->forceStack, /*skipBasicRecalculate=*/false);
            else RemoveBuff(buff, /*skipVisualRemove=*/false);
        }
    }
}

void Character::AttackAddSP(float rate, bool fixedAmount) {
    if (rate >= 0 && skillSystem) skillSystem->AddSPByAtk(rate, ComboPanel::CurrBuffSPRate * Final(BuffType::ComboSPBuff) + 1, fixedAmount);
}

}  // namespace game
