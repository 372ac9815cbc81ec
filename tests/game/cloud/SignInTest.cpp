#include "game/cloud/Account.h"
#include "game/cloud/requests/Outbox.h"
#include "game/cloud/screens/LinkAccountController.h"
#include "services/embedded/Sheet.h"

using namespace game;
using services::Answer;
using services::Conditions;
using services::Device;

namespace {

// What an operation told its callback.
template <class F> std::string Told(F operation) {
    std::string told = "nothing";
    operation([&](const std::string& error) { told = error; });
    World::Run(1);
    return told;
}

TEST(SignIn, AnAddressLeadsBackToTheAccount) {
    Device::SetId("first");
    StartedGame game;
    game.StartNewPlayer();
    const std::string user = FirebaseLoginManager::userID;
    EXPECT_EQ(Told([&](auto callback) { game.login->LinkAccountWithEmail("Ann@example.org", "secret1", callback); }), "");
    EXPECT_EQ(FirebaseLoginManager::providerIds, std::vector<std::string>{"password"});
    EXPECT_EQ(Told([&](auto callback) { game.login->LinkAccountWithEmail("other@example.org", "secret1", callback); }),
              "The account is already linked to this provider.");
    FirebaseLoginManager::SaveData("/iap_gem", Save().iap_gem = 42);
    game.login->LogOut();  // also sends what waits
    World::Run(2);
    EXPECT_EQ(FirebaseLoginManager::userID, "");
    EXPECT_EQ(Save().iap_gem, 0);

    Device::SetId("second");
    game.login->EmailLogin("ann@example.org", "wrong-one");
    World::Run(1);
    EXPECT_EQ(FirebaseLoginManager::userID, "");
    game.login->EmailLogin("ann@example.org", "secret1");
    World::Run(1);
    EXPECT_EQ(FirebaseLoginManager::userID, user);
    EXPECT_EQ(Save().iap_gem, 42);
    EXPECT_EQ(Read("DeviceID/" + user).Text(), "second");
}

TEST(SignIn, SensitiveChangesNeedThePassword) {
    StartedGame game;
    game.StartNewPlayer();
    Told([&](auto callback) { game.login->LinkAccountWithEmail("ann@example.org", "secret1", callback); });
    EXPECT_EQ(Told([&](auto callback) { game.login->GetAuth(callback, ""); }), "The credential is empty.");
    EXPECT_NE(Told([&](auto callback) { game.login->GetAuth(callback, "wrong-one"); }), "");
    EXPECT_EQ(Told([&](auto callback) { game.login->GetAuth(callback, "secret1"); }), "");
    EXPECT_EQ(Told([&](auto callback) { game.login->UpdatePassword("secret2", callback); }), "");
    EXPECT_EQ(Told([&](auto callback) { game.login->UpdateEmail("new@example.org", callback); }), "");
    Conditions::FailNext(Answer::Cancelled(), "Unlink");
    EXPECT_EQ(Told([&](auto callback) { game.login->UnlinkAccount("password", callback); }), "OperationCancelled");
    const std::string node = "User/" + FirebaseLoginManager::userID;
    NewPlayerPrefs::SetString("usingLanguage", "Japanese");
    EXPECT_EQ(Told([&](auto callback) { game.login->DeleteAccount(callback); }), "");
    EXPECT_FALSE(services::Get().accounts->Current());
    EXPECT_FALSE(OperatorRead(node).Exists());
    EXPECT_EQ(NewPlayerPrefs::GetString("usingLanguage"), "Japanese");
    EXPECT_FALSE(NewPlayerPrefs::HasKey("data"));
}

void AnswerNetwork(bool isAllowed) {
    Object::FindAnywhere("SocialSheet(Clone)")->GetComponent<services::Sheet>()->Choose(isAllowed);
    World::Run(1);
}

TEST(SignIn, TheNetworkKnowsWhoUsesTheComputer) {
    const auto logInAfter = [file = Files::DataFolder() + "/social"](const std::string& last) {  // in this folder
        Files::Write(file, last);
        services::Get().social->LogIn({"email"}, {});
        AnswerNetwork(true);
        return Files::Read(file);
    };
    const std::string me = logInAfter(""), anotherUser = me.substr(0, 64) + "1234", onAnotherComputer = "5678";
    EXPECT_EQ(logInAfter(anotherUser), me);
    EXPECT_EQ(logInAfter(onAnotherComputer), onAnotherComputer);  // he has taken his folder along
    Files::Write(Files::DataFolder() + "/social", anotherUser);
    EXPECT_EQ(services::Get().social->CurrentToken()->text, me);  // a copy of somebody's folder doesn't prove to be him
}

TEST(SignIn, NobodyCanWorkOutWhatAServerElsewhereKnowsThePlayerBy) {
    const auto logIn = [] {
        services::Get().social->LogIn({"email"}, {});
        AnswerNetwork(true);
        return services::Get().social->CurrentToken()->text;
    };
    const std::string here = logIn();
    services::SetServerAddress("https://example.org");
    EXPECT_FALSE(services::Get().social->CurrentToken());
    const std::string there = logIn();
    EXPECT_EQ(logIn(), there);
    Files::SetDataFolder(Files::DataFolder() + "/new");  // the same user of the same computer
    EXPECT_NE(logIn(), there);
    services::SetServerAddress("");
    EXPECT_EQ(logIn(), here);
}

TEST(SignIn, ASocialAccountMovesWithAllItHas) {
    StartedGame game;
    game.login->FacebookLogin();
    World::Run(1);
    AnswerNetwork(false);
    EXPECT_EQ(FirebaseLoginManager::userID, "");
    game.StartNewPlayer();
    Files::Write(Files::DataFolder() + "/social", "token");
    Heard<services::Account> linked;
    services::Get().accounts->Link(services::Credential::Social("token"), linked.Reply());
    linked.Wait();
    const std::string old = FirebaseLoginManager::userID;
    Conditions::FailNext(Answer::Failed(13, "lost"), "Transact PeriodPass");
    Outbox::Put("PassEnd", "MonthlyPassA", 5000);
    World::Run(1);
    Save().iap_gem = 77;
    Write("RedeemCode/" + old, Value::Parse(R"({"gift":{"Gem":5}})"));
    OperatorWrite("PersonalEvent/" + old, R"({"week":{"EventKey":"week"}})");
    Conditions::FailNext(Answer::Failed(13, "lost"), "MoveAccount");
    EXPECT_EQ(Told([&](auto callback) { game.login->FacebookLinkToEmailv2("ann@example.org", "secret1", callback); }), "lost");
    EXPECT_EQ(services::Get().accounts->Current()->id, old);
    EXPECT_EQ(FirebaseLoginManager::myUserDB, "User/" + old);
    Conditions::delay = 0.2;
    const auto move = [&](auto callback) {
        game.login->FacebookLinkToEmailv2("ann@example.org", "secret1", callback);
        Outbox::Send();  // it comes to the old account when all has gone
    };
    EXPECT_EQ(Told(move), "");
    const std::string fresh = FirebaseLoginManager::userID;
    ASSERT_NE(fresh, old);
    World::Run(3);
    EXPECT_EQ(Read("PeriodPass/MonthlyPassA/Users/" + fresh).Json(), "5000");
    EXPECT_EQ(Online("iap_gem"), "77");
    EXPECT_EQ(Read("RedeemCode/" + fresh + "/gift/Gem").Json(), "5");
    EXPECT_EQ(Read("PersonalEvent/" + fresh + "/week/EventKey").Text(), "week");
    EXPECT_EQ(Read("UserID/" + Save().readable_id).Text(), fresh);
    for (const char* node : {"User/", "DeviceID/", "RedeemCode/", "PersonalEvent/"})
        EXPECT_EQ(OperatorRead(node + old).Text(), "NewID: " + fresh);

    game.login->LogOut();
    World::Run(2);
    game.login->FacebookLogin();  // the old account lets nobody in
    World::Run(1);
    AnswerNetwork(true);
    EXPECT_EQ(FirebaseLoginManager::userID, "");
    EXPECT_EQ(OperatorRead("User/" + old).Text(), "NewID: " + fresh);

    game.login->EmailLogin("ann@example.org", "secret1");
    World::Run(1);
    EXPECT_EQ(Told([&](auto callback) { game.login->UnlinkAccount("password", callback); }), "");
    game.login->LogOut();
    World::Run(2);
    game.login->FacebookLogin();  // nothing is left that it could be refused for
    World::Run(1);
    AnswerNetwork(true);
    EXPECT_NE(FirebaseLoginManager::userID, "");
}

TEST(SignIn, ChecksWhatWasTyped) {
    auto isFine = [](const char* email) { return LinkAccountController::CheckEmail(email).empty(); };
    EXPECT_FALSE(isFine("  "));
    EXPECT_FALSE(isFine("a@b.org"));
    EXPECT_TRUE(isFine("ab@b.org"));
    EXPECT_FALSE(isFine("twenty.letters.no.at"));
    EXPECT_FALSE(isFine("äö@ü.de"));
    EXPECT_FALSE(LinkAccountController::CheckPassword("密码密").empty());
    EXPECT_FALSE(LinkAccountController::CheckPassword("12345").empty());
    EXPECT_TRUE(LinkAccountController::CheckPassword("123456").empty());
}

}  // namespace
