#include "AtTheDesk.h"
#include "engine/records/Files.h"
#include "game/tools/gifts/GiftForm.h"
#include "game/tools/operator/Form.h"
#include "services/Conditions.h"
#include "services/online/OnlineAccounts.h"

using namespace game;

namespace {

TEST(GiftForm, MakesTheGiftOrNamesItsMistake) {
    const struct {
        const char *form, *field, *wanted;
    } cases[] = {
        {R"({"RedeemMinionIDs":[7],"RedeemMinionCardAmounts":[3],"AddWelcomeBundle":true})", "MinionCards", R"({"7":4})"},
        {R"({"RedeemEquipmentDataTreeIDs":[48],"RedeemEquipmentRarityInts":[4],"AddFishingBundle":true})", "EquipmentDatas",
         R"({"48":[4,2]})"},
        {R"({"AddForestBundle":true,"AddHolyBundle":true})", "Gem", "3100"},
        {R"({"PlayerLevel":90,"RedeemCodePlayerExp":1})", "PlayerExp", "586001"},
        {R"({"ignoreAndroid":true,"ignoreQooapp":true})", "platformIgnore", "6"},
        {R"({"redeemMessageKey":"RankingReward"})", "MsgKey", "GiftBoxMsg_RankingReward"},
        {R"({"today":false,"RedeemCodeStartDate":"2025-12-30"})", "ExpireDate", "2026-01-02T00:00:00"},
        {R"({"itemExpireDayFromStart":2})", "ItemExpiryDate", "09-12-2025"},
        {R"({"itemExpireDayFromStart":2,"NoEndDate":true})", "ItemExpiryDate", ""},
        {R"({"EquipmentMinionExpiryDate":"2025-10-01"})", "ItemExpiryDate", "10-01-2025"},
        {R"({"endDayFromStart":0})", "", "RedeemCodeEndDate is no date such as 2026-03-01"},
        {R"({"RedeemMinionIDs":[9999],"RedeemMinionCardAmounts":[1]})", "", "There is no minion 9999"},
        {R"({"PlayerLevel":91})", "", "PlayerLevel must be 0 to 90"},
    };
    for (const auto& [written, field, wanted] : cases) {
        GiftForm form{.expireDayFromStart = 3, .endDayFromStart = 3};
        FromJson(written, form);
        std::string made;
        const std::string mistake = Form::MistakeOf([&] { made = ToValue(form.Compose(DateTime(2025, 9, 10, 12)))[field].ToText(); });
        EXPECT_EQ(made + mistake, wanted) << written;
    }
}

std::size_t GiftsOf(const std::string& user) { return Read("RedeemCode/" + user).Children().size(); }
void SendTo(const std::string& target) { Play("type UserIdInput " + target + "; press SendButton; press ConfirmButton 1; run 1"); }

TEST(GiftSender, SendsToWhomItIsToldAndKeepsALog) {
    const std::string passes = Files::DataFolder() + "/passes.json";
    Files::Write(passes, R"({"ann": 1655596799999, "bob": 1655596800000, "../x": 1755596800000})");
    OpenTool("GiftSender", R"({"gift": {"TESTER_IDS": ["111111111", "222222222"], "playersJsonPath": ")" + passes + "\"}}");
    OperatorWrite("UserID", R"({"111111111": "ann", "222222222": "bob"})");
    OperatorWrite("User", R"({"ann": {"readable_id": "111111111"}, "bob": {"readable_id": "222222222"}})");

    Play("type GemInput 40");
    SendTo("111111111");
    Play("expect StatusText Uploaded: 111111111");
    EXPECT_EQ(Read("RedeemCode/ann").Children().at(0).Child("Gem").Text(), "40");
    EXPECT_EQ(Read("UploadRedeemCodeRecord/anna/111111111/gem").Text(), "40");

    SendTo("Tester");
    Play("expect StatusText Uploaded to all testers; expect ExpireInput 7");
    EXPECT_EQ(Read("RedeemCode/bob").Children().at(0).Child("ItemExpiryDate").Text(), "09-17-2025");

    Play("press LoadPlayersButton; run 1");
    SendTo("some");
    EXPECT_EQ(GiftsOf("ann"), 2u);
    EXPECT_EQ(GiftsOf("bob"), 2u);

    Play("set fail UploadRedeemCodeRecord");
    SendTo("111111111");
    Play("expect StatusText The gift was sent, but not logged: The server did not answer");
}

TEST(GiftSender, WritesNothingAndSaysWhy) {
    OpenTool("GiftSender");
    OperatorWrite("UserID/111111111", R"("ann")");
    const std::pair<const char*, const char*> cases[] = {
        {"type UserIdInput 999999999", "ID not found"},
        {"type UserIdInput ../Public", "The user id must not be empty or hold any of / . # $ [ ]"},
        {"type UserIdInput rank@x-2", "The first rank is no whole number"},
        {"type UserIdInput rank@1-2", "Load a ranking first"},
        {"type UserIdInput tester", "There is nobody on that list"},
        {"type ExpireInput week", "Lent for days is no whole number"},
        {"type ExpireInput \"\"; type UserIdInput 111111111; type RubyInput -5", "Rubies must be 0 or more"},
        {"type RubyInput 5; set fail \"Write RedeemCode\"", "The server did not answer"},
    };
    const std::string before = Read("RedeemCode").Json();
    Play("type UserIdInput 111111111; press SendButton; run 0.5; expect StatusText The gift is empty; type GemInput 1");
    for (const auto& [typing, status] : cases) {
        Play(typing + std::string("; press SendButton; run 0.5"));
        if (Finger::CanPress("ConfirmButton")) Play("press ConfirmButton; run 1");
        EXPECT_EQ(Finger::Read("StatusText"), status);
    }
    EXPECT_EQ(Read("RedeemCode").Json(), before);
}

TEST(GiftSender, SendsAgainOnlyToThoseWhoLackIt) {
    OpenTool("GiftSender", R"({"gift": {"TESTER_IDS": ["111111111", "444444444"]}})");
    OperatorWrite("UserID/111111111", R"("ann")");
    const std::size_t before = GiftsOf("Public");
    services::Conditions::FailNext(services::Answer::TimedOut(), "Write RedeemCode", /*applied=*/true);
    Play("type GemInput 900; type UserIdInput all; press SendButton; expect ContentsText Contents: 900 gems; press ConfirmButton 1; run 1");
    Play("expect StatusText The server did not answer");
    // Midnight and another gift that was only looked at lie between.
    Play("set clock 2025-09-11T00:10:00; type GemInput 5; press SendButton; press closeButton 1; type GemInput 900");
    SendTo("all");
    Play("expect StatusText Uploaded to all players");
    EXPECT_EQ(GiftsOf("Public"), before + 1);

    SendTo("tester");
    Play("expect StatusText ID not found: 444444444");
    OperatorWrite("UserID/444444444", R"("dan")");
    OperatorWrite("RedeemCode/ann", "null");  // taken meanwhile
    SendTo("tester");
    EXPECT_EQ((std::array{GiftsOf("ann"), GiftsOf("dan")}), (std::array<std::size_t, 2>{0, 1}));
}

TEST(GiftSender, AMistakeBesideAnUploadOpensNoSecondOne) {
    OpenTool("GiftSender");
    OperatorWrite("UserID/111111111", R"("ann")");
    Play("set delay 2; type GemInput 5; type UserIdInput 111111111; press SendButton; press ConfirmButton 1; run 0.5");
    Play("type MinionIdInput 9999; type MinionAmountInput 1; press ButtAddMinion; expect StatusText There is no minion 9999");
    EXPECT_FALSE(Finger::CanPress("SendButton"));
    Play("run 6; expect StatusText Uploaded: 111111111");
}

TEST(GiftSender, RewardsTheBestOfARanking) {
    OpenTool("GiftSender");
    OperatorWrite("Leaderboard/Live", R"({
        "Taps": {"Record": {"0": {"ann": 1}}, "ScoreList": {"0": {"ann": {"score": 5}, "bob": {"score": 9, "userID": "cid"}, "cid": {"score": 2}}}},
        "Raid": {"Record": {"0": {"ann": 1}}, "ScoreList": {"0": {"4": {"ann": {"score": 5}}}}}})");
    Play(
        "set fail \"Read Leaderboard\"; press RankingsTab; run 2; expect EventKeyDropdown The server did not answer; press RefreshButton; "
        "run 2; press EventKeyDropdown; press option1 1; expect EventKeyDropdown /Live/Raid; press LoadButton; until "
        "Heroes 1");
    Play(
        "press EventKeyDropdown; press option2 1; press LoadButton; until-gone Heroes 1; run 1; press RewardButton; expect UserIdInput "
        "Rank@1-50");
    Play("type GemInput 5");
    SendTo("rank@1-2");
    EXPECT_EQ((std::array{GiftsOf("ann"), GiftsOf("bob"), GiftsOf("cid")}), (std::array<std::size_t, 3>{1, 1, 0}));
}

TEST(OperatorSettings, AMisspeltOneIsNotPassedOver) {
    EXPECT_NO_THROW(Play(R"(settings {"gift": {"itemExpireDayFromStart": 7}})"));
    EXPECT_THROW(Play(R"(settings {"gift": {"itemExpireDaysFromStart": 7}})"), std::runtime_error);
}

TEST(OperatorSignIn, RefusesAPlayerAndAStrangersName) {
    Play(R"(settings {"userNames": ["anna"]}; scene GiftSender; run 0.5)");
    services::Get().accounts->Create("anna@example.org", "a long secret", {});
    Play("run 1; type LoginName ben; call parts/SignInAsOperator.txt; expect refusal That is no sender's name");
    Play("type LoginName anna; call parts/SignInAsOperator.txt; expect refusal Refused: this account is not an operator's");
    EXPECT_FALSE(Object::FindAnywhere("MainContent"));
    EXPECT_THROW(services::MakeOperator("anna@example.org", "another secret"), std::exception);
}

}  // namespace
