#include "game/data/tables/LevelDropRateScriptableObject.h"

#include "game/combat/enemies/Enemy.h"
#include "game/data/equipment/Equipment.h"
#include "game/data/party/PartyManager.h"
#include "game/data/rewards/BundleContent.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/run/flow/QuestManager.h"

namespace game {

namespace {

constexpr int MOST_CARDS = 12;  // in a run; then only bosses drop more
constexpr int BOSS_AMOUNT = 3;

// The entry whose share `value` falls into; none when the shares end before.
const SingleDropData* Pick(const std::vector<SingleDropData>& entries, float value) {
    for (const SingleDropData& entry : entries) {
        if (value < entry.dropRate) return &entry;
        value -= entry.dropRate;
    }
    return nullptr;
}

}  // namespace

std::optional<LootData> LevelDropRateScriptableObject::EquipmentLoot() const {
    const SingleDropData* entry = Pick(dropData_Equipment, Random::Value());
    if (!entry) return std::nullopt;
    const bool isRare = Random::Value() <= RareEquipPercentage;
    ++QuestManager::instance->droppedEqCount;
    return LootData{LootData::Type::Equipment, entry->ID, static_cast<int>(isRare ? Equipment::Rare::Rare : Equipment::Rare::Normal)};
}

std::optional<LootData> LevelDropRateScriptableObject::RandomDropLoot(float rand, int amountIndex, bool levelFixedDrop) {
    const int droppedCards = QuestManager::instance->droppedCardCount;
    const float droppedEquipment = static_cast<float>(QuestManager::instance->droppedEqCount);
    if (amountIndex != BOSS_AMOUNT && droppedCards >= MOST_CARDS) return std::nullopt;

    const float equipment = std::max(dropRate_Equipment - 0.005f * droppedEquipment, 0.f);  // each item makes the next one rarer
    bool minionPicked = false, stonePicked = false;
    if (levelFixedDrop) {
        const float total = dropRate_EnhancementStone + (equipment > 0 ? dropRate_Equipment + dropRate_Minion : dropRate_Minion);
        const float share = equipment > 0 ? equipment / total : 0;
        const float value = Random::Value();
        if (value < share) return EquipmentLoot();
        minionPicked = value - share < dropRate_Minion / total;
        stonePicked = !minionPicked;
    }
    if (equipment > rand) return EquipmentLoot();
    if (minionPicked || rand - equipment < dropRate_Minion) {
        const SingleDropData* entry = Pick(dropData_Minion, Random::Value());
        return entry ? std::optional(LootData{LootData::Type::Minion, entry->ID, 0}) : std::nullopt;
    }
    if (dropRate_EnhancementStone > 0 &&
        (stonePicked || rand - equipment - (dropRate_Minion + 0.007f * droppedEquipment) < dropRate_EnhancementStone))
        return LootData{LootData::Type::Stone, Enemy::DropStoneAmount(amountIndex), 0};
    return std::nullopt;
}

std::shared_ptr<BundleContent> LevelDropRateScriptableObject::ExpeditionReward() const {
    using Type = BundleContent::ContentType;
    const float kind = Random::Value(), value = Random::Value();
    const bool isMinion = kind < dropRate_Minion / (dropRate_Equipment + dropRate_Minion);
    const SingleDropData* entry = Pick(isMinion ? dropData_Minion : dropData_Equipment, value);
    if (!entry) return nullptr;
    if (isMinion) return std::make_shared<BundleContent>(Type::Minion, entry->ID);
    return std::make_shared<BundleContent>(Type::Equipment, entry->ID, Random::Value() <= RareEquipPercentage ? 1 : 0);
}

std::vector<SingleDropDataWithType> LevelDropRateScriptableObject::GetDropMinionAndEquipmentList() const {
    std::vector<SingleDropDataWithType> list;
    if (dropRate_Minion > 0)
        for (const SingleDropData& entry : dropData_Minion) list.push_back({entry, LootData::Type::Minion});
    if (dropRate_Equipment > 0)
        for (const SingleDropData& entry : dropData_Equipment) list.push_back({entry, LootData::Type::Equipment});
    std::ranges::stable_sort(list, std::greater(), [](const SingleDropDataWithType& entry) { return entry.data.showPriority; });
    return list;
}

BundleContent SingleDropDataWithType::ToReward() const {
    return LootData{type, data.ID, static_cast<int>(Equipment::Rare::Rare)}.ToReward();
}

void SingleDropData::Describe(Fields& f) { FIELDS(ID, dropRate, isShowInCell, showPriority); }

void LevelDropRateScriptableObject::Describe(Fields& f) {
    FIELDS(dropRate_Minion, dropData_Minion, dropRate_Equipment, dropData_Equipment, HideStoneAndMoneyLootCard, dropRate_EnhancementStone,
           dropRate_Coin, coinAmountMultiplier, expAmountMultiplier, RareEquipPercentage);
}

}  // namespace game
