#include <gtest/gtest.h>

#include "../Play.h"
#include "engine/views/Views.h"
#include "engine/views/input/Input.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/events/leaderboards/RankingEventManager.h"
#include "game/events/minigame/MiniGameComboPanel.h"
#include "game/events/minigame/MiniGameManager.h"
#include "game/events/minigame/ScrollablePages.h"
#include "game/events/minigame/lanes/MiniGameEnemy.h"
#include "game/events/minigame/lanes/MiniGameEnemyManager.h"
#include "game/shell/scenes/PoolingManager.h"

using namespace game;

namespace {

using State = MiniGameManager::MiniGameState;

const std::string HAT = R"({"eq_skinSetting": {"1": [0, 7, 0, 0, 0, 0, 0, 0, 0, 7]}})";

struct MiniGame : testing::Test {
    MiniGame() {
        Play("set clock 2026-03-04T12:00:00; prepare saves/MidGame.json; prepare " + HAT + "; call parts/ToTitle.txt; home");
        Play("press SpiderMiniGameEventButton");
        Play("until MiniGameManager 10; until-gone LoadingOverlay 10; run 0.5");
        game = MiniGameManager::instance;
        lanes = MiniGameEnemyManager::instance;
    }

    void Begin(int difficulty = 0) {
        for (int page = 0; page < difficulty; ++page) Play("press HarderButton");
        Play("press MiniGamePlayButton; run 5.1");
        ASSERT_EQ(game->currGameState, State::Playing);
    }
    bool IsFrontRight() const { return lanes->Front()->queue == MiniGameEnemy::RIGHT; }
    void Tap(bool right) { Play(std::string("key ") + (right ? "Right" : "Left") + "; run 0.12"); }
    void Strike() { Tap(IsFrontRight()); }
    void Miss() { Tap(!IsFrontRight()); }
    void PlayWell() { Tap(IsFrontRight() != lanes->Front()->isDragon); }
    void PlayWellUntil(const std::function<bool()>& done) {
        for (int taps = 0; taps < 400 && !done(); ++taps) PlayWell();
        ASSERT_TRUE(done());
    }

    Ref<MiniGameManager> game;
    Ref<MiniGameEnemyManager> lanes;
};

TEST_F(MiniGame, TheHeroWearsWhatThePlayerGaveHim) { EXPECT_TRUE(Object::FindAnywhere("Worn_WayfarersCap(Clone)")); }

TEST_F(MiniGame, AFingerStrikesInTheNextFrameWhileTheOtherIsStillDown) {
    Begin();
    Input::TellPointerDown(0, {800, 300});
    World::Frame();
    EXPECT_EQ(game->currScore, 10);
    World::Frame();
    Input::TellPointerDown(1, {IsFrontRight() ? 900 : 200, 600});
    World::Frame();
    EXPECT_EQ(game->currScore, 20);
}

TEST_F(MiniGame, ACombosStagesRaiseThePointsUntilAMistake) {
    game->FeverIncreaseRate = 0;  // a fever would come first
    Begin();
    const std::map<int, int> pointsFrom{{1, 10}, {11, 11}, {25, 12}, {50, 13}};
    for (int kill = 1; kill <= 51; ++kill) {
        const int before = game->currScore;
        Strike();
        ASSERT_EQ(game->currScore - before, std::prev(pointsFrom.upper_bound(kill))->second) << kill;
    }
    EXPECT_NEAR(game->currMovingSpeed, 2.01f, 0.001f);
    const int before = game->currScore;
    Miss();
    EXPECT_EQ(game->currHP, 4);
    EXPECT_EQ(game->currMovingSpeed, game->InitMovingSpeed);
    Strike();
    EXPECT_EQ(game->currScore - before, 10);
}

TEST_F(MiniGame, ShellsTakeThreeBlowsAndDragonsAreToBeSpared) {
    Begin(2);
    PlayWellUntil([this] { return lanes->Front()->HP == 3; });
    const Ref<MiniGameEnemy> shelled = lanes->Front();
    Strike();
    EXPECT_FALSE(shelled->ProtectShell->ActiveSelf());
    Strike();
    EXPECT_EQ(lanes->Front(), shelled);
    Strike();
    EXPECT_NE(lanes->Front(), shelled);

    PlayWellUntil([this] { return lanes->Front()->isDragon; });
    const Ref<MiniGameEnemy> spared = lanes->Front();
    const int score = game->currScore, combo = game->ComboObject->combo;
    Miss();
    EXPECT_EQ(std::tuple(game->currHP, game->currScore, game->ComboObject->combo), std::tuple(5, score, combo));
    Play("run 2.8");
    EXPECT_EQ(spared->object->Parent(), PoolingManager::instance->hideContainer) << "he has reached the exit";

    PlayWellUntil([this] { return lanes->Front()->isDragon; });
    game->currScore = 30;
    Strike();
    EXPECT_EQ(std::tuple(game->currHP, game->currScore, game->ComboObject->combo), std::tuple(5, 0, 0));
}

TEST_F(MiniGame, EachDifficultyDrawsFromItsOwnKinds) {
    using Lanes = MiniGameEnemyManager;
    for (const auto& [difficulty, chance, dragons, kind] : {std::tuple{0, 1.f, true, Lanes::SPIDER},
                                                            {1, 0.7f, true, Lanes::SPIDER},
                                                            {1, 0.71f, true, Lanes::SHELLED},
                                                            {2, 0.65f, true, Lanes::SHELLED},
                                                            {2, 0.95f, true, Lanes::DRAGON},
                                                            {2, 0.65f, false, Lanes::SPIDER},
                                                            {2, 0.95f, false, Lanes::SHELLED}}) {
        lanes->difficulty = difficulty;
        EXPECT_EQ(lanes->KindFor(chance, dragons), kind) << difficulty << " " << chance;
    }
}

TEST_F(MiniGame, AFeverStopsTheClockAndEveryTapKillsButNoDragon) {
    game->InitTime = 90;
    Begin(2);
    PlayWellUntil([this] { return game->isFever; });
    EXPECT_EQ(game->ComboObject->combo, 40);
    const float time = game->currTime, speed = game->currMovingSpeed;
    const double start = Time::now;
    for (int frame = 0; frame < 500 && game->isFever; ++frame) {
        game->LeftTapped();
        World::Frame();
    }
    EXPECT_NEAR(Time::now - start, 0.9 + 5 + 1.8, 0.2);
    EXPECT_NEAR(game->currTime, time, 0.03f);
    EXPECT_EQ(game->currMovingSpeed, speed);
    EXPECT_EQ(game->currHP, 5);
    EXPECT_GT(game->ComboObject->combo, 240);
    EXPECT_EQ(std::set(lanes->currEnemies.begin(), lanes->currEnemies.end()).size(), 5u);
    Play("run 1");
    EXPECT_LT(game->currTime, time - 0.9f);
}

TEST_F(MiniGame, TheLastHeartEndsItAndTheNextGameBeginsAfresh) {
    Begin(1);
    game->currScore = 17;
    for (int heart = 0; heart < 5; ++heart) Miss();
    Play("run 1; expect GameEndCurrScoreText 17; expect DifficultyMultiplierText 1.50; expect GameEndCalculatedScoreText 26");
    Play("until HighScoreObject 1; press PlayAgainButton; run 3.1");
    EXPECT_EQ(std::tuple(game->currGameState, game->currHP, game->currScore), std::tuple(State::Playing, 5, 0));
    Play("expect TimeCount 30; until PlayAgainButton 31; run 1; until-gone HighScoreObject 0.1");
    Play("press EndBackButton; run 1.5; expect BestRecordText 26");
}

TEST_F(MiniGame, APauseRefusesKeysAndLeavesNothingStopped) {
    Begin();
    Play("app pause; app resume; key Back; run 0.3; key Back");
    const float time = game->currTime;
    Strike();
    Play("set offline true; app blur; app focus; run 1; key Back; run 1; set offline false; press NoInternetRetryButton; run 1");
    EXPECT_EQ(std::tuple(game->currScore, game->currTime), std::tuple(0, time));
    Play("until Haptic/off 0; press ResumeButton; run 0.3");
    game->currFeverRate = 0.99f;
    Strike();
    Play("run 2; press MiniGamePauseButton; press GiveUpButton 1; run 1.5");
    EXPECT_EQ(lanes->object->ChildCount(), 0);
    Begin();
    EXPECT_FALSE(game->isFever);
    Play("press MiniGamePauseButton; press HomeButton 1; press LeaveButton 1; until TitleViewMenuManager 20");
    EXPECT_EQ(Time::scale, 1);
}

TEST_F(MiniGame, WaitsForWhoIsInAnotherWindowAsItBegins) {
    Play("press MiniGamePlayButton; app blur; run 9; app focus; expect TimeCount 30; press ResumeButton; run 2; expect TimeCount 28");
}

TEST_F(MiniGame, TheEventsEndTakesAwayPlayAndThenTheScene) {
    RankingEvent& event = *RankingEventManager::currLoadedEvent;
    event.EndDate = DateTime::UtcNow().AddSeconds(2);
    event.ViewResultEndDate = event.EndDate.AddSeconds(5);
    Play("until EventEndObject 3");
    const double ahead = std::exchange(FirebaseUtility::serverAdditionSecond, FirebaseUtility::NOT_SYNCHRONISED);
    Play("run 0.1; until-gone MiniGamePlayButton 0");  // offline, too
    FirebaseUtility::serverAdditionSecond = ahead;
    Play("press MiniGameRankingButton; until TitleViewMenuManager 20");
}

TEST_F(MiniGame, TheEventsEndLeadsOutOfAPausedFever) {
    Begin();
    game->currFeverRate = 0.99f;
    Strike();
    Play("run 2; key Back; press HomeButton 1; set clock 2026-07-01T00:00:00; until TitleViewMenuManager 20; run 3; home");
    EXPECT_EQ(Time::scale, 1);
}

TEST_F(MiniGame, ADragTurnsOnePageAtMostAndGoesRoundTheEnds) {
    ScrollView& view = *game->DifficultyObject->scrollRect;
    for (const auto& [by, page] : {std::pair{-300, 0}, {-1100, 1}, {-400, 2}, {-400, 0}, {400, 2}}) {
        Play("drag scrollRect " + std::to_string(by) + " 0 0.3; run 1");
        EXPECT_EQ(game->DifficultyObject->GetCurrentPage(), page) << by;
        EXPECT_NEAR(view.NormalizedPosition().x, 0.5f * static_cast<float>(page), 0.001f);
    }
    Play("drag scrollRect 450 0 0.3; run 1");
    view.Wheel({0, -3});
    Play("run 1");
    EXPECT_EQ(game->DifficultyObject->GetCurrentPage(), 1);
    EXPECT_NEAR(view.NormalizedPosition().x, 0.5f, 0.001f);
}

}  // namespace
