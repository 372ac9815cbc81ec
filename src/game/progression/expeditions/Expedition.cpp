/*
 * Works out an expedition's time, speed-up price, tag checks and rewards. StartExpedition fixes
 * the end as a moment in seconds, and the state questions all follow from GetRemainSecond and
 * Started, so nothing has to tick. GetReward scales the plain amounts of GetCurrencyReward by
 * bonus and chance, then adds rolled drops.
 */
#include "game/progression/expeditions/Expedition.h"

#include <limits>

#include "engine/text/DateTime.h"
#include "engine/text/Numbers.h"
#include "game/cloud/database/BestKnownTime.h"
#include "game/data/party/PartyManager.h"
#include "game/data/rewards/BundleContent.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/LevelDropRateScriptableObject.h"
#include "game/progression/expeditions/ExpeditionDatabase.h"
#include "game/progression/expeditions/ExpeditionScriptableObject.h"
#include "game/shell/device/NotificationManager.h"

namespace game {

std::shared_ptr<ExpeditionScriptableObject> Expedition::Definition() const {
    return PartyManager::instance->expeditionDatabase->m_data[ExpeditionID];
}

bool Expedition::Holds(int minionID) const { return std::ranges::count(AssignedMinions, minionID) > 0; }

// --- Time ---

void Expedition::StartExpedition() {
    EndTime = BestKnownTime().AddSeconds(Definition()->Seconds()).Milliseconds() / 1000;
    Started = true;
    SaveEntryChanged(Save().ex_expeditions, ExpeditionID);
    NotificationManager::instance->SetNotification(NotificationManager::NotificationType::ExpeditionFinish);
}

int Expedition::GetRemainSecond() const {
    // Without a clock the wait is endless, so nothing counts as completed or claimable, not even
    // an entry whose EndTime is 0.
    if (!FirebaseUtility::IsClockSet()) return std::numeric_limits<int>::max();
    if (EndTime <= 0) return 0;
    const std::int64_t left = EndTime - FirebaseUtility::GetDateTime().Milliseconds() / 1000;
    // Clamped in 64 bits before the cast, so a far EndTime can't wrap into a negative int.
    return static_cast<int>(std::clamp<std::int64_t>(left, 0, std::numeric_limits<int>::max()));
}

// A gem for each minute that is begun.
int Expedition::FastDonePrice(int secondsLeft) {
    // 90 seconds give 90 / 1800 * 30 = 1.5 and cost 2. The floor of 0.01 gives 0.3, so even 0
    // seconds cost 1.
    return static_cast<int>(std::ceil(std::max(static_cast<float>(secondsLeft) / 1800, 0.01f) * 30));
}

// --- Members ---

bool Expedition::IsFullfilledTags(const std::vector<ExpeditionRequirement>& requirement, std::vector<int>& fullfilledCounts) const {
    fullfilledCounts.clear();
    bool isMet = true;
    for (const ExpeditionRequirement& wanted : requirement) {
        fullfilledCounts.push_back(wanted.CountAmong(AssignedMinions));
        // No early exit: the caller gets a count for each requirement, also after one has failed.
        isMet &= fullfilledCounts.back() >= wanted.Amount;
    }
    return isMet;
}

// --- Rewards ---

Expedition::Rewards Expedition::GetCurrencyReward(const ExpeditionScriptableObject& data, int expedLevel) {
    using Type = BundleContent::ContentType;
    Rewards rewards;
    const auto add = [&](Type type, float multiplier, const auto& perHour) {
        if (multiplier <= 0) return;
        const int amount = RoundToInt(multiplier * static_cast<float>(perHour.at(expedLevel)) * data.RequireHour);
        rewards.push_back(std::make_shared<BundleContent>(type, amount));
    };
    add(Type::Coin, data.CoinMultiplier, ExpeditionDatabase::CoinPerStamina);
    add(Type::EnhancementStone, data.EnhancementStoneMultiplier, ExpeditionDatabase::StonePerStamina);
    add(Type::Gem, data.GemMultiplier, ExpeditionDatabase::GemPerStamina);
    add(Type::Ruby, data.RubyMultiplier, ExpeditionDatabase::RubyPerStamina);
    add(Type::Amethyst, data.AmethystMultiplier, ExpeditionDatabase::AmethystPerStamina);
    return rewards;
}

// The whole part of `rolls` is sure, its fraction is the chance of one more.
static void RollDrops(const std::shared_ptr<LevelDropRateScriptableObject>& table, float rolls, Expedition::Rewards& rewards) {
    if (!table) return;
    // With 2.4 rolls two are sure and a third counts in 40% of cases; 0 or less gives none. A roll
    // whose drop is null is used up all the same.
    for (; rolls > 0; rolls -= 1) {
        const std::shared_ptr<BundleContent> drop = table->ExpeditionReward();
        if (rolls < 1 && rolls < Random::Value()) return;
        if (drop) rewards.push_back(drop);
    }
}

Expedition::Rewards Expedition::GetReward(int expedLevel) const {
    constexpr float FULL_BONUS = 0.3f, MOST_LUCK = 0.5f, ROLLS_FOR_BONUS = 1.3333334f;
    const std::shared_ptr<ExpeditionScriptableObject> data = Definition();
    const auto met = static_cast<float>(data->CheckFulFill(AssignedMinions, /*checkRequire=*/false));
    // 2 of 4 bonus tags met give 0.15. Without tags there is nothing to divide by, and luck gives
    // up to 0.5.
    const float bonus =
        data->BonusTag.empty() ? Random::Range(0.f, MOST_LUCK) : met / static_cast<float>(data->BonusTag.size()) * FULL_BONUS;

    Rewards rewards = GetCurrencyReward(*data, expedLevel);
    // The entries were made anew just above, so they can be scaled in place. 100 with a bonus of
    // 0.15 ends between 92 and 132, and 1 is the least.
    for (const std::shared_ptr<BundleContent>& reward : rewards)
        reward->firstValue = std::max(RoundToInt(Random::Range(0.8f, 1.15f) * ((bonus + 1) * static_cast<float>(reward->firstValue))), 1);
    // A full tag bonus of 0.3 adds 0.4 of a roll to the definition's own drop bonus.
    RollDrops(data->MinionReward, bonus * ROLLS_FOR_BONUS + data->MinionDropBonus, rewards);
    RollDrops(data->EquipmentReward, bonus * ROLLS_FOR_BONUS + data->EquipmentDropBonus, rewards);
    return rewards;
}

void Expedition::Describe(Fields& f) { FIELDS(ExpeditionID, EndTime, AssignedMinions, Started); }

}  // namespace game
