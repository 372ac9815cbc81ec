#include "game/progression/expeditions/ExpeditionScriptableObject.h"

#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/LevelDropRateScriptableObject.h"
#include "game/progression/expeditions/Expedition.h"
#include "game/progression/expeditions/ExpeditionDatabase.h"

namespace game {

bool ExpeditionRequirement::IsCarriedBy(int minionID) const {
    const auto& minions = PartyManager::instance->minionDatabase->datas;
    return minions.Has(minionID) && std::ranges::count(minions[minionID]->Tags, Tag) > 0;
}

int ExpeditionRequirement::CountAmong(std::span<const int> minions) const {
    return static_cast<int>(std::ranges::count_if(minions, [this](int id) { return IsCarriedBy(id); }));
}

void ExpeditionRequirement::Describe(Fields& f) { FIELDS(Tag, Amount); }

std::shared_ptr<Expedition> ExpeditionScriptableObject::CreateNewExpedition() const {
    auto expedition = std::make_shared<Expedition>();
    expedition->ExpeditionID = ID;
    return expedition;
}

bool ExpeditionScriptableObject::IsUnlocked() const { return UnlockedAtLevel.at(0) <= PlayerSaveData::LevelToAct(Save().normal_level); }

int ExpeditionScriptableObject::Level() const {
    const auto later = std::ranges::upper_bound(UnlockedAtLevel, PlayerSaveData::LevelToAct(Save().normal_level));
    return later == UnlockedAtLevel.begin() ? UnlockedAtLevel.at(0) : *std::prev(later);
}

int ExpeditionScriptableObject::PlayerExp() const {
    return static_cast<int>(std::ceil(RequireHour * static_cast<float>(ExpeditionDatabase::ExpPerStamina.at(Level()))));
}

int ExpeditionScriptableObject::CheckFulFill(std::span<const int> minions, bool checkRequire) const {
    const auto isMet = [minions](const ExpeditionRequirement& wanted) { return wanted.CountAmong(minions) >= wanted.Amount; };
    return static_cast<int>(std::ranges::count_if(checkRequire ? RequireTag : BonusTag, isMet));
}

// --- The automatic choice ---

// The weakest come first.
static std::vector<int> IdleMinions() {
    const auto& rows = PartyManager::instance->minionDatabase->datas;
    std::vector<int> idle;
    for (const auto& [id, level] : Save().p_minionLevels)
        if (ExpeditionDatabase::MayBeSent(id) && !ExpeditionDatabase::IsMinionInUse(id)) idle.push_back(id);
    std::ranges::sort(idle, {}, [&](int id) { return std::tuple(rows[id]->rare, Save().p_minionLevels.at(id), id); });
    return idle;
}

static void TickOff(ExpeditionScriptableObject::Requirements& open, int minionID) {
    for (ExpeditionRequirement& wanted : open) wanted.Amount -= wanted.IsCarriedBy(minionID);
    std::erase_if(open, [](const ExpeditionRequirement& wanted) { return wanted.Amount <= 0; });
}

std::vector<int> ExpeditionScriptableObject::AutoFillMinion() const {
    std::vector<int> candidates = IdleMinions(), team;
    Requirements need = RequireTag, bonus = BonusTag;
    const auto take = [&](int id) {
        if (id < 0 || team.size() == Expedition::MINION_COUNT) return false;
        team.push_back(id);
        std::erase(candidates, id);
        TickOff(need, id);
        TickOff(bonus, id);
        return true;
    };
    while (!need.empty() && take(GetHighestScoreMinion(need, candidates, bonus))) {
    }
    while (!bonus.empty() && take(GetHighestScoreMinion(bonus, candidates))) {
    }
    while (!candidates.empty() && take(candidates.front())) {
    }
    return team;
}

int ExpeditionScriptableObject::GetHighestScoreMinion(const Requirements& searchingTags, const std::vector<int>& minions,
                                                      const Requirements& subSearchingTags) {
    constexpr int SEARCHED_WEIGHT = 10;
    int best = -1, bestScore = 0;
    for (const int id : minions) {
        int score = 0;
        for (const ExpeditionRequirement& wanted : searchingTags) score += SEARCHED_WEIGHT * wanted.IsCarriedBy(id);
        for (const ExpeditionRequirement& wanted : subSearchingTags) score += wanted.IsCarriedBy(id);
        if (score <= bestScore) continue;
        best = id;
        bestScore = score;
    }
    return best;
}

void ExpeditionScriptableObject::Describe(Fields& f) {
    FIELDS(ID, Priority, UnlockedAtLevel, Probability, StaminaNeeded, RequireHour, Rarity, RequireTag, BonusTag);
    FIELDS(CoinMultiplier, EnhancementStoneMultiplier, GemMultiplier, RubyMultiplier, AmethystMultiplier);
    FIELDS(MinionReward, MinionDropBonus, EquipmentReward, EquipmentDropBonus);
}

}  // namespace game
