#include <gtest/gtest.h>

#include "game/Managers.h"
#include "game/MapStage.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/LevelInfoData.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/run/maps/MapData.h"
#include "game/run/maps/MapManager.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shell/scenes/SceneController.h"

using namespace game;

namespace {

using Words = std::vector<std::string>;
using Kind = SceneController::eScene;

class Scenes : public testing::Test {
protected:
    Managers managers;
    Ref<SceneController> scenes = SceneController::instance;
    Ref<GameManager> game = GameManager::instance;
    Ref<PlayerSaveDataManager> saves = PlayerSaveDataManager::instance;
    Ref<MapLevelSetting> levels = MapLevelSetting::instance;

    void SetUp() override {
        PlayerSaveDataManager::data = std::make_shared<PlayerSaveData>();
        for (Kind kind : {Kind::TitleView, Kind::InGame, Kind::Loading, Kind::StartGame}) {
            const std::string name = SceneController::GetSceneName(kind);
            Scene::Define(name, [name](Scene&) { Object::Create("in " + name); });
        }
        scenes->Init();
    }
    void Change(Kind kind, bool showLoading) {
        scenes->ChangeMainScene(kind, showLoading);
        World::RunUntil([this] { return !scenes->IsChangingScene(); }, 5);
    }
};

TEST_F(Scenes, LeaveWithAllThatBelongsToThem) {
    Change(Kind::StartGame, false);
    Change(Kind::TitleView, false);  // on top of the start screen
    EXPECT_EQ(Scene::LoadedNames(), (Words{"StartLoadingScene", "TitleView_PlayerIconVersion"}));
    const Ref<Object> made = Object::Create("made in the title");
    scenes->AddBackAction(nullptr, [] {});
    Change(Kind::InGame, true);
    EXPECT_EQ(Scene::LoadedNames(), (Words{"StartLoadingScene", "LoadingScreen", "InGameScene"}));
    EXPECT_FALSE(made);
    EXPECT_TRUE(scenes->backActions.empty());
    EXPECT_EQ(scenes->loadedSceneNames, Words{"InGameScene"});
}

TEST_F(Scenes, OneChangeAtATimeButTheWayBackToTheStartIsNeverLost) {
    scenes->ChangeMainScene(Kind::InGame, true);
    scenes->ChangeMainScene(Kind::TitleView, true);  // refused
    scenes->ChangeMainScene(Kind::StartGame, true);  // logged out by another device
    World::Run(1);
    EXPECT_EQ(Scene::LoadedNames(), (Words{"LoadingScreen", "StartLoadingScene"}));
}

TEST_F(Scenes, TheTitleRemembersWhatWasPlayed) {
    levels->levelInfos.clear();
    for (int act = 0; act < 5; ++act) {
        auto info = std::make_shared<LevelInfoData>();
        info->MainActMaxLevel = act < 3 ? ApplyLevel::WorldEnd : ApplyLevel::Normal;
        info->levelBase = act * 10;
        info->levelCount = 10;
        levels->levelInfos.push_back(info);
    }
    const struct {
        GameMode mode;
        int difficulty, landmark, seen;
        int seenAfter;
        GameMode modeAfter;
        int landmarkAfter, hero;
    } cases[] = {
        {GameMode::NormalLevel, 0, 1, 1, 2, GameMode::NormalLevel, 1, -1},  // the next act is seen
        {GameMode::NormalLevel, 0, 1, 3, 3, GameMode::NormalLevel, 1, -1},
        {GameMode::NormalLevel, 0, 4, 4, 4, GameMode::NormalLevel, 4, -1},        // there is no next one
        {GameMode::HellLevel, 2, 2, 2, 2, GameMode::HellLevel, 2, -1},            // nor at this difficulty
        {GameMode::DescendedLevel, 1, 0, 0, 0, GameMode::NightmareLevel, 2, -1},  // back to what the map shows
        {GameMode::TrialMode, 1, 0, 0, 0, GameMode::NightmareLevel, 0, 7},        // the hero's page opens once
    };
    for (const auto& entry : cases) {
        SCOPED_TRACE(std::string(NameOf(entry.mode)) + " " + std::to_string(entry.landmark));
        PlayerSaveDataManager::data->nightmare_level = 25;
        PlayerSaveDataManager::data->latestSeenLevel = entry.seen;
        saves->currGameMode = entry.mode;
        levels->displayingModeIndex = entry.difficulty;
        levels->landmarkIndex = entry.landmark;
        levels->selectedLevelIndex = 7;
        Change(Kind::TitleView, true);
        EXPECT_EQ(PlayerSaveDataManager::data->latestSeenLevel, entry.seenAfter);
        EXPECT_EQ(saves->currGameMode, entry.modeAfter);
        EXPECT_EQ(levels->landmarkIndex, entry.landmarkAfter);
        EXPECT_EQ(scenes->autoSelectHeroView, entry.hero);
    }
}

TEST_F(Scenes, OneMapGivesWayToTheNext) {
    ExpectLog("no content NoSuchMap");
    MakeMapStage();
    const Ref<MapManager> maps = MapManager::instance;
    const auto names = [&] {
        Words found;
        for (const Ref<Object>& child : maps->object->Children())
            if (child->GetComponent<MapData>()) found.push_back(child->name);
        return found;
    };
    scenes->LoadGameLevelMap("Meadow_1");
    World::Run(0.1);
    EXPECT_EQ(names(), Words{"Meadow_1(Clone)"});
    scenes->LoadGameLevelMap("NoSuchMap");  // the old one stays
    scenes->LoadGameLevelMap("Meadow_2");
    World::Run(0.3);
    EXPECT_EQ(names(), Words{"Meadow_1(Clone)"});
    World::Run(0.3);
    EXPECT_EQ(names(), Words{"Meadow_2(Clone)"});
}

TEST_F(Scenes, WhatWasMeantForOneDoesNotComeInTheNext) {
    Change(Kind::InGame, true);
    MakeMapStage();
    scenes->LoadGameLevelMap("Meadow_1");
    World::Run(0.1);
    scenes->LoadGameLevelMap("Meadow_2");
    scenes->AddQueueAction({[] { ADD_FAILURE() << "the queued pop-up opened"; }});
    Change(Kind::InGame, true);
    const Ref<MapManager> nextMaps = Object::Create("maps")->AddComponent<MapManager>();
    scenes->BackActionStackRemove(scenes->AddBackAction(nullptr, [] {}));
    World::Run(1);
    EXPECT_FALSE(nextMaps->GetComponentInChildren<MapData>());
}

// --- The run's state ---

using State = GameManager::GameState;

TEST_F(Scenes, ARunEndsOnce) {
    game->WinGame();
    EXPECT_EQ(game->currGameState, State::Menu);
    game->currGameState = State::Playing;
    game->GameOver(0);
    EXPECT_EQ(game->currGameState, State::GameOver);
    game->WinGame();
    EXPECT_EQ(game->currGameState, State::GameOver);
}

TEST_F(Scenes, LeadsBackFromALostRun) {
    const struct {
        int tutorialPhase;
        State state;
        const char* scene;
    } cases[] = {
        {0, State::GameLoad, "InGameScene"},  // the first run is played until it is won
        {1, State::Menu, "TitleView_PlayerIconVersion"},
    };
    for (const auto& entry : cases) {
        PlayerSaveDataManager::data->t_tutorialPhase = entry.tutorialPhase;
        NewPlayerPrefs::SetString("RestartData", "{}");
        game->currGameState = State::GameOver;
        game->BackToTitle(false);
        EXPECT_EQ(game->currTips, 0);
        EXPECT_TRUE(NewPlayerPrefs::HasKey("RestartData"));
        EXPECT_TRUE(World::RunUntil([&] { return Scene::Loaded(entry.scene); }, 5));
        EXPECT_EQ(game->currGameState, entry.state);
        World::Run(0.1);
    }
}

}  // namespace
