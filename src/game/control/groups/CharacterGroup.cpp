#include "game/control/groups/CharacterGroup.h"

#include "engine/motion/Animator.h"
#include "engine/navigation/Agent.h"
#include "engine/physics/Collider.h"
#include "game/actions/core/ActionManager.h"
#include "game/combat/enemies/Boss.h"
#include "game/run/flow/QuestManager.h"

namespace game {

REGISTER(CharacterGroup);

void CharacterGroup::OnCreate() {
    const Ref<SphereCollider> sphere = GetComponent<SphereCollider>();
    if (sphere && actionRange == 0) actionRange = sphere->Radius();
    Init();
}

void CharacterGroup::UpdateMembers() {
    for (const Ref<Character>& member : std::vector(characters))
        if (member) World::Try(member->object, [&] { member->CharacterUpdate(); });
}

void CharacterGroup::BasicUpdate() {
    if (characters.empty()) return;
    UpdateMembers();
    MoveAllMemeber();
    CheckBuffTimers();
    CheckPeriodicEffects();
}

// --- Members ---

Ref<Character> CharacterGroup::Leader() const { return characters.empty() ? nullptr : characters.front(); }

std::vector<Ref<Character>> CharacterGroup::Followers() const {
    std::vector<Ref<Character>> followers;
    for (std::size_t i = 1; i < characters.size(); ++i)
        if (characters[i]) followers.push_back(characters[i]);
    return followers;
}

void CharacterGroup::AddNewMember(const Ref<Character>& character) {
    character->group = this;
    const std::optional<glm::vec3> ground = Navigation::NearestPoint(character->object->Position(), 1);
    if (character->agent && ground) character->agent->Warp(*ground);
    RecalculateFor(*character);
    for (const std::vector<BuffRef>* list : {&buffs, &buffsMultipliers, &independentBuffs})
        for (const BuffRef& buff : *list) character->CheckBuffVisualEffect(buff, /*isAdd=*/true, /*subVisualEffect=*/false);
}

void CharacterGroup::RemoveMember(const Ref<Character>& character) {
    std::erase(characters, character);
    ForgetLeaderStatusOf(character);
    character->group = nullptr;
    if (!character->isDying) RecalculateFor(*character);
}

// The group's buffs are part of a member's stats, and of nobody else's.
void CharacterGroup::RecalculateFor(Character& character) {
    if (!buffsMultipliers.empty()) character.BuffMultipliersCalculate();
    for (const PropertyContainer* sheet : {&buffProperties, &buffIndependentProperties})
        for (const auto& property : std::vector(sheet->properties)) character.ReCalculateBuff(property->buffType);
}

void CharacterGroup::Destroy() {
    for (const Ref<Character>& member : std::vector(characters)) {
        if (!member) continue;
        if (const Ref<Boss> boss = member.As<Boss>(); boss && QuestManager::instance) {
            QuestManager::instance->ClearBossCursors(boss, /*instantHide=*/true);
            QuestManager::instance->isBossState = false;
        }
        if (!member->isDying) member->Destroy();
    }
}

// --- Moving ---

void CharacterGroup::MoveToDirection(const glm::vec3& dir) { PlaceAheadOfLeader(dir, 2); }

void CharacterGroup::PlaceAheadOfLeader(const glm::vec3& dir, float metres) {
    currMovingDir = dir;
    if (const Ref<Character> leader = Leader()) object->SetPosition(leader->object->Position() + dir * metres);
}

void CharacterGroup::TeleportIfPathBroken(const Ref<Character>& character, const glm::vec3& position) {
    const Ref<Agent> agent = character->agent;
    if (!agent || !agent->OnMesh() || agent->PathTo(position).Complete()) return;
    agent->Warp(position);
    agent->SetDestination(position);
    character->actionManager->UpdateCurrentTarget(/*forcePanda=*/true);
}

void CharacterGroup::Pause(bool isPause) {
    for (const Ref<Character>& member : characters) {
        if (!member) continue;
        member->TryToSetAgent(!isPause, /*activeTrigger=*/false);
        if (member->charAnim) member->charAnim->speed = isPause ? 0 : 1;
    }
}

void CharacterGroup::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(actionRange, FollowerPrefab);
}

}  // namespace game
