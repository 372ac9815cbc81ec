#include "game/data/tables/SpecialLevelInfoData.h"

#include "game/data/tables/LevelInfoData.h"
#include "game/shop/purchases/IAPManager.h"
#include "game/shop/purchases/PeriodPass.h"

namespace game {

int SpecialLevelInfoData::GetPlayCountPerDay() const {
    if (PlayCountPerDay == 0) return 0;
    int count = PlayCountPerDay;
    if (!IAPManager::instance->passes) return count;
    for (const auto& [key, pass] : *IAPManager::instance->passes)
        if (pass && pass->isActivated) count += pass->DailyDungeonCountBonus;
    return count;
}

void SpecialLevelInfoData::Describe(Fields& f) {
    FIELDS(LevelKey, PlayCountPerDay, RefreshCountPerDay, LevelMode, BannerImageKey, DefaultLockedDifficulties, datas);
}

std::shared_ptr<DescendedLevel> DescendedLevel::MakeFor(const Value& written) {
    if (written.Find("bossLoopLevels")) return std::make_shared<BossLoopLevel>();
    return std::make_shared<DescendedLevel>();
}

void DescendedLevel::Describe(Fields& f) {
    FIELDS(StartDate, EndDate, LevelInfoKey, ClearedKey, CellKey, WinGameTitleIndex, DescendedLevelIndex);
}

void BossLoopLevel::Describe(Fields& f) {
    DescendedLevel::Describe(f);
    FIELDS(bossLoopLevels);
}

}  // namespace game
