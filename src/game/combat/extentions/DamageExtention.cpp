#include "game/combat/extentions/DamageExtention.h"

#include "game/actions/core/ActionUtility.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/units/Minion.h"
#include "game/control/groups/CharacterGroup.h"
#include "game/data/abilities/BuffScriptableObject.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

void DamageExtention::OnCreate() {
    if (!character) character = GetComponentInParent<Character>();
}

void DamageExtention::OnStart() {
    if (TitleViewMenuManager::instance && character && character->object != object) {
        object->SetActive(false);
        return;
    }
    if (character && character->actionManager && !activateManually) Init();
}

void DamageExtention::Init() {
    activatedTime = Time::now;
    if (ID.empty()) {
        if (!AddSelfToCharacter()) return;
        if (ID.empty()) ID = object->name;
        isSon = CheckOtherDamageExtention();
    }
    if (!Enabled()) {
        SetEnabled(true);
        currStackCount = 1;
    } else if (maxStackCount >= 2) {
        currStackCount = std::min(currStackCount + 1, maxStackCount);
    } else {
        currStackCount = 1;
    }
}

bool DamageExtention::AddSelfToCharacter() {
    character->AddDamageExtention(this);
    return true;
}

void DamageExtention::AddSelfAgain() {
    const std::vector<Ref<DamageExtention>>& all = character->damageExtention;
    if (std::find(all.begin(), all.end(), Ref<DamageExtention>(this)) == all.end()) character->AddDamageExtention(this);
}

void DamageExtention::RemoveSelfInCharacter() {
    std::erase(character->damageExtention, Ref<DamageExtention>(this));
    character->CalculateShieldBar();
}

void DamageExtention::CopyDataTo(DamageExtention& copy) const {
    copy.character = character;
    copy.isSon = isSon;
    copy.onSuccess = onSuccess;
    copy.maxStackCount = maxStackCount;
}

float DamageExtention::DamageCalulate(const Ref<Character>&, float damage, DamageKind, bool) { return damage; }
float DamageExtention::OnHeal(float amount, bool, bool) { return amount; }

bool DamageExtention::CheckOtherDamageExtention() const {
    return std::any_of(character->damageExtention.begin(), character->damageExtention.end(),
                       [this](const auto& other) { return other && other.Get() != this && other->IsIDMatch(ID); });
}

void DamageExtention::SetUpID(const std::string& id) {
    if (ID.empty()) ID = id;
}

void DamageExtention::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(character, onSuccess, ID, maxStackCount, activateManually, activateEvenEvaded);
}

bool DamageExtentionComparer::operator()(const Ref<DamageExtention>& a, const Ref<DamageExtention>& b) const {
    if (a->GetPriority() != b->GetPriority()) return a->GetPriority() < b->GetPriority();
    return a->activatedTime < b->activatedTime;
}

// --- Who gets the buff of a table ---

void BuffHandOut::Name(Buff& buff, const std::string& prefix, const Ref<Character>& unit) {
    if (buff.buffName.empty()) buff.buffName = prefix + unit->object->name;
}

bool BuffHandOut::IsHeld() const {
    if (!given || group) return given != nullptr;
    if (given->forceStack) return false;
    return std::any_of(receivers.begin(), receivers.end(),
                       [this](const Ref<Character>& receiver) { return receiver && receiver->CheckContainBuff(given); });
}

void BuffHandOut::Give(const BuffScriptableObject& script, const std::shared_ptr<Buff>& buff, const Ref<Character>& unit, float time,
                       bool asGroupBuff) {
    if (time <= 0 && IsHeld()) return;
    buff->ReInitWhenApply(unit);
    given = buff;
    receivers.clear();
    group = nullptr;
    if (asGroupBuff && script.isTeamBuff && unit->group) {
        group = unit->group;
        group->AddGroupBuff(buff, time, nullptr, /*skipRecalculate=*/false);
        if (const Ref<Minion> minion = unit.As<Minion>()) minion->AddedGroupBuffNames.push_back(buff->buffName);
        return;
    }
    receivers = ActionUtility::ReceiversOf(script, unit);
    for (const Ref<Character>& receiver : receivers)
        if (receiver) receiver->SetUpBuff(buff, nullptr, time, buff->forceStack, /*skipBasicRecalculate=*/false);
}

void BuffHandOut::TakeBack() {
    const std::shared_ptr<Buff> buff = std::exchange(given, nullptr);
    if (!buff) return;
    if (group) group->RemoveGroupBuff(buff->buffName, /*clearAll=*/false);
    for (const Ref<Character>& receiver : std::exchange(receivers, {}))
        if (receiver) receiver->RemoveBuff(buff, /*skipVisualRemove=*/false);
}

}  // namespace game
