#pragma once

#include "game/control/groups/CharacterGroup.h"

namespace game {

class LevelDropRateScriptableObject;

// The player's party: the leading hero first, then those that follow, each towards a point of its own.
class HeroGroup : public CharacterGroup {
public:
    float extraDropRate = 1;  // grows with every kill that drops nothing

    void AddNewMember(const Ref<Character>& character) override;
    void RemoveMember(const Ref<Character>& character) override;  // the leading hero's ends the run
    void MoveToDirection(const glm::vec3& dir) override;
    void MoveAllMemeber() override;
    void ResetFollowingPoints();  // puts the followers into their places at once
    void SetUpDropRate(const std::shared_ptr<LevelDropRateScriptableObject>& data);
    void HealAll();
    void ApplyEffectAll(const Ref<Object>& effect);  // one from the pool under each member

private:
    Ref<Object> MakeFollowingPoint(const Ref<Character>& follower);
    void UpdateFollowingPoint(const Ref<Character>& member);
    void MoveMember(const Ref<Character>& member, const Character& leader);
    bool GroupMoveIgnoreCase(Character& member) const;
    bool MoveTowardsBossSlowDownDetermine(const Character& member) const;
    void CharacterAutoBackToFollowingPoint(const Ref<Character>& follower, float speed);
    void CharacterForceMoving(const Ref<Character>& member, float speed);
};

}  // namespace game
