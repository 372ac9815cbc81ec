// Tabs, pop-ups and the back key.
#include "engine/core/Trouble.h"
#include "engine/drawing/Fog.h"
#include "engine/records/Files.h"
#include "engine/views/painting/Box.h"
#include "game/Title.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/roster/heroes/HeroViewController.h"
#include "game/run/flow/RestartGameData.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shop/adverts/AdsManager.h"
#include "game/title/menu/TitleViewMenuManager.h"
#include "game/title/settings/WebAddresses.h"
#include "game/title/special/SpecialLevelViewController.h"
#include "services/Ask.h"

using namespace game;

namespace {

TEST(Menu, TheBackKeyUndoesEachWayInTheOrderItWasTaken) {
    const struct {
        const char* way;
        int steps;
    } ways[] = {
        {"press MapButton; press Act5/CellBoxObject/InfoButton 2", 2},
        {"press MapButton; press ShopTab 2", 1},
        {"press DrawerButton; press SettingsButton 2; press LanguageButton 2", 2},
        {"press DrawerButton; press SettingsButton 2; press LogOutButton 2", 2},
        {"press SpecialTab; press Event_Parade 2; press Event_Parade1 2", 3},
        {"press SpecialTab; press Event_Parade 2; press Event_Parade1 2; press PartyTab 2", 1},
        {"press HeroTab; press FusePageButton 2; press WorldTab 2; press HeroTab 2", 2},
    };
    ToMidGameTitle();
    Play("set load-delay 0.3");
    for (const auto& [way, steps] : ways) {
        Play(way);
        int pressed = 0;
        for (World::Run(1); !Finger::CanPress("PlayButton") && pressed < 5; ++pressed) Play("key Back; run 1");
        EXPECT_EQ(pressed, steps) << way;
        ExpectNothingHeld();
    }
    Play("key Back; run 2.5; key Back");
    EXPECT_FALSE(World::quitting);
    Play("key Back");
    EXPECT_TRUE(World::quitting);
}

TEST(Menu, AQuickTapForTheWorldChoosesNoOtherHero) {
    ToMidGameTitle();
    Play("press HeroTab; run 1");
    const glm::vec2 card = HeroViewController::instance->HeroCardContainer->Child(1)->GetComponent<Rect>()->ScreenBox().Centre();
    Play("press WorldTab");
    Finger::Pointer("down", card);
    Finger::Pointer("up", card);
    Play("run 1; save h_leader 1");
}

TEST(Menu, LeadsToTheStartWhereTheGameBeginsWithIt) { Play("scene TitleView_PlayerIconVersion; until StartButton 20"); }

TEST(Menu, StaysBehindTheStartScreenUntilItIsReady) {
    Play("prepare saves/MidGame.json; press StartButton 20; until TitleViewMenuManager 30; set load-delay 0.2");
    ASSERT_TRUE(World::RunUntil(
        [] { return Finger::IsSeen(Object::FindAnywhere("PlayButton")) || Finger::IsSeen(Object::FindAnywhere("PartyTab")); }, 30));
    EXPECT_EQ(Finger::Read("LevelTitleText"), "Act 5");
    EXPECT_EQ(Finger::Read("PlayerLevel"), "14");
    EXPECT_FALSE(Finger::IsSeen(Object::FindAnywhere("loadLabel")));
    ASSERT_TRUE(World::RunUntil([] { return Finger::CanPress("PartyTab"); }, 30));
    EXPECT_EQ(Finger::Read("PlayerNameText"), "Willow the Bold");
}

TEST(Menu, TheStartScreenStaysUntilAStoredRunIsOffered) {
    Play("prepare saves/MidGame.json; press StartButton 20; until TitleViewMenuManager 30; set load-delay 0.2");
    NewPlayerPrefs::SetString(RestartGameData::KEY, R"({"heroCurrHP": 5})");
    const auto hasGone = [] {
        const bool isSeen = Finger::IsSeen(Object::FindAnywhere("loadLabel"));
        EXPECT_FALSE(isSeen && Fog::current.enabled) << "its sky would turn into the act's";
        return !isSeen;
    };
    ASSERT_TRUE(World::RunUntil(hasGone, 30));
    EXPECT_TRUE(Object::FindAnywhere("ResumeRunButton"));
}

TEST(Menu, ThePlateShowsTheNameAgainHoweverARaidIsLeft) {
    ToMidGameTitle();
    Play("call parts/ToRaid.txt; press HeroTab; run 1; press WorldTab; key Back; run 2; until-gone PlayerRank 0");
    Play("press RaidBossEventButton; run 3; key Back; run 0.4; press HeroTab 2; run 1; press WorldTab; run 2; until-gone PlayerRank 0");
}

TEST(Menu, TheMapOpensWithTheShownActInItsMiddle) {
    ToMidGameTitle(R"({"normal_level": 112})");
    Play("press MapButton; run 1");
    const Box cell = Object::FindAnywhere("Act13")->GetComponent<Rect>()->ScreenBox();
    EXPECT_NEAR((cell.min.x + cell.max.x) / 2, 540, 1);
}

TEST(Menu, AViewThatFailsToLoadCanBeAskedForAgain) {
    const std::pair<std::string, std::string> views[] = {
        {"TitleSettingMenu", "press DrawerButton; press SettingsButton 2"},
        {"AnnouncementView", "press DrawerButton; press NewsButton 2"},
        {"PlayerProfileUpdatePopUp", "press PlayerPlate"},
        {"WorldMapInfoPopUp", "press MapButton; press Act5/CellBoxObject/InfoButton 2"},
    };
    ToMidGameTitle();
    for (const auto& [key, way] : views)
        Play(Format("set load-fail {0}; {1}; run 1; home; {1}; until {0} 2; press closeButton 2; home", key, way));
}

TEST(Menu, TheLandscapeIsLoadedAgainByEachPageUntilItIsThere) {
    Play("prepare saves/MidGame.json; set load-fail Landmark_Ref; call parts/ToTitle.txt; home");
    Play("set load-fail Landmark_Ref; press PartyTab; run 1; until-gone Landmark_Ref 0");
    Play("press WorldTab 2; until Landmark_Ref 5");
}

TEST(Menu, WhatHasFailedToLoadAtTheStartIsLoadedAgainWhenItIsShown) {
    Play("set clock 2026-03-04T12:00:00; prepare saves/MidGame.json; set load-fail Landmark_Dunes; set load-fail DescendedDungeonCell");
    Play("set load-fail GemSaleBundles; set load-fail Event_Parade; call parts/ToTitle.txt; home; press SpecialTab");
    Play("until Descended_DragonCave 3; until Event_Parade 3");
    Play("press WorldTab; until Landmark_Dunes 3; press ShopTab; until GemSaleBundles 3");
}

TEST(Menu, QueuedPopUpsComeOneByOneAlsoPastOneThatFails) {
    ToMidGameTitle();
    TitleViewMenuManager& title = *TitleViewMenuManager::instance;
    Play("set load-fail RatingView");
    title.AddPopUpEvent([&] { title.ShowAnnouncementWebView(/*isAuto=*/true); });
    title.AddPopUpEvent([] { GameManager::instance->AskForReview(); });
    bool isLastOpened = false;
    title.AddPopUpEvent([&] { isLastOpened = true; });
    World::Run(1);
    EXPECT_FALSE(isLastOpened);
    Play("key Back; run 1");
    EXPECT_TRUE(isLastOpened);
}

TEST(Menu, AnEventIsAnnouncedOnceByItsName) {
    ToMidGameTitle();
    TitleViewMenuManager& title = *TitleViewMenuManager::instance;
    title.LeftEvents->SetActive(false);  // as before act 1 is won
    title.ShowEventPopUp("Event_Harvest_7");
    Play("run 1; until-gone EventPopUp 0; press HeroTab; run 0.5");
    title.LeftEvents->SetActive(true);
    title.ShowEventPopUp("Event_Harvest_7");  // as after a lesson that ends on that page
    Play("run 1; until-gone EventPopUp 0; press WorldTab; run 0.5");
    for (int time = 0; time < 2; ++time) title.ShowEventPopUp("Event_Harvest_7");
    Play("until EventPopUp 2; expect ribbon/title \"Harvest Fair\"; press CloseEventButton 1; run 1; until-gone EventPopUp 0");
    title.ShowEventPopUp("Event_OfAnOperator");  // no text tells of it
    Play("until EventPopUp 2; press CloseEventButton 1; run 0.5");
    title.ShowEventPopUp("Event_Harvest_7");  // the newest again, once that one is over
    Play("run 1; until-gone EventPopUp 0");
}

TEST(Menu, TheNewsAskFirstWhenTrackingIsRefused) {
    ToMidGameTitle();
    AdsManager::instance->isTracking = false;
    const std::string ask = "press DrawerButton; press NewsButton 2; ";
    Play(ask + "until AcceptButton 2; until-gone webView 0; home");
    Play(ask + "press AcceptButton 2; run 1; expect webView \"The Hearthwick Herald\"; home");
    Play("set fail Notices; " + ask + "until errorNote 3; home");
}

TEST(Menu, NewNewsOpenByThemselvesAfterHoursToo) {
    ToMidGameTitle();
    OperatorWrite("NoticeVersion", "66");
    ReturnAt("2026-03-04T15:00:00");
    SceneController::instance->ChangeMainScene(SceneController::eScene::TitleView, /*showLoading=*/true);
    Play("until webView 9; home");
}

TEST(Menu, ARatingIsAskedForAfterAWinAndNeverAgain) {
    ToMidGameTitle();
    WebAddresses::Get().storePage = "https://example.org/store";
    const auto ask = [](bool hasLost) {
        NewPlayerPrefs::SetBool("isLastGameLose", hasLost);
        NewPlayerPrefs::SetInt("RatingWaitCount", 100);
        TitleViewMenuManager::instance->CheckForRating(/*mustShow=*/false);
        World::Run(1);
        return static_cast<bool>(Object::FindAnywhere("AskForRatingView"));
    };
    EXPECT_FALSE(ask(/*hasLost=*/true));
    ASSERT_TRUE(ask(/*hasLost=*/false));
    Play("press PoorButton; run 0.5; key Back; press RateButton 1; home; save isUserRated true");
    EXPECT_FALSE(ask(/*hasLost=*/false));
    WebAddresses::Get().storePage.clear();
}

// --- Special levels ---

TEST(SpecialLevels, MidnightClosesTheOpenDungeonAndItsOffer) {
    ToMidGameTitle();
    Save().sl_todayQuestCounts["CoinCellar"] = 4;  // one more than is allowed since a pass has ended
    Play("mark; press SpecialTab; press CoinCellar 2; press Difficulty1 2; until BuyAttemptButton 2");
    ReturnAt("2026-03-05T00:00:05");
    Play("press BuyAttemptButton 1; home; press SpecialTab; until CoinCellar/CellBlock 1");
    EXPECT_EQ(Save().sl_todayRefreshQuestCounts.Get("CoinCellar"), 0);
}

TEST(Menu, ADayInMemoryBringsItsDungeonAndWhatTheServerHasSince) {
    ToMidGameTitle();
    OperatorWrite("RedeemCode/Public", R"({"Late": {"NoEndDate": true, "Coin": 5}})");
    Play("set fail \"Read RedeemCode\"");
    ReturnAt("2026-03-10T12:00:00");
    Play("run 5; home; press SpecialTab; press Descended_DragonCave 3; home; press GiftsButton; until \"Gift Late\" 2");
}

TEST(Menu, AnEventsButtonTellsItsLastDaysAlsoAfterWeeksInMemory) {
    ToMidGameTitle();
    Play("until-gone SpiderMiniGameEventButton/countDown 0");
    ReturnAt("2026-04-09T12:00:00");
    Play("run 5; home; expect SpiderMiniGameEventButton/countDown \"5d left\"");
}

TEST(Menu, AnEventThatAnOperatorEndsEarlierLeavesTheShop) {
    ToMidGameTitle();
    Play("press ShopTab; until GemSaleBundles 2");
    OperatorWrite(FirebaseUtility::GetEventKey() + "/Event_GemSale/EndDate", R"("2026-03-05T00:00:00")");
    ReturnAt("2026-03-05T12:00:00");
    Play("run 5; home; press ShopTab; until TansyBundles 2; until-gone GemSaleBundles 0");
}

TEST(SpecialLevels, ALoopThatEndsUnderThePlayerLeadsBackToTheList) {
    ToMidGameTitle();
    Play("press SpecialTab; press Event_Parade 2; press Event_Parade1 2; run 0.1");
    ReturnAt("2026-04-15T12:00:00");
    Play("until-gone Event_Parade 5; home; press SpecialTab; press CoinCellar 2; until Difficulty1 1");
}

TEST(SpecialLevels, ADungeonTellsItsNewEndWhenAnOperatorHasChangedIt) {
    ToMidGameTitle();
    Play("press SpecialTab; until Event_Parade 2; expect Event_Parade/time \"41d left\"");
    const std::string season = FirebaseUtility::GetEventKey().substr(0, FirebaseUtility::GetEventKey().rfind('/'));
    OperatorWrite(season + "/DescendedLevels/Parade/EndDate", R"("2026-03-08T12:00:00")");
    ReturnAt("2026-03-05T11:00:00");
    Play("run 5; home; press SpecialTab; run 1; expect Event_Parade/time \"3d left\"");
}

TEST(SpecialLevels, ADungeonThatAnOperatorTakesAwayCloses) {
    ToMidGameTitle();
    Play("press SpecialTab; until Event_Parade 2");
    const std::string season = FirebaseUtility::GetEventKey().substr(0, FirebaseUtility::GetEventKey().rfind('/'));
    OperatorWrite(season + "/DescendedLevels/Parade", "null");
    ReturnAt("2026-03-05T11:00:00");
    Play("run 5; home; press SpecialTab; until-gone Event_Parade 1");
}

TEST(SpecialLevels, FollowWhatBeginsAndEndsWhileTheTitleIsOpen) {
    ToMidGameTitle();
    Play("until SpecialTab/icon/event 0");
    ReturnAt("2026-03-09T10:00:00");
    Play("run 6; home; press SpecialTab; until Descended_GhostHouse 2; until-gone Descended_DragonCave 0");  // which comes tomorrow
    ReturnAt("2026-04-15T10:00:00");
    Play("run 6; home; until-gone SpecialTab/icon/event 0; until-gone SpecialTab/notice 0; until SpecialTab/icon/descended 0");
}

TEST(SpecialLevels, ADungeonThatBeginsWhileTheTitleLoadsIsNoDailyOne) {
    ToMidGameTitle();
    SceneController::instance->ChangeMainScene(SceneController::eScene::TitleView, /*showLoading=*/true);
    Play("until-gone TitleViewMenuManager 5; until TitleViewMenuManager 5");
    SpecialLevelViewController::instance->AddNewDescendedLevel(MapLevelSetting::instance->descendedLevels.Get("Event_Parade"));
    Play("home; press SpecialTab; until Event_Parade 1; press CoinCellar 2");
    EXPECT_FALSE(MapLevelSetting::instance->moreQuestInfos.empty());
}

TEST(Menu, TellsThatTheDiskIsFull) {
    ToMidGameTitle();
    Trouble::decide = [](Trouble::Place place, std::string_view) {
        return place == Trouble::Place::File ? Trouble::Kind::Failed : Trouble::Kind::None;
    };
    Play("press HeroTab; press UpgradeButton 2; until FailureMessageBox(Clone) 2");
    const std::string told = Finger::Find("FailureMessageBox/Message")->GetComponent<Text>()->text;
    EXPECT_NE(told.find(Files::DataFolder()), std::string::npos) << told;
    Trouble::decide = {};
}

TEST(Menu, ALoanThatEndsAtMidnightLeavesTheBackdrop) {
    ToMidGameTitle(
        R"({"p_usingMinion": [1, 8, 6], "p_minionLevels": {"1": 0, "6": 0, "8": 6}, "p_timeLimitMinions": {"8": "-1|03-05-2026"}})");
    Play("until Ref_Gideon(Clone) 3");
    ReturnAt("2026-03-05T00:00:01");
    Play("until-gone Ref_Gideon(Clone) 3");
}

TEST(SpecialLevels, WhatIsReadAgainIsWholeWhileItsDungeonLoads) {
    ToMidGameTitle();
    Content::delay = 1;
    MapLevelSetting::instance->ReadDescendedLevels();
    World::Run(0.5);
    for (const auto& [key, level] : MapLevelSetting::instance->descendedLevels) EXPECT_TRUE(level->SpecialLevelInfo) << key;
}

// --- The profile ---

TEST(Profile, OnlyWhatIsConfirmedIsKept) {
    ToMidGameTitle(R"({"pl_playerName": "灯笼之夜的小小守望者"})");  // as wide as a name may be
    const std::string choose = "press PlayerPlate 1; press AvatarButton 2; press Avatar4 2; ";
    Play("mark; " + choose + "type EditNameInputField Pip; press CancelButton 1; kept pl_iconIndex; kept pl_playerName");
    Play(choose + "press ConfirmButton 1; save pl_iconIndex 4; kept pl_playerName");
    for (const char* refused : {"a/b", "<b>Pip", "WWWWWWWWWWWWWWWWWWWWW", "\"  \u3000 \""}) {
        Play(Format("press PlayerPlate 1; run 1; type EditNameInputField {0}; run 0.1", refused));
        EXPECT_FALSE(Finger::CanPress("ConfirmButton")) << refused;
        Play("press CancelButton");
    }
    Play(
        "press PlayerPlate 1; run 1; type EditNameInputField Pip😀; press EditNameInputField; key Return; expect PlayerNameText Pip; home");
}

TEST(Profile, TheWayToThePhotoWarnsOfAnUnsavedName) {
    ToMidGameTitle();
    Play("mark; press PlayerPlate; run 1; type EditNameInputField Pip; press AvatarButton; press TakePhotoButtonTrans 2");
    Play("press LeaveButton 2; run 2; kept pl_playerName; home");
    ExpectNothingHeld();
}

}  // namespace
