#include "game/combat/buffs/BuffHolder.h"

#include "game/combat/buffs/AdditionalPassiveSkill.h"
#include "game/combat/buffs/Buff.h"

namespace game {

std::vector<BuffHolder::BuffRef>& BuffHolder::ListFor(const Buff& buff) {
    if (buff.ShouldApplyBuffMultiplier()) return buffsMultipliers;
    return buff.buffMultiplier == BuffMultiplier::Independent ? independentBuffs : buffs;
}

bool BuffHolder::CheckContainBuff(const BuffRef& buff) const {
    return std::ranges::count(const_cast<BuffHolder*>(this)->ListFor(*buff), buff) > 0;
}

bool BuffHolder::IsTimed(const BuffRef& buff) const {
    const auto found = held.find(buff);
    return found != held.end() && found->second.ends < NEVER;
}

std::optional<int> BuffHolder::StacksOf(const BuffRef& buff) const {
    const auto found = held.find(buff);
    return found != held.end() ? found->second.stacks : std::nullopt;
}

std::vector<BuffHolder::BuffRef> BuffHolder::TimedOut() const {
    std::vector<BuffRef> ended;
    for (const auto& [buff, record] : held)
        if (record.ends < Time::now) ended.push_back(buff);
    return ended;
}

void BuffHolder::Settle(const BuffRef& buff) {
    const auto found = held.find(buff);
    if (found == held.end()) return;
    const HeldBuff& record = found->second;
    if (record.ends == NEVER && !record.stacks && record.effects.empty()) held.erase(found);
}

void BuffHolder::ForgetBuffs() {
    for (std::vector<BuffRef>* list : {&buffs, &independentBuffs, &buffsMultipliers}) list->clear();
    held.clear();
    passiveSkills.clear();
    ledger = {};
    for (PropertyContainer* sheet : {&restoreByDamage, &restoreByHP}) sheet->Clear();
}

// --- Amounts ---

float BuffHolder::AttackRestore(bool byHP) { return (byHP ? restoreByHP : restoreByDamage).GetTypeValue(BuffType::AttackRestore); }

void BuffHolder::PutAmount(const BuffRef& buff, BuffType type, float amount, const Ref<CharactorAction>& from) {
    const BuffKind kind = KindOf(type);
    if (kind == BuffKind::Nothing || (kind == BuffKind::Passive && !buff->passiveSkill)) return;
    SwitchOn(type, amount);
    PropertyContainer* sheet = nullptr;
    if (kind == BuffKind::Stat) sheet = &Sheet(buff->buffMultiplier == BuffMultiplier::Independent);
    if (kind == BuffKind::Restore) sheet = buff->isHealByHPPercentage ? &restoreByHP : &restoreByDamage;
    ledger.Put(buff, type, amount, sheet);
    if (kind == BuffKind::Effect) StartEffect(buff, type, from);
    if (kind == BuffKind::Passive) PutPassive(buff);
}

std::vector<BuffType> BuffHolder::TakeAmounts(const BuffRef& buff, int times) {
    std::vector<BuffType> changed = ledger.TypesOf(buff);
    for (const BuffType type : changed) {
        for (int taken = 0; taken < times && ledger.Take(buff, type); ++taken)
            if (type == BuffType::PassiveSkill) TakePassive(buff);
        if (ledger.Count(buff, type) == 0) SwitchOff(buff, type);
    }
    if (buff->ShouldApplyBuffMultiplier())
        for (const auto& property : buff->properties) changed.push_back(property->buffType);
    return changed;
}

void BuffHolder::PutPassive(const BuffRef& buff) {
    const PassiveRef passive = buff->passiveSkill;
    if (passive->FollowsLeader()) return FollowLeader(buff, /*isOn=*/true);
    if (passive->type == AdditionalPassiveSkill::Type::ApplyDebuff && passive->appliedDebuff) {
        Buff& applied = *passive->appliedDebuff;
        if (!applied.IsInited()) applied.Init();
        applied.NameAfter(HolderName());
    }
    passiveSkills.push_back(passive);
    ApplyPassiveSkillEffect(passive, /*isAdd=*/true);
}

void BuffHolder::TakePassive(const BuffRef& buff) {
    const PassiveRef passive = buff->passiveSkill;
    if (passive->FollowsLeader()) return FollowLeader(buff, /*isOn=*/false);
    const auto found = std::ranges::find(passiveSkills, passive);
    if (found != passiveSkills.end()) passiveSkills.erase(found);
    ApplyPassiveSkillEffect(passive, /*isAdd=*/false);
}

// --- Effects ---

void BuffHolder::StartEffect(const BuffRef& buff, BuffType type, const Ref<CharactorAction>& from) {
    const bool isHeal = type == BuffType::PeriodHeal, isSP = type == BuffType::KeepGainingSP;
    const bool appliesBuff = !isHeal && !isSP && type != BuffType::Immune;
    if (appliesBuff && !(buff->passiveSkill && buff->passiveSkill->appliedDebuff)) return;
    OrderedMap<BuffType, BuffEffect>& effects = held[buff].effects;
    const bool isNew = !effects.contains(type);
    BuffEffect& effect = effects[type];
    if (isNew && isHeal) {
        effect.action = from;
        effect.value = buff->healHPActualValue;
    }
    if ((isNew && type != BuffType::KeepAttackApplyBuffDuration) || isHeal || isSP) effect.next = Time::now + buff->PeriodOf(type);
}

void BuffHolder::EndEffect(const BuffRef& buff, BuffType type) {
    if (!held.contains(buff)) return;
    held.at(buff).effects.erase(type);
    Settle(buff);
}

void BuffHolder::EachDue(BuffType type, const std::function<void(const BuffRef&, BuffEffect&)>& call) {
    std::vector<BuffRef> due;
    for (const auto& [buff, record] : held) {
        const auto effect = record.effects.find(type);
        if (effect == record.effects.end()) continue;
        const auto& [next, ends] = std::pair(effect->second.next, effect->second.ends);
        if (next < Time::now || (ends > 0 && ends < Time::now)) due.push_back(buff);
    }
    for (const BuffRef& buff : due) {
        const auto record = held.find(buff);
        if (record == held.end() || !record->second.effects.contains(type)) continue;
        call(buff, record->second.effects.at(type));
    }
}

}  // namespace game
