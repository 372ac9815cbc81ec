// Commands for those who make maps.
#include <stdexcept>

#include "engine/content/Content.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/pictures/PictureFile.h"
#include "engine/records/EnumNames.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/run/mapkit/MapPlan.h"
#include "game/run/mapkit/Scenery.h"
#include "game/shell/scenes/GameManager.h"
#include "player/script/Script.h"

namespace script {

using namespace game;

namespace {

int WeekdayOf(const std::string& dungeon) {
    const auto& week = MapLevelSetting::instance->dailyQuestInfos;
    const auto day = std::ranges::find(week, dungeon, &SpecialLevelInfoData::LevelKey);
    if (day == week.end()) throw std::runtime_error("there is no daily dungeon " + dungeon);
    return static_cast<int>(day - week.begin());
}

// As the title's button would, but whether the level is open or not.
void StartLevel(Words& words) {
    const int number = static_cast<int>(words.Number("the number"));
    const std::optional<GameMode> mode = words.Empty() ? GameMode::NormalLevel : ValueNamed<GameMode>(words.Next("the mode"));
    if (!mode) throw std::runtime_error("there is no such mode");
    MapLevelSetting& levels = *MapLevelSetting::instance;
    if (!words.Empty()) {
        const std::string dungeon = words.Next("the dungeon");
        if (*mode == GameMode::DailyLevel)
            NewPlayerPrefs::SetInt("startGameWeekday", PlayerSaveDataManager::instance->startGameWeekday = WeekdayOf(dungeon));
        else NewPlayerPrefs::SetString("selectedDescendedLevelKey", levels.selectedDungeonLevelKey = dungeon);
    }
    if (!levels.LevelData(*mode, number - 1)) throw std::runtime_error("there is no such level");
    levels.selectedLevelIndex = number - 1;
    if (IsMainMode(*mode)) {
        levels.landmarkIndex = number - 1;
        levels.displayingModeIndex = static_cast<int>(std::ranges::find(MAIN_MODES, *mode) - MAIN_MODES.begin());
    }
    PlayerSaveDataManager::instance->currGameMode = *mode;
    NewPlayerPrefs::SetInt("CurrGameMode", static_cast<int>(*mode));
    GameManager::instance->StartGame();
}

// No frame runs while the map stands there, so all of its waves show.
void Survey(Words& words) {
    constexpr float TILT = 58, MARGIN = 7, PIXELS_A_METRE = 17;
    if (HasStarted()) throw std::runtime_error("a survey is taken before the game starts");
    const std::string key = words.Next("the map"), file = words.Next("the file");
    const Ref<Object> original = Content::GetTemplate(key);
    const Ref<Scenery> scenery = original ? original->GetComponentInChildren<Scenery>() : nullptr;
    if (!scenery) throw std::runtime_error(key + " is no map with a plan");
    const glm::vec2 size = glm::vec2(MapPlan(scenery->plan, *scenery->landscape).Size()) * MapPlan::CELL;
    const glm::vec2 seen = glm::vec2(size.x, size.y * std::sin(glm::radians(TILT))) + MARGIN;

    const Ref<Object> map = Instantiate(original), eye = Object::Create("Survey");
    eye->SetEulerAngles({TILT, 0, 0});
    eye->SetPosition(glm::vec3(size.x, 0, size.y) / 2.f - eye->Forward() * (size.y / 2));
    const Ref<Camera> camera = eye->AddComponent<Camera>();
    camera->orthographic = true;
    camera->orthographicSize = seen.y / 2;
    const glm::ivec2 pixels(seen * PIXELS_A_METRE);
    PictureFile::Save(Screen::Capture(pixels.x, pixels.y), file);
    DestroyAtOnce(map);
    DestroyAtOnce(eye);
}

const Command mapCommands[] = {{"level", &StartLevel}, {"survey", &Survey, Command::Needs::Nothing}};

}  // namespace

}  // namespace script
