#include "game/title/map/MainDifficulty.h"

#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/LevelInfoData.h"
#include "game/progression/missions/Mission.h"
#include "game/run/levels/GameMode.h"
#include "game/run/levels/MapLevelSetting.h"

namespace game {

static constexpr std::array<MainDifficulty, 4> DIFFICULTIES{{
    {GameMode::NormalLevel, &PlayerSaveData::normal_level, Mission::MissionType::ClearStage, 1},
    {GameMode::NightmareLevel, &PlayerSaveData::nightmare_level, Mission::MissionType::ClearNightmare, 2},
    {GameMode::HellLevel, &PlayerSaveData::hell_level, Mission::MissionType::ClearHell, 2},
    {GameMode::WorldEndLevel, &PlayerSaveData::worldend_level, Mission::MissionType::ClearWorldEnd, 3},
}};

const MainDifficulty* MainDifficulty::Displayed() {
    const int index = MapLevelSetting::instance->displayingModeIndex;
    return index >= NORMAL && index <= WORLD_END ? &DIFFICULTIES[index] : nullptr;
}

const MainDifficulty* MainDifficulty::Of(GameMode mode) {
    const auto found = std::ranges::find(DIFFICULTIES, mode, &MainDifficulty::mode);
    return found != DIFFICULTIES.end() ? &*found : nullptr;
}

int MainDifficulty::Number() const { return static_cast<int>(this - DIFFICULTIES.data()); }

int& MainDifficulty::Reached() const { return Save().*reachedLevel; }

int LastOpenAct(int difficulty) {
    const auto& acts = MapLevelSetting::instance->levelInfos;
    const auto without =
        std::ranges::find_if(acts, [difficulty](const auto& act) { return static_cast<int>(act->MainActMaxLevel) < difficulty; });
    return std::max(static_cast<int>(without - acts.begin()) - 1, 0);
}

int ActEnd(int act) {
    const LevelInfoData& data = *MapLevelSetting::instance->levelInfos.at(act);
    return data.levelBase + data.levelCount;
}

}  // namespace game
