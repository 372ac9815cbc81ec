// Two devices of one player, and one that was set up from a copy of the first one's data. Each is a process of its own that plays as it is
// told, step by step, so that a run can be repeated from its seed. They sign in, make progress, lose the network, answers and sessions, and
// are killed, in random order.
#include <csignal>
#include <filesystem>
#include <fstream>
#include <set>
#include <sstream>

#include <sys/wait.h>
#include <unistd.h>

#include "TestTemplate.h"
#include "engine/views/widgets/Text.h"
#include "game/Managers.h"
#include "game/Play.h"
#include "game/cloud/Account.h"
#include "game/cloud/screens/LinkAccountController.h"
#include "game/cloud/screens/SaveQuestionView.h"
#include "game/data/rewards/BundleContent.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shell/scenes/SceneController.h"
#include "game/shell/start/StartLoadingViewController.h"
#include "game/shop/purchases/IAPManager.h"
#include "game/shop/purchases/Sale.h"
#include "game/title/menu/TitleViewMenuManager.h"

using namespace game;
using services::Answer;
using services::Conditions;

namespace {

constexpr const char* ADDRESS = "ann@example.org";
constexpr const char* PASSWORD = "secret1";

std::string NodeOfPlayer() {
    services::Server& server = services::Server::Get();
    services::Sql::Run run = server.sql.Query("SELECT id FROM account WHERE email = ?1", ADDRESS);
    return run.Next() ? "User/" + run.Text(0) : "";
}

std::set<std::string> Progress(const services::Snapshot& save) {
    std::set<std::string> all;
    for (const char* field : {"clearedDescendedDungeons", "eq_timeLimitEquipments"})
        for (const services::Snapshot& entry : save.Child(field).Children()) all.insert(field + ("/" + entry.Key()));
    return all;
}

// --- Within a device's process ---

class Player {
public:
    // Continues as the start screen does whenever a save is settled.
    void Frames(int count) {
        for (int i = 0; i < count; ++i) {
            World::Frame();
            ShowStartWhenLoggedOut();
            if (screen->NoNetworkPopUp->ActiveSelf()) TryAgain();
            if (SaveQuestionView::instance) {
                isGivenUp = true;
                SaveQuestionView::instance->ChooseOnline();
            }
            if (continued == game.settled) continue;
            continued = game.settled;
            if (std::exchange(isGivenUp, false)) mine.clear();
            StartLoadingViewController::instance = nullptr;
            game.login->SetUpDeviceSync();
            game.login->DataStructureUpdate();
        }
        ExpectNothingDropped();
    }
    // Something that must not get lost: in a map that is sent whole, and as one entry of another.
    void Progress(int number) {
        if (StartLoadingViewController::instance) return;
        Save().clearedDescendedDungeons["Dungeon" + std::to_string(number)] = 1;
        Save().eq_timeLimitEquipments[number] = "09-01-2025";
        FirebaseLoginManager::SaveData("/clearedDescendedDungeons", Save().clearedDescendedDungeons, true);
        FirebaseLoginManager::SaveData("/eq_timeLimitEquipments/" + std::to_string(number), "09-01-2025");
        PlayerSaveDataManager::instance->SaveData();
        ExpectNothingDropped();
    }
    // What has left this device is online, unless the player was asked.
    void ExpectNothingDropped() {
        if (isGivenUp) return;
        const std::set<std::string> online = ::Progress(OperatorRead(NodeOfPlayer())), now = ::Progress({"", ToValue(Save())});
        for (const std::string& entry : std::exchange(mine, now))
            EXPECT_TRUE(now.contains(entry) || online.contains(entry)) << entry << " was dropped unasked";
    }
    void LogIn() {
        // Whose session has ended during a run plays on before he is asked.
        const bool isPlaying = !FirebaseLoginManager::userID.empty();
        if (!isPlaying && !services::Get().accounts->Current()) game.login->EmailLogin(ADDRESS, PASSWORD);
    }
    void LogOut() {
        if (!StartLoadingViewController::instance) game.login->LogOutOnceSaved([] {});
        ShowStartWhenLoggedOut();
    }
    // While an earlier try may still be under way.
    void BeginAnew() {
        const bool isAtStart = StartLoadingViewController::instance && continued == game.settled;
        if (isAtStart && !FirebaseLoginManager::userID.empty()) game.login->Init([this] { ++game.settled; });
    }

private:
    void ShowStartWhenLoggedOut() {
        if (FirebaseLoginManager::userID.empty()) StartLoadingViewController::instance = screen;
    }
    void TryAgain() {
        screen->NoNetworkPopUp->SetActive(false);
        GameManager::instance->isInited = true;  // the clock is set already
        game.login->Init([this] { ++game.settled; });
    }
    // The start screen, as far as a sign-in sees it.
    static Ref<StartLoadingViewController> MakeStartScreen() {
        const Ref<Object> object = Object::Create("start");
        object->SetActive(false);
        const Ref<StartLoadingViewController> screen = object->AddComponent<StartLoadingViewController>();
        screen->LoadingObj = screen->badNetworkObj = screen->CanvasTrans = Object::Create("part", object);
        screen->NoNetworkPopUp = Object::Create("new try", object);
        for (const char* text : {"title", "message"}) Object::Create(text, screen->NoNetworkPopUp)->AddComponent<Text>();
        screen->NoNetworkPopUp->SetActive(false);
        screen->LoginView = TestTemplate("LoginView");
        return screen;
    }

    std::set<std::string> mine = ::Progress({"", Value::Parse(NewPlayerPrefs::GetString("data").value_or("{}"))});
    Ref<StartLoadingViewController> screen = MakeStartScreen();
    StartedGame game;
    int continued = 0;
    bool isGivenUp = false;  // the player has chosen the other device's game
};

// Plays the whole game from its start, and buys gems.
class Buyer {
public:
    Buyer() { Conditions::purchase = Conditions::Purchase::Deliver; }
    // Whatever the game asks is answered.
    void Seconds(int count) {
        for (int i = 0; i < 4 * count; ++i) {
            ::Play("run 0.25");
            GoOn();
        }
    }
    void LevelUp() {
        if (!IsAtTitle()) return;
        ++Save().h_heroLevels[1];
        SaveChanged(Save().h_heroLevels);
    }
    void Buy() {
        if (!IsAtTitle() || !IAPManager::instance->IsInitialized()) return;
        const Value before = Pending();
        IAPManager::instance->PurchaseItem(ProductKey::GemsXS, [](const auto*) {});
        for (int frame = 0; frame < 200; ++frame) {
            World::Frame();
            const Value now = Pending();
            for (const auto& [transaction, kept] : now.Fields())
                if (!before.Find(transaction)) return Note(transaction, Sale::Read(kept.Items()[1].Text()).contents.at(0)->firstValue);
        }
    }

private:
    static bool IsAtTitle() {
        return TitleViewMenuManager::instance && !SceneController::instance->IsChangingScene() && !FirebaseLoginManager::userID.empty();
    }
    static Value Pending() {
        const std::string file = Files::DataFolder() + "/purchases.json";
        return Value::Parse(Files::Exists(file) ? Files::Read(file) : "{}");
    }
    // Beside the devices' folders: what the store took money for.
    static void Note(const std::string& transaction, int gems) {
        std::ofstream(Files::DataFolder() + "/../paid", std::ios::app) << transaction << " " << gems << "\n";
    }
    void GoOn() {
        if (SaveQuestionView::instance) {
            const bool isHere = Random::drawing.NextWhole(0, 2) == 0;
            return isHere ? SaveQuestionView::instance->ChooseHere() : SaveQuestionView::instance->ChooseOnline();
        }
        if (GameManager::instance->IsAskingToConnect()) GameManager::instance->CheckIfInternetBack();
        if (const Ref<StartLoadingViewController> start = StartLoadingViewController::instance;
            start && start->NoNetworkPopUp->ActiveSelf())
            start->RetryNetwork();
        const bool isAsked = LinkAccountController::instance && !services::Get().accounts->Current();
        if (isAsked && Time::real > nextLogIn) {
            nextLogIn = Time::real + 5;
            FirebaseLoginManager::instance->EmailLogin(ADDRESS, PASSWORD);
        }
    }

    double nextLogIn = 0;
};

struct Command {
    char what = 0;
    int number = 0;
};

void Obey(Player& player, const Command& command) {
    if (command.what == 'f') player.Frames(command.number);
    else if (command.what == 'p') player.Progress(command.number);
    else if (command.what == 'l') player.LogIn();
    else if (command.what == 'o') player.LogOut();
    else if (command.what == 'b') player.BeginAnew();
}

void Obey(Buyer& player, const Command& command) {
    if (command.what == 's') player.Seconds(command.number);
    else if (command.what == 'u') player.LevelUp();
    else if (command.what == 'g') player.Buy();
}

// `from`, `to`: pipes to the test.
template <class P> [[noreturn]] void Play(int from, int to) {
    World::Shutdown();  // forgets what the test's own process had open
    Log::quietest = Log::Kind::Error;
    auto player = std::make_unique<P>();
    for (Command command; read(from, &command, sizeof command) == sizeof command;) {
        EXPECT_TRUE(World::Try("the step", [&] { Obey(*player, command); })) << command.what;
        if (command.what == 'n') services::Device::hasNetwork = command.number != 0;
        else if (command.what == 'a') Conditions::FailNext(Answer::Failed(services::INTERNAL, "INTERNAL"), "", command.number != 0);
        else if (command.what == 'd') Conditions::delay = command.number * 0.02;
        else if (command.what == 'w') NewPlayerPrefs::Finish();
        else if (command.what == 'q') World::Shutdown();
        if (testing::Test::HasFailure()) _exit(1);
        if (write(to, &command.what, 1) != 1 || command.what == 'q') break;
    }
    _exit(0);
}

// --- The test's side ---

struct Phone {
    std::string name;
    void (*play)(int from, int to) = &Play<Player>;
    pid_t process = 0;
    int to = 0, from = 0;

    void Start() {
        const std::string folder = Files::DataFolder();
        services::SetServerFolder(folder + "/server");  // closes the file, which must not be open in a fork
        int commands[2], answers[2];
        ASSERT_EQ(pipe(commands), 0);
        ASSERT_EQ(pipe(answers), 0);
        process = fork();
        if (process == 0) {
            alarm(120);
            close(commands[1]);
            close(answers[0]);
            Files::SetDataFolder(folder + "/" + name);
            play(commands[0], answers[1]);
        }
        close(commands[0]);
        close(answers[1]);
        to = commands[1];
        from = answers[0];
    }
    void Tell(char what, int number = 0) const {
        const Command command{what, number};
        char answer = 0;
        ASSERT_EQ(write(to, &command, sizeof command), static_cast<ssize_t>(sizeof command));
        ASSERT_EQ(read(from, &answer, 1), 1) << name << " has ended within its step";
    }
    // "p7 f30 q": makes progress 7, goes on for 30 frames, and quits. It is started where it isn't running.
    void Do(const char* steps) {
        if (process == 0) Start();
        std::istringstream all(steps);
        for (std::string step; all >> step;)
            if (step == "q") End(/*isKilled=*/false);
            else Tell(step[0], std::atoi(step.c_str() + 1));
    }
    void End(bool isKilled) {
        if (isKilled) kill(process, SIGKILL);
        else Tell('q');
        waitpid(process, nullptr, 0);
        close(to);
        close(from);
        process = 0;
    }
};

// It has the same id, and is signed in. The original may go on. Whether there is one.
bool HasCopiedData(const Phone& from, const Phone& to) {
    const std::filesystem::path folder = Files::DataFolder(), original = folder / from.name, copy = folder / to.name;
    if (exists(copy) || !exists(original)) return exists(copy);
    if (from.process != 0) from.Tell('w');  // its file is written by a thread
    std::filesystem::copy(original, copy, std::filesystem::copy_options::recursive);
    return true;
}

// One step of one device.
void Step(Phone& phone, Random& chance, int& progress) {
    const int dice = chance.NextWhole(0, 100);
    if (phone.process == 0) {
        if (dice < 50) phone.Start();
    } else if (dice < 40) {
        phone.Tell('f', chance.NextWhole(1, 60));
    } else if (dice < 41) {
        phone.Tell('o');
    } else if (dice < 45) {
        phone.Tell('b');
    } else if (dice < 75) {
        phone.Tell('p', ++progress);
    } else if (dice < 82) {
        phone.Tell('l');
    } else if (dice < 89) {
        phone.Tell('n', dice < 87);
    } else if (dice < 93) {
        phone.Tell('a', dice < 91);
    } else if (dice < 95) {
        phone.Tell('d', chance.NextWhole(0, 30));
    } else if (dice < 96) {
        services::Server::Get().sql.Do("DELETE FROM session");  // as a new password does
    } else {
        phone.End(dice < 98);
    }
}

// The devices lie in folders beside the server's.
void MakeAccount() {
    services::SetServerFolder(Files::DataFolder() + "/server");
    Heard<services::Account> created;
    services::Get().accounts->Create(ADDRESS, PASSWORD, created.Reply());
    created.Wait();
    services::Get().accounts->SignOut();
    World::Run(0.1);
}

class TwoDevices : public testing::TestWithParam<int> {};

TEST_P(TwoDevices, LoseNothingThatWasConfirmed) {
    Files::DataFolder();
    Phone phones[] = {{"first"}, {"second"}, {"copy of the first"}};
    Random chance(static_cast<std::uint64_t>(GetParam()));
    MakeAccount();
    std::set<std::string> confirmed;
    int progress = 0;
    for (int step = 0; step < 400 && !HasFailure(); ++step) {
        const int count = step > 150 && HasCopiedData(phones[0], phones[2]) ? 3 : 2;
        Step(phones[chance.NextWhole(0, count)], chance, progress);
        const std::set<std::string> online = Progress(OperatorRead(NodeOfPlayer()));
        for (const std::string& entry : confirmed) EXPECT_TRUE(online.contains(entry)) << entry << " is gone after step " << step;
        confirmed.insert(online.begin(), online.end());
    }
    EXPECT_GT(confirmed.size(), 10u);
    for (Phone& phone : phones)
        if (phone.process != 0) phone.End(true);
}

// Whichever copy of the save goes on, and whatever the player has answered.
TEST_P(TwoDevices, GrantWhatWasPaidForOnce) {
    Phone phones[] = {{"first", &Play<Buyer>}, {"second", &Play<Buyer>}, {"copy of the first", &Play<Buyer>}};
    Random chance(static_cast<std::uint64_t>(GetParam()));
    MakeAccount();
    OperatorWrite(NodeOfPlayer(),
                  R"({"readable_id":"123456789","t_tutorialPhase":40,"pl_playerName":"Ann","iap_gem":600,"h_heroLevels":{"1":0}})");
    phones[0].Start();
    phones[0].Tell('s', 15);
    const std::int64_t gems = OperatorRead(NodeOfPlayer() + "/iap_gem").Get().Whole();
    for (int step = 0; step < 60 && !HasFailure(); ++step) {
        const int count = step > 30 && HasCopiedData(phones[0], phones[2]) ? 3 : 2;
        Phone& phone = phones[chance.NextWhole(0, count)];
        const int dice = chance.NextWhole(0, 100);
        if (phone.process == 0) phone.Start();
        else if (dice < 30) phone.Tell('s', chance.NextWhole(1, 10));
        else if (dice < 45) phone.Tell('u');
        else if (dice < 70) phone.Tell('g');
        else if (dice < 80) phone.Tell('n', dice < 77);
        else if (dice < 85) phone.Tell('a', dice < 83);
        else if (dice < 88) phone.Tell('d', chance.NextWhole(0, 60));
        else if (dice < 89) services::Server::Get().sql.Do("DELETE FROM session");
        else phone.End(dice < 95);
    }
    for (Phone& phone : phones)
        if (phone.process != 0) phone.End(true);
    for (int i = 0; i < 6 && !HasFailure(); ++i) {  // each is used again, and has its say
        phones[i % 3].Start();
        phones[i % 3].Tell('s', 40);
        phones[i % 3].End(false);
    }
    std::int64_t expected = gems;
    std::ifstream paid(Files::DataFolder() + "/paid");
    for (std::string transaction; paid >> transaction;) {
        int amount = 0;
        paid >> amount;
        expected += amount;
    }
    EXPECT_EQ(OperatorRead(NodeOfPlayer() + "/iap_gem").Get().Whole(), expected);
}

// A run goes on after its session has ended.
TEST(CopiedData, DropsNothingThatTheOriginalPlaysOnMeanwhile) {
    Phone original{"first"}, copy{"copy of the first"};
    MakeAccount();
    original.Do("l f30");
    services::Server::Get().sql.Do("DELETE FROM session");
    original.Do("f30 p1 f30");
    ASSERT_TRUE(HasCopiedData(original, copy));
    original.Do("p2 f30 q");
    copy.Do("l f30 q");
    original.Do("l f30 q");
}

// The original has left that game for the other device's, and plays on with it.
TEST(CopiedData, IsNotDroppedUnaskedForAGameThatLacksIt) {
    Phone original{"first"}, other{"second"}, copy{"copy of the first"};
    MakeAccount();
    original.Do("l f30 n0 p1 f30");
    ASSERT_TRUE(HasCopiedData(original, copy));
    other.Do("l f30 q");
    original.Do("n1 f60 l f30 p2 f30 q");
    copy.Do("l f30 q");
}

// Who looks at the old phone goes on there, and is logged out on the new one alone.
TEST(CopiedData, LeavesTheOtherDeviceSignedIn) {
    Phone original{"first"}, copy{"copy of the first"};
    MakeAccount();
    original.Do("l f30 q");
    ASSERT_TRUE(HasCopiedData(original, copy));
    copy.Do("f30 p1 f30");
    original.Do("f30");
    copy.Do("p2 f60 q");
    original.Do("p3 f30 q");
    EXPECT_TRUE(Progress(OperatorRead(NodeOfPlayer())).contains("eq_timeLimitEquipments/3"));
}

INSTANTIATE_TEST_SUITE_P(Seeds, TwoDevices, testing::Range(1, 9));

}  // namespace
