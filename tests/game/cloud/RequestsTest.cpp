// What is asked again, and what waits until the server has it.
#include "game/Play.h"
#include "game/cloud/Account.h"
#include "game/cloud/requests/Outbox.h"
#include "game/cloud/requests/UntilKnown.h"
#include "game/shop/purchases/PeriodPass.h"

using namespace game;
using services::Answer;
using services::Conditions;

namespace {

const Answer LOST = Answer::Failed(services::INTERNAL, "lost");

TEST(UntilKnown, AsksAgainAfterGrowingPausesAndWhenTheServerIsHeardOf) {
    std::vector<double> asked;
    int known = 0, failed = 0;
    bool isReachable = false;
    const auto ask = [&](services::Reply<int> reply) {
        asked.push_back(Time::real);
        isReachable ? reply({}, 5) : reply(LOST, 0);
    };
    const double begin = Time::real;
    const auto heard = [&](const Answer& answer, int) { ++(answer ? known : failed); };
    UntilKnown<int>(ask, heard);
    World::Run(15);
    ASSERT_EQ(asked.size(), 4u);  // after 2, 4 and 8 seconds
    EXPECT_NEAR(asked[3] - begin, 14, 0.1);
    FirebaseUtility::SetDateTime([] {});
    World::Run(0.1);
    EXPECT_EQ(asked.size(), 5u);
    isReachable = true;
    World::Run(60);
    EXPECT_EQ(asked.size(), 6u);
    EXPECT_EQ(known, 1);
    EXPECT_EQ(failed, 5);

    isReachable = false;
    UntilKnown<int>(ask, heard);
    Retries::Forget();
    World::Run(60);
    EXPECT_EQ(asked.size(), 7u);
}

TEST(UntilKnown, AsksNothingForAnOwnerWhoHasGone) {
    const Ref<Object> owner = Object::Create("owner");
    int asked = 0;
    const auto ask = [&](const services::Reply<int>& reply) {
        ++asked;
        reply(LOST, 0);
    };
    UntilKnown<int>(ask, {owner, [](const Answer&, int) {}});
    Destroy(owner);
    World::Run(60);
    EXPECT_EQ(asked, 1);
}

// A server that outlives the game, and a paid pass whose end isn't stored there yet.
class OutboxTest : public testing::Test {
protected:
    const std::string folder = Files::DataFolder();
    const DateTime end = DateTime::UtcNow().Date().AddDays(30);
    std::string user;

    void SetUp() override { services::SetServerFolder(folder + "/server"); }
    void Start(const std::string& device) {
        Files::SetDataFolder(folder + "/" + device);
        services::Device::SetId(device);
    }
    void BuyUnstored() {
        user = FirebaseLoginManager::userID;
        OperatorWrite("PeriodPass/MonthlyPassA/Data", R"({"PassKey":"Monthly Pass","DayLong":30})");  // a slip
        for (int i = 0; i < 3; ++i) Conditions::FailNext(LOST, "Transact PeriodPass");
        PeriodPass bought;
        bought.PassKey = "MonthlyPassA";
        bought.EndDate = end;
        FirebaseUtility::UploadPeriodPass(bought);
        World::Run(1);
        EXPECT_EQ(StoredEnd(), "null");
        EXPECT_TRUE(IsActive());
    }
    std::string StoredEnd() const { return OperatorRead("PeriodPass/MonthlyPassA/Users/" + user).Json(); }
    static bool IsActive() {
        Heard<std::shared_ptr<PeriodPass>> pass;
        FirebaseUtility::GetPeriodPass("MonthlyPassA", pass.Reply());
        return pass.Wait().result->isActivated;
    }
};

TEST_F(OutboxTest, AKillLosesNothing) {
    Start("phone");
    {
        StartedGame game;
        game.StartNewPlayer();
        BuyUnstored();
    }
    World::Shutdown();
    StartedGame game;
    game.Continue();
    World::Run(1);
    EXPECT_EQ(StoredEnd(), std::to_string(end.Milliseconds()));
    EXPECT_TRUE(Save().outbox.empty());
    EXPECT_TRUE(IsActive());
}

TEST_F(OutboxTest, AnotherDeviceSendsItAndShortensNothing) {
    Start("phone");
    {
        StartedGame game;
        game.StartNewPlayer();
        game.login->LinkAccountWithEmail("ann@example.org", "secret1", [](const std::string&) {});
        World::Run(0.5);
        BuyUnstored();
    }
    World::Shutdown();
    const std::string later = std::to_string(end.AddDays(30).Milliseconds());
    OperatorWrite("PeriodPass/MonthlyPassA/Users/" + user, later.c_str());
    Start("tablet");
    StartedGame game;
    game.login->EmailLogin("ann@example.org", "secret1");
    World::Run(1);
    game.Continue();
    World::Run(1);
    EXPECT_EQ(FirebaseLoginManager::userID, user);
    EXPECT_EQ(StoredEnd(), later);
    EXPECT_TRUE(Save().outbox.empty());
}

// Its price could still be lost.
TEST_F(OutboxTest, NothingIsSentBeforeTheSaveIsOnline) {
    Start("phone");
    StartedGame game;
    game.StartNewPlayer();
    user = FirebaseLoginManager::userID;
    Conditions::FailNext(LOST, "Update User/");
    Outbox::Put("PassEnd", "MonthlyPassA", end.Milliseconds());
    World::Run(5);
    EXPECT_EQ(StoredEnd(), "null");
    World::Run(30);
    EXPECT_EQ(StoredEnd(), std::to_string(end.Milliseconds()));
}

// Changes while it is on its way.
std::vector<std::int64_t> sent;
const Outbox::Kind replaced("Replaced", [](const std::string& key, const Value& what, const services::Reply<>& reply) {
    sent.push_back(what.Whole());
    if (sent.size() == 1) Outbox::Put("Replaced", key, 2);
    reply({});
});

TEST_F(OutboxTest, AnAnswerLeavesTheEntryThatHasReplacedItsOwn) {
    Start("phone");
    StartedGame game;
    game.StartNewPlayer();
    sent.clear();
    Outbox::Put("Replaced", "", 1);
    World::Run(5);
    EXPECT_EQ(sent, (std::vector<std::int64_t>{1, 2}));
    EXPECT_TRUE(Save().outbox.empty());
}

// Each has its own pace to fail.
std::vector<double> tried;
const Outbox::Kind neverStored("NeverStored", [](const std::string& key, const Value&, services::Reply<> reply) {
    if (key == "1") tried.push_back(Time::real);
    FirebaseLoginManager::instance->CallLater(0.1f * std::stof(key), [reply] { reply(LOST); });
});

TEST_F(OutboxTest, HoweverManyWaitTheyAreTriedTogether) {
    Start("phone");
    StartedGame game;
    game.StartNewPlayer();
    tried.clear();
    for (const char* key : {"1", "2", "3", "4"}) Outbox::Put("NeverStored", key, {});
    World::Run(1500);
    EXPECT_EQ(tried.size(), 12u);  // after 2, 4, 8, … 256, and then every 300 seconds
}

}  // namespace
