#include "game/control/groups/CharacterGroup.h"

#include "engine/navigation/Agent.h"
#include "engine/physics/Collider.h"
#include "game/NotBuilt.h"
#include "game/actions/core/ActionManager.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/enemies/Boss.h"
#include "game/combat/units/Minion.h"
#include "game/control/enemies/EnemyGenerateManager.h"
#include "game/control/groups/EnemyGroup.h"
#include "game/control/groups/HeroGroup.h"
#include "game/data/abilities/BuffScriptableObject.h"
#include "game/data/tables/LevelDropRateScriptableObject.h"
#include "game/run/flow/QuestManager.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/tools/TestSceneMain.h"

namespace game {

REGISTER(CharacterGroup);
REGISTER(HeroGroup);
REGISTER(EnemyGroup);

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

void CharacterGroup::AddNewMember(const Ref<Character>& character) {
    character->group = this;
    if (character->agent) character->agent->Warp(character->object->Position());
    RecalculateFor(*character);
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

void CharacterGroup::MoveToDirection(const glm::vec3& dir) {
    currMovingDir = dir;
    if (!characters.empty()) object->SetPosition(characters.front()->object->Position() + dir * 2.f);
}

void CharacterGroup::Destroy() {
    for (const Ref<Character>& member : std::vector(characters)) {
        if (!member) continue;
        if (const Ref<Boss> boss = member.As<Boss>(); boss && QuestManager::instance) {
            QuestManager::instance->ClearBossCursors(boss, true);
            QuestManager::instance->isBossState = false;
        }
        if (!member->isDying) member->Destroy();
    }
}

void CharacterGroup::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(actionRange, FollowerPrefab);
}

// --- The party ---

namespace {

// Those who hold a minion's passive while it is there.
std::vector<Ref<Character>> Receivers(const BuffScriptableObject& script, const std::vector<Ref<Character>>& party,
                                      const Ref<Character>& minion) {
    std::vector<Ref<Character>> chosen;
    for (const Ref<Character>& member : party) {
        const bool takes = script.isTeamBuffExcludeSelf ? member != minion
                           : script.toHeroBuff          ? member == party.front()
                           : script.toMinionBuff        ? bool(member.As<Minion>())
                                                        : member == minion;
        if (member && takes) chosen.push_back(member);
    }
    return chosen;
}

}  // namespace

void HeroGroup::AddNewMember(const Ref<Character>& character) {
    CharacterGroup::AddNewMember(character);
    characters.push_back(character);
    if (characters.size() == 1) {
        character->isLeader = true;
        character->followingPoint = Object::Create("FollowPoint", object);
        return;
    }
    character->followingPoint = Object::Create("FollowPoint");
    character->followingPoint->SetPosition(character->object->Position());
    for (const PassiveRef& passive : passiveSkills) character->ApplyPassiveSkillEffect(passive, true);
    const Ref<Minion> minion = character.As<Minion>();
    if (!minion) return;
    for (const MinionPassive& passive : minion->minionPassives) {
        const std::shared_ptr<BuffScriptableObject>& script = passive.skillBuff;
        if (script->isTeamBuff) {
            MinionAddGroupBuff(script, 0, nullptr);
            continue;
        }
        for (const Ref<Character>& member : Receivers(*script, characters, character))
            member->SetUpBuff(script->buff, nullptr, 0, script->buff->forceStack, false);
    }
}

void HeroGroup::RemoveMember(const Ref<Character>& character) {
    const std::vector<Ref<Character>> before = characters;
    const Ref<Minion> minion = character.As<Minion>();
    if (minion)
        for (const MinionPassive& passive : minion->minionPassives) {
            const std::shared_ptr<BuffScriptableObject>& script = passive.skillBuff;
            if (script->isTeamBuff) MinionRemoveGroupBuff(script);
            else
                for (const Ref<Character>& member : Receivers(*script, before, character)) member->RemoveBuff(script->buff, false);
        }
    CharacterGroup::RemoveMember(character);
    if (character->followingPoint) engine::Destroy(character->followingPoint);
    if (minion) {
        for (const std::string& name : std::exchange(minion->AddedGroupBuffNames, {})) RemoveGroupBuff(name, true);
        return;
    }
    if (TestSceneMain::instance) return;
    if (GameManager::instance) GameManager::instance->GameOver(2);
    RemoveAllGroupBuff();
}

void HeroGroup::MoveAllMemeber() {
    static const bool said = (NotBuilt("HeroGroup::MoveAllMemeber"), true);  // once, not in every frame
    static_cast<void>(said);
}

void HeroGroup::SetUpDropRate(const std::shared_ptr<LevelDropRateScriptableObject>& data) {
    extraDropRate = 1;
    const auto add = [this](const char* key, float rate) {
        if (!dropRateDict.contains(key)) dropRateDict[key] = rate;
    };
    if (data && data->dropRate_Coin > 0) add(ReferenceAssets::AddCoinItemKey, data->dropRate_Coin);
    add(ReferenceAssets::PotionItemKey, 0.003f);
    add(ReferenceAssets::SPPotionItemKey, 0.0015f);
}

// --- A single enemy ---

void EnemyGroup::BasicUpdate() { UpdateMembers(); }

void EnemyGroup::AddNewMember(const Ref<Character>& character) {
    CharacterGroup::AddNewMember(character);
    character->isLeader = true;
    characters.push_back(character);
}

void EnemyGroup::RemoveMember(const Ref<Character>& character) {
    CharacterGroup::RemoveMember(character);
    if (characters.empty()) Destroy();
}

void EnemyGroup::Destroy() {
    CharacterGroup::Destroy();
    if (EnemyGenerateManager::instance) std::erase(EnemyGenerateManager::instance->enemyGroups, Ref<EnemyGroup>(this));
    engine::Destroy(object);
}

}  // namespace game
