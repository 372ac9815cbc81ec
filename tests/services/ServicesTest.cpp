// What every implementation of the services must do. One that talks to a hosted service runs these too: it takes
// its place in services::Get() first.
#include "services/Ask.h"

#include "engine/records/Files.h"
#include "services/Conditions.h"
#include "services/Device.h"

using namespace engine;
using namespace services;

namespace {

Value Json(const char* text) { return Value::Parse(text); }

class Database_ : public testing::Test {
protected:
    const std::string me = SignInAnonymously();
    const std::string mine = "User/" + me;
};

TEST_F(Database_, ReadsWhatWasWritten) {
    EXPECT_FALSE(Read(mine).Exists());
    struct Case {
        const char* written;
        const char* read;
    };
    for (const Case& each : {
             Case{R"(9007199254740993)", R"(9007199254740993)"},  // not exact as a fraction
             Case{R"(3.5)", R"(3.5)"},
             Case{R"(true)", R"(true)"},
             Case{R"("")", R"("")"},
             Case{R"({"b":1,"a":{"x":"Ω \" \n"},"a b":2,"a-b":{"c":3}})", R"({"a":{"x":"Ω \" \n"},"a b":2,"a-b":{"c":3},"b":1})"},
             Case{R"({"gone":null,"empty":{},"list":[],"deep":{"empty":{}},"left":1})", R"({"left":1})"},
             Case{R"({"10":1,"9":2,"x":3})", R"({"9":2,"10":1,"x":3})"},
             Case{R"([5,6,7])", R"([5,6,7])"},
             Case{R"({"1":5,"2":3})", R"([null,5,3])"},
             Case{R"({"100":5,"200":3})", R"({"100":5,"200":3})"},
             Case{R"({"2147483647":1})", R"({"2147483647":1})"},
             Case{R"([{"ID":3,"up":[1,2]},{"ID":4}])", R"([{"ID":3,"up":[1,2]},{"ID":4}])"},
             Case{R"({})", R"(null)"},
         }) {
        EXPECT_TRUE(Write(mine, Json(each.written)));
        EXPECT_EQ(Read(mine).Json(), each.read);
    }
}

TEST_F(Database_, WritesReplaceAndUpdatesLeaveTheRest) {
    Write(mine, Json(R"({"coin":1,"bag":{"a":1,"b":2},"level":3})"));
    EXPECT_TRUE(Update(mine, {{"/coin", 5}, {"bag/b", Value()}, {"/bag/c", 7}, {"level", Value()}}));
    EXPECT_EQ(Read(mine).Json(), R"({"bag":{"a":1,"c":7},"coin":5})");
    EXPECT_TRUE(Update(mine, {{"bag", Json(R"({"z":1})")}, {"bag/y", 2}}));  // a node and its child, in this order
    EXPECT_EQ(Read(mine + "/bag").Json(), R"({"y":2,"z":1})");
    EXPECT_TRUE(Write("/" + mine + "/coin/deep", 1));  // a value makes room
    EXPECT_EQ(Read(mine + "/coin").Json(), R"({"deep":1})");
    EXPECT_TRUE(Write(mine + "/bag", Value()));
    EXPECT_EQ(Read(mine).Json(), R"({"coin":{"deep":1}})");
}

TEST_F(Database_, RefusesPathsThatNoNodeHas) {
    Write(mine, 1);
    for (const std::string& path : std::vector<std::string>{"User/", "User//x", "User/" + me + "/", "User/" + me + "/a.b",
                                                            "User/" + me + "/a\n", "User/" + me + "/[0]"})
        EXPECT_EQ(Write(path, 2).code, INVALID_ARGUMENT) << path;
    EXPECT_EQ(Write(mine, Json(R"({"a":1,"b/c":2})")).code, INVALID_ARGUMENT);
    EXPECT_EQ(Update(mine, {{"a", 1}, {"", 2}, {"b//c", 2}}).code, INVALID_ARGUMENT);
    EXPECT_EQ(Read(mine).Json(), "1");  // all or nothing
    std::string deep = mine;            // would end the game of whoever reads it
    for (int i = 0; i < 100000; ++i) deep += "/a";
    EXPECT_EQ(Write(deep, 1).code, INVALID_ARGUMENT);
    EXPECT_EQ(Write(mine, Value::Members{{std::string(2000, 'a'), 1}}).code, INVALID_ARGUMENT);  // each value below would have it, too
}

TEST_F(Database_, SnapshotsGiveTheirParts) {
    Write(mine, Json(R"({"cards":{"7":2,"12":1},"name":"Ann","bag":{"a":{"b":true}}})"));
    const Snapshot node = Read(mine);
    EXPECT_EQ(node.Key(), me);
    EXPECT_EQ(node.Child("bag/a/b").Text(), "true");
    EXPECT_EQ(node.Child("name").Text(), "Ann");
    EXPECT_FALSE(node.Child("bag/x/b").Exists());
    EXPECT_FALSE(node.Text().starts_with("NewID: "));
    std::string cards;
    for (const Snapshot& card : node.Child("cards").Children()) cards += card.Key() + "=" + card.Text() + " ";
    EXPECT_EQ(cards, "7=2 12=1 ");
    std::string holes;
    Write(mine, Json(R"({"1":5,"2":3})"));
    for (const Snapshot& hole : Read(mine).Children()) holes += hole.Key() + "=" + hole.Text() + " ";
    EXPECT_EQ(holes, "1=5 2=3 ");
}

TEST_F(Database_, TransactionsSeeWhatIsThere) {
    Write(mine, 4);
    Heard<Snapshot> heard;
    TheTree().Transact(mine, [](const Value& now) { return Value(now.Whole() + 1); }, heard.Reply());
    EXPECT_TRUE(heard.Wait().answer);
    EXPECT_EQ(heard.result.Json(), "5");

    Heard<Snapshot> givenUp;
    TheTree().Transact(mine, [](const Value&) { return std::optional<Value>(); }, givenUp.Reply());
    EXPECT_EQ(givenUp.Wait().answer.end, Answer::End::Cancelled);
    EXPECT_EQ(Read(mine).Json(), "5");
}

TEST_F(Database_, ListenersHearEveryChange) {
    std::vector<std::string> heard;
    const int number =
        TheTree().Listen(mine, [&](const Answer& answer, const Snapshot& now) { heard.push_back(answer ? now.Json() : answer.message); });
    EXPECT_TRUE(heard.empty());
    World::Run(1);
    Write(mine + "/a", 1);
    Write(mine + "/a", 1);
    Write(mine, Value());
    World::Run(1);
    TheTree().StopListening(number);
    Write(mine, 2);
    World::Run(1);
    EXPECT_EQ(heard, (std::vector<std::string>{"null", R"({"a":1})", "null"}));
}

// Also those that the server makes itself, and those before the player signed in anew or was online again.
TEST_F(Database_, ListenersStay) {
    std::string heard;
    TheTree().Listen("NoticeVersion",
                     [&](const Answer& answer, const Snapshot& now) { heard += answer ? now.Text() + " " : answer.message; });
    for (int i = 0; i < 3; ++i) SignInAnonymously();
    OperatorWrite("NoticeVersion", "7");
    World::Run(0.2);
    Device::hasNetwork = false;
    OperatorWrite("NoticeVersion", "8");
    World::Run(0.2);
    EXPECT_EQ(heard, "65 7 ");
    Device::hasNetwork = true;
    World::Run(0.2);
    EXPECT_EQ(heard, "65 7 8 ");
}

TEST_F(Database_, NewKeysRise) {
    std::string last = TheTree().NewKey();
    for (int i = 0; i < 500; ++i) {
        const std::string next = TheTree().NewKey();
        ASSERT_LT(last, next);
        last = next;
    }
    EXPECT_TRUE(Write(mine + "/" + last, 1));
}

TEST_F(Database_, ChecksRights) {
    const std::string other = SignInAnonymously();  // from now on it is this one who asks
    const std::string season = "GameSetting/Live/S";
    struct Case {
        std::string path;
        bool mayRead, mayWrite;
    };
    const std::vector<Case> cases{
        {"User/" + other, true, true},
        {mine, false, false},
        {"User", false, false},
        {"DeviceID/" + me, false, false},
        {"DeviceID/" + other, true, true},
        {"PeriodPass/P/Users/" + other, true, true},
        {"PeriodPass/P/Users/" + me, false, false},
        {season, true, false},
        {season + "/" + other, true, false},
        {"NoticeVersion", true, false},
        {"RedeemCode/Public", true, false},
        {"RedeemCode/Public/" + other, true, false},
        {"RedeemCode/" + me, false, false},
        {"RedeemCode", false, false},
        {"Leaderboard/Live/E/ScoreList/0/" + me, true, false},
        {"Leaderboard/Live/E/ScoreList/0/3/" + other, true, true},
        {"Analyticz/1-0/Win", true, true},
        {"Analyticz", true, false},
        {"ErrorReport/1", false, false},
        {"ErrorReport/1/x/y", false, false},  // but a text
        {"Elsewhere", false, false},
    };
    for (const Case& each : cases) {
        Heard<Snapshot> read;
        TheTree().Read(each.path, read.Reply());
        EXPECT_EQ(read.Wait().answer.code, each.mayRead ? OK : PERMISSION_DENIED) << each.path;
        EXPECT_EQ(Write(each.path, 1).code, each.mayWrite ? OK : PERMISSION_DENIED) << each.path;
    }
    // One forbidden path spoils the whole update.
    EXPECT_EQ(Update("", {{"User/" + other, 2}, {mine, 2}}).code, PERMISSION_DENIED);
    EXPECT_EQ(Read("User/" + other).Json(), "1");

    // A gift for one is taken once.
    OperatorWrite("QooAppRedeemCode/code", R"({"MsgKey":"Thanks"})");
    EXPECT_EQ(Write("QooAppRedeemCode/code/MsgKey", "Thanks|" + me).code, PERMISSION_DENIED);
    EXPECT_TRUE(Write("QooAppRedeemCode/code/MsgKey", "Thanks|" + other));
    EXPECT_EQ(Write("QooAppRedeemCode/code/MsgKey", "Thanks").code, PERMISSION_DENIED);

    Get().accounts->SignOut();
    EXPECT_EQ(Write("User/" + other, 3).code, PERMISSION_DENIED);
    EXPECT_TRUE(Write("ErrorReport/1/NoLogin/now", "text"));
}

TEST_F(Database_, LetsNobodyHarmWhatOthersWrote) {
    const std::string next = SignInAnonymously();
    OperatorWrite("Analyticz/1-0/Lose/1-1", "5");
    OperatorWrite("DebugLog/" + me, R"("the newest log")");
    const std::string huge(300'001, 'x'), large(64 << 10, 'x'), entry(900, 'x');
    struct Case {
        std::string path;
        Value value;
        bool isAllowed;
    };
    for (const Case& each : std::vector<Case>{
             {"Leaderboard/Live/E/ScoreList/0/" + me + "/" + next, 1, false},
             {"Leaderboard/Live/BossFightRecord/MainStage-1/Tusk/Record/0/" + next, 1, true},
             {"Leaderboard/Live/BossFightRecord/MainStage-1/Tusk/ScoreList/0/3/" + next, 1, true},
             {"Leaderboard/Live/BossFightRecord/MainStage-1/Tusk/ScoreList/0/3/" + me, 1, false},
             {"Analyticz/1-0/Lose", {}, false},
             {"Analyticz/1-0/Lose", 9, false},
             {"Analyticz/1-0/Lose/1-1", 0, false},
             {"Analyticz/1-0/Lose/1-1/below", 9, false},
             {"Analyticz/1-0/Lose/1-1", 6, true},
             {"DebugLog/" + me, {}, false},
             {"DebugLog/" + me, "", false},
             {"DebugLog/" + me + "/below", "log", false},
             {"DebugLog/" + me + "/" + next, "log", false},  // would remove the other's
             {"Leaderboard/Live/E/ScoreList/0/" + next, entry, true},
             {"Leaderboard/Live/E/ScoreList/0/" + next, Value::Members{{"a", entry}}, true},
             {"Leaderboard/Live/E/ScoreList/0/" + next + "/b", entry, false},  // everybody reads it with all below
             {"Leaderboard/Live/E/ScoreList/0/" + next + "/a", "short", true},
             {"Leaderboard/Live/E/Record/0/" + next, Value::Array(9'000, 1), true},
             {"Leaderboard/Live/E/Record/0/" + next, Value::Array(17'000, 1), false},  // few bytes, but work for whoever reads it
             {"PersonalEvent/" + next, large, false},
             {"User/" + next, huge, true},
             {"User/" + next + "/a", std::string(3 << 20, 'x'), true},
             {"User/" + next + "/b", std::string(2 << 20, 'x'), false},
             {"DebugLog/NoLogin/v1/now", huge, false},
             {"DebugLog/NoLogin/v1/now", "log", true},
             {"DebugLog/IAPLog/" + next + "/v1", "log", true},
             {"DebugLog/IAPLog/" + next + "/v1", "a longer log", true},
             {"DebugLog/IAPLog/" + next + "/v1", huge, false},
         })
        EXPECT_EQ(Write(each.path, each.value).code, each.isAllowed ? OK : PERMISSION_DENIED) << each.path;
    // Whether there is room is looked up once, when all is written: it takes as long as to read the whole save.
    EXPECT_TRUE(Update("User/" + next, {{"b", std::string(2 << 20, 'x')}, {"a", "short"}}));
    EXPECT_EQ(Update("User/" + next, {{"a", std::string(3 << 20, 'x')}, {"c", 1}}).code, PERMISSION_DENIED);
    EXPECT_EQ(Read("User/" + next + "/a").Text(), "short");
    for (const auto& [name, bytes] : {std::pair(next + ".jpg", huge), {next + ".jpg/more", "x"}}) {
        Heard<void> put;
        Get().files->Put("UserIcons/" + name, bytes, put.Reply());
        EXPECT_EQ(put.Wait().answer.code, PERMISSION_DENIED) << name;
    }
}

TEST_F(Database_, ReadsAFileThatSomethingElseWrote) {
    std::string deep = mine;
    for (int i = 0; i < 50000; ++i) deep += "/a";
    Server::Get().sql.Do("INSERT INTO node(path, value) VALUES(?1, x''), (?2, 1)", mine + "/empty", deep);
    EXPECT_EQ(Read(mine).Json(), R"({"empty":false})");
}

TEST(Functions_, AnswerOrTellWhyNot) {
    auto call = [](const char* name) {
        Heard<Value> heard;
        Get().functions->Call(name, {}, heard.Reply());
        heard.Wait();
        return heard.answer ? heard.result.ToText() : std::string(NameOf(static_cast<Code>(heard.answer.code)));
    };
    EXPECT_EQ(call("CheckServerStatus"), "true");
    EXPECT_EQ(call("GetLatestID"), "Unauthenticated");
    EXPECT_EQ(call("NoSuchFunction"), "NotFound");
    const std::string me = SignInAnonymously();
    const std::string readable = call("GetLatestID");
    EXPECT_EQ(readable.size(), 9u);
    EXPECT_EQ(readable.find_first_not_of("0123456789"), std::string::npos);
    EXPECT_EQ(Read("UserID/" + readable).Text(), me);
    SignInAnonymously();
    EXPECT_EQ(Write("UserID/" + readable, "me").code, PERMISSION_DENIED);  // taken
}

TEST(FileStore_, KeepsFilesUpToACap) {
    const std::string me = SignInAnonymously(), path = "UserIcons/" + me + ".jpg";
    const std::string bytes("a\0b", 3);
    auto get = [](const std::string& path, int cap) {
        Heard<std::string> heard;
        Get().files->Get(path, cap, heard.Reply());
        heard.Wait();
        return heard.answer ? heard.result : std::to_string(heard.answer.code);
    };
    EXPECT_EQ(get(path, 100), std::to_string(NOT_FOUND));
    Heard<void> put, foreign;
    Get().files->Put(path, bytes, put.Reply());
    EXPECT_TRUE(put.Wait().answer);
    EXPECT_EQ(get(path, 3), bytes);
    EXPECT_EQ(get(path, 2), std::to_string(RESOURCE_EXHAUSTED));
    EXPECT_EQ(get("UserIcons/../../rights.json", 9999), std::to_string(INVALID_ARGUMENT));
    Get().files->Put("UserIcons/somebody.jpg", bytes, foreign.Reply());
    EXPECT_EQ(foreign.Wait().answer.code, PERMISSION_DENIED);
}

TEST(PurchaseStore_, KeepsWhatWasPaidForUntilItIsConfirmed) {
    using Purchase = PurchaseStore::Purchase;
    const std::string gems = "org.example.gemsxs", unknown = "org.example.nothing";
    const auto pending = [&] {
        World::Shutdown();
        Heard<std::vector<Purchase>> heard;
        Get().store->Init({gems, unknown}, heard.Reply());
        EXPECT_TRUE(heard.Wait().answer);
        return heard.result;
    };
    const auto buy = [](const std::string& id, Conditions::Purchase outcome) {
        Conditions::purchase = outcome;
        Heard<Purchase> heard;
        Get().store->Buy(id, "mine", heard.Reply());
        return heard.Wait();
    };
    EXPECT_TRUE(pending().empty());
    EXPECT_FALSE(Get().store->Find(unknown));
    EXPECT_EQ(buy(unknown, Conditions::Purchase::Deliver).answer.code, NOT_FOUND);
    EXPECT_EQ(buy(gems, Conditions::Purchase::Cancel).answer.end, Answer::End::Cancelled);
    EXPECT_FALSE(buy(gems, Conditions::Purchase::Fail).answer);
    const Purchase first = buy(gems, Conditions::Purchase::Deliver).result, second = buy(gems, Conditions::Purchase::Deliver).result;
    EXPECT_EQ(pending().size(), 2u);

    Get().store->Confirm(first.transaction);
    World::Run(1);
    const std::vector<Purchase> left = pending();
    ASSERT_EQ(left.size(), 1u);
    EXPECT_EQ(std::tie(left[0].productId, left[0].transaction, left[0].payload), std::tuple(gems, second.transaction, "mine"));
}

TEST(Adverts_, EachShowEndsOnceInALaterFrame) {
    using enum Conditions::Advert;
    std::string heard;
    Get().adverts->Init("key", {[&] { heard += "rewarded "; }, [&] { heard += "closed "; }, [&](int) { heard += "failed "; }});
    for (const auto& [outcome, events] : {std::pair{Watched, "rewarded closed "}, {Late, "closed rewarded "}, {Fail, "failed "}}) {
        Conditions::advert = outcome;
        heard.clear();
        Get().adverts->Show("Revive");
        EXPECT_EQ(heard, "");
        World::Run(1);
        EXPECT_EQ(heard, events);
    }
    EXPECT_TRUE(Get().adverts->HasVideo());
    Device::hasNetwork = false;
    EXPECT_FALSE(Get().adverts->HasVideo());

    Conditions::advert = Page;
    heard.clear();
    Get().adverts->Show("Revive");
    World::Run(6);
    World::Pause(true);
    EXPECT_EQ(heard, "") << "it may only be minimised";
    World::Quit();
    EXPECT_EQ(heard, "closed rewarded ");
}

TEST(Requests, AnswerOnceInOrderWhateverTheDelay) {
    SignInAnonymously();
    std::vector<std::string> heard;
    auto say = [&](std::string what) { return [&heard, what](const Answer&, const Snapshot&) { heard.push_back(what); }; };
    Conditions::delay = 0.5;
    TheTree().Read("NoticeVersion", say("slow"));
    Conditions::delay = 0;
    TheTree().Read("NoticeVersion", say("quick"));
    World::Run(0.4);
    EXPECT_TRUE(heard.empty());
    World::Run(0.2);
    EXPECT_EQ(heard, (std::vector<std::string>{"slow", "quick"}));

    Conditions::delay = 100;
    Conditions::timeOut = 3;
    Heard<Snapshot> late;
    TheTree().Read("NoticeVersion", late.Reply());
    World::Run(3.1);
    EXPECT_EQ(late.times, 1);
    EXPECT_EQ(late.answer.message, "DEADLINE_EXCEEDED");
    World::Run(100);
    EXPECT_EQ(late.times, 1);
}

TEST(Requests, CanBeMadeToFail) {
    const std::string mine = "User/" + SignInAnonymously();
    Conditions::FailNext(Answer::Failed(INTERNAL, "lost"), "Write", true);
    EXPECT_TRUE(Read("NoticeVersion").Exists());
    EXPECT_EQ(Write(mine, 1).message, "lost");
    EXPECT_EQ(Read(mine).Json(), "1");  // only the answer was lost
    Device::hasNetwork = false;
    EXPECT_TRUE(Write(mine, 2).NoConnection());
    Device::hasNetwork = true;
    EXPECT_EQ(Read(mine).Json(), "1");
}

TEST(Requests, OfOwnersThatAreGoneAreNotAnswered) {
    Ref<Object> owner = Object::Create("owner"), hidden = Object::Create("hidden");
    int heard = 0;
    TheTree().Read("NoticeVersion", {owner, [&](const Answer&, const Snapshot&) { ++heard; }});
    TheTree().Read("NoticeVersion", {hidden, [&](const Answer&, const Snapshot&) { heard += 10; }});
    Destroy(owner);
    hidden->SetActive(false);
    World::Run(0.2);
    EXPECT_EQ(heard, 10);
}

}  // namespace
