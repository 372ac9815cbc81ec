/*
 * Describes special levels and works out how often one may be played each day. The daily count is
 * the configured number plus the bonuses of activated passes. MakeFor picks the class of a
 * descended level from its written data, before any fields are read.
 */
#include "game/data/SpecialLevelInfoData.h"

#include "game/data/LevelInfoData.h"
#include "game/shop/IAPManager.h"
#include "game/shop/PeriodPass.h"

namespace game {

int SpecialLevelInfoData::GetPlayCountPerDay() const {
    // A configured 0 stays 0, so passes add nothing to a level without daily plays.
    if (PlayCountPerDay == 0) return 0;
    int count = PlayCountPerDay;
    if (!IAPManager::instance || !IAPManager::instance->passes) return count;
    for (const auto& [key, pass] : *IAPManager::instance->passes)
        if (pass && pass->isActivated) count += pass->DailyDungeonCountBonus;
    return count;
}

void SpecialLevelInfoData::Describe(Fields& f) {
    f("LevelKey", LevelKey);
    f("PlayCountPerDay", PlayCountPerDay);
    f("RefreshCountPerDay", RefreshCountPerDay);
    f("LevelMode", LevelMode);
    f("BannerImageKey", BannerImageKey);
    f("DefaultLockedDifficulties", DefaultLockedDifficulties);
    f("datas", datas);
}

std::shared_ptr<DescendedLevel> DescendedLevel::MakeFor(const Value& written) {
    // The key alone decides, whatever its value, since only BossLoopLevel describes it.
    if (written.Find("bossLoopLevels")) return std::make_shared<BossLoopLevel>();
    return std::make_shared<DescendedLevel>();
}

void DescendedLevel::Describe(Fields& f) {
    f("StartDate", StartDate);
    f("EndDate", EndDate);
    f("LevelInfoKey", LevelInfoKey);
    f("CellKey", CellKey);
    f("WinGameTitleIndex", WinGameTitleIndex);
    f("DescendedLevelIndex", DescendedLevelIndex);
}

void BossLoopLevel::Describe(Fields& f) {
    // The inherited fields come first, under the same names as in a plain descended level.
    DescendedLevel::Describe(f);
    f("bossLoopLevels", bossLoopLevels);
}

} // namespace game
