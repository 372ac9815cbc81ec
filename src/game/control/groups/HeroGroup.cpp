// Who joins and leaves the party. How it walks is told in HeroGroupMovement.cpp.
#include "game/control/groups/HeroGroup.h"

#include "game/combat/buffs/Buff.h"
#include "game/combat/units/Minion.h"
#include "game/data/abilities/BuffScriptableObject.h"
#include "game/data/tables/LevelDropRateScriptableObject.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shell/scenes/PoolingManager.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/tools/bench/TestSceneMain.h"

namespace game {

REGISTER(HeroGroup);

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
        if (member && takes && script.buff) chosen.push_back(member);
    }
    return chosen;
}

void GivePassives(HeroGroup& party, const Ref<Minion>& minion) {
    for (const MinionPassive& passive : minion->minionPassives) {
        const std::shared_ptr<BuffScriptableObject>& script = passive.skillBuff;
        if (!script) continue;
        if (script->isTeamBuff) {
            party.MinionAddGroupBuff(script, 0, nullptr);
            continue;
        }
        for (const Ref<Character>& member : Receivers(*script, party.characters, minion))
            member->SetUpBuff(script->buff, nullptr, 0, script->buff->forceStack, /*skipBasicRecalculate=*/false);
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
        for (const Ref<Character>& member : Receivers(*script, party.characters, minion))
            member->RemoveBuff(script->buff, /*skipVisualRemove=*/false);
    }
    for (const std::string& name : std::exchange(minion->AddedGroupBuffNames, {})) party.RemoveGroupBuff(name, /*clearAll=*/true);
}

}  // namespace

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
    if (const Ref<Minion> minion = character.As<Minion>()) GivePassives(*this, minion);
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
    if (character->followingPoint) engine::Destroy(character->followingPoint);
    if (minion || TestSceneMain::instance) return;
    GameManager::instance->GameOver(GAME_OVER_DELAY);
    RemoveAllGroupBuff();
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

}  // namespace game
