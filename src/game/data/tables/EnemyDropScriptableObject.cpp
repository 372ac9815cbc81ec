#include "game/data/tables/EnemyDropScriptableObject.h"

#include "game/data/tables/LevelInfoData.h"
#include "game/run/flow/RunState.h"
#include "game/run/levels/LevelManager.h"
#include "game/run/levels/MapLevelSetting.h"

namespace game {

namespace {

int CurrentDifficulty() {
    if (const std::optional<ApplyLevel> tier = LevelManager::DifficultyTier()) return static_cast<int>(*tier);
    switch (RunState::Mode()) {
        case GameMode::DailyLevel:
        case GameMode::DescendedLevel:
        case GameMode::BuiltLevel: return MapLevelSetting::instance->selectedLevelIndex;
        default: return 0;
    }
}

}  // namespace

std::optional<LootData> EnemyDropScriptableObject::RandomDropLoot() const {
    if (datas.empty()) return std::nullopt;
    const auto difficulty = static_cast<std::size_t>(std::max(CurrentDifficulty(), 0));
    float value = Random::Value();
    for (const EnemyDrop& drop : datas[difficulty < datas.size() ? difficulty : 0].enemyDrops) {
        if (value < drop.dropPercentage) return drop.lootData;
        value -= drop.dropPercentage;
    }
    return std::nullopt;
}

void EnemyDrop::Describe(Fields& f) { FIELDS(lootData, dropPercentage); }

void EnemyDropWithDifficulties::Describe(Fields& f) { FIELDS(enemyDrops); }

void EnemyDropScriptableObject::Describe(Fields& f) { FIELDS(datas); }

}  // namespace game
