#include <filesystem>

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include "ExpectLog.h"
#include "engine/records/Files.h"
#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"
#include "engine/views/input/Finger.h"
#include "game/Play.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/rewards/BundleContent.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shop/purchases/IAPManager.h"
#include "game/shop/purchases/PeriodPass.h"
#include "game/shop/purchases/Sale.h"
#include "services/Ask.h"
#include "services/Conditions.h"

using namespace game;

namespace {

constexpr const char* TO_TITLE = "prepare saves/AfterActOne.json; call parts/ToTitle.txt";

// What the callbacks of purchases heard: "+" for a product, "-" for none.
struct Buyer {
    std::string heard;

    void Buy(ProductKey key, const std::string& eventKey = {}) {
        IAPManager::instance->PurchaseItem(key, [this](const IAPManager::Product* product) { heard += product ? "+" : "-"; }, eventKey);
    }
};

bool IsAnyPending() {
    const std::string file = Files::DataFolder() + "/purchases.json";
    return Files::Exists(file) && Files::Read(file) != "{}";
}

TEST(Purchase, AsksOnASheetAndDoublesAPackOnce) {
    Play(TO_TITLE);
    Buyer buyer;
    buyer.Buy(ProductKey::GemsS);
    buyer.Buy(ProductKey::GemsM);  // while the first is under way
    EXPECT_EQ(buyer.heard, "-");
    Play("mark; run 1; expect price $1.99; key Back; run 1; kept iap_gem");
    EXPECT_EQ(buyer.heard, "--");

    for (const char* gained : {"210", "315"}) {
        buyer.Buy(ProductKey::GemsS);
        Play(std::string("press SheetBuyButton 2; run 2; gained iap_gem ") + gained);
    }
    Play("set purchase fail");
    buyer.Buy(ProductKey::GemsS);
    buyer.Buy(ProductKey::SkinBundleA);  // which no event sells
    Play("run 2; gained iap_gem 315");
    EXPECT_EQ(buyer.heard, "--++--");
    EXPECT_FALSE(IsAnyPending());
}

TEST(Purchase, TheStoreNamesAndPricesEveryProduct) {
    Play(TO_TITLE);
    for (const auto& [key, keyString] : IAPManager::ProductKeyStrings) {
        const IAPManager::Product* product = IAPManager::instance->GetProductLocalizedData(key);  // a missing title is a fault
        EXPECT_TRUE(product && product->price > 0) << keyString;
    }
}

TEST(Purchase, APassPaysEachDayUntilItEnds) {
    Play(std::string(TO_TITLE) + "; set purchase deliver; mark");
    Buyer buyer;
    const auto gift = [](const char* date) {
        return Read("RedeemCode/" + FirebaseLoginManager::userID + "/Self-MonthlyPassA--" + date).Get();
    };
    buyer.Buy(ProductKey::MonthlyPassA);
    Play("run 2; gained iap_gem 300");
    EXPECT_TRUE(PlayerSaveDataManager::instance->isSkipAds);
    EXPECT_EQ(gift("10-9-2025")["MsgKey"].ToText(), "MonthlyPassA_DailyGemMsg|29");
    Play("app blur; set clock 2025-09-11T10:00:00; app focus; run 3");
    EXPECT_TRUE(PlayerSaveDataManager::instance->GiftDatas->contains("Self-MonthlyPassA--11-9-2025"));

    buyer.Buy(ProductKey::MonthlyPassA);
    Play("run 2; app blur; set clock 2025-11-08T10:00:00; app focus; run 3");
    EXPECT_EQ(gift("8-11-2025")["MsgKey"].ToText(), "MonthlyPassA_DailyGemMsg|0");
    Play("app blur; set clock 2025-11-09T00:00:05; app focus; run 3");
    EXPECT_TRUE(gift("9-11-2025").IsNull());
    EXPECT_FALSE(PlayerSaveDataManager::instance->isSkipAds);
}

TEST(Purchase, ACopyOfTheSaveOwesWhatItNeverHad) {
    PlayerSaveData here, other;
    here.iap_grantedTransactions = {"long ago", "both"};
    here.iap_purchases = {{.transaction = "both"}};
    other.iap_purchases = {{.transaction = "long ago"}, {.transaction = "both"}, {.transaction = "there"}};
    for (int time = 0; time < 2; ++time) here.TakeAlong(other);
    ASSERT_EQ(here.iap_purchases.size(), 2u);
    EXPECT_FALSE(here.iap_purchases[0].isOwed);
    EXPECT_EQ(here.iap_purchases[1].transaction, "there");
    EXPECT_TRUE(here.iap_purchases[1].isOwed);
}

TEST(Purchase, ATrackThatOpensNothingIsPaidBackInGems) {
    Play(std::string(TO_TITLE) + "; set purchase deliver; mark");
    Buyer buyer;
    buyer.Buy(ProductKey::BattlePassB, "RaidBossTestEvent");
    Play("run 2; kept iap_gem; gained iap_boughtLimitSale 1");
    buyer.Buy(ProductKey::BattlePassB, "RaidBossTestEvent");  // two copies of the save had it bought
    Play("run 2; gained iap_gem 563; gained iap_boughtLimitSale 1");
}

TEST(Purchase, ATrackThatArrivesAfterItsRaidIsPaidBackInGems) {
    Play(R"(prepare saves/AfterActOne.json; prepare {"readable_id": "123456789", "iap_purchases": [{"product": )"
         R"("org.example.quillmere.battle_pass_b", "transaction": "A", "payload": "other|RaidThatIsOver|{\"player\": \"123456789\"}", )"
         R"("isOwed": true}]}; press StartButton 20; until SuccessMessageBox(Clone) 30; save iap_gem 663)");
    EXPECT_NE(Finger::Read("SuccessMessageBox(Clone)").find("563 gems"), std::string::npos);
}

TEST(Purchase, ATrackWaitsWhileTheRecordOfItsRaidIsMisspelt) {
    ExpectLog("StartDate");
    ExpectLog("RaidBossTestEvent");
    OperatorWrite(FirebaseUtility::GetEventKey() + "/Raid/StartDate", R"("a slip")");
    Play(R"(prepare saves/AfterActOne.json; prepare {"readable_id": "123456789", "iap_purchases": [{"product": )"
         R"("org.example.quillmere.battle_pass_a", "transaction": "A", "payload": "other|RaidBossTestEvent|{\"player\": \"123456789\"}", )"
         R"("isOwed": true}]}; call parts/ToTitle.txt; run 10; save iap_gem 100)");
    EXPECT_TRUE(Save().iap_purchases.at(0).isOwed);
}

// All of 30 days. The other copy of the save had some of them, and this one had its own passes meanwhile.
TEST(Purchase, APassFromAnotherCopyGivesTheDaysThatWereNotHad) {
    struct Case {
        const char* what;
        int first;
        std::vector<int> others;
        int today, end;
    };
    PeriodPass pass;
    pass.DayLong = 30;
    for (const Case& each : {
             Case{"bought here and now", 100, {}, 100, 130},
             Case{"or for later", 120, {90}, 100, 150},
             Case{"bought there, ten days ago", 100, {}, 110, 130},
             Case{"or long ago", 100, {}, 170, 170},
             Case{"bought on both on one day", 100, {100}, 110, 160},
             Case{"which comes to light late", 100, {100}, 140, 170},
             Case{"there two, one after the other, and one here", 130, {100, 130}, 110, 190},
             Case{"there long before the one here", 100, {200}, 205, 230},
         }) {
        EXPECT_EQ(pass.EndOf(each.first, each.others, each.today), each.end) << each.what;
    }
}

TEST(Purchase, WaitsForTheClockThatWasLostWhileTheSheetWasOpen) {
    Play(TO_TITLE);
    Buyer buyer;
    buyer.Buy(ProductKey::MonthlyPassA);
    Play("run 1; set offline true");
    FirebaseUtility::HasInternet({});
    Play("run 1; set offline false; press SheetBuyButton; run 2; press NoInternetRetryButton; run 3");
    EXPECT_EQ(buyer.heard, "+");
    EXPECT_EQ(IAPManager::instance->passes->at(ProductKey::MonthlyPassA)->EndDate, DateTime(2025, 10, 10));
}

// The next game isn't read yet, and would take the place of what was given.
TEST(Purchase, WaitsForTheNextTitleWhenThePlayerHasLoggedOutMeanwhile) {
    Play(TO_TITLE);
    Buyer buyer;
    buyer.Buy(ProductKey::GemsXS);
    Play("run 1; mark");
    IAPManager::instance->ClearData();
    Play("press SheetBuyButton; run 2; kept iap_gem");
    EXPECT_TRUE(IsAnyPending());
    IAPManager::instance->Init();
    Play("run 5; gained iap_gem 100");
}

TEST(Purchase, ATrackAlsoWaitsForTheEventsAfterALogOut) {
    Play(TO_TITLE);
    Buyer buyer;
    buyer.Buy(ProductKey::BattlePassA, "RaidBossTestEvent");
    Play("run 1; mark");
    IAPManager::instance->ClearData();
    Play("press SheetBuyButton; run 2; set fail \"Read GameSetting/Live\"");
    IAPManager::instance->Init();
    Play("run 10; kept iap_gem; gained iap_boughtLimitSale 1");
}

// The store took the money, and its answer was lost.
TEST(Purchase, IsAskedForAgainAndNotSoldTwiceWhenItsAnswerIsLost) {
    Play(std::string(TO_TITLE) + "; set purchase deliver; run 2; set fail Store Init; mark");
    services::Conditions::FailNext(services::Answer::TimedOut(), "Buy ", /*applied=*/true);
    Buyer buyer;
    buyer.Buy(ProductKey::GemsXS);
    World::RunUntil([&] { return !buyer.heard.empty(); }, 12);
    EXPECT_EQ(IAPManager::instance->failure, "PurchaseBeingChecked");
    buyer.Buy(ProductKey::GemsXS);
    EXPECT_EQ(buyer.heard, "--");
    Play("kept iap_gem; run 8; gained iap_gem 100");
    EXPECT_FALSE(IsAnyPending());
    buyer.Buy(ProductKey::GemsXS);
    Play("run 3; gained iap_gem 150");
}

TEST(Purchase, AHeroAtEitherPriceCountsForBoth) {
    Play(std::string(TO_TITLE) + "; set purchase deliver; run 2; set fail Store Init");
    services::Conditions::FailNext(services::Answer::TimedOut(), "Buy ", /*applied=*/true);
    Buyer buyer;
    buyer.Buy(ProductKey::RenBundle, "Event_HarvestJuniper");
    World::RunUntil([&] { return !buyer.heard.empty(); }, 12);
    buyer.Buy(ProductKey::RenBundleOrigin);
    EXPECT_EQ(IAPManager::instance->failure, "PurchaseBeingChecked");
    EXPECT_EQ(buyer.heard, "--");
    Play("run 8; save h_heroLevels/7 0; until-gone MusashiLimitedBundle_Button 0");

    for (const char* bought : {"ren_bundle|Event_HarvestJuniper", "ren_bundle|AnOperatorsEvent", "ren_bundle_original"}) {
        Save().iap_boughtLimitSale = {bought};
        const auto isBought = [](ProductKey key) { return PlayerSaveDataManager::instance->CheckBundleReachBoughtLimit(key, "Event"); };
        EXPECT_TRUE(isBought(ProductKey::RenBundle) && isBought(ProductKey::RenBundleOrigin)) << bought;
        EXPECT_FALSE(isBought(ProductKey::AstridBundle) || isBought(ProductKey::AstridBundleAfterEarlybird)) << bought;
    }
}

TEST(Purchase, IsConfirmedOnlyWhenTheOnlineSaveHasIt) {
    Play(std::string(TO_TITLE) + "; set purchase deliver; run 2; set delay 1");
    SaveChanged(++Save().iap_coin);  // its batch is under way when the purchase comes
    Play("run 0.5");
    Buyer buyer;
    buyer.Buy(ProductKey::GemsXS);
    World::RunUntil(&IsAnyPending, 3);
    World::RunUntil([] { return !IsAnyPending(); }, 10);
    EXPECT_EQ(Read("User/" + FirebaseLoginManager::userID + "/iap_gem").Text(), std::to_string(Save().iap_gem));
}

TEST(Purchase, BelongsToWhoPaidAlsoAtAnotherAddress) {
    PlayerSaveDataManager::data = std::make_shared<PlayerSaveData>();
    Save().readable_id = "123456789";
    const std::pair<const char*, bool> cases[] = {{R"(old|Event|{"player":"123456789"})", true},
                                                  {R"(old|Event|Fair|{"player":"123456789"})", true},
                                                  {R"(old|Event|{"player":"987654321"})", false},
                                                  {R"(old|Event|{"player":""})", false},
                                                  {"old|Event", false}};
    for (const auto& [payload, isOwn] : cases) EXPECT_EQ(Sale::Read(payload).IsOwn(), isOwn) << payload;
}

TEST(Purchase, EndsAndStaysPendingWhenTheDeviceCantWrite) {
    Play(std::string(TO_TITLE) + "; set purchase deliver");
    std::filesystem::create_directory(Files::DataFolder() + "/PlayerPrefs.txt.fresh.new");
    Buyer buyer;
    buyer.Buy(ProductKey::GemsXS);
    Play("run 3");
    EXPECT_EQ(buyer.heard, "+");
    EXPECT_TRUE(IsAnyPending());
}

// --- Exactly once ---

struct Goods {
    const char* name;
    ProductKey key;
    const char* eventKey;
    std::function<std::string()> owned;
    const char* once;
};
void PrintTo(const Goods& goods, std::ostream* out) { *out << goods.name; }
std::string Gems() { return std::to_string(Save().iap_gem); }
const Goods GOODS[] = {
    {"Gems", ProductKey::GemsXS, "", [] { return Gems() + ToJson(Save().iap_boughtLimitSale); }, R"(200["gemsxs|1"])"},
    {"Bundle", ProductKey::WelcomeBundle, "", [] { return Gems() + ToJson(Save().p_minionLevels) + ToJson(Save().iap_coin); },
     R"(250{"1":0,"7":0}34000)"},
    {"Pass", ProductKey::MonthlyPassGems, "",
     [] { return Gems() + IAPManager::instance->passes->at(ProductKey::MonthlyPassGems)->EndDate.Format("/MM-dd"); }, "600/10-10"},
    {"Event", ProductKey::GemsSpecialSale, "Event_GemSale", [] { return Gems() + ToJson(Save().iap_boughtLimitSale); },
     R"(1000["event_gems|Event_GemSale"])"},
};

// Plays in a process of its own, which ends without a word to the game. Answers what `play` did.
std::string InOwnProcess(const std::function<std::string()>& play) {
    const std::string file = Files::DataFolder() + "/answer";
    if (const pid_t child = fork(); child != 0) {
        int status = 0;
        waitpid(child, &status, 0);
        return status == 0 ? Files::Read(file) : "it failed";
    }
    services::SetServerFolder(Files::DataFolder() + "/server");
    const bool isPlayed = World::Try("the game", [&] { Files::Write(file, play()); });
    _exit(isPlayed && !testing::Test::HasFailure() ? 0 : 1);
}

TEST(Purchase, APassPaysADayOnceThoughItsFirstStartGoesWrong) {
    InOwnProcess([] {
        Play(std::string(TO_TITLE) + "; set purchase deliver");
        Buyer buyer;
        buyer.Buy(ProductKey::MonthlyPassA);
        Play("run 2");
        return buyer.heard;
    });
    // The gems that a start on that day puts into the box, which is then emptied.
    const auto gemsOf = [](int day, const std::string& trouble = "") {
        return InOwnProcess([&] {
            Play(Format("set clock 2025-09-{0}T12:00:00; {1}; until TitleViewMenuManager 30; run 4", day, trouble));
            const std::string gift = Format("RedeemCode/{0}/Self-MonthlyPassA--{1}-9-2025", FirebaseLoginManager::userID, day);
            const std::string gems = Read(gift).Child("Gem").Text();
            OperatorWrite(gift, "null");
            return gems;
        });
    };
    EXPECT_EQ(gemsOf(11, "set fail Read PeriodPass/MonthlyPassA"), "50");  // it is asked again
    EXPECT_EQ(gemsOf(11), "");
    EXPECT_EQ(gemsOf(12, "set fail Self-MonthlyPassA"), "");
    EXPECT_EQ(gemsOf(12), "50");
    EXPECT_EQ(gemsOf(12), "");
    gemsOf(13, "set fail Self-MonthlyPassA");
    EXPECT_EQ(gemsOf(14, "set fail Self-MonthlyPassA"), "50");
    EXPECT_EQ(gemsOf(14), "");  // makes up the 13th
    EXPECT_EQ(gemsOf(14), "");
}

TEST(Purchase, APassOwesItsDayWhileAnOperatorsRecordOfItCannotBeRead) {
    ExpectLog("GemPerDay");
    OperatorWrite("PeriodPass/MonthlyPassA/Data/GemPerDay", R"("fifty")");
    Play(R"(prepare saves/AfterActOne.json; prepare {"iap_passEnds": {"MonthlyPassA": 1790000000000}}; call parts/ToTitle.txt)");
    EXPECT_EQ(Save().iap_passDaysOwed.Get("MonthlyPassA").size(), 1u);
}

// Bought at the end of a day on which an event sold it for more gems; delivered the next morning, without that event.
TEST(Purchase, ArrivesAsItWasSold) {
    const std::string sold = InOwnProcess([] {
        Play("set clock 2025-09-12T23:59:50; " + std::string(TO_TITLE) + "; set purchase deliver");
        Play("set clock 2025-09-12T23:59:50; app blur; app focus; run 1");
        IAPManager::BundleContents[ProductKey::DailyBundle].front()->contentType = BundleContent::ContentType::Gem;
        IAPManager::BundleContents[ProductKey::DailyBundle].front()->firstValue = 5000;
        const std::string before = Gems();
        Buyer buyer;
        buyer.Buy(ProductKey::DailyBundle);
        World::RunUntil(&IsAnyPending, 1);
        return before;
    });
    const std::string owned = InOwnProcess([] {
        Play("set clock 2025-09-13T09:00:00; until TitleViewMenuManager 30; run 4");
        return Gems() + ToJson(Save().iap_boughtLimitSale);
    });
    EXPECT_GE(ParseInt(owned.substr(0, owned.find('['))).value_or(0), ParseInt(sold).value_or(0) + 5000) << owned;
    EXPECT_NE(owned.find("daily_bundle@2025-09-12"), owned.npos) << owned;
}

class Paid : public testing::TestWithParam<Goods> {
protected:
    // Buys under that trouble and is killed so many frames after the store took the money. Answers what the next start has.
    std::string OwnedAfter(const std::string& trouble, int frames) {
        Files::SetDataFolder(folder + "/" + std::to_string(++devices));
        InOwnProcess([&] {
            Play(std::string(TO_TITLE) + "; set purchase deliver");
            Buyer buyer;
            buyer.Buy(GetParam().key, GetParam().eventKey);
            World::RunUntil(&IsAnyPending, 1);
            Play(trouble);
            World::Run(frames * Time::STEP);
            return buyer.heard;
        });
        return InOwnProcess([&] {
            Play("until TitleViewMenuManager 30; run 4");
            EXPECT_EQ(Read("IAPPurchaseRecord/" + FirebaseLoginManager::userID).Get().Size(), 1u);
            return GetParam().owned() + (IsAnyPending() ? " and pending" : "");
        });
    }

private:
    const std::string folder = Files::DataFolder();
    int devices = 0;
};

TEST_P(Paid, ArrivesOnceWhereverTheGameIsKilled) {
    for (const int frames : {0, 9, 10, 11, 12, 13, 14, 15, 30}) EXPECT_EQ(OwnedAfter("", frames), GetParam().once) << frames;
}

TEST_P(Paid, ArrivesOnceWhateverRequestFails) {
    for (const char* trouble : {"set fail Update User/", "set fail Transact", "set fail Confirm", "set offline true", "set delay 1"})
        for (const int frames : {40, 200}) EXPECT_EQ(OwnedAfter(trouble, frames), GetParam().once) << trouble << ", " << frames;
}

INSTANTIATE_TEST_SUITE_P(, Paid, testing::ValuesIn(GOODS), [](const auto& info) { return info.param.name; });

}  // namespace
