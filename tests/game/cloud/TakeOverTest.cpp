// Another device takes the account at an awkward moment. The scene lives on for some frames, without the save that it knew.
#include "game/Play.h"
#include "game/cloud/Account.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/flow/RestartGameData.h"
#include "game/shell/scenes/SceneController.h"
#include "game/shop/adverts/AdsManager.h"
#include "game/shop/purchases/IAPManager.h"

using namespace game;

namespace {

void PlayWithAnAddress(const std::string& commands) {
    Play("set clock 2026-03-04T12:00:00; prepare saves/Rich.json; call parts/ToTitle.txt; home");
    FirebaseLoginManager::instance->LinkAccountWithEmail("ann@example.org", "secret1", [](const std::string&) {});
    Play("run 1; " + commands);
}

void TakeTheAccount() { OperatorWrite("DeviceID/" + FirebaseLoginManager::userID, R"("tablet")"); }

void ExpectAWayBack(const std::string& button) {
    Play("press " + button + " 20; call parts/SendAddress.txt; until TitleViewMenuManager 30; run 3; home; save h_heroLevels/1 12");
    EXPECT_EQ(Time::scale, 1);
    EXPECT_EQ(SceneController::instance->backButtonDisable, 0);
}

TEST(TakeOver, DuringAnAdvertInAPausedRun) {
    PlayWithAnAddress("press PlayButton; until SelectAbilityView 20; run 1");
    ASSERT_EQ(Time::scale, 0);
    AdsManager::instance->ShowRewardedVideo(AdsManager::RewardedContent::RerollAbilities, nullptr, /*forcePlay=*/true);
    World::Run(3);
    TakeTheAccount();
    Play("run 40; key Back");  // closes what says why
    ExpectAWayBack("LogInButton");
}

TEST(TakeOver, ARunThatIsStillFoughtIsNotLeftForTheNextPlayer) {
    PlayWithAnAddress("press PlayButton; fight 6; stick 0 1");
    ASSERT_TRUE(World::RunUntil([] { return FirebaseLoginManager::instance->IsSaveOnline(); }, 20));
    ASSERT_TRUE(NewPlayerPrefs::HasKey(RestartGameData::KEY));
    TakeTheAccount();
    for (int frame = 0; frame < 250; ++frame) {
        if (QuestManager::instance) QuestManager::instance->UpdatePartyHP(/*forceUpdate=*/true);  // which stores the run
        World::Frame();
    }
    EXPECT_FALSE(NewPlayerPrefs::HasKey(RestartGameData::KEY));
}

TEST(TakeOver, ARunThatEndsMeanwhileGivesTheNextPlayerNothing) {
    PlayWithAnAddress("press PlayButton; fight 6");
    ASSERT_TRUE(World::RunUntil([] { return FirebaseLoginManager::instance->IsSaveOnline(); }, 20));
    QuestManager::instance->AddInGameCoin(700);
    TakeTheAccount();
    ASSERT_TRUE(World::RunUntil([] { return FirebaseLoginManager::userID.empty(); }, 5));
    ASSERT_TRUE(QuestManager::instance);
    QuestManager::instance->GameEndMenuDisplay(/*isWin=*/false);
    Play("until LogInAgainButton 20; save iap_coin 0; save notRedeemLevel -1");
}

TEST(TakeOver, AnAdvertThatEndsLaterRewardsNobodyElse) {
    PlayWithAnAddress("press PlayButton; fight 6");
    QuestManager::instance->AddInGameCoin(700);
    QuestManager::instance->GameEndMenuDisplay(/*isWin=*/false);
    World::Run(5);
    AdsManager::instance->ShowRewardedVideo(AdsManager::RewardedContent::GameEndEarning, nullptr, /*forcePlay=*/true);
    World::Run(3);
    ASSERT_TRUE(World::RunUntil([] { return FirebaseLoginManager::instance->IsSaveOnline(); }, 20));
    TakeTheAccount();
    Play("run 20; press AdvertTakeButton; run 3; save iap_coin 0");
}

// No log-in would lead back to it.
TEST(TakeOver, LeavesAGameWithoutAnAddressWhereItIs) {
    Play("set clock 2026-03-04T12:00:00; prepare saves/Rich.json; call parts/ToTitle.txt; home; run 5");
    const std::string user = FirebaseLoginManager::userID;
    TakeTheAccount();
    Play("until RetryButton 20");
    // Meanwhile it gets an address there.
    services::Server::Get().sql.Do("INSERT INTO provider(provider, subject, account) VALUES(?1, 'ann@example.org', ?2)",
                                   services::Credential::EMAIL, user);
    Play("set delay 6; press RetryButton 5; press KeepWaitingButton 30; set delay 0");
    Play("until TitleViewMenuManager 60; save h_heroLevels/1 12");
    EXPECT_EQ(FirebaseLoginManager::userID, user);
    EXPECT_EQ(FirebaseLoginManager::providerIds.size(), 1u);
}

// The other one was only looked at.
TEST(TakeOver, WhatNeverGotOnlineGoesOn) {
    PlayWithAnAddress("set offline true; press HeroTab; press UpgradeButton 2; run 2; save h_heroLevels/1 13");
    TakeTheAccount();
    Play("set offline false; press LogInAgainButton 20; run 1; type passwordInput secret1; press SubmitButton");
    Play("until TitleViewMenuManager 30; save h_heroLevels/1 13");
}

// The start has chosen the save, and what it changes there is on its way.
TEST(TakeOver, AsTheGameStarts) {
    services::SetServerFolder(Files::DataFolder() + "/server");
    PlayWithAnAddress("run 1");
    World::Shutdown();
    Play("set clock 2026-03-04T13:00:00; run 0.1");
    ASSERT_TRUE(World::RunUntil([] { return !FirebaseLoginManager::myUserDB.empty(); }, 10));
    World::Run(0.1);
    TakeTheAccount();
    Play("press LogInAgainButton 30; run 1; type passwordInput secret1; press SubmitButton");
    Play("until TitleViewMenuManager 30; save h_heroLevels/1 12");
}

TEST(TakeOver, AsTheMiniGameLoads) {
    PlayWithAnAddress("press SpiderMiniGameEventButton(Clone); run 0.04");
    TakeTheAccount();
    ExpectAWayBack("LogInAgainButton");
}

TEST(TakeOver, AsTheTitleLoads) {
    PlayWithAnAddress("press SpiderMiniGameEventButton(Clone); until MiniGamePlayButton 5; run 1; press MiniGameBackButton; run 0.1");
    TakeTheAccount();
    ExpectAWayBack("LogInAgainButton");
}

TEST(TakeOver, InTheMiniGame) {
    PlayWithAnAddress("press SpiderMiniGameEventButton; until MiniGamePlayButton 5; run 1");
    TakeTheAccount();
    ExpectAWayBack("LogInAgainButton");
}

TEST(TakeOver, WhileThisDeviceSleepsLeavesNothingToAskAbout) {
    PlayWithAnAddress("");
    SaveChanged(Save().m_openChestCount = 1);
    Play("run 5; app blur; set clock 2026-03-05T12:00:00; app focus; run 3");
    EXPECT_EQ(Online("m_openChestCount"), "0");
    Play("app blur; set clock 2026-03-06T12:00:00; set delay 0.2");
    TakeTheAccount();
    Play("app focus; run 5; set delay 0; press LogInAgainButton; call parts/SendAddress.txt; until TitleViewMenuManager 30");
}

// With nothing on the title in its way the calendar counts the new day at once.
TEST(TakeOver, OnTheMapLeavesNothingToAskAboutOnANewDay) {
    PlayWithAnAddress("app blur; set clock 2026-03-13T12:00:00; app focus; press CloseCalendarButton 10; home; run 5");
    Play("app blur; set clock 2026-03-14T12:00:00; set delay 0.2");
    TakeTheAccount();
    Play("app focus; run 5; set delay 0; press LogInAgainButton; call parts/SendAddress.txt; until TitleViewMenuManager 30");
}

// A new week empties records, and a pass brings the day's gems.
TEST(TakeOver, LeavesAPassHolderNothingToAskAboutInANewWeek) {
    PlayWithAnAddress("press ShopTab; run 2; drag BundlePage 0 600 0.6; run 1; press MonthlyPassACell 2; press BuyPassButton 2");
    Play("press SheetBuyButton 3; run 8; app blur; set clock 2026-03-20T08:00:00");
    TakeTheAccount();
    Play("app focus; run 5; press LogInAgainButton; call parts/SendAddress.txt; until TitleViewMenuManager 30");
}

// The game is killed before the server has answered.
TEST(TakeOver, AfterAGlanceOnASlowNetworkLeavesNothingToAskAbout) {
    services::SetServerFolder(Files::DataFolder() + "/server");
    PlayWithAnAddress("run 5; app blur; set clock 2026-03-04T20:00:00; set delay 2; set fail Update User; app focus; run 3");
    World::Shutdown();
    Play("set delay 0; set clock 2026-03-04T21:00:00");
    TakeTheAccount();
    Play("until TitleViewMenuManager 30");
}

// The game is killed before what the new day changes is online.
TEST(TakeOver, AfterAGlanceOnANewDayLeavesNothingToAskAbout) {
    services::SetServerFolder(Files::DataFolder() + "/server");
    PlayWithAnAddress("run 5; app blur; set clock 2026-03-06T12:00:00; set fail Update User; app focus; run 3");
    World::Shutdown();
    Play("set clock 2026-03-06T13:00:00");
    TakeTheAccount();
    Play("until TitleViewMenuManager 30");
}

TEST(TakeOver, ThatIsHeardOfAfterTheTimeLeavesNothingToAskAbout) {
    PlayWithAnAddress("run 5; app blur; set clock 2026-03-06T12:00:00; app focus");
    ASSERT_TRUE(World::RunUntil([] { return FirebaseLoginManager::instance->IsUploading(); }, 5));
    TakeTheAccount();
    Play("run 5; press LogInAgainButton; call parts/SendAddress.txt; until TitleViewMenuManager 30");
}

// The answer to what this device has asked on waking comes for the game that has just been loaded.
TEST(TakeOver, WhileThisDeviceSleepsLeavesTheNewDayToWhoeverLogsInAtOnce) {
    PlayWithAnAddress("");
    SaveChanged(Save().m_openChestCount = 1);
    Play("run 5; app blur; set clock 2026-03-05T12:00:00; set delay 2");
    TakeTheAccount();
    Play("app focus; press LogInAgainButton 20; call parts/SendAddress.txt; until TitleViewMenuManager 60; save m_openChestCount 0");
}

// The other one has taken that day's gems, and cleared the box.
TEST(TakeOver, WhileThisDeviceSleepsGivesNoDayOfAPassAgain) {
    PlayWithAnAddress("set purchase deliver; run 2");
    IAPManager::instance->PurchaseItem(IAPManager::ProductKey::MonthlyPassA, [](const auto*) {});
    Play("run 3; app blur; set clock 2026-03-05T12:00:00");
    const std::string gifts = "RedeemCode/" + FirebaseLoginManager::userID;
    ASSERT_TRUE(OperatorRead(gifts + "/Self-MonthlyPassA--4-3-2026").Exists());
    TakeTheAccount();
    Play("app focus; run 3");
    EXPECT_FALSE(OperatorRead(gifts + "/Self-MonthlyPassA--5-3-2026").Exists());
}

}  // namespace
