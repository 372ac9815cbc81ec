// What every implementation of the accounts must do.
#include "services/Ask.h"

#include <csignal>
#include <filesystem>

#include <sys/resource.h>

#include "engine/core/Trouble.h"
#include "engine/records/Files.h"
#include "engine/text/DateTime.h"
#include "services/Conditions.h"
#include "services/Device.h"
#include "services/online/OnlineAccounts.h"

using namespace engine;
using namespace services;

namespace {

using Providers = std::vector<std::string>;

Accounts& All() { return *Get().accounts; }

// Asks what answers with an account; the code when it failed.
template <class F, class... A> int Ask(F request, A... arguments) {
    Heard<Account> heard;
    (All().*request)(arguments..., heard.Reply());
    return heard.Wait().answer.code;
}
int SignIn(Credential credential) { return Ask(&Accounts::SignIn, credential); }
int Link(Credential credential) { return Ask(&Accounts::Link, credential); }
template <class F, class... A> int Do(F request, A... arguments) {
    Heard<void> heard;
    (All().*request)(arguments..., heard.Reply());
    return heard.Wait().answer.code;
}

TEST(Accounts_, KeepTheirIdThroughLinks) {
    EXPECT_FALSE(All().Current());
    const std::string me = SignInAnonymously();
    EXPECT_EQ(All().Current()->providers, Providers{});
    EXPECT_GT(All().Current()->createdMS, 1600000000000);
    EXPECT_EQ(Link(Credential::Email("no address", "secret1")), INVALID_EMAIL);
    EXPECT_EQ(Link(Credential::Email("Ann@Example.org", "short")), WEAK_PASSWORD);
    EXPECT_EQ(Link(Credential::Email("Ann@Example.org", "secret1")), OK);
    EXPECT_EQ(Link(Credential::Email("other@example.org", "secret1")), PROVIDER_ALREADY_LINKED);
    EXPECT_EQ(Link(Credential::Social("token")), OK);
    EXPECT_EQ(All().Current()->providers, (Providers{Credential::EMAIL, Credential::SOCIAL_NETWORK}));
    All().SignOut();
    EXPECT_FALSE(All().Current());

    EXPECT_EQ(SignIn(Credential::Email("ann@example.org", "secret1")), OK);
    EXPECT_EQ(All().Current()->id, me);
    EXPECT_EQ(Ask(&Accounts::Unlink, Credential::EMAIL), OK);
    EXPECT_EQ(All().Current()->email, "");
    EXPECT_EQ(SignIn(Credential::Email("ann@example.org", "secret1")), WRONG_PASSWORD);
    EXPECT_EQ(SignIn(Credential::Social("token")), OK);
    EXPECT_EQ(All().Current()->id, me);

    SignInAnonymously();
    EXPECT_EQ(Link(Credential::Social("token")), CREDENTIAL_ALREADY_IN_USE);
    EXPECT_EQ(SignIn(Credential::Social("new token")), OK);  // makes a new account
    EXPECT_NE(All().Current()->id, me);
}

TEST(Accounts_, WhatCountsAfterTheSignOutSignsNobodyIn) {
    SignInAnonymously();
    Heard<Account> linked;
    All().Link(Credential::Social("token"), linked.Reply());
    All().SignOut();
    EXPECT_EQ(linked.Wait().answer.code, OK);
    EXPECT_FALSE(All().Current());

    SignIn(Credential::Social("token"));
    Heard<void> proved;
    All().Reauthenticate(Credential::Social("token"), proved.Reply());
    All().SignOut();
    proved.Wait();
    EXPECT_FALSE(All().Current());
}

// Another device that was set up from a copy of the data folder has the same session.
TEST(Accounts_, WhoLeavesAnAccountKeepsNoCopyOut) {
    const std::string file = Files::DataFolder() + "/session";
    SignInAnonymously();
    const std::string without = Files::Read(file);
    EXPECT_EQ(Ask(&Accounts::Create, "ann@example.org", "secret1"), OK);
    const std::string withAddress = Files::Read(file);
    All().SignOut();
    World::Run(0.1);
    for (const std::string& session : {without, withAddress}) {
        Files::Write(file, session);
        EXPECT_TRUE(OnlineAccounts().Current());
    }
}

// A kill, which no test survives, is an exception here. The next process has only what lies in the files.
TEST(Accounts_, NobodyIsSignedOutByASignInThatIsCutOff) {
    SignInAnonymously();
    Trouble::decide = [](Trouble::Place, std::string_view what) {
        return what.ends_with("/session") ? Trouble::Kind::Unanswered : Trouble::Kind::None;
    };
    Trouble::kill = [] { throw std::runtime_error("killed"); };
    EXPECT_NE(Ask(&Accounts::Create, "ann@example.org", "secret1"), OK);
    Trouble::decide = {};
    EXPECT_TRUE(OnlineAccounts().Current());
}

TEST(Accounts_, GuessingGetsSlow) {
    DateTime::SetClock(DateTime(2025, 9, 1));
    EXPECT_EQ(Ask(&Accounts::Create, "ann@example.org", "secret1"), OK);
    EXPECT_EQ(Ask(&Accounts::Create, "ann@example.org", "secret2"), EMAIL_ALREADY_IN_USE);
    int wrong = 0;
    while (SignIn(Credential::Email("ann@example.org", "guess" + std::to_string(wrong))) == WRONG_PASSWORD) ASSERT_LT(++wrong, 20);
    EXPECT_EQ(SignIn(Credential::Email("ann@example.org", "secret1")), TOO_MANY_ATTEMPTS);
    EXPECT_EQ(SignIn(Credential::Email("nobody@example.org", "secret1")), WRONG_PASSWORD);  // the same as a wrong password
    World::Run(2);
    EXPECT_EQ(SignIn(Credential::Email("ann@example.org", "secret1")), OK);
    EXPECT_EQ(SignIn(Credential::Email("ann@example.org", "guess")), WRONG_PASSWORD);
    EXPECT_EQ(SignIn(Credential::Email("ann@example.org", "secret1")), OK) << "those before are forgotten";
    Conditions::serverAhead = 600;
    EXPECT_EQ(SignIn(Credential::Email("ann@example.org", "guess")), WRONG_PASSWORD);
    Conditions::serverAhead = 0;
    EXPECT_EQ(SignIn(Credential::Email("ann@example.org", "secret1")), OK) << "the clock was set right";
    DateTime::SetClock({});
}

TEST(Accounts_, APlayersOwnServerSaysThatItHasNone) {
    const Credential anns = Credential::Email("ann@example.org", "secret1");
    EXPECT_EQ(SignIn(anns), WRONG_PASSWORD);  // others might share this one
    SetServerFolder(Files::DataFolder() + "/server");
    EXPECT_EQ(SignIn(anns), NO_SUCH_ACCOUNT);
    EXPECT_EQ(Do(&Accounts::SendPasswordReset, "ann@example.org"), NO_SUCH_ACCOUNT);
    EXPECT_EQ(Ask(&Accounts::Create, "bob@example.org", "secret1"), OK);
    EXPECT_EQ(SignIn(anns), WRONG_PASSWORD);
}

// Whose device has given the account its address, and never asked for the password.
TEST(Accounts_, AStrangerWhoGuessesKeepsNobodyOut) {
    DateTime::SetClock(DateTime(2025, 9, 1));
    const Credential right = Credential::Email("ann@example.org", "secret1");
    SignInAnonymously();
    Link(right);
    const std::string own = Device::Id();
    Device::SetId("stranger");
    for (int i = 0; i < 20; ++i) SignIn(Credential::Email("ann@example.org", "guess"));
    EXPECT_EQ(SignIn(right), TOO_MANY_ATTEMPTS);
    Device::SetId(own);
    EXPECT_EQ(SignIn(right), OK);
    for (int i = 0; i < 20; ++i) SignIn(Credential::Email("ann@example.org", "guess"));
    EXPECT_EQ(SignIn(right), TOO_MANY_ATTEMPTS);
    DateTime::SetClock({});
}

TEST(Accounts_, WhoSignedUpWithSomebodysAddressHasNoWayBackIn) {
    Ask(&Accounts::Create, "ann@example.org", "secret1");
    Link(Credential::Social("stranger"));
    const std::string id = All().Current()->id;
    Do(&Accounts::SendPasswordReset, "ann@example.org");
    UseMailCode(CodeInLatestMail(), "secret2");
    EXPECT_EQ(SignIn(Credential::Social("stranger")), OK);
    EXPECT_NE(All().Current()->id, id);

    SignIn(Credential::Email("ann@example.org", "secret2"));
    EXPECT_EQ(Link(Credential::Social("owner")), OK);
    std::filesystem::remove_all(Files::DataFolder() + "/outbox");
    Do(&Accounts::SendPasswordReset, "ann@example.org");
    UseMailCode(CodeInLatestMail(), "secret3");
    SignIn(Credential::Social("owner"));  // the address was verified before
    EXPECT_EQ(All().Current()->id, id);
}

TEST(Accounts_, ADeletedOneLeavesNothing) {
    Ask(&Accounts::Create, "ann@example.org", "secret1");
    const std::string me = All().Current()->id;
    for (const std::string& path : {"User/" + me, "DeviceID/" + me, "PeriodPass/P/Users/" + me, "Leaderboard/Live/E/ScoreList/0/3/" + me,
                                    "Leaderboard/Live/BossFightRecord/M/T/Record/0/" + me, "RedeemCode/" + me})
        EXPECT_TRUE(Write(path, 1)) << path;
    EXPECT_TRUE(Write("UserID/123", me));
    EXPECT_EQ(Do(&Accounts::ChangeEmail, "new@example.org"), OK);
    EXPECT_EQ(Do(&Accounts::Delete), OK);
    EXPECT_EQ(OperatorRead("").Json().find(me), std::string::npos);
    EXPECT_THROW(UseMailCode(CodeInLatestMail(), ""), std::runtime_error);
}

TEST(Accounts_, ADeletionThatFailsKeepsThePlayerSignedIn) {
    SetServerFolder(Files::DataFolder() + "/server");
    Ask(&Accounts::Create, "ann@example.org", "secret1");
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit before{};
    getrlimit(RLIMIT_FSIZE, &before);
    const rlimit full{100, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    EXPECT_NE(Do(&Accounts::Delete), OK);
    setrlimit(RLIMIT_FSIZE, &before);
    EXPECT_TRUE(All().Current());
    EXPECT_EQ(Do(&Accounts::Delete), OK);
}

TEST(Accounts_, SensitiveChangesNeedAFreshProof) {
    DateTime::SetClock(DateTime(2025, 9, 1));
    Ask(&Accounts::Create, "ann@example.org", "secret1");
    Conditions::serverAhead = 3600;
    EXPECT_EQ(Do(&Accounts::ChangePassword, "secret2"), RECENT_SIGN_IN_NEEDED);
    EXPECT_EQ(Do(&Accounts::Delete), RECENT_SIGN_IN_NEEDED);
    Conditions::serverAhead = -3600;
    EXPECT_EQ(Do(&Accounts::Delete), RECENT_SIGN_IN_NEEDED) << "the clock was ahead";
    EXPECT_EQ(Do(&Accounts::Reauthenticate, Credential::Email("ann@example.org", "wrong")), WRONG_PASSWORD);
    EXPECT_EQ(Do(&Accounts::Reauthenticate, Credential::Email("ann@example.org", "secret1")), OK);
    EXPECT_EQ(Do(&Accounts::ChangePassword, "secret2"), OK);
    EXPECT_EQ(Do(&Accounts::Delete), OK);
    EXPECT_FALSE(All().Current());
    EXPECT_EQ(SignIn(Credential::Email("ann@example.org", "secret2")), WRONG_PASSWORD);
    DateTime::SetClock({});
}

TEST(Accounts_, MailsConfirmAddressesAndNewPasswords) {
    Ask(&Accounts::Create, "ann@example.org", "secret1");
    EXPECT_EQ(Do(&Accounts::ChangeEmail, "new@example.org"), OK);
    EXPECT_EQ(All().Current()->email, "ann@example.org");
    EXPECT_FALSE(NeedsNewPassword(CodeInLatestMail()));
    UseMailCode(CodeInLatestMail(), "");
    EXPECT_EQ(Ask(&Accounts::Reload), OK);
    EXPECT_EQ(All().Current()->email, "new@example.org");
    EXPECT_TRUE(All().Current()->emailVerified);

    std::filesystem::remove_all(Files::DataFolder() + "/outbox");
    EXPECT_EQ(Do(&Accounts::SendPasswordReset, "NEW@example.org"), OK);
    const std::string code = CodeInLatestMail();
    EXPECT_TRUE(NeedsNewPassword(code));
    UseMailCode(code, "secret3");
    EXPECT_THROW(UseMailCode(code, "secret4"), std::runtime_error);
    EXPECT_EQ(SignIn(Credential::Email("new@example.org", "secret3")), OK);
}

int MoveTo(const char* email) {
    Heard<Value> heard;
    Value move = Value::Members{
        {"email", email}, {"password", "secret1"}, {"device", "D"}, {"document", Value::Parse(R"({"iap_gem":7,"pl_tagInt":3})")}};
    Get().functions->Call("MoveAccount", move, heard.Reply());
    return heard.Wait().answer.code;
}

TEST(Accounts_, MoveWhollyOrNotAtAll) {
    Ask(&Accounts::Create, "taken@example.org", "secret1");
    const std::string old = SignInAnonymously();
    Write("RedeemCode/" + old, "gifts");
    Write("Leaderboard/Live/Raid/Record/3/" + old, Value::Parse(R"({"totalRewardScore":40,"BestRecords":{"2":{"score":9}}})"));
    Write("Leaderboard/Live/Raid/ScoreList/3/2/" + old, Value::Parse(R"({"score":9})"));
    Write("Leaderboard/Live/Raid/Rewarded/" + old, true);
    Get().files->Put("UserIcons/" + old + ".jpg", "photo", {});
    EXPECT_EQ(MoveTo("taken@example.org"), EMAIL_ALREADY_IN_USE);
    EXPECT_EQ(Read("RedeemCode/" + old).Text(), "gifts");
    EXPECT_EQ(MoveTo("ann@example.org"), OK);
    EXPECT_EQ(MoveTo("again@example.org"), PERMISSION_DENIED);  // once
    EXPECT_FALSE(Write("DeviceID/" + old, "tablet"));           // nor does a device get it that was asking which save goes on
    EXPECT_EQ(SignIn(Credential::Email("ann@example.org", "secret1")), OK);
    const std::string now = All().Current()->id;
    EXPECT_EQ(Read("User/" + now).Json(), R"({"iap_gem":7,"pl_tagInt":3})");
    EXPECT_EQ(Read("RedeemCode/" + now).Text(), "gifts");
    EXPECT_EQ(Read("Leaderboard/Live/Raid/Record/3/" + now + "/totalRewardScore").Json(), "40");
    EXPECT_EQ(Read("Leaderboard/Live/Raid/ScoreList/3/2").Json(), "{\"" + now + "\":{\"score\":9}}");  // once
    EXPECT_TRUE(Read("Leaderboard/Live/Raid/Rewarded/" + now).Exists());                               // or a ranking would pay again
    Heard<std::string> photo;
    Get().files->Get("UserIcons/" + now + ".jpg", 100, photo.Reply());
    EXPECT_EQ(photo.Wait().result, "photo");
}

TEST(Accounts_, ANewPasswordEndsAllThatAnEarlierHolderCouldDo) {
    Ask(&Accounts::Create, "ann@example.org", "secret1");
    const std::string me = All().Current()->id, thiefsSession = Session::token;  // the same, as in a copy of the data folder
    Write("DeviceID/" + me, "phone");
    Do(&Accounts::ChangeEmail, "thief@example.org");
    EXPECT_EQ(Do(&Accounts::Reauthenticate, Credential::Email("ann@example.org", "secret1")), OK);
    EXPECT_EQ(Do(&Accounts::ChangePassword, "密码密"), WEAK_PASSWORD);
    EXPECT_EQ(Do(&Accounts::ChangePassword, "secret2"), OK);
    EXPECT_TRUE(Write("User/" + me, 7)) << "the account is still this device's";
    Session::token = thiefsSession;
    EXPECT_EQ(MoveTo("thief@example.org"), UNAUTHENTICATED);
    EXPECT_THROW(UseMailCode(CodeInLatestMail(), ""), std::runtime_error);
}

}  // namespace
