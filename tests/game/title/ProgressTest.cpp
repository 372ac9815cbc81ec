// What the title makes of a run's progress: rewards, the next act, new difficulties, and the lessons on the way.
#include "engine/motion/ClipPlayer.h"
#include "engine/views/painting/Box.h"
#include "game/Title.h"
#include "game/data/party/PartyManager.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/title/map/MainDifficulty.h"
#include "game/title/map/TitleViewLevelProgressBar.h"
#include "game/title/menu/TitleViewMenuManager.h"
#include "player/script/life/Hand.h"

using namespace game;

namespace {

// As the game comes back from a run on that difficulty, which was not the player's first visit of the day.
void ReturnFromRun(int difficulty, int reached, int cleared) {
    TitleViewMenuManager::instance->SetUpNightmareMode(difficulty);
    ASSERT_EQ(MapLevelSetting::instance->displayingModeIndex, difficulty);
    MainDifficulty::Displayed()->Reached() = reached;
    MapLevelSetting::instance->landmarkIndex = MapLevelSetting::instance->GetLevelFromInt(reached).x;
    Save().notRedeemLevel = cleared;
    SceneController::instance->ChangeMainScene(SceneController::eScene::TitleView, /*showLoading=*/true);
    Play("until-gone TitleViewMenuManager 5; until TitleViewMenuManager 5");
}

struct Clear {
    const char* name;
    int reached, cleared;
    const char* shows;
};
void PrintTo(const Clear& clear, std::ostream* out) { *out << clear.name; }

struct ActRewards : testing::TestWithParam<Clear> {};

TEST_P(ActRewards, AreHandedOutAndLeadOn) {
    ToMidGameTitle();
    Play("mark");
    ReturnFromRun(MainDifficulty::NORMAL, GetParam().reached, GetParam().cleared);
    script::Hand::GoHome();
    EXPECT_EQ(Save().normal_level, GetParam().cleared);
    Play("save notRedeemLevel -1");
    Play(GetParam().shows);
    ExpectNothingHeld();
}
INSTANTIATE_TEST_SUITE_P(Title, ActRewards,
                         testing::Values(Clear{"HalfWay", 17, 20, "kept iap_gem; expect LevelTitleText \"Act 3\""},
                                         Clear{"Hero", 3, 8, "press SpecialTab; press CoinCellar 2; home"},
                                         Clear{"Minion", 8, 16, "gained p_minionCards/4 1; expect LevelTitleText \"Act 3\""},
                                         Clear{"Gems", 20, 26, "gained iap_gem 150; expect LevelTitleText \"Act 4\""},
                                         Clear{"LastAct", 112, 120, "gained eq_equipments 1; expect LevelTitleText \"Act 13\""}));

TEST(Progress, TheBarGrowsToWhereItStays) {
    ToMidGameTitle();
    ReturnFromRun(MainDifficulty::NORMAL, 17, 25);  // only the third act's boss is left
    script::Hand::GoHome();
    const Ref<TitleViewLevelProgressBar> bar = TitleViewMenuManager::instance->progressBar;
    EXPECT_FLOAT_EQ(bar->ProgressBarFill->fill, 0.9f);
    bar->UpdateBlipViews();
    EXPECT_FLOAT_EQ(bar->ProgressBarFill->fill, 0.9f);
}

TEST(Progress, ARewardStaysLargeUntilItsViewIsThere) {
    ToMidGameTitle();
    ReturnFromRun(MainDifficulty::NORMAL, 3, 8);
    Play("until BackToTitleButton 10");
    const Ref<Object> blip = TitleViewMenuManager::instance->progressBar->BossBlipAnim->object->Child("Blip");
    EXPECT_GT(blip->LocalScale().x, 2) << "it would leap back to the bar";
    Play("press BackToTitleButton; run 0.02");
    EXPECT_EQ(blip->LocalScale().x, 1);
}

TEST(Progress, ARewardWhoseViewFailsIsStillGiven) {
    ToMidGameTitle();
    Play("mark; set load-fail GetNewHeroView");
    ReturnFromRun(MainDifficulty::NORMAL, 3, 8);
    Play("home; save normal_level 8");
    ExpectNothingHeld();
}

TEST(Progress, AClearOfAnotherDifficultyLowersNothing) {
    ToMidGameTitle();
    ReturnFromRun(MainDifficulty::NORMAL, 40, 12);
    Play("home; save normal_level 40; save notRedeemLevel -1");

    // Nor does it open an act beyond the last.
    ReturnFromRun(MainDifficulty::NORMAL, 120, 8);
    MapLevelSetting::instance->landmarkIndex = 0;
    script::Hand::GoHome();
    Play("save normal_level 120; save notRedeemLevel -1");
}

TEST(Progress, AClearIsRewardedWhereItWasWon) {
    ToMidGameTitle(R"({"normal_level": 20, "nightmare_level": 4})");
    Play("mark");
    Save().notRedeemMode = static_cast<int>(GameMode::NormalLevel);
    ReturnFromRun(MainDifficulty::NIGHTMARE, 4, 26);  // as a device that showed Nightmare last
    Play("home; save normal_level 26; save nightmare_level 4; gained iap_gem 150");
    ExpectNothingHeld();
}

TEST(Progress, EachDifficultyKeepsItsAct) {
    ToMidGameTitle();  // act 5, and act 2 of Nightmare
    Play("press NormalButton 2; run 2; expect LevelTitleText \"Act 2\"; press MapButton; press MapNormal 2; run 1");
    const Box cell = Object::FindAnywhere("Act5")->GetComponent<Rect>()->ScreenBox();
    EXPECT_NEAR((cell.min.x + cell.max.x) / 2, 540, 1);
    Play("home; expect LevelTitleText \"Act 5\"; press ActBefore; run 1; press NormalButton; run 2");
    SceneController::instance->ChangeMainScene(SceneController::eScene::TitleView, /*showLoading=*/true);  // as after a run
    Play(
        "until-gone TitleViewMenuManager 5; until TitleViewMenuManager 5; home; press NightmareButton; run 2; expect LevelTitleText \"Act "
        "4\"");
    MapLevelSetting::instance->shownActs.fill(-1);  // as after a new start
    Play("press NormalButton 2; run 2; press NightmareButton 2; run 2; expect LevelTitleText \"Act 5\"");

    Play("press NormalButton 2; run 2; press RaidBossEventButton; press RaidEnterButton 5; run 3; press NightmareButton; run 1");
    Play("press RaidBossEventButton; until-gone RaidBossViewController(Clone) 5; run 1; expect LevelTitleText \"Act 5\"");
}

TEST(Progress, EachDifficultyOpensWithItsLessonOrNotice) {
    ToMidGameTitle(R"({"t_tutorialPhase": 4, "normal_level": 30, "nightmare_level": 0})");
    ReturnFromRun(MainDifficulty::NORMAL, 30, MapLevelSetting::NIGHTMARE_UNLOCK_LEVEL);
    script::Hand::GoHome();
    EXPECT_EQ(Object::FindAnywhere("NormalButton")->LocalScale(), glm::vec3(1));  // it has pulsed
    Play("save t_tutorialPhase 5; expect LevelTitleText \"Act 5\"; press NormalButton; run 1; expect LevelTitleText \"Act 1\"");
    Play("press NightmareButton; until NormalButton 0; run 1; expect LevelTitleText \"Act 5\"");
    ExpectNothingHeld();

    ReturnFromRun(MainDifficulty::NIGHTMARE, 90, MapLevelSetting::HELL_UNLOCK_LEVEL);
    script::Hand::GoHome();
    Play("save t_tutorialPhase 6; press NightmareButton; home; press HellButton; until NormalButton 0; home");

    ReturnFromRun(MainDifficulty::HELL, 115, MapLevelSetting::WORLDEND_UNLOCK_LEVEL);
    script::Hand::GoHome();
    Play("save t_tutorialPhase 8");

    ReturnFromRun(MainDifficulty::WORLD_END, ActEnd(LastOpenAct(3)) - 1, ActEnd(LastOpenAct(3)));
    Play("until ClearGameMsgPopUpView 15; home");
    ExpectNothingHeld();
}

TEST(Progress, PlayStartsTheActThatIsShownAndNoLockedOne) {
    ToMidGameTitle();
    Play("press MapButton; run 0.5; press Act6/CellBoxObject; run 1.5; expect LevelTitleText \"Act 6\"");
    EXPECT_FALSE(Finger::CanPress("PlayButton"));

    Play("press HeroTab; press TrialButton 2; press StartTrialButton 2; until-gone TitleViewMenuManager 5; run 2");
    SceneController::instance->ChangeMainScene(SceneController::eScene::TitleView, /*showLoading=*/true);
    Play("until TitleViewMenuManager 5; home; expect LevelTitleText \"Act 5\"; press PlayButton");
    EXPECT_EQ(MapLevelSetting::instance->selectedLevelIndex, 4);
}

// --- Lessons ---

constexpr const char* AFTER_THE_FIRST_RUN = R"(prepare saves/FirstTry.json
    prepare {"t_tutorialPhase": 1, "p_usingMinion": [8192, 8192, 8192], "eq_hero_equippings": {"1": [0, 0, 0, 0, 0, 0, 0, 0]}})";

TEST(Lessons, TheFirstTakesPipAlongAndPutsTheTwigOn) {
    Play(AFTER_THE_FIRST_RUN);
    Play("call parts/ToTitle.txt");
    script::Hand::GoHome();
    Play("save t_tutorialPhase 2; save p_usingMinion/0 1; save eq_hero_equippings/1/0 1");
    EXPECT_FALSE(Save().pl_playerName.value_or("").empty());
    ExpectNothingHeld();
}

TEST(Lessons, AfterAnotherHerosTrialTheLeaderStandsThereAndIsLevelled) {
    Play(R"(prepare saves/AfterActOne.json; prepare {"t_tutorialPhase": 2, "pl_playerLevel": 2, "iap_coin": 0})");
    Play("call parts/ToTitle.txt; home; press HeroTab; run 1; press HeroNext; run 1; press TrialButton; press StartTrialButton 1; fight 6");
    Save().iap_coin = 500;
    Play(
        "key Back; press HomeButton 2; press LeaveButton 2; until UpgradeHero1 30; until Ref_Alder 1; run 0.6; press UpgradeHero1; run "
        "0.6");
    Play("press UpgradeHero2; save h_heroLevels/1 1");
}

struct SkippedLesson : testing::TestWithParam<int> {};

TEST_P(SkippedLesson, LeavesNothingOpen) {
    Play(AFTER_THE_FIRST_RUN);
    Play(R"(prepare {"pl_playerName": "Willow"}; call parts/ToTitle.txt; window 1600 900)");
    for (int panel = 1; panel < GetParam(); ++panel) Play(Format("run 0.6; press AddMinion{0} 2", panel));
    Play("run 0.6");
    const Ref<Object> hint = Object::FindAnywhere(Format("AddMinion{0}", GetParam()))->Child("speech")->Child("hint");
    EXPECT_EQ(Finger::IsSeen(hint), hint->Active());  // also on the shortest screen
    Play("press SkipButton 2; home; save t_tutorialPhase 2");
    ExpectNothingHeld();
}
// Before anything; over a minion's card; while a place is chosen; over an item's card; on the page for fusing.
INSTANTIATE_TEST_SUITE_P(Title, SkippedLesson, testing::Values(1, 4, 6, 12, 16));

TEST(Lessons, BreakthroughIsTaughtOnceAndOpensNoDifficulty) {
    Play(R"(prepare saves/Rich.json; prepare {"t_haveBreakthrough": false}; call parts/ToTitle.txt)");
    script::Hand::GoHome();
    Play("save t_haveBreakthrough true; save t_tutorialPhase 5");
    ExpectNothingHeld();
}

TEST(Lessons, OnlyAWeaponThatStaysStartsTheOneOnBreakthroughs) {
    constexpr int FARMERS_BLADE = 1, MYTHIC = 4;
    ToMidGameTitle(R"({"t_haveBreakthrough": false})");
    TitleViewMenuManager& title = *TitleViewMenuManager::instance;
    const int blade = PartyManager::instance->AddEquipment(FARMERS_BLADE, MYTHIC, /*expiryDate=*/"03-06-2026", /*level=*/0, /*count=*/1);
    title.CheckTutorial();
    EXPECT_EQ(title.currTutorialPhase, TitleViewMenuManager::NO_TUTORIAL);
    Save().eq_timeLimitEquipments.erase(blade);
    title.CheckTutorial();
    EXPECT_EQ(title.currTutorialPhase, TitleViewMenuManager::BREAKTHROUGH);
}

TEST(Lessons, OneThatFailsToLoadIsLeftForNextTime) {
    Play(AFTER_THE_FIRST_RUN);
    Play(R"(prepare {"pl_playerName": "Willow"}; set load-fail TitleViewTutorial; call parts/ToTitle.txt; home; save t_tutorialPhase 1)");
    ExpectNothingHeld();
}

}  // namespace
