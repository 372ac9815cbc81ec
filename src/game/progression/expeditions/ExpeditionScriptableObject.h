#pragma once

#include <memory>
#include <span>
#include <vector>

#include "game/data/tables/MinionScriptData.h"

namespace game {

class LevelDropRateScriptableObject;
struct Expedition;

// So many members must have this tag.
struct ExpeditionRequirement {
    MinionScriptData::Tag Tag = MinionScriptData::Tag::Male;
    int Amount = 1;

    bool IsCarriedBy(int minionID) const;  // false for an empty slot and an unknown minion
    int CountAmong(std::span<const int> minions) const;

    void Describe(Fields& f);
};

// A row of the expedition table.
class ExpeditionScriptableObject : public Asset {
public:
    using Requirements = std::vector<ExpeditionRequirement>;

    int ID = 0;
    int Priority = 0;                  // lower ones are drawn earlier in the day
    std::vector<int> UnlockedAtLevel;  // acts from 0, ascending: it opens at the first, and pays more from each of the others
    float Probability = 1;             // that a draw which hits it keeps it
    int StaminaNeeded = 0;
    float RequireHour = 1;
    int Rarity = 0;  // for the designers only
    Requirements RequireTag, BonusTag;

    // Of what an hour pays; 0: none of it.
    float CoinMultiplier = 0;
    float EnhancementStoneMultiplier = 0;
    float GemMultiplier = 0;
    float RubyMultiplier = 0;
    float AmethystMultiplier = 0;

    std::shared_ptr<LevelDropRateScriptableObject> MinionReward;  // may be none
    float MinionDropBonus = 0;                                    // rolls, before the bonus tags add to them
    std::shared_ptr<LevelDropRateScriptableObject> EquipmentReward;
    float EquipmentDropBonus = 0;

    std::shared_ptr<Expedition> CreateNewExpedition() const;
    bool IsUnlocked() const;
    int Level() const;  // of its rewards, by the player's act
    int PlayerExp() const;
    float Seconds() const { return RequireHour * 3600; }

    // How many of the required tags, or else of the bonus tags, these minions meet.
    int CheckFulFill(std::span<const int> minions, bool checkRequire) const;
    // Up to four minions who are neither in the party nor on the board: the weakest that meet the most.
    std::vector<int> AutoFillMinion() const;
    // The first of those who carry the most tags, where a searched one outweighs the others; -1: nobody carries any.
    static int GetHighestScoreMinion(const Requirements& searchingTags, const std::vector<int>& minions,
                                     const Requirements& subSearchingTags = {});

    void Describe(Fields& f);
};

}  // namespace game
