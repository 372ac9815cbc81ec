#include "engine/sound/AudioSource.h"
#include "engine/text/Texts.h"
#include "engine/views/Views.h"
#include "game/Play.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/equipment/Equipment.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/events/leaderboards/LeaderboardPlayerIcon.h"
#include "game/events/raid/RaidBossInGameViewController.h"
#include "game/events/raid/RaidBossLeaderboardRecordPopUpView.h"
#include "game/events/raid/RaidBossViewController.h"
#include "game/run/flow/RestartGameData.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/title/menu/TitleViewMenuManager.h"
#include "services/Ask.h"
#include "services/Conditions.h"

using namespace game;

namespace {

const std::string RAID = "Leaderboard/Live/RaidBossTestEvent/";

std::string MyTotal() { return RAID + "Record/0/" + FirebaseLoginManager::userID + "/totalRewardScore"; }

void ToTitle() { Play(R"(prepare saves/MidGame.json; prepare {"iap_gem": 2200}; call parts/ToTitle.txt; home)"); }

void ToPass(int total) {
    ToTitle();
    OperatorWrite(MyTotal(), ToText(total).c_str());
    Play("call parts/ToRaid.txt; mark; press RaidPassButton; run 1");
}

std::string Claims() { return ToJson(Save().rbb_redeemRecords.Get("RaidBossTestEvent")); }
bool IsFree() { return ReferenceAssets::instance->UIBlockCount() == 0 && !ReferenceAssets::instance->IAPUIBlock->Active(); }

TEST(Pass, GivesEachReachedRewardOfAnOpenTrackOnce) {
    ToPass(250);
    Play("expect ProgressBar/medal/CurrStarAccLevelText 3; expect ProgressBar/ProgressBarImage/CurrProgressText 50/100");
    Play("press Premium/CellObject/PassTile; run 0.5; kept iap_gem");
    Play("press Free/CellObject/PassTile; run 1; key Back; run 0.5; press Free/CellObject/PassTile; run 1; gained iap_coin 20000");
    EXPECT_TRUE(Claims().starts_with("[1,0,0,0,"));

    Play("press BuyPremiumButton; press IAPCell 3; press SheetBuyButton 3; until-gone IAPCell 5; until-gone BuyPremiumButton 1");
    Play("run 2; press RedeemAllButton; run 1; gained iap_coin 120000; gained iap_gem 120; gained mp_emarald 30");
    EXPECT_TRUE(Claims().starts_with("[3,3,3,0,"));
    Play("key Back; run 0.5; key Back; until-gone RedeemAllButton 1; until-gone RaidPassButton/notice 1");
}

TEST(Pass, ANewItemLiesAboveTheListOfRewards) {
    ToPass(1900);
    Play("expect ProgressBar/ProgressBarImage/CurrProgressText 100/100; press RedeemAllButton; run 1; key Back; run 0.5");
    Play("until-gone NewItemCardView 0; until RedeemView 0; key Back; run 0.5; until-gone RedeemView 0");
}

TEST(Pass, SellsLevelsUpToItsEndAndBringsThemAlsoAfterAFailure) {
    ToPass(500);
    Play("press PaidForUnlockRowTrans; press lessButton 2; expect countText 1");
    Play(
        R"(set fail "Update Leaderboard"; press BuyLevelsButton; run 1; gained iap_gem -150; expect ProgressBar/medal/CurrStarAccLevelText 6)");
    Play("press PaidForUnlockRowTrans; press BuyLevelsButton 2; run 0.1; gained iap_gem -150; run 4");  // no more before it has come
    EXPECT_TRUE(IsFree());

    Play("press PaidForUnlockRowTrans; press MostLevelsButton 2; press moreButton; expect countText 13");
    Play("set delay 1; press BuyLevelsButton; run 8");
    Play("gained iap_gem -2100; until-gone PaidForUnlockRowTrans 1; expect ProgressBar/medal/CurrStarAccLevelText 20");
    EXPECT_EQ(OperatorRead(MyTotal()).Json(), "1900");
    EXPECT_TRUE(IsFree());
}

TEST(Pass, SellsNoLevelThatAResultHasBroughtMeanwhile) {
    ToPass(1680);
    Play("press PaidForUnlockRowTrans; press MostLevelsButton 2; expect countText 3");
    RankingEventManager::UploadRecord(/*rawScore=*/100'000'000, RankingEvent::EventType::RaidBoss, "RaidBossTestEvent", [](bool) {}, 0);
    Play("run 3; press BuyLevelsButton; run 1; kept iap_gem; expect countText 2; press BuyLevelsButton; run 3; gained iap_gem -300");
    Play("until-gone PaidForUnlockRowTrans 1; expect ProgressBar/medal/CurrStarAccLevelText 20");
}

TEST(Pass, SellsNoLevelsWhileItsRecordIsUnknown) {
    ToPass(1900);
    RankingEventManager::myRecords.clear();
    Play(R"(key Back; run 0.5; set fail "Read Leaderboard"; press RaidPassButton; run 1; until-gone PaidForUnlockRowTrans 0.1)");
    EXPECT_TRUE(IsFree());
    Play("expect ProgressBar/medal/CurrStarAccLevelText ?; run 2; expect ProgressBar/medal/CurrStarAccLevelText 20");
}

TEST(Pass, IsOffSaleOnceItsEventHasGone) {
    ToPass(0);
    Play("press BuyDeluxeButton; until IAPCell 1; set clock " + DateTime::UtcNow().AddDays(98).ToText());
    Play("until-gone IAPCell 10; until MapButton 5");
}

TEST(Raid, TheBackKeyLeadsToTheWorldAgain) {
    ToTitle();
    Play("call parts/ToRaid.txt; key Back; until-gone RaidPassButton 5; until MapButton 5");
    EXPECT_FALSE(RaidBossViewController::instance);
    // To the camera, which closes whatever covers the raid, and back.
    Play("press RaidBossEventButton; press RaidRankingButton 9; press RankProfileButton 2; press above/AvatarButton 2");
    Play("press TakePhotoButtonTrans 2; until TakeIconTutorialObject 5; run 1; key Back; run 1; key Back; run 1; until RaidPassButton 1");
    EXPECT_TRUE(IsFree());
}

TEST(LineUp, SurvivesWhateverAnotherPlayerWrote) {
    const std::pair<const char*, bool> records[] = {
        {"null", false},
        {R"("words")", false},
        {R"({"BestRecords": {"1": {"heroID": 3}}})", false},
        {R"({"BestRecords": {"1": {"heroID": 1, "skins": "none"}}})", false},
        {R"({"BestRecords": {"x": 1, "1": {"heroID": 1}}, "PreviousRecords": 7, "bestRecord": "much"})", true},
        {R"({"BestRecords": {"1": {"heroID": 6, "heroLevel": 2147483647, "playerLevel": -5,
            "skins": [99999, -7, 12, 205, 0, 0, 0, 0, 177, 500], "minions": [{"ID": 999}, {"ID": 100}, {"ID": 4, "level": -3}],
            "selectedSkills": [{"Item1": 77, "Item2": 0}, {"Item1": 0, "Item2": -1}, {"Item1": 0, "Item2": 1}],
            "equipments": [{"dataTreeID": 12, "rare": 4, "level": 2147483647, "upgrade": [{"pool": -9, "abilityNumber": 1000}, {"pool": 3}]},
                           {"dataTreeID": 77777}, {"dataTreeID": 7, "rare": 12}, {"dataTreeID": 8, "rare": -1}]}}})",
         true},
    };
    ToTitle();
    const std::string name = "<size=900>Rex\n" + std::string(5000, 'x');
    OperatorWrite(RAID + "ScoreList/0/1/rex", ToJson(RankingEventManager::ScoreData{5, "../other", name, -40}).c_str());
    Play("call parts/ToRaid.txt; press RaidRankingButton; run 1");
    EXPECT_EQ(Object::FindAnywhere("RankRowGold(Clone)")->FindDeep("NameText")->GetComponent<Text>()->Plain(),
              "<size=900>Rex" + std::string(50, 'x'));
    const std::string looks = ToJson(Save().eq_skinSetting);
    for (const auto& [record, isShown] : records) {
        SCOPED_TRACE(record);
        OperatorWrite(RAID + "Record/0/rex", record);
        Play("press RankRowGold/ShowBuildButtonObj 5; run 1");
        EXPECT_TRUE(IsFree());
        ASSERT_EQ(static_cast<bool>(RaidBossLeaderboardRecordPopUpView::instance), isShown);
        if (isShown && RaidBossLeaderboardRecordPopUpView::instance->cachedRecord.equipments[0])
            Play("press Weapon/item; run 1; until CloseItemButton 0; key Back; run 1");
        if (isShown) Play("key Back; run 0.5");
    }
    EXPECT_EQ(ToJson(Save().eq_skinSetting), looks);
    EXPECT_FALSE(Object::FindAnywhere("UIWorld_LineUp(Clone)"));
}

TEST(RaidScreen, ItsButtonDoesNothingForAnEventThatIsNoRaid) {
    OperatorWrite(FirebaseUtility::GetEventKey() + "/Raid",
                  R"({"EventKey": "Event_Slip", "StartDate": "2025-09-01T00:00:00", "EndDate": "2030-01-01T00:00:00",
        "ShopUIs": [{"keyString": "RaidBossEventButton"}]})");
    ToTitle();
    Play("press RaidBossEventButton; run 1; home");
}

TEST(RaidScreen, InvitesToNoRunOnceItIsOver) {
    ToTitle();
    Play(
        "app blur; set clock 2025-10-22T12:00:00; app focus; run 5; home; press RaidBossEventButton; until RaidPassButton 5; until "
        "EventEndObj 0; press RaidRankingButton 2; run 1; expect EmptyListText \"The event has ended.\"");
}

TEST(RaidScreen, GivesWayWhenItCannotBeOpenedAfterARun) {
    ToTitle();
    Play("call parts/ToRaid.txt; press PlayButton; until RaidClock 20; fight 12; knock-out; until BackToTitleButtonObj 10");
    Play("set load-fail RaidBossViewController; key Back; until TitleViewMenuManager 20; run 4; until MapButton 1");
    EXPECT_TRUE(IsFree());
}

TEST(RaidScreen, AsksAgainForAListThatFailed) {
    ToTitle();
    OperatorWrite(RAID + "ScoreList/0/1/rex", ToJson(RankingEventManager::ScoreData{5, "rex", "Rex"}).c_str());
    for (int i = 0; i < 2; ++i) services::Conditions::FailNext(services::Answer::TimedOut(), "Read " + RAID + "ScoreList");
    Play("call parts/ToRaid.txt");
    const Ref<Text> rank = RaidBossViewController::instance->TopIcon->RankText;
    EXPECT_EQ(rank->text, "?");
    Play("press RaidRankingButton; run 1; until RankRowGold 0; run 4");
    EXPECT_NE(rank->text, "?");

    Play(R"(set fail "Read Leaderboard"; press RankReloadButton; run 1; until-gone RankRowGold 0)");
    EXPECT_TRUE(Object::FindAnywhere("EmptyListText")->GetComponent<Text>()->text.starts_with("The list could not be fetched."));
    EXPECT_TRUE(IsFree());
    Play("run 2; until RankRowGold 0");
}

TEST(RaidScreen, ShowsABoughtLevelOnceItIsStoredAndKeepsTheLastRuns) {
    ToTitle();
    const std::string record = RAID + "Record/0/" + FirebaseLoginManager::userID;
    OperatorWrite(record, R"({"totalRewardScore": 20, "PreviousRecords": {"1": [{"heroID": 1, "score": 98749}]}})");
    Play("call parts/ToRaid.txt; expect TopProgressBar/CurrStarAccLevelText 1; press RaidPassButton 1; run 1; set delay 0.5");
    Play("press PaidForUnlockRowTrans; run 1; press BuyLevelsButton; run 0.5; key Back; run 8");
    Play("expect TopProgressBar/CurrStarAccLevelText 2");
    Play("press RaidRankingButton; run 2; press PassTab; run 2; press PaidForUnlockRowTrans; run 2; press BuyLevelsButton; run 8");
    Play("press RankingTab; run 2; press PastRunsButton; run 1; expect oldest/ScoreText 98,749");
}

TEST(RaidScreen, ClosesWhenItsEventHasGoneDuringTheRun) {
    ToTitle();
    Play("call parts/ToRaid.txt; press PlayButton; until RaidClock 20; fight 12");
    RaidBossViewController::cachedEvent->EndDate = RaidBossViewController::cachedEvent->ViewResultEndDate = DateTime(2020, 1, 1);
    Play("knock-out; press BackToTitleButtonObj 10; until TitleViewMenuManager 20; run 6; until MapButton 1");
    EXPECT_FALSE(RaidBossViewController::instance);
    EXPECT_FALSE(OperatorRead(MyTotal()).Exists());
    EXPECT_TRUE(IsFree());
}

TEST(RaidScreen, LoadsItsLevelAgain) {
    Play("set load-fail RaidBossEvent_LevelInfoData");
    ToTitle();
    Play("call parts/ToRaid.txt; press PlayButton; until RaidClock 20");
}

TEST(RaidScreen, OutlivesALogOutAsItOpensAgain) {
    ToTitle();
    Play("call parts/ToRaid.txt; press PlayButton; until RaidClock 20; fight 12; knock-out; press BackToTitleButtonObj 12");
    ASSERT_TRUE(World::RunUntil([] { return static_cast<bool>(RaidBossViewController::instance); }, 20));
    RankingEventManager::ClearAllCached();  // some frames before the scene goes
    World::Run(3);
}

TEST(RaidScreen, ItsButtonLeadsBackInWhoeverClosedIt) {
    ToTitle();
    Play("call parts/ToRaid.txt");
    RaidBossViewController::instance->CloseEventView();
    Play("run 3; expect RaidBossEventButton/label Raid; press RaidBossEventButton; until RaidPassButton 3");
}

TEST(RaidRun, ItsResultCountsOnceWhateverFails) {
    using services::Answer, services::Conditions;
    ToTitle();
    Play("call parts/ToRaid.txt");
    int total = 0;
    for (const bool isAnswerLost : {false, true}) {
        SCOPED_TRACE(isAnswerLost);
        Play("press PlayButton; until RaidClock 20; fight 14");
        Conditions::FailNext(Answer::TimedOut(), isAnswerLost ? "Update Leaderboard" : "Read Leaderboard", /*applied=*/isAnswerLost);
        RaidBossInGameViewController::instance->GameEnd();
        total += std::stoi(RaidBossInGameViewController::instance->CurrStarText->text.substr(1));
        Play("run 1; until-gone NewHighScoreObj 0; run 14");
        EXPECT_EQ(OperatorRead(MyTotal()).Json(), ToText(total));
        EXPECT_TRUE(Save().outbox.empty());
        Play("press BackToTitleButtonObj; until RaidPassButton 20; run 4");
    }
}

TEST(RaidRun, StoresItsNewestHitsWhenTheWindowCloses) {
    ToTitle();
    Play("call parts/ToRaid.txt; press PlayButton; until RaidClock 20; fight 14; app pause");
    EXPECT_EQ(RestartGameData::Load().value().RaidBossDamage, RaidBossInGameViewController::instance->damage);
}

TEST(RaidRun, EndsWithTheMusicOfAWonGame) {
    const auto isHeard = [](const char* sound) { return Object::FindAnywhere(sound)->GetComponent<AudioSource>()->IsPlaying(); };
    ToTitle();
    Play("call parts/ToRaid.txt; press PlayButton; until RaidClock 20; fight 12");
    EXPECT_TRUE(isHeard("Sound_Boss"));
    Play("fight-until GameEndViewObject 60");
    EXPECT_FALSE(isHeard("Sound_Boss"));
    EXPECT_TRUE(isHeard("Sound_Victory"));
    EXPECT_TRUE(isHeard("Sound_Rewards"));
}

TEST(RaidRun, ShowsTheWayToTheNextStar) {
    for (const auto& [time, text] : {std::pair(45.f, "0:45:00"), {9.5f, "0:09:50"}, {61.25f, "1:01:25"}, {-1.f, "0:00:00"}})
        EXPECT_EQ(RaidBossInGameViewController::GetRemainTimeString(time), text);
    ToTitle();
    Play("call parts/ToRaid.txt; press PlayButton; until RaidClock 20; run 2");
    RaidBossInGameViewController& hud = *RaidBossInGameViewController::instance;
    for (const auto& [damage, stars, fill] : {std::tuple(0.f, "x0", 0.f), {65.f, "x3", 49 / 65.f}, {707300.f, "x30", 1.f}}) {
        hud.UpdateBossTakenDamage(damage);
        EXPECT_EQ(hud.CurrStarText->text, stars);
        EXPECT_FLOAT_EQ(hud.ScoreProgressBar->fill, fill);
        EXPECT_EQ(hud.CurrStarMaxObj->ActiveSelf(), fill == 1);
    }
}

}  // namespace
