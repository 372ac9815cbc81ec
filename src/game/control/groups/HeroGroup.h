#pragma once

#include "game/control/groups/CharacterGroup.h"

namespace game {

class BuffScriptableObject;
class LevelDropRateScriptableObject;

// The player's party: the leading hero first, then those that follow, each towards a point of its own.
class HeroGroup : public CharacterGroup {
public:
    float restingRange = 0;   // metres; its `Sight` around a hero at rest, who has nobody to strike, if that is more
    float extraDropRate = 1;  // grows with every kill that drops nothing
    bool endsRun = true;      // with its leading hero

    float groupInGameExpBuff = 1;
    float groupReviveBuff = 1;
    OrderedMap<std::string, float> dropRateDict;  // chance by item key

    void Init() override;
    void AddNewMember(const Ref<Character>& character) override;
    void RemoveMember(const Ref<Character>& character) override;  // see `endsRun`
    void MoveToDirection(const glm::vec3& dir) override;
    void MoveAllMemeber() override;
    float Sight() const override;
    glm::vec3 NewLocalPosition(const Ref<Character>& character) const;  // of its following point, from the group
    void GameEndMovingAll(const glm::vec3& position);                   // the followers gather there
    void ResetFollowingPoints();                                        // puts the followers into their places at once
    void MinionAddGroupBuff(const std::shared_ptr<BuffScriptableObject>& script, float time, const Ref<CharactorAction>& from);
    void MinionRemoveGroupBuff(const std::shared_ptr<BuffScriptableObject>& script);
    void AddDropRate(const std::shared_ptr<BuffScriptableObject>& script);
    void ReduceDropRate(const std::shared_ptr<BuffScriptableObject>& script);
    static bool IsCommonDropItem(const std::string& itemKey);
    void SetUpDropRate(const std::shared_ptr<LevelDropRateScriptableObject>& data);
    void HealAll();
    void ApplyEffectAll(const Ref<Object>& effect);  // one from the pool under each member
    void Describe(Fields& f) override;

private:
    static constexpr std::size_t LARGE_PARTY = 6;  // members from which it spreads wider

    double lastDeed = 0;  // game time at which the hero last walked or had somebody to strike

    Ref<Object> MakeFollowingPoint(const Ref<Character>& follower);
    void UpdateFollowingPoint(const Ref<Character>& member);
    void MoveMember(const Ref<Character>& member, const Character& leader);
    bool GroupMoveIgnoreCase(Character& member) const;
    bool MoveTowardsBossSlowDownDetermine(const Character& member) const;
    void CharacterAutoBackToFollowingPoint(const Ref<Character>& follower, float speed);
    void CharacterForceMoving(const Ref<Character>& member, float speed);
    void FetchIfCutOff(const Ref<Character>& follower, const glm::vec3& place) const;
};

}  // namespace game
