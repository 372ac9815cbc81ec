// What would be lost with an account: the player is asked, or it is kept.
#include "engine/text/Translations.h"
#include "engine/views/Views.h"
#include "game/Play.h"
#include "game/cloud/Account.h"
#include "game/cloud/screens/LinkAccountController.h"
#include "game/events/leaderboards/RankingEventManager.h"
#include "game/roster/lists/EquipmentSelectOrderView.h"
#include "game/roster/rules/Items.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shell/scenes/SceneController.h"
#include "game/shop/purchases/IAPManager.h"
#include "game/shop/purchases/PeriodPass.h"
#include "services/online/OnlineAccounts.h"
#include "services/online/Way.h"

using namespace game;
using services::Answer;
using services::Conditions;

namespace {

void ToRichTitle() { Play("set clock 2026-03-04T12:00:00; prepare saves/Rich.json; call parts/ToTitle.txt; home"); }

void LinkAddress() {
    FirebaseLoginManager::instance->LinkAccountWithEmail("ann@example.org", "secret1",
                                                         [](const std::string& error) { EXPECT_EQ(error, ""); });
    World::Run(1);
}

// And is signed in to it.
std::string CreateAccount() {
    Heard<services::Account> created;
    services::Get().accounts->Create("ann@example.org", "secret1", created.Reply());
    return created.Wait().result.id;
}

void SetNewPassword(const std::string& password) {
    Heard<void> sent;
    services::Get().accounts->SendPasswordReset("ann@example.org", sent.Reply());
    sent.Wait();
    services::UseMailCode(CodeInLatestMail(), password);
}

// Logs out, with a second for each request, and does that half a second later.
std::string LogOutWith(const std::function<void()>& meanwhile) {
    const std::string node = "User/" + FirebaseLoginManager::userID;
    Conditions::delay = 1;
    FirebaseLoginManager::instance->LogOutOnceSaved([] { ADD_FAILURE() << "the player stays"; });
    World::Run(0.5);
    meanwhile();
    EXPECT_TRUE(World::RunUntil([] { return FirebaseLoginManager::userID.empty(); }, 10));
    return node;
}

TEST(AccountLoss, ANewPasswordElsewhereAsksForItAndKeepsTheGame) {
    ToRichTitle();
    LinkAddress();
    const std::string user = FirebaseLoginManager::userID;
    SetNewPassword("secret2");
    PlayerSaveDataManager::instance->UpdateGem(777);
    Play("until WhyLeftPopUp 20");
    EXPECT_EQ(Object::FindAnywhere("WhyLeftText")->GetComponent<Text>()->text, Translations::Get("Account_SessionEnded"));
    Play(
        "press LogInAgainButton 20; run 1; type passwordInput secret2; press SubmitButton; until TitleViewMenuManager 30; run 2; save "
        "iap_gem "
        "1377");
    EXPECT_EQ(FirebaseLoginManager::userID, user);
    EXPECT_EQ(Online("iap_gem"), "1377");
}

// It is on this device alone, and another one has gone on with the account meanwhile.
TEST(AccountLoss, WhatIsEarnedAfterTheSessionsEndIsNotDroppedUnasked) {
    ToRichTitle();
    LinkAddress();
    Play("press PlayButton; until SelectAbilityView 20; run 1");
    const std::string user = FirebaseLoginManager::userID;
    SetNewPassword("secret2");
    World::Run(1);
    PlayerSaveDataManager::instance->UpdateGem(777);
    OperatorWrite("DeviceID/" + user, R"("tablet")");
    OperatorWrite("User/" + user + "/deviceVersions/tablet", "99");
    SceneController::instance->ChangeMainScene(SceneController::eScene::TitleView, /*showLoading=*/true);
    Play("press LogInAgainButton 30; run 1; type passwordInput secret2; press SubmitButton");
    Play("press HereButton 20; until TitleViewMenuManager 30; save iap_gem 1377");
}

// All that this device has is the new day and week.
TEST(AccountLoss, ANewPasswordElsewhereLeavesNothingToAskAboutWhereNothingWasPlayed) {
    ToRichTitle();
    LinkAddress();
    Play("run 5; app blur; set clock 2026-03-05T12:00:00");
    SetNewPassword("secret2");
    OperatorWrite("DeviceID/" + FirebaseLoginManager::userID, R"("tablet")");
    Play("app focus; press LogInAgainButton 20; run 1; type passwordInput secret2; press SubmitButton; until TitleViewMenuManager 30");
}

TEST(AccountLoss, ARunGoesOnAfterTheSessionsEndAlsoWhenThePlayerComesBackToIt) {
    ToRichTitle();
    LinkAddress();
    Play("press PlayButton; fight 6");
    SetNewPassword("secret2");
    Play("run 1; app blur; run 30; app focus; run 5");
    EXPECT_FALSE(GameManager::instance->IsAskingToConnect());
}

TEST(AccountLoss, AGameWhoseSessionHasEndedIsSaidToBelongToItsAddress) {
    ToRichTitle();
    LinkAddress();
    SetNewPassword("secret2");
    Play("press LogInAgainButton 20; run 1; type emailInput ada@example.org; type passwordInput secret1; press SubmitButton; run 1");
    EXPECT_NE(Object::FindAnywhere("LoseText")->GetComponent<Text>()->text.find("belongs to ann@example.org"), std::string::npos);
}

// Or a log-in to the account before would put it over that one's own.
TEST(AccountLoss, AGameThatIsLoadedIsItsAccountsAlsoWhenTheLogInIsCutShort) {
    const std::string other = CreateAccount();
    Write("User/" + other, Value::Parse(R"({"readable_id":"123456789","t_tutorialPhase":1,"h_heroLevels":{"1":0}})"));
    services::Get().accounts->SignOut();
    StartedGame game;
    game.StartNewPlayer();
    Conditions::FailNext(Answer::TimedOut(), "Write DeviceID/");
    game.login->EmailLogin("ann@example.org", "secret1");
    World::Run(1);
    NewPlayerPrefs::Close();  // what follows reads the file
    EXPECT_EQ(Value::Parse(NewPlayerPrefs::GetString("data").value_or("{}"))["readable_id"], Value("123456789"));
    EXPECT_EQ(Session::OwnerOfLocalSave(), other);
}

TEST(AccountLoss, ALogOutTakesAlongWhatChangesMeanwhile) {
    ToRichTitle();
    LinkAddress();
    const std::string node = LogOutWith([] { PlayerSaveDataManager::instance->UpdateGem(77); });
    services::Device::hasNetwork = false;  // its last write is lost
    World::Run(3);
    EXPECT_EQ(OperatorRead(node + "/iap_gem").Json(), "677");
}

// The player was offline, another device has the account, and this one hasn't heard of it yet.
TEST(AccountLoss, ALogOutThatIsRefusedKeepsTheGame) {
    ToRichTitle();
    LinkAddress();
    services::Device::hasNetwork = false;
    PlayerSaveDataManager::instance->UpdateGem(77);
    World::Run(1);
    services::Device::hasNetwork = true;
    LogOutWith([] { services::Server::Get().sql.Do("UPDATE binding SET session = 'of the tablet'"); });
    EXPECT_EQ(Value::Parse(NewPlayerPrefs::GetString("data").value_or("{}"))["iap_gem"], Value(677));
}

TEST(AccountLoss, ALogOutOnAFullDiskLeavesNobodyElseTheGame) {
    {
        StartedGame game;
        game.StartNewPlayer();
        PlayerSaveDataManager::instance->UpdateGem(77);
        World::Run(1);
        std::filesystem::create_directory(Files::DataFolder() + "/PlayerPrefs.txt.fresh.new");
        game.login->LogOut();
        World::Run(1);
    }
    World::Shutdown();
    StartedGame game;
    EXPECT_EQ(Save().iap_gem, 0);
}

TEST(AccountLoss, AKillAfterALogOutTakesNoSettings) {
    StartedGame game;
    game.StartNewPlayer();
    NewPlayerPrefs::SetInt("isMusicOn", 7);
    game.login->LogOut();
    World::Run(1);
    NewPlayerPrefs::Close();  // what follows reads the file
    EXPECT_EQ(NewPlayerPrefs::GetInt("isMusicOn"), 7);
}

TEST(AccountLoss, ALogOutKeepsAGameThatIsOnThisDeviceAlone) {
    services::Device::SetId("here");
    const std::string user = SignInAnonymously();
    Write("User/" + user, Value::Parse(R"({"readable_id":"123456789","versionIndex":58,"iap_drawCounts":{"odd":3.5}})"));
    Write("DeviceID/" + user, "here");
    NewPlayerPrefs::SetString("data", R"({"readable_id":"123456789","versionIndex":57,"iap_gem":900})");
    NewPlayerPrefs::SetBool("didUpdateOct22", true);
    StartedGame game;
    ASSERT_EQ(game.settled, 1);
    game.login->LogOutOnceSaved([] {});
    World::Run(1);
    EXPECT_EQ(Value::Parse(NewPlayerPrefs::GetString("data").value_or("{}"))["iap_gem"], Value(900));
}

TEST(AccountLoss, AStartWithoutTheOldAccountHasAnIdOfItsOwn) {
    ToRichTitle();
    LinkAddress();
    const std::string id = Save().readable_id, user = FirebaseLoginManager::userID;
    SetNewPassword("secret2");
    Play("until WhyLeftPopUp 20; key Back; press StartButton 2; until TitleViewMenuManager 30; run 2; save iap_gem 600");
    EXPECT_NE(Save().readable_id, id);
    EXPECT_EQ(Read("UserID/" + id).Text(), user);
    EXPECT_EQ(Read("UserID/" + Save().readable_id).Text(), FirebaseLoginManager::userID);
}

// Else gifts for it would go to the account that it has left.
TEST(AccountLoss, AGameThatGoesOnWithAnAccountWithoutOneHasAnIdOfItsOwn) {
    const std::string other = CreateAccount();
    services::Get().accounts->SignOut();
    ToRichTitle();
    FirebaseLoginManager::instance->EmailLogin("ann@example.org", "secret1");
    Play("until-gone TitleViewMenuManager 10; until TitleViewMenuManager 30; run 2; save iap_gem 600");
    EXPECT_EQ(FirebaseLoginManager::userID, other);
    EXPECT_EQ(Read("UserID/" + Save().readable_id).Text(), other);
}

// The store took the money just before.
TEST(AccountLoss, WhatAGamePaidForFollowsItToAnotherAccount) {
    CreateAccount();
    services::Get().accounts->SignOut();
    ToRichTitle();
    Play("set purchase deliver; run 2; set fail Store Init");
    Conditions::FailNext(Answer::TimedOut(), "Buy ", /*applied=*/true);
    IAPManager::instance->PurchaseItem(IAPManager::ProductKey::GemsXS, [](const auto*) {});
    FirebaseLoginManager::instance->EmailLogin("ann@example.org", "secret1");
    Play("until-gone TitleViewMenuManager 10; until TitleViewMenuManager 30; run 10; save iap_gem 700");
}

// The old account keeps the pass, too, but the player may never get back there.
TEST(AccountLoss, SoDoesItsPaidPass) {
    ToRichTitle();
    LinkAddress();
    Play("set purchase deliver; run 2");
    IAPManager::instance->PurchaseItem(IAPManager::ProductKey::MonthlyPassA, [](const auto*) {});
    World::Run(3);
    ASSERT_TRUE(IAPManager::instance->passes->at(IAPManager::ProductKey::MonthlyPassA)->isActivated);
    SetNewPassword("secret2");
    Play("until WhyLeftPopUp 20; key Back; press StartButton 2; until TitleViewMenuManager 30; run 5");
    EXPECT_TRUE(IAPManager::instance->passes->at(IAPManager::ProductKey::MonthlyPassA)->isActivated);
    EXPECT_NE(Read("PeriodPass/MonthlyPassA/Users/" + FirebaseLoginManager::userID).Text(), "");
}

TEST(AccountLoss, SoDoesANewPlayersWeekOfGifts) {
    Play("set clock 2026-03-04T12:00:00; prepare saves/Rich.json");
    Play(R"(prepare {"de_dailyEventRecord": {"NewbieLoginEvent": 1}, "de_lastGrantDays": {"NewbieLoginEvent": 20515}})");
    Play("call parts/ToTitle.txt; home");
    LinkAddress();
    SetNewPassword("secret2");
    Play("until WhyLeftPopUp 20; key Back; press StartButton 2; until TitleViewMenuManager 30; run 5");
    Play("save de_dailyEventRecord/NewbieLoginEvent 2");
    Play("home; app blur; set clock 2026-03-05T12:00:00; app focus; run 5; save de_dailyEventRecord/NewbieLoginEvent 3");
}

// Or the rows of a pass would close again, also those of tracks and levels that were bought.
TEST(AccountLoss, SoDoesWhatItHasReachedInAnEvent) {
    const auto upload = [] {
        RankingEventManager::UploadRecord(81, RankingEvent::EventType::RaidBoss, "Raid", [](bool) {}, 0);
        World::Run(2);
        return RankingEventManager::myRecords.at("Raid")->totalRewardScore;
    };
    const auto read = [](const char* event) {
        Heard<RankingEventManager::Record> record;
        RankingEventManager::GetMyRecord(event, RankingEvent::EventType::RaidBoss, record.Reply(), /*forceRefresh=*/false);
        return record.Wait().result;
    };
    ToRichTitle();
    LinkAddress();
    const std::string former = FirebaseLoginManager::userID;
    EXPECT_EQ(upload(), 3);
    SetNewPassword("secret2");
    Play("until WhyLeftPopUp 20; key Back; press StartButton 2; until TitleViewMenuManager 30; run 5");
    const RankingEventManager::Record record = read("Raid");
    ASSERT_TRUE(record);
    EXPECT_EQ(record->totalRewardScore, 3);
    EXPECT_EQ(upload(), 6);
    const int hero = RankingEventManager::currRankHeroID;
    EXPECT_TRUE(Read(RankingEventManager::GetScoreListKey("Raid", FirebaseLoginManager::userID, hero)).Exists());

    // Somebody goes on with the former account.
    const std::string now = std::to_string(DateTime::UtcNow().Milliseconds());
    OperatorWrite(RankingEventManager::GetFullRecordKey("NextRaid", former),
                  (R"({"totalRewardScore":9,"lastResults":[)" + now + "]}").c_str());
    EXPECT_FALSE(read("NextRaid"));
}

TEST(AccountLoss, AlsoWhenTheStartWithTheOtherAccountIsTriedAgain) {
    ToRichTitle();
    LinkAddress();
    RankingEventManager::UploadRecord(81, RankingEvent::EventType::RaidBoss, "Raid", [](bool) {}, 0);
    World::Run(2);
    SetNewPassword("secret2");
    Play("until WhyLeftPopUp 20; key Back; set fail \"Write DeviceID\"; press StartButton 2; press RetryButton 20");
    Play("until TitleViewMenuManager 30; run 5");
    Heard<RankingEventManager::Record> record;
    RankingEventManager::GetMyRecord("Raid", RankingEvent::EventType::RaidBoss, record.Reply(), /*forceRefresh=*/false);
    ASSERT_TRUE(record.Wait().result);
    EXPECT_EQ(record.result->totalRewardScore, 3);
}

// Another player has an account, with the address of parts/SendAddress.txt.
void ToRichTitleBesideAnothersGame(int itsTutorialPhase) {
    const std::string other = CreateAccount();
    Write("User/" + other, Value::Parse(R"({"readable_id":"123456789","pl_playerName":"Other","h_heroLevels":{"1":0}})"));
    Write("User/" + other + "/t_tutorialPhase", itsTutorialPhase);
    services::Get().accounts->SignOut();
    ToRichTitle();
}

TEST(AccountLoss, AGameWithoutAnAddressIsNotLeftUnasked) {
    ToRichTitleBesideAnothersGame(1);
    Play("press DrawerButton; press SettingsButton 2; press AccountButton 2; press ForgetPasswordObj 3; call parts/SendAddress.txt");
    EXPECT_NE(Object::FindAnywhere("LoseText")->GetComponent<Text>()->text.find("600"), std::string::npos);
    Play("press StayButton 2; run 5; save iap_gem 600; press SubmitButton; press LogInAnywayButton 2; run 20; save pl_playerName Other");
}

// The account without an address is gone with it, and all that is played meanwhile.
TEST(AccountLoss, ALogInThatIsUnderWayCantBeLeft) {
    CreateAccount();
    services::Get().accounts->SignOut();
    ToRichTitle();
    Play("press DrawerButton; press SettingsButton 2; press AccountButton 2; press ForgetPasswordObj 3; call parts/SendAddress.txt");
    Conditions::FailNext(Answer::TimedOut(), "SignIn ");
    Play("set delay 3; press LogInAnywayButton 2; key Back; key Back; run 1; expect emailInput ann@example.org");
    Play("run 5; key Back; run 1; press SubmitButton; press LogInAnywayButton 2");
    Play("until-gone TitleViewMenuManager 30; until TitleViewMenuManager 60; run 3");
    EXPECT_EQ(SceneController::instance->backButtonDisable, 0);
}

TEST(AccountLoss, AGameIsMissedAlsoWithinItsFirstSession) {
    StartedGame game;
    game.StartNewPlayer();
    EXPECT_FALSE(FirebaseLoginManager::IsGameLostBy("ann@example.org"));
    Save().t_tutorialPhase = 1;  // its first run is won
    EXPECT_TRUE(FirebaseLoginManager::IsGameLostBy("ann@example.org"));
    LinkAddress();
    EXPECT_FALSE(FirebaseLoginManager::IsGameLostBy("Ann@example.org "));
}

// Their items bear the same numbers.
TEST(AccountLoss, TheNextGameOnADeviceTakesNothingOverThatWasNotedForTheOneBefore) {
    ToRichTitleBesideAnothersGame(40);
    Play("press HeroTab; press EquipPageButton 2; run 1");
    Equipment item;
    item.ID = 7;
    Items::SetLocked(item, true);
    EquipmentSelectOrderView::FilterPart = {2};
    NewPlayerPrefs::SetInt("displayingModeIndex", 2);
    FirebaseLoginManager::instance->EmailLogin("ann@example.org", "secret1");
    Play("until-gone TitleViewMenuManager 10; until TitleViewMenuManager 30; run 2; home; press HeroTab; press EquipPageButton 2; run 1");
    EXPECT_EQ(MapLevelSetting::instance->displayingModeIndex, 0);
    EXPECT_FALSE(Items::IsLocked(item));
    EXPECT_TRUE(EquipmentSelectOrderView::FilterPart.empty());
}

TEST(AccountLoss, ASaveThatCantBeReadGivesWayToNoNewGame) {
    ToRichTitle();
    LinkAddress();
    const std::string node = "User/" + FirebaseLoginManager::userID, id = Save().readable_id;
    Play("press DrawerButton; press SettingsButton 2; press LogOutButton 2; until LogInButton 20");
    OperatorWrite(node + "/iap_drawCounts/odd", "3.5");
    Play("press LogInButton 20; call parts/SendAddress.txt; until UnreadablePopUp 20");
    EXPECT_NE(Object::FindAnywhere("UnreadableText")->GetComponent<Text>()->text.find(id), std::string::npos);
    EXPECT_EQ(OperatorRead(node + "/iap_gem").Json(), "600");
    OperatorWrite(node + "/iap_drawCounts", "null");
    Play("press ReadAgainButton; until TitleViewMenuManager 40; save iap_gem 600");
}

// The online copy is as new, and whole.
TEST(AccountLoss, AFieldThatCantBeReadHereIsTakenFromTheAccount) {
    services::Device::SetId("here");
    const std::string user = SignInAnonymously();
    PlayerSaveData save;
    save.readable_id = "123456789";
    save.t_tutorialPhase = 1;
    save.iap_gem = 900;
    save.versionIndex = 57;
    Value written = ToValue(save);
    Write("User/" + user, written);
    Write("DeviceID/" + user, "here");
    written.Set("iap_gem", "?");
    NewPlayerPrefs::SetString("data", written.ToJson());
    NewPlayerPrefs::SetBool("didUpdateOct22", true);
    StartedGame game;
    EXPECT_EQ(Save().iap_gem, 900);
    EXPECT_EQ(Online("iap_gem"), "900");
    EXPECT_EQ(NewPlayerPrefs::GetString("unreadableData"), written.ToJson());
}

// Who believes in a link that is gone logs out without a warning.
TEST(AccountLoss, ALinkWhoseAnswerIsLostIsALinkAndItsEndIsOne) {
    StartedGame game;
    game.StartNewPlayer();
    Conditions::FailNext(Answer::TimedOut(), "Link", /*applied=*/true);
    LinkAddress();
    EXPECT_EQ(FirebaseLoginManager::providerIds.size(), 1u);
    Conditions::FailNext(Answer::TimedOut(), "Unlink", /*applied=*/true);
    game.login->UnlinkAccount("password", [](const std::string& error) { EXPECT_EQ(error, ""); });
    World::Run(1);
    EXPECT_TRUE(FirebaseLoginManager::providerIds.empty());
}

// Else the next log-in warns that this game belongs to nobody.
TEST(AccountLoss, ALinkThatNobodyHasHeardOfIsLearntLater) {
    StartedGame game;
    game.StartNewPlayer();
    Conditions::FailNext(Answer::TimedOut(), "Link", /*applied=*/true);
    Conditions::FailNext(Answer::TimedOut(), "Reload account");
    game.login->LinkAccountWithEmail("ann@example.org", "secret1", [](const std::string& error) { EXPECT_EQ(error, "DEADLINE_EXCEEDED"); });
    World::Run(10);
    EXPECT_EQ(FirebaseLoginManager::providerIds.size(), 1u);
}

// Else what is played after it would never get online, and the next start would drop it.
TEST(AccountLoss, ALogInWhoseAnswerIsLostIsOne) {
    const std::string other = CreateAccount();
    services::Get().accounts->SignOut();
    ToRichTitle();
    Conditions::FailNext(Answer::TimedOut(), "SignIn ", /*applied=*/true);
    FirebaseLoginManager::instance->EmailLogin("ann@example.org", "secret1");
    Play("until-gone TitleViewMenuManager 10; until TitleViewMenuManager 30");
    EXPECT_EQ(FirebaseLoginManager::userID, other);
}

// The start before it has taken effect unanswered.
TEST(AccountLoss, ALogInThatFailsLeadsToNoAccountWithoutAnAddress) {
    StartedGame game;
    Conditions::FailNext(Answer::TimedOut(), "SignInAnonymously", /*applied=*/true);
    game.login->AnonymousLoginToFirebase();
    World::Run(0.5);
    Conditions::FailNext(Answer::TimedOut(), "SignIn ");
    game.login->EmailLogin("ann@example.org", "secret1");
    World::Run(1);
    EXPECT_EQ(FirebaseLoginManager::userID, "");
}

TEST(AccountLoss, ADeletionWhoseAnswerIsLostIsOne) {
    for (const bool isFar : {false, true}) {
        StartedGame game;
        game.StartNewPlayer();
        if (isFar) services::Request("Delete")(/*waits=*/true);  // which the device hears nothing of
        Conditions::FailNext(Answer::TimedOut(), "Delete account", /*applied=*/!isFar);
        game.login->DeleteAccount([](const std::string& error) { EXPECT_EQ(error, ""); });
        World::Run(1);
        EXPECT_EQ(FirebaseLoginManager::userID, "");
        EXPECT_FALSE(services::Get().accounts->Current());
        EXPECT_FALSE(NewPlayerPrefs::HasKey("data"));
    }
}

TEST(AccountLoss, ANewPasswordWhoseAnswerIsLostIsOne) {
    StartedGame game;
    game.StartNewPlayer();
    LinkAddress();
    for (const bool isApplied : {false, true}) {
        Conditions::FailNext(Answer::TimedOut(), "ChangePassword", isApplied);
        std::string told = "nothing";
        game.login->UpdatePassword("secret2", [&](const std::string& error) { told = error; });
        World::Run(1);
        EXPECT_EQ(told, isApplied ? "" : Answer::TimedOut().message);
    }
}

TEST(AccountLoss, ThePasswordStaysRightAfterANewAddress) {
    StartedGame game;
    game.StartNewPlayer();
    LinkAddress();
    const auto isFine = [](const std::string& error) { EXPECT_EQ(error, ""); };
    game.login->GetAuth(isFine, "secret1");
    game.login->UpdateEmail("ada@example.org", isFine);
    World::Run(1);
    services::UseMailCode(CodeInLatestMail(), "");
    game.login->GetAuth(isFine, "secret1");
    World::Run(1);
    EXPECT_EQ(FirebaseLoginManager::GetUserEmail(), "ada@example.org");
}

}  // namespace
