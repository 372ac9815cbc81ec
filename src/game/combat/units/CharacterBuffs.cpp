// Which buffs a unit holds: how they come, stack, run out and go.
#include "engine/navigation/Agent.h"
#include "engine/text/Numbers.h"
#include "game/actions/core/CharactorAction.h"
#include "game/actions/explosives/Totem.h"
#include "game/combat/buffs/AdditionalPassiveSkill.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/displays/CharacterStateEffectControl.h"
#include "game/combat/units/Character.h"

namespace game {

namespace {

using BuffRef = Character::BuffRef;

bool RemoveOne(std::vector<BuffRef>& list, const BuffRef& buff) {
    const auto found = std::find(list.begin(), list.end(), buff);
    if (found == list.end()) return false;
    list.erase(found);
    return true;
}

std::vector<BuffRef> Named(const std::vector<BuffRef>& list, const std::string& name) {
    std::vector<BuffRef> found;
    for (const BuffRef& buff : list)
        if (buff->buffName == name) found.push_back(buff);
    return found;
}

// May a buff with so many stacks take another one?
bool HasRoom(const Buff& buff, int stacks) {
    if (buff.maxStackCount > 0 && stacks >= buff.maxStackCount) return false;
    if (buff.maxBuffAmount <= 0 || buff.properties.empty()) return true;
    return buff.properties.front()->amount * static_cast<float>(stacks) < buff.maxBuffAmount;
}

}  // namespace

// --- They come ---

void Character::SetUpBuff(const BuffRef& buff, const Ref<CharactorAction>& from, float time, bool, bool skipBasicRecalculate) {
    if (!buff || isDying || ignoreBuff) return;
    if (!buff->buffName.empty() && ignoreBuffNames.contains(buff->buffName)) return;
    if (time > 0 && !buff->stackWithDistance) ApplyTimedBuff(buff, from, time, skipBasicRecalculate);
    else ApplyUntimedBuff(buff, from, skipBasicRecalculate);
}

void Character::ApplyTimedBuff(const BuffRef& buff, const Ref<CharactorAction>& from, float time, bool skipBasicRecalculate) {
    const double end = Time::now + time;
    if (!IsTimed(buff)) {
        SaveBuffData(buff);
        held[buff].ends = end;
        SetUpWithRotation(buff, from, skipBasicRecalculate);
        return;
    }
    if (buff->forceStack && buff->stackTimerSeparated) {
        ApplySeparateStack(buff, from, time, skipBasicRecalculate);
        return;
    }
    HeldBuff& record = held[buff];
    record.ends = end;
    if (!buff->forceStack) return;
    const int stacks = record.stacks.value_or(1);  // the first one is not counted yet
    if (!HasRoom(*buff, stacks)) return;
    record.stacks = stacks + 1;
    SetUpWithRotation(buff, from, skipBasicRecalculate);
}

void Character::ApplySeparateStack(const BuffRef& buff, const Ref<CharactorAction>& from, float time, bool skipBasicRecalculate) {
    const std::string prefix = buff->buffName + "|";
    const std::vector<BuffRef>& list = ListFor(*buff);
    const auto copies = std::count_if(list.begin(), list.end(), [&](const BuffRef& entry) { return entry->buffName.starts_with(prefix); });
    if (!HasRoom(*buff, static_cast<int>(copies) + 1)) return;
    const BuffRef stack = Buff::DeepCopyBuff(*buff);
    stack->buffName = prefix + ToText(static_cast<float>(Time::now));
    SaveBuffData(stack);
    held[stack].ends = Time::now + time;
    AddBuffProperties(stack, from, skipBasicRecalculate, /*isPuppet=*/false);
}

void Character::ApplyUntimedBuff(const BuffRef& buff, const Ref<CharactorAction>& from, bool skipBasicRecalculate) {
    if ((buff->forceStack || buff->stackWithDistance) && StacksOf(buff)) {
        AddUntimedStack(buff, from, skipBasicRecalculate);
        return;
    }
    if (buff->stackWithDistance) {
        held[buff].stacks = 0;
        return;
    }
    if (buff->forceStack) {
        if (from.IsSet()) buff->fromCharacter = from->character;
        held[buff].stacks = 1;
    }
    SaveBuffData(buff);
    SetUpWithRotation(buff, from, skipBasicRecalculate);
}

void Character::AddUntimedStack(const BuffRef& buff, const Ref<CharactorAction>& from, bool skipBasicRecalculate) {
    const int count = *StacksOf(buff) + 1;
    if (!HasRoom(*buff, count - 1)) return;
    held[buff].stacks = count;
    SetUpBuffCore(buff, from, skipBasicRecalculate);
    const bool isFull = buff->maxStackCount > 0 && count >= buff->maxStackCount;
    if (buff->particleOnlyWhenStacking && !ShowsSubEffect(*buff, from) && !IsPartOfBoss())
        CheckBuffVisualEffect(buff, !isFull, /*subVisualEffect=*/false);
    if (isFull && !buff->maxStackFXKey.empty() && stateEffectControl)
        stateEffectControl->DisplayEffect(buff->visualEffect, buff->maxStackFXKey, /*particleStopWithoutRemove=*/false);
}

void Character::SetUpWithRotation(const BuffRef& buff, const Ref<CharactorAction>& from, bool skipBasicRecalculate) {
    SetUpBuffCore(buff, from, skipBasicRecalculate);
    if (!buff->rotateImmediatedly) return;
    rotateImmediatedly = true;
    if (agent) agent->turns = false;
}

void Character::SetUpBuffCore(const BuffRef& buff, const Ref<CharactorAction>& from, bool skipBasicRecalculate) {
    if (ShowsSubEffect(*buff, from)) {
        if (buff->subVisualEffect != BuffVisualEffect::SlowDown && buff->subVisualEffect != BuffVisualEffect::Posion)
            CheckBuffVisualEffect(buff, /*isAdd=*/true, /*subVisualEffect=*/true);
    } else if (!IsPartOfBoss()) {
        CheckBuffVisualEffect(buff, /*isAdd=*/true, /*subVisualEffect=*/false);
    }
    AddBuffProperties(buff, from, skipBasicRecalculate, /*isPuppet=*/false);
}

void Character::SaveBuffData(const BuffRef& buff) {
    if (buff->neverStack) RemoveExistedSameBuff(buff);
    ListFor(*buff).push_back(buff);
    IgnoreBuffNameHandle(buff);
}

// --- Some names are blocked while a buff is held ---

void Character::BlockName(const std::string& name, const BuffRef& buff, bool removesItself) {
    if (ignoreBuffNames.contains(name)) {
        std::vector<BuffRef>& blockers = ignoreBuffNames[name];
        if (std::find(blockers.begin(), blockers.end(), buff) == blockers.end()) blockers.push_back(buff);
        return;
    }
    ignoreBuffNames[name] = {buff};
    RemoveNamed(name, removesItself ? nullptr : buff);
}

// True when that was the last one that blocked it.
bool Character::UnblockName(const std::string& name, const BuffRef& buff) {
    if (!ignoreBuffNames.contains(name)) return false;
    std::vector<BuffRef>& blockers = ignoreBuffNames[name];
    if (!RemoveOne(blockers, buff) || !blockers.empty()) return false;
    ignoreBuffNames.erase(name);
    return true;
}

void Character::RemoveExistedSameBuff(const BuffRef& buff) {
    if (buff->neverStack && !buff->buffName.empty()) BlockName(buff->buffName, buff, /*removesItself=*/true);
}

void Character::IgnoreBuffNameHandle(const BuffRef& buff) {
    for (const std::string& name : buff->removeBuffNames) {
        Log::Info((ignoreBuffNames.contains(name) ? "################ Removed buff: " : "################ no buff: ") + name);
        BlockName(name, buff, /*removesItself=*/false);
    }
}

void Character::RemoveIgnoreBuffNameHandle(const BuffRef& buff) {
    for (const std::string& name : buff->removeBuffNames)
        if (UnblockName(name, buff)) Totem::GiveAgain(*this, name);
    if (buff->neverStack) UnblockName(buff->buffName, buff);  // the totem that takes it away must not give it again
}

// --- They go ---

void Character::RemoveBuff(const BuffRef& given, bool skipVisualRemove) {
    const BuffRef buff = given;  // the caller's may lie in a list that changes here
    if (!buff || isDying) return;
    if (!CheckContainBuff(buff) && !StacksOf(buff)) return;
    if (buff->stackRemoveOnceCount > 0 && DropStacks(buff)) return;

    RemoveOne(ListFor(*buff), buff);
    if (!CheckContainBuff(buff)) {  // held twice, with and without an end, the other one keeps its time
        if (IsTimed(buff)) held[buff].ends = NEVER;
        RemoveIgnoreBuffNameHandle(buff);
    }
    if (StacksOf(buff)) RemoveAllStacks(buff);
    else RemoveBuffCore(buff, skipVisualRemove);
    if (held.contains(buff)) held[buff].drops = 0;
    Settle(buff);
}

// Some of the stacks; false when none would be left.
bool Character::DropStacks(const BuffRef& buff) {
    if (!StacksOf(buff)) return false;
    HeldBuff& record = held[buff];
    const int drop = buff->GetStackingDropCount(record.drops);
    if (drop >= *record.stacks) return false;
    *record.stacks -= drop;
    ++record.drops;
    if (buff->stackWithDistanceDecayTime > 0) record.ends = Time::now + buff->stackWithDistanceDecayTime;
    RemoveStackBuff(buff, drop, /*removeAllStack=*/false);
    return true;
}

void Character::RemoveAllStacks(const BuffRef& buff) {
    RemoveStackBuff(buff, std::numeric_limits<int>::max(), /*removeAllStack=*/true);
    if (buff->stackWithDistance) held[buff].stacks = 0;  // walking goes on to count
    else held[buff].stacks.reset();
    if (!buff->rotateImmediatedly) return;
    rotateImmediatedly = false;
    if (agent) agent->turns = true;
}

// Also what a boss shows instead.
void Character::HideVisuals(const BuffRef& buff) {
    CheckBuffVisualEffect(buff, /*isAdd=*/false, /*subVisualEffect=*/false);
    if (IsBoss()) CheckBuffVisualEffect(buff, /*isAdd=*/false, /*subVisualEffect=*/true);
}

void Character::RemoveBuffCore(const BuffRef& buff, bool skipVisualRemove) {
    RemoveBuffProperties(buff);
    if (skipVisualRemove) return;
    HideVisuals(buff);
    if (!buff->rotateImmediatedly) return;
    rotateImmediatedly = false;
    if (agent) agent->turns = true;
}

void Character::RemoveBuff(const std::string& buffName) { RemoveNamed(buffName, nullptr); }

void Character::RemoveNamed(const std::string& buffName, const BuffRef& except) {
    if (buffName.empty()) return;
    std::vector<BuffRef> found;
    std::vector<BuffRef> walking = StackedByWalking();
    for (const std::vector<BuffRef>* list : {&buffs, &buffsMultipliers, &independentBuffs, &walking})
        if (found.empty()) found = Named(*list, buffName);
    bool skipVisualRemove = false;
    for (const BuffRef& buff : found) {
        if (buff == except) continue;
        RemoveBuff(buff, skipVisualRemove);
        skipVisualRemove = true;
    }
}

void Character::RemoveStackBuff(const BuffRef& buff, int stack, bool removeAllStack) {
    if (removeAllStack || buff->particleOnlyWhenStacking) HideVisuals(buff);
    if (stateEffectControl && !buff->maxStackFXKey.empty())
        stateEffectControl->HideEffect(buff->visualEffect, buff->maxStackFXKey, /*particleStopWithoutRemove=*/false);
    TakeOff(buff, stack);
}

void Character::CheckBuffExpire() {
    for (const BuffRef& buff : TimedOut()) {
        if (!IsTimed(buff)) continue;
        const bool losesStacks = buff->stackRemoveOnceCount > 0 && StacksOf(buff);
        if (!losesStacks) held[buff].ends = NEVER;  // else some more go in the next frame
        RemoveBuff(buff, /*skipVisualRemove=*/false);
        Settle(buff);
    }
}

// --- Stacks by name ---

int Character::GetBuffStackCountByBuffName(const std::string& buffName) const {
    for (const auto& [buff, record] : held)
        if (record.stacks && buff->buffName == buffName) return *record.stacks;
    for (const auto& [buff, record] : held)
        if (record.effects.contains(BuffType::KeepAttackApplyBuffDuration) && buff->buffName == buffName)
            return record.effects.at(BuffType::KeepAttackApplyBuffDuration).gained;
    const std::size_t listed = Named(buffs, buffName).size();
    return static_cast<int>(listed > 0 ? listed : Named(independentBuffs, buffName).size());
}

void Character::RemoveBuffStackCountByBuffName(const std::string& buffName, int stackCount) {
    const auto take = [stackCount](int& count) {
        const int taken = std::min(stackCount, count);
        count -= taken;
        return taken;
    };
    for (auto& [buff, record] : held) {
        if (!record.stacks || buff->buffName != buffName) continue;
        const BuffRef counted = buff;
        const int taken = take(*record.stacks);
        RemoveStackBuff(counted, taken, /*removeAllStack=*/*record.stacks == 0);
        return;
    }
    for (auto& [buff, record] : held) {
        if (!record.effects.contains(BuffType::KeepAttackApplyBuffDuration) || buff->buffName != buffName) continue;
        const BuffRef applied = buff->passiveSkill->appliedDebuff;
        int& gained = record.effects.at(BuffType::KeepAttackApplyBuffDuration).gained;
        const int taken = take(gained);
        RemoveStackBuff(applied, taken, /*removeAllStack=*/gained == 0);
        return;
    }
    RemoveBuff(buffName);
}

}  // namespace game
