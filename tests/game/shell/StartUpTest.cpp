#include <gtest/gtest.h>

#include "engine/core/Trouble.h"
#include "engine/records/Files.h"
#include "engine/views/input/Finger.h"
#include "engine/views/widgets/Text.h"
#include "game/Play.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/run/flow/QuestManager.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shell/scenes/SceneController.h"
#include "game/shell/start/StartLoadingViewController.h"
#include "game/title/menu/TitleViewMenuManager.h"
#include "services/Ask.h"
#include "services/Conditions.h"
#include "services/Device.h"

using namespace game;
using services::Conditions;

namespace {

bool Shows(const char* name) {
    const Ref<Object> found = Object::FindAnywhere(name);
    return found && Finger::Obstacle(found).empty();
}
bool ShowsWithin(const char* name, double seconds) {
    return World::RunUntil([name] { return Shows(name); }, seconds);
}

class StartUp : public testing::Test {
protected:
    void SetUp() override { Scene::Load("StartLoadingScene"); }
    void TearDown() override { Conditions::Reset(); }

    static void SignIn() {
        ASSERT_TRUE(ShowsWithin("StartButton", 30));
        Finger::Press("StartButton");
        ASSERT_TRUE(World::RunUntil(&GameManager::IsPlaying, 20));
    }
    static void SkipFirstRun() {
        QuestManager::instance->SkipButtonOnClick();
        ASSERT_TRUE(ShowsWithin("SkipButton", 10));
        QuestManager::instance->BackToTitle();
    }
    static void ExpectTitle() {
        EXPECT_TRUE(World::RunUntil([] { return TitleViewMenuManager::instance && !StartLoadingViewController::instance; }, 30));
        World::Run(1);
        EXPECT_EQ(Scene::LoadedNames(), std::vector<std::string>{"TitleView_PlayerIconVersion"});
        for (const char* control : {"SkipButton", "CloseCalendarButton", "DiceButton", "ConfirmButton"}) {  // lesson, first present, name
            ASSERT_TRUE(ShowsWithin(control, 5)) << control;
            Finger::Press(control);
        }
        EXPECT_EQ(SceneController::instance->backButtonDisable, 0);
    }
};

TEST_F(StartUp, ANewPlayerSignsInAndComesToTheTitle) {
    SignIn();
    SkipFirstRun();
    ExpectTitle();
}

TEST_F(StartUp, BeginsAnewAfterALogOut) {
    ASSERT_TRUE(ShowsWithin("StartButton", 30));
    Finger::Press("StartButton");
    ASSERT_TRUE(World::RunUntil([] { return !FirebaseLoginManager::myUserDB.empty(); }, 5));
    FirebaseLoginManager::instance->LogOut();  // by another device, while the start still goes on
    SignIn();
    SkipFirstRun();
    ExpectTitle();
    services::Device::hasNetwork = false;
    FirebaseLoginManager::instance->LogOut();
    ASSERT_TRUE(ShowsWithin("NoNetworkPopUp", 10));  // nothing covers it
    services::Device::hasNetwork = true;
    Finger::Press("RetryButton");
    SignIn();
    SkipFirstRun();
    ExpectTitle();
}

// From the title's settings: what the title has loaded belongs to the account before.
TEST_F(StartUp, BeginsAnewWithAnotherAccount) {
    ASSERT_TRUE(ShowsWithin("StartButton", 30));
    Heard<services::Account> created;
    services::Get().accounts->Create("ann@example.org", "secret1", created.Reply());
    const std::string user = created.Wait().result.id;
    PlayerSaveData save;
    save.t_tutorialPhase = 1;
    save.readable_id = "123456789";
    save.iap_gem = 42;
    Write("User/" + user, Value::Parse(ToJson(save)));
    services::Get().accounts->SignOut();
    SignIn();
    SkipFirstRun();
    ExpectTitle();
    FirebaseLoginManager::instance->EmailLogin("ann@example.org", "secret1");
    EXPECT_TRUE(World::RunUntil([] { return static_cast<bool>(StartLoadingViewController::instance); }, 10));
    ExpectTitle();
    EXPECT_EQ(FirebaseLoginManager::userID, user);
    EXPECT_EQ(PlayerSaveDataManager::data->iap_gem, 42 + 100);  // with the first present
}

TEST_F(StartUp, WaitsForANetwork) {
    services::Device::hasNetwork = false;
    ASSERT_TRUE(ShowsWithin("NoNetworkPopUp", 2));
    World::Run(30);
    EXPECT_FALSE(Shows("badNetworkObj"));
    Finger::Press("RetryButton");
    EXPECT_TRUE(ShowsWithin("NoNetworkPopUp", 1));
    services::Device::hasNetwork = true;
    Finger::Press("RetryButton");
    SignIn();
}

TEST_F(StartUp, TellsWhichFileIsInTheWayAndThatTheDiskIsFull) {
    const std::string device = Files::DataFolder() + "/device";
    Files::Write(device + "/strange", "");
    ASSERT_TRUE(ShowsWithin("NoNetworkPopUp", 2));
    const std::string told = Finger::Find("NoNetworkPopUp/message")->GetComponent<Text>()->text;
    EXPECT_NE(told.find(device), std::string::npos) << told;
    Files::Remove(device);
    Trouble::decide = [](Trouble::Place place, std::string_view) {
        return place == Trouble::Place::File ? Trouble::Kind::Failed : Trouble::Kind::None;
    };
    Play("press RetryButton; until NoNetworkPopUp 1; expect NoNetworkPopUp/title \"The game can't be saved\"");
    Trouble::decide = {};
    Play("press RetryButton");
    SignIn();
}

TEST_F(StartUp, OffersANewTryWhenAManagerCantBeLoaded) {
    Play("set load-fail AudioManager; press StartButton 30; until RetryButton 10");
    Play("set load-fail PartyManager; press RetryButton 2; run 5; press RetryButton; until PauseButton 20");
    EXPECT_TRUE(AudioManager::instance);
}

TEST_F(StartUp, GoesOnWhenTheServerIsBack) {
    Conditions::FailNext(services::Answer::TimedOut(), "GetServerTimestamp");
    Conditions::FailNext(services::Answer::TimedOut(), "CheckServerStatus");
    ASSERT_TRUE(ShowsWithin("NoInternetRetryButton", 40));
    Finger::Press("NoInternetRetryButton");
    World::Run(0.1);
    EXPECT_FALSE(Shows("badNetworkObj"));
    SignIn();
}

TEST_F(StartUp, TellsWhenItTakesLong) {
    Conditions::delay = 25;
    Conditions::timeOut = 60;
    ASSERT_TRUE(ShowsWithin("badNetworkObj", 21));
    Conditions::delay = 0;
    Finger::Press("ClearDataButton");
    Finger::Press("ClearDataNoButton");
    Finger::Press("ClearDataButton");
    Finger::Press("ClearDataYesButton");
    EXPECT_FALSE(Shows("badNetworkObj"));
    SignIn();
}

// --- A player who comes back: where does the game begin? ---

struct Return {
    const char* restartData;
    const char* scene;
};
void PrintTo(const Return& entry, std::ostream* out) { *out << (entry.restartData ? entry.restartData : "no run"); }
class ComingBack : public testing::TestWithParam<Return> {};

TEST_P(ComingBack, BeginsWhereTheRunEnded) {
    PlayerSaveData save;
    save.t_tutorialPhase = 1;
    save.readable_id = "123456789";
    SignInAnonymously();
    NewPlayerPrefs::SetString("data", ToJson(save));
    NewPlayerPrefs::SetBool("didUpdateOct22", true);
    if (GetParam().restartData) NewPlayerPrefs::SetString("RestartData", GetParam().restartData);
    Scene::Load("StartLoadingScene");
    EXPECT_TRUE(World::RunUntil([] { return Scene::Loaded(GetParam().scene); }, 30));
}
INSTANTIATE_TEST_SUITE_P(StartUp, ComingBack,
                         testing::Values(Return{nullptr, "TitleView_PlayerIconVersion"},
                                         Return{R"({"heroCurrHP":12.5})", "TitleView_PlayerIconVersion"},  // offered there
                                         Return{R"({"heroCurrHP":0})", "InGameScene"},  // lost: its end is still to be seen
                                         Return{R"( {"heroCurrHP":0})", "TitleView_PlayerIconVersion"},
                                         Return{R"({"heroCurrHP":)", "TitleView_PlayerIconVersion"}));

TEST(StartUpAfterASignIn, OffersANewTryWhenTheOtherAccountCantBeRead) {
    Heard<services::Account> created;
    services::Get().accounts->Create("ann@example.org", "secret1", created.Reply());
    Write("User/" + created.Wait().result.id, Value::Parse(R"({"t_tutorialPhase": 1, "iap_gem": 42})"));
    services::Get().accounts->SignOut();
    Play("prepare saves/AfterActOne.json; call parts/ToTitle.txt; set fail User/" + created.result.id + "; set fail User/" +
         created.result.id);
    FirebaseLoginManager::instance->EmailLogin("ann@example.org", "secret1");
    Play("press RetryButton 30; until TitleViewMenuManager 30; save iap_gem 42");
}

}  // namespace
