#pragma once

#include "game/control/groups/CharacterGroup.h"

namespace game {

class LevelDropRateScriptableObject;

// The player's party: the leading hero first, then those that follow.
class HeroGroup : public CharacterGroup {
public:
    float extraDropRate = 1;  // grows with every kill that drops nothing

    void AddNewMember(const Ref<Character>& character) override;
    void RemoveMember(const Ref<Character>& character) override;  // the leading hero's ends the run
    void MoveAllMemeber() override;
    void ResetFollowingPoints();
    void GameEndMovingAll(const glm::vec3& position);
    void SetUpDropRate(const std::shared_ptr<LevelDropRateScriptableObject>& data);
};

}  // namespace game
