#pragma once

#include <cstdint>
#include <string>

#include "game/data/tables/HeroScriptData.h"

namespace game {

// How heroes and minions grow, and what that costs. Levels count from 0.
class UpgradeManager {
public:
    static constexpr float UPGRADE_RATE = 0.2f;
    static constexpr float MINION_UPGRADE_WITH_PLAYER_RATE = 0.55f;  // weight of the player's level
    static constexpr float MINION_HP_RATE = 1.5f;
    static constexpr float MINION_REVIEVE_RATE = 0.5f;

    // How a base value grows with the level.
    static float Growth(int level, float rate);

    // `noEquip`: without what the leader wears; `forDisplay`: as the player reads it.
    static float CalculateHeroHP(HeroScriptData& heroData, int level, int playerLevel, bool noEquip, bool forDisplay);
    static float CalculateHeroAttack(HeroScriptData& heroData, int level, int playerLevel, bool noEquip, bool forDisplay);
    static float CalculateHeroArmour(HeroScriptData& heroData, int level, int playerLevel);

    // Rich texts: the value, and what the next level or the equipment adds.
    static std::string GetHeroHPUpgradeString(HeroScriptData& heroData, int level, int playerLevel);
    static std::string GetHeroAttackUpgradeString(HeroScriptData& heroData, int level, int playerLevel);
    static std::string GetHeroHPEquipmentString(HeroScriptData& heroData, int level);
    static std::string GetHeroAttackEquipmentString(HeroScriptData& heroData, int level);
    static std::string GetHeroDefenseUpgradeString(HeroScriptData& heroData, int level);
    static std::string GetHeroDefenseDataString(HeroScriptData& heroData, int level);

    static std::int64_t UpgradeCost(const HeroScriptData& data, int heroIndex);
    static std::int64_t HeroLevelUpCost(int heroIndex);  // coins, for an owned hero
    static std::int64_t HeroLevelUpCostByLevel(int level);
    static int MinionMaxLevel(CharacterRarity rare);
    static int UpgradeBaseCards(const HeroScriptData& data, int level);
    static float MinionReliveTimeCalculate(int id, float additionalTime);  // seconds
};

}  // namespace game
