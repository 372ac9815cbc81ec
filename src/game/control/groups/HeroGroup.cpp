// Who joins and leaves the party. How it walks is told in HeroGroupMovement.cpp.
#include "game/control/groups/HeroGroup.h"

#include "game/actions/core/ActionUtility.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/units/Minion.h"
#include "game/data/abilities/BuffScriptableObject.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/LevelDropRateScriptableObject.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shell/scenes/PoolingManager.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

REGISTER(HeroGroup);

namespace {

// Those who hold a minion's passive while it is there.
std::vector<Ref<Character>> Holders(const BuffScriptableObject& script, const Ref<Character>& minion) {
    return script.buff ? ActionUtility::ReceiversOf(script, minion) : std::vector<Ref<Character>>{};
}

void GivePassive(const BuffScriptableObject& script, Character& member) {
    member.SetUpBuff(script.buff, nullptr, 0, script.buff->forceStack, /*skipBasicRecalculate=*/false);
}

void GivePassives(HeroGroup& party, const Ref<Minion>& minion) {
    for (const MinionPassive& passive : minion->minionPassives) {
        const std::shared_ptr<BuffScriptableObject>& script = passive.skillBuff;
        if (!script) continue;
        if (script->isTeamBuff) party.MinionAddGroupBuff(script, 0, nullptr);
        else
            for (const Ref<Character>& member : Holders(*script, minion)) GivePassive(*script, *member);
    }
}

// What the others have given to all, before this one came.
void TakePassivesOfOthers(const HeroGroup& party, const Ref<Character>& newcomer) {
    for (const Ref<Character>& member : party.characters) {
        const Ref<Minion> minion = member ? member.As<Minion>() : nullptr;
        if (!minion || member == newcomer) continue;
        for (const MinionPassive& passive : minion->minionPassives) {
            const std::shared_ptr<BuffScriptableObject>& script = passive.skillBuff;
            if (script && !script->isTeamBuff && std::ranges::count(Holders(*script, minion), newcomer) > 0)
                GivePassive(*script, *newcomer);
        }
    }
}

void TakePassivesBack(HeroGroup& party, const Ref<Minion>& minion) {
    for (const MinionPassive& passive : minion->minionPassives) {
        const std::shared_ptr<BuffScriptableObject>& script = passive.skillBuff;
        if (!script) continue;
        if (script->isTeamBuff) {
            party.MinionRemoveGroupBuff(script);
            continue;
        }
        for (const Ref<Character>& member : Holders(*script, minion)) member->RemoveBuff(script->buff, /*skipVisualRemove=*/false);
    }
    for (const std::string& name : std::exchange(minion->AddedGroupBuffNames, {})) party.RemoveGroupBuff(name, /*clearAll=*/true);
}

}  // namespace

void HeroGroup::Init() {
    CharacterGroup::Init();
    dropRateDict.clear();
    groupInGameExpBuff = groupReviveBuff = 1;  // those who gave them join again
}

void HeroGroup::AddNewMember(const Ref<Character>& character) {
    Log::Info("AddNewMember: " + character->object->name);
    CharacterGroup::AddNewMember(character);
    characters.push_back(character);
    if (characters.size() == 1) {
        character->isLeader = true;
        character->followingPoint = Object::Create("FollowPoint", object);
        return;
    }
    Log::Info("Add New Memeber :" + character->object->name + " to " + object->name);
    character->followingPoint = MakeFollowingPoint(character);
    for (const PassiveRef& passive : passiveSkills) character->ApplyPassiveSkillEffect(passive, /*isAdd=*/true);
    TakePassivesOfOthers(*this, character);
    if (const Ref<Minion> minion = character.As<Minion>()) GivePassives(*this, minion);
}

glm::vec3 HeroGroup::NewLocalPosition(const Ref<Character>& character) const {
    constexpr float NEAR = 1.8f, FAR = 2.7f;  // metres
    if (characters.empty()) return glm::vec3(0);
    const auto around = [](float degrees, float radius) { return RotationOf({0, degrees, 0}) * glm::vec3(0, 0, radius); };
    if (PlayerSaveDataManager::data) {
        const auto& slots = PlayerSaveDataManager::data->p_usingMinion;
        const auto slot = std::find(slots.begin(), slots.end(), character->ID);
        if (slot != slots.end()) return around(120 * static_cast<float>(slot - slots.begin()), NEAR);
    }
    return around(Random::Range(-180.f, 180.f), characters.size() < LARGE_PARTY ? NEAR : FAR);
}

// It stands apart from the group, so that it trails behind when the party walks.
Ref<Object> HeroGroup::MakeFollowingPoint(const Ref<Character>& follower) {
    const Ref<Object> point = FollowerPrefab ? Instantiate(FollowerPrefab) : Object::Create("FollowPoint");
    point->SetPosition(object->TransformPoint(NewLocalPosition(follower)));
    return point;
}

void HeroGroup::RemoveMember(const Ref<Character>& character) {
    constexpr float GAME_OVER_DELAY = 2;  // seconds
    const Ref<Minion> minion = character.As<Minion>();
    if (minion) TakePassivesBack(*this, minion);
    CharacterGroup::RemoveMember(character);
    if (minion || !endsRun) return;
    GameManager::instance->GameOver(GAME_OVER_DELAY);
    RemoveAllGroupBuff();
}

// --- Minions' team buffs, and drops ---

void HeroGroup::MinionAddGroupBuff(const std::shared_ptr<BuffScriptableObject>& script, float time, const Ref<CharactorAction>& from) {
    AddDropRate(script);
    groupInGameExpBuff += std::max(script->inGameExpBonusRate, 0.f);
    groupReviveBuff -= std::max(script->ReviveSpeedRate, 0.f);
    if (script->buff) AddGroupBuff(script->buff, time, from, /*skipRecalculate=*/false);
}

void HeroGroup::MinionRemoveGroupBuff(const std::shared_ptr<BuffScriptableObject>& script) {
    ReduceDropRate(script);
    groupInGameExpBuff -= std::max(script->inGameExpBonusRate, 0.f);
    groupReviveBuff += std::max(script->ReviveSpeedRate, 0.f);
    if (script->buff) RemoveGroupBuff(script->buff);
}

bool HeroGroup::IsCommonDropItem(const std::string& itemKey) {
    return itemKey == ReferenceAssets::AddCoinItemKey || itemKey == ReferenceAssets::PotionItemKey ||
           itemKey == ReferenceAssets::SPPotionItemKey;
}

void HeroGroup::AddDropRate(const std::shared_ptr<BuffScriptableObject>& script) {
    const std::string& key = script->dropItemKey;
    if (script->dropItemRate <= 0 || key.empty()) return;
    if (!IsCommonDropItem(key)) dropRateDict[key] += script->dropItemRate;
    else if (dropRateDict.contains(key)) dropRateDict[key] *= 1 + script->dropItemRate;
}

void HeroGroup::ReduceDropRate(const std::shared_ptr<BuffScriptableObject>& script) {
    const std::string& key = script->dropItemKey;
    if (script->dropItemRate <= 0 || !dropRateDict.contains(key)) return;
    if (IsCommonDropItem(key)) dropRateDict[key] /= 1 + script->dropItemRate;
    else dropRateDict[key] -= script->dropItemRate;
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

void HeroGroup::HealAll() {
    for (const Ref<Character>& member : std::vector(characters))
        if (member)
            member->Heal(member->Final(BuffType::MaxHP), /*byPotion=*/false, /*displayText=*/true, /*healLink=*/true,
                         /*triggerOnHealAction=*/true);
}

void HeroGroup::ApplyEffectAll(const Ref<Object>& effect) {
    for (const Ref<Character>& member : characters)
        if (member) PoolingManager::instance->GetGameObject(effect, member->object)->SetActive(true);
}

void HeroGroup::Describe(Fields& f) {
    CharacterGroup::Describe(f);
    FIELDS(restingRange);
}

}  // namespace game
