#include "game/data/tables/UpgradeManager.h"

#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"
#include "game/combat/buffs/Buff.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/MinionScriptData.h"

namespace game {

namespace {

bool IsMinion(const HeroScriptData& data) { return dynamic_cast<const MinionScriptData*>(&data) != nullptr; }

float PlayerPart(int playerLevel) { return static_cast<float>(playerLevel) * UpgradeManager::MINION_UPGRADE_WITH_PLAYER_RATE; }

int NextLevel(int level) { return std::min(level + 1, PlayerSaveDataManager::PLAYER_MAX_LEVEL); }

float WornSum(BuffType type, bool noEquip) { return noEquip ? 0 : PartyManager::instance->heroEquipmentProperties.GetTypeValue(type); }

// The value, and in green what the next level adds.
std::string WithGain(float now, float next, float rate) {
    std::string text = ToText(RoundToInt(now));
    if (!Approximately(rate, 0) && next > now) text += " <color=#00FF00>(+" + ToText(RoundToInt(next - now)) + ")</color>";
    return text;
}

// The value, and what equipment adds or takes.
std::string WithDifference(int base, int difference) {
    if (difference > 0) return Format("{0} <color=#00FFFF>(+{1})</color>", base, difference);
    if (difference < 0) return Format("{0} <color=#FF0000>({1})</color>", base, difference);
    return ToText(base);
}

std::string WithPanelDifference(BuffType type) {
    const float base = PartyManager::instance->TitleViewDisplayCalBase->GetTypeValue(type);
    const float final = PartyManager::instance->TitleViewDisplayCalFinal->GetTypeValue(type);
    return WithDifference(RoundToInt(base), RoundToInt(final - base));
}

}  // namespace

float UpgradeManager::Growth(int level, float rate) {
    const float l = static_cast<float>(level);
    return l * 0.127f + ((l * l * rate) * 0.0187f + 1);
}

float UpgradeManager::CalculateHeroHP(HeroScriptData& heroData, int level, int playerLevel, bool noEquip, bool forDisplay) {
    const float display = forDisplay ? PartyManager::DISPLAY_HP_MULTIPLIER : 1;
    const float base = heroData.Stats.GetTypeValue(BuffType::MaxHP), growth = Growth(level, heroData.HPUpgradeRate);
    if (IsMinion(heroData)) return display * (base * (PlayerPart(playerLevel) + growth)) * MINION_HP_RATE;
    return display * (base * growth + WornSum(BuffType::MaxHP, noEquip));
}

float UpgradeManager::CalculateHeroAttack(HeroScriptData& heroData, int level, int playerLevel, bool noEquip, bool forDisplay) {
    const float display = forDisplay ? PartyManager::DISPLAY_ATK_MULTIPLIER : 1;
    const float base = heroData.Stats.GetTypeValue(BuffType::Attack), growth = Growth(level, heroData.AttackUpgradeRate);
    if (IsMinion(heroData)) return base * (PlayerPart(playerLevel) + growth) * display;
    return display * (base * growth + WornSum(BuffType::Attack, noEquip));
}

float UpgradeManager::CalculateHeroArmour(HeroScriptData& heroData, int level, int playerLevel) {
    const float base = heroData.Stats.GetTypeValue(BuffType::Armour), growth = heroData.ArmourUpgradeRate * static_cast<float>(level);
    if (IsMinion(heroData)) return base * (growth * static_cast<float>(playerLevel) * MINION_UPGRADE_WITH_PLAYER_RATE + 1);
    return base + growth;
}

std::string UpgradeManager::GetHeroHPUpgradeString(HeroScriptData& heroData, int level, int playerLevel) {
    return WithGain(CalculateHeroHP(heroData, level, playerLevel, /*noEquip=*/true, /*forDisplay=*/true),
                    CalculateHeroHP(heroData, NextLevel(level), playerLevel, /*noEquip=*/true, /*forDisplay=*/true),
                    heroData.HPUpgradeRate);
}

std::string UpgradeManager::GetHeroAttackUpgradeString(HeroScriptData& heroData, int level, int playerLevel) {
    return WithGain(CalculateHeroAttack(heroData, level, playerLevel, /*noEquip=*/true, /*forDisplay=*/true),
                    CalculateHeroAttack(heroData, NextLevel(level), playerLevel, /*noEquip=*/true, /*forDisplay=*/true),
                    heroData.AttackUpgradeRate);
}

std::string UpgradeManager::GetHeroHPEquipmentString(HeroScriptData&, int) { return WithPanelDifference(BuffType::MaxHP); }
std::string UpgradeManager::GetHeroAttackEquipmentString(HeroScriptData&, int) { return WithPanelDifference(BuffType::Attack); }

std::string UpgradeManager::GetHeroDefenseUpgradeString(HeroScriptData& heroData, int) {
    return ToText(heroData.Stats.GetTypeValue(BuffType::Defense) * 100, "0.#######");
}

std::string UpgradeManager::GetHeroDefenseDataString(HeroScriptData& heroData, int) {
    const int base = RoundToInt(heroData.Stats.GetTypeValue(BuffType::Defense) * 100);
    if (IsMinion(heroData)) return ToText(base);
    PartyManager& party = *PartyManager::instance;
    const float worn = party.heroEquipmentProperties.GetTypeValue(BuffType::Defense) +
                       party.TitleViewDisplayCalPrimary->GetTypeValue(BuffType::Defense) +
                       party.TitleViewDisplayCalSecondary->GetTypeValue(BuffType::Defense);
    return WithDifference(base, RoundToInt(worn * 100));
}

std::int64_t UpgradeManager::UpgradeCost(const HeroScriptData& data, int heroIndex) {
    const int level = PartyManager::instance->GetUnitLevel(heroIndex, IsMinion(data));
    const double cost = std::pow(10.0, static_cast<int>(data.rare) + 1) * std::pow(2.0, level + 1);
    return cost < 9e18 ? static_cast<std::int64_t>(cost) : std::numeric_limits<std::int64_t>::max();
}

std::int64_t UpgradeManager::HeroLevelUpCost(int heroIndex) {
    return HeroLevelUpCostByLevel(PlayerSaveDataManager::data->h_heroLevels.Get(heroIndex));
}

std::int64_t UpgradeManager::HeroLevelUpCostByLevel(int level) {
    constexpr int LAST_RISE = 129;
    const float l = static_cast<float>(std::min(level, LAST_RISE));
    return static_cast<std::int64_t>((std::pow(1.15f, l) + 20 * l) * 10 + 100);
}

int UpgradeManager::MinionMaxLevel(CharacterRarity rare) {
    return rare <= CharacterRarity::Legendary ? 12 - 2 * static_cast<int>(rare) : 0;
}

int UpgradeManager::UpgradeBaseCards(const HeroScriptData& data, int level) {
    if (level >= MinionMaxLevel(data.rare)) return 0;
    if (data.rare == CharacterRarity::Normal) return 2 * level + 2;
    return data.rare == CharacterRarity::Rare ? level + 1 : 1;
}

float UpgradeManager::MinionReliveTimeCalculate(int id, float additionalTime) {
    struct Wait {
        int base, step;  // seconds, and for each level
    };
    constexpr std::array<Wait, 6> WAITS{{{80, -4}, {100, -7}, {120, -12}, {100, -14}, {160, -12}, {180, -12}}};
    const auto minion = PartyManager::instance->minionDatabase->datas[id];
    if (!minion) return 0;
    const Wait& wait = WAITS.at(static_cast<std::size_t>(minion->rare));
    const int seconds = wait.base + PlayerSaveDataManager::data->p_minionLevels.Get(id) * wait.step;
    return (static_cast<float>(seconds) + additionalTime) * (1 - minion->reliveTimeReducePercentage) * MINION_REVIEVE_RATE;
}

}  // namespace game
