#include "game/Managers.h"
#include "game/cloud/Account.h"
#include "game/cloud/database/FacebookLogEvent.h"
#include "game/data/tables/SpecialLevelInfoData.h"
#include "game/events/records/LimitEvent.h"
#include "game/events/records/PeriodBonusEvent.h"
#include "game/events/records/RankingEvent.h"
#include "game/progression/draws/LuckyDrawData.h"
#include "game/progression/gifts/RedeemCodeData.h"
#include "game/progression/login/LoginEvent.h"
#include "game/shop/purchases/PeriodPass.h"
#include "game/shop/schedule/ShopAvailableSetting.h"
#include "game/shop/tokens/MPStoreData.h"

using namespace game;
using services::Answer;
using services::Conditions;

namespace {

const std::string SEASON = "GameSetting/Live/2025-09_ZazIderiRuvoravo/";

class LiveSettings : public testing::Test {
protected:
    Managers managers;
    void SetUp() override {
        At(DateTime(2025, 9, 3, 12));  // a Wednesday
        OperatorWrite("", "{}");       // nothing is published yet
        PlayerSaveDataManager::data = std::make_shared<PlayerSaveData>();
        SignInAnonymously();
        SignIn();
    }
    void TearDown() override { FirebaseUtility::PersonalCachedGift.clear(); }
    static void SignIn() { FirebaseLoginManager::instance->EnterAccount(*services::Get().accounts->Current()); }
    static void At(const DateTime& now) {
        DateTime::SetClock(now);
        FirebaseUtility::serverAdditionSecond = 0;
    }
};

// Runs a reader and gives its answer.
template <class T, class F> T Answered(F read) {
    struct Listener {
        std::vector<T>& answers;
        void operator()(const T& found) const { answers.push_back(found); }
        void operator()(const Answer&, const T& found) const { answers.push_back(found); }
    };
    std::vector<T> answers;
    read(Listener{answers});
    World::Run(0.5);
    EXPECT_EQ(answers.size(), 1u);
    return answers.empty() ? T{} : answers.front();
}

std::string EventKeys() {
    std::string keys;
    for (const auto& event : Answered<LiveEvents>([](auto callback) { FirebaseUtility::CheckEvent(callback); }).running)
        keys += event->EventKey + " ";
    return keys;
}

TEST_F(LiveSettings, EventsRunWithinTheirDates) {
    EXPECT_EQ(EventKeys(), "");
    OperatorWrite("PersonalEvent/" + FirebaseLoginManager::userID,
                  R"({"P":{"EventKey":"P","StartDate":"2025-09-01T00:00:00","EndDate":"2025-09-09T00:00:00"}})");
    EXPECT_EQ(EventKeys(), "");  // without a season there are none
    Save().clearedDescendedDungeons = {{"Event_Old", 1}, {"Descended_FireDungeon", 1}};
    OperatorWrite(SEASON + "Event", R"({
        "1": {"EventKey":"runs","StartDate":"2025-09-01T00:00:00","EndDate":"2025-09-04T00:00:00"},
        "2": {"EventKey":"later","StartDate":"2025-09-04T00:00:00","EndDate":"2025-09-05T00:00:00"},
        "3": {"EventKey":"Event_Old","StartDate":"2025-08-01T00:00:00","EndDate":"2025-09-01T00:00:00"},
        "4": {"EventKey":"tokens","StartDate":"2025-08-01T00:00:00","EndDate":"2025-09-01T00:00:00","RedeemEndDate":"2025-09-08T00:00:00","EventMPProducts":[{"ID":1}]},
        "5": {"EventKey":"broken","StartDate":"soon"},
        "6": {"EventKey":"bonus","StartDate":"2025-09-01T00:00:00","EndDate":"2025-09-04T00:00:00","GameModeBitField":3},
        "7": {"EventKey":"slip","StartDate":"2025-09-01T00:00:00","EndDate":"2025-09-04T00:00:00","ReedemEndDate":"2025-09-08T00:00:00","EventMPProducts":[{"ID":1}]}})");
    EXPECT_EQ(EventKeys(), "runs tokens bonus slip P ");
    EXPECT_EQ(Save().clearedDescendedDungeons, (OrderedMap<std::string, int>{{"Descended_FireDungeon", 1}}));
    Save().clearedDescendedDungeons["Event_Old"] = 1;  // again
    OperatorWrite(SEASON + "Event/8", R"({"EventKey":"Event_Old","StartDate":"2025-09-01T00:00:00","EndDate":"2025-09-04T00:00:00"})");
    EXPECT_EQ(EventKeys(), "runs tokens bonus slip Event_Old P ");
    EXPECT_TRUE(Save().clearedDescendedDungeons.contains("Event_Old"));
}

TEST_F(LiveSettings, TheTextOfARecordTellsItsKind) {
    auto read = [](const char* more) {
        return FirebaseUtility::EventBaseDataHandle(
            std::string(
                R"({"EventKey":"a","StartDate":"2025-09-01T00:00:00","EndDate":"2025-09-09T00:00:00","ViewResultEndDate":"2025-09-09T00:00:00")") +
                more + "}",
            FirebaseUtility::GetDateTime());
    };
    EXPECT_TRUE(std::dynamic_pointer_cast<LoginEvent>(read(R"(,"DailyRewards":[],"LevelInfoKey":"x")")));
    EXPECT_TRUE(std::dynamic_pointer_cast<RaidBossEvent>(read(R"(,"LevelInfoKey":"x")")));
    EXPECT_TRUE(std::dynamic_pointer_cast<MiniGameRankingEvent>(read("")));
}

TEST_F(LiveSettings, ABonusTakesNoExperienceAway) {
    for (const auto& [written, meant] : {std::pair{"0.2", 0.2f}, {"-5", 0.f}, {"100000", 10.f}}) {
        PeriodBonusEvent bonus;
        FromJson(std::string(R"({"PlayerExpBonus":)") + written + "}", bonus);
        EXPECT_EQ(bonus.PlayerExpBonus, meant);
    }
}

TEST_F(LiveSettings, NobodyPaysForWhatThisVersionCannotGive) {
    const auto sale = std::dynamic_pointer_cast<LimitEvent>(FirebaseUtility::EventBaseDataHandle(
        R"({"EventKey":"a","StartDate":"2025-09-01T00:00:00","EndDate":"2025-09-09T00:00:00","Products":[
            {"productEnum":12,"contents":[{"contentType":1,"firstValue":900},{"contentType":2,"firstValue":99}]},
            {"productEnum":15,"contents":[{"contentType":8,"firstValue":99,"secondValue":3}]},
            {"productEnum":14,"contents":[{"contentType":1,"firstValue":900}]},
            {"contents":[{"contentType":1,"firstValue":900}]},
            {"productEnum":13,"contents":[{"contentType":1,"firstValue":900}]}]})",
        FirebaseUtility::GetDateTime()));
    ASSERT_EQ(sale->Products.size(), 1u);
    EXPECT_EQ(static_cast<int>(sale->Products.front().productEnum), 13);
}

std::string Pools(LuckyDrawPool::Type type) {
    const auto all = Answered<FirebaseUtility::PickUpPools>([](auto callback) { FirebaseUtility::GetPickUpData(callback); });
    std::string text;
    for (const auto& pool : all.at(type))
        text += pool->StartDate.Format("MM-dd") + ">" + pool->EndDate.Format("MM-dd") + "=" + std::to_string(pool->ID) + " ";
    return text;
}

TEST_F(LiveSettings, PickUpPoolsHaveNoGaps) {
    EXPECT_EQ(Pools(LuckyDrawPool::Type::Minion), "");
    OperatorWrite(SEASON + "PickUpPool", R"({"a":{"PoolType":0,"ID":99,"StartDate":"2025-09-15T00:00:00","EndDate":"2025-09-22T00:00:00"},
        "b":{"PoolType":0,"ID":98,"StartDate":"2025-09-01T00:00:00","EndDate":"2025-09-08T00:00:00"},"over":{"PoolType":1,"ID":97,"StartDate":"2025-08-01T00:00:00","EndDate":"2025-09-01T00:00:00"}})");
    EXPECT_EQ(Pools(LuckyDrawPool::Type::Minion), "09-01>09-08=98 09-08>09-15=50 09-15>09-22=99 ");
    EXPECT_EQ(Pools(LuckyDrawPool::Type::Equipment).substr(0, 12), "09-01>09-08=");  // on every day of that week
    At(DateTime(2025, 9, 8, 1));                                                     // on a Monday the next one is a week ahead
    OperatorWrite(SEASON + "PickUpPool/b", "null");
    OperatorWrite(SEASON + "PickUpPool/a", "null");
    EXPECT_EQ(Pools(LuckyDrawPool::Type::Equipment).substr(0, 12), "09-08>09-15=");

    const auto week1 = FirebaseUtility::FitGapPickUpData(DateTime(2023, 3, 27), DateTime(2023, 4, 3), LuckyDrawPool::Type::Minion);
    EXPECT_EQ(week1->ID, 27);
    const auto item = FirebaseUtility::FitGapPickUpData(DateTime(2023, 3, 27), DateTime(2023, 4, 3), LuckyDrawPool::Type::Equipment);
    EXPECT_EQ(item->ID, FirebaseUtility::MPSTORE_RARE_EQUIPMENT_POOL[16]);
    EXPECT_EQ(item->EquipmentBGID, 2);
    FirebaseUtility::FitGapPickUpData(DateTime(), DateTime(1970, 1, 1), LuckyDrawPool::Type::Equipment);  // a clock that isn't set
}

// Draws towards a pick-up are counted by the pool's start.
TEST_F(LiveSettings, AGapsPickUpStaysUntilTheWeekEnds) {
    OperatorWrite(SEASON + "PickUpPool", R"({"a":{"PoolType":0,"ID":98,"StartDate":"2025-09-01T00:00:00","EndDate":"2025-09-03T18:00:00"},
        "b":{"PoolType":0,"ID":99,"StartDate":"2025-09-17T00:00:00","EndDate":"2025-09-22T00:00:00"}})");
    const std::string later = "09-03>09-08=19 09-08>09-15=50 09-15>09-17=21 09-17>09-22=99 ";
    EXPECT_EQ(Pools(LuckyDrawPool::Type::Minion), "09-01>09-03=98 " + later);
    At(DateTime(2025, 9, 5));
    EXPECT_EQ(Pools(LuckyDrawPool::Type::Minion), later);
    At(DateTime(2025, 9, 16));
    EXPECT_EQ(Pools(LuckyDrawPool::Type::Minion), later.substr(later.find("09-15>")));
}

TEST_F(LiveSettings, DungeonsTakeTurns) {
    auto dungeons = [] {
        return Answered<OrderedMap<std::string, std::shared_ptr<DescendedLevel>>>(
            [](auto callback) { FirebaseUtility::CheckDescendedLevel(callback); });
    };
    struct Case {
        DateTime day;
        const char *today, *tomorrow;
    };
    for (const Case& each : {Case{{2025, 8, 7}, "JapanFestival", "HowlingPlateau"}, Case{{2025, 8, 12}, "DragonCave", "JapanFestival"},
                             Case{{2024, 3, 3}, "HowlingPlateau", "AncientDungeon"}, Case{{2024, 3, 7}, "DragonCave", "HowlingPlateau"}}) {
        At(each.day.AddHours(5));
        const auto found = dungeons();
        EXPECT_EQ(found.begin()->first, std::string("Descended_") + each.today);
        EXPECT_EQ(std::next(found.begin())->first, std::string("Descended_") + each.tomorrow);
        EXPECT_FALSE(std::next(found.begin())->second->isAvailable);
    }
    At(DateTime(2025, 8, 7, 5));
    OperatorWrite(SEASON + "DescendedLevels/next",
                  R"({"LevelInfoKey":"Descended_JapanFestival","StartDate":"2025-08-10T00:00:00","EndDate":"2025-08-20T00:00:00"})");
    EXPECT_TRUE(dungeons().at("Descended_JapanFestival")->isAvailable);  // today's, until its end
    OperatorWrite(SEASON + "DescendedLevels",
                  R"({"a":{"LevelInfoKey":"Descended_HowlingPlateau","StartDate":"2025-08-01T00:00:00","EndDate":"2025-08-20T00:00:00"},
        "broken":{"EndDate":5},"loop":{"LevelInfoKey":"Loop","StartDate":"2025-08-01T00:00:00","EndDate":"2025-08-20T00:00:00",
        "bossLoopLevels":[{"LevelInfoKey":"Stage1","StartDate":"2025-08-01T00:00:00"},{"LevelInfoKey":"Stage2","StartDate":"2025-08-10T00:00:00"}]}})");
    const auto found = dungeons();
    EXPECT_EQ(found.size(), 5u);
    EXPECT_TRUE(found.at("Descended_HowlingPlateau")->isAvailable);
    EXPECT_EQ(found.at("Stage2")->parentBossLoopKey, "Loop");
    EXPECT_EQ(found.at("Stage2")->EndDate, DateTime(2025, 8, 20));
    EXPECT_TRUE(found.at("Stage1")->isAvailable);
    EXPECT_FALSE(found.at("Stage2")->isAvailable);
}

TEST_F(LiveSettings, TheShopHidesWhatItCantTell) {
    auto hidden = [] {
        const auto setting =
            Answered<std::shared_ptr<ShopAvailableSetting>>([](auto callback) { FirebaseUtility::CheckShopAvailableSetting(callback); });
        return std::to_string(setting->isHidePickUp) + std::to_string(setting->isHideEmeraldMPStore);
    };
    EXPECT_EQ(hidden(), "01");
    OperatorWrite(SEASON + "ShopAvailableSetting", R"({"isHideEmeraldMPStore":false})");
    EXPECT_EQ(hidden(), "00");
}

TEST_F(LiveSettings, TheTokenStoreChangesOnThursdays) {
    std::vector<std::shared_ptr<MPStoreData>> stores;
    FirebaseUtility::GetAllMPStoreData([&](auto found) { stores = found; });
    ASSERT_EQ(stores.size(), 2u);
    EXPECT_EQ(stores[0]->EndDate, DateTime(2025, 9, 4));
    EXPECT_EQ(stores[1]->EndDate, DateTime(2025, 9, 11));
    auto ids = [](const DateTime& start) {
        std::string text;
        const auto store = FirebaseUtility::FitGapMPStoreData(start, start);
        for (const auto& product : store->Products) text += std::to_string(product->ID) + " ";
        return text;
    };
    EXPECT_EQ(ids(DateTime(2023, 3, 23)), "47 36 100000 100 200 100000 126 2 100000 205 100000 500 36 2 500 57 59 62 ");
    EXPECT_EQ(ids(DateTime(2023, 4, 1)), "97 31 100000 100 200 100000 52 20 100000 206 100000 500 31 20 500 58 95 96 ");
}

// --- Gifts, codes and passes ---

std::string GiftCodes() {
    std::string codes;
    for (const auto& [code, gift] : Answered<FirebaseUtility::Gifts>([](auto callback) { FirebaseUtility::GetGiftItems(callback); }))
        codes += code + (gift->isRedeemed ? "(redeemed) " : gift->isLocked ? "(locked) " : " ");
    return codes;
}

TEST_F(LiveSettings, GiftsAreOfferedOnce) {
    const std::string own = "RedeemCode/" + FirebaseLoginManager::userID;
    OperatorWrite(
        own,
        R"({"mine":{"ExpireDate":"2025-10-01T00:00:00","MinionCards":{"7":2},"EquipmentDatas":[null,[1,2]]},"over":{"ExpireDate":"2025-09-01T00:00:00"},
        "had":{"ExpireDate":"2025-10-01T00:00:00"},"used":{"ExpireDate":"2025-10-01T00:00:00"},"broken":{"Coin":"x"},
        "open":{"NoEndDate":true},"soon":{"StartDate":"2025-09-03T12:00:09","ExpireDate":"2025-10-01T00:00:00"}})");
    OperatorWrite(
        "RedeemCode/Public",
        R"({"all":{"ExpireDate":"2025-10-01T00:00:00","Gem":5},"late":{"ExpireDate":"2025-10-01T00:00:00","EndDate":"2025-09-02T00:00:00"},
        "ios":{"ExpireDate":"2025-10-01T00:00:00","platformIgnore":3}})");
    Save().r_receivedGifts = {"had"};
    Save().r_redeemedCodes = {"used"};
    EXPECT_EQ(GiftCodes(), "mine open(locked) used(redeemed) all ");
    EXPECT_EQ(Read(own + "/all/Gem").Json(), "5");  // it is the player's own from now on
    const auto& mine = *FirebaseUtility::PersonalCachedGift.at("mine");
    EXPECT_EQ(mine.MinionCards, (OrderedMap<int, int>{{7, 2}}));
    EXPECT_EQ(mine.EquipmentDatas, (OrderedMap<int, std::vector<int>>{{1, {1, 2}}}));
    EXPECT_EQ(GiftCodes(), "all mine open(locked) ");
    FirebaseUtility::RemovePlayerRedeemCodes({"all", "mine"});
    World::Run(0.1);
    EXPECT_FALSE(Read(own + "/all").Exists());
}

TEST_F(LiveSettings, ACodeHasOneOwner) {
    OperatorWrite("QooAppRedeemCode", R"({"GOOD-1":{"MsgKey":"Welcome","Gem":5}})");
    auto enter = [](const std::string& code) {
        std::string answer = "none";
        FirebaseUtility::InputQooAppRedeemCode(
            code, [&](const std::string& error, const auto& gift) { answer = error + (gift ? std::to_string(gift->Gem) : ""); });
        World::Run(0.2);
        return answer;
    };
    for (const char* wrong : {"", "BAD", "../RedeemCode", "GOOD-1/MsgKey", "a.b"}) EXPECT_EQ(enter(wrong), "Msg_InvalidCode") << wrong;
    Conditions::FailNext(Answer::Cancelled(), "Transact");
    EXPECT_EQ(enter("GOOD-1"), "ErrorExistPleaseContactUs");
    EXPECT_EQ(enter("GOOD-1"), "5");
    EXPECT_EQ(enter("GOOD-1"), "Msg_RedeemedAlready");
    EXPECT_EQ(OperatorRead("QooAppRedeemCode/GOOD-1/MsgKey").Text(), "Welcome|" + FirebaseLoginManager::userID);
}

// --- Small records, pictures, counters ---

TEST_F(LiveSettings, ANoticeIsNewOnce) {
    auto isNew = [] { return Answered<bool>([](auto callback) { FirebaseUtility::isNoticeShow(callback); }); };
    OperatorWrite("NoticeVersion", "3");
    EXPECT_TRUE(isNew());
    EXPECT_FALSE(isNew());
    OperatorWrite("NoticeVersion", "2");
    EXPECT_TRUE(isNew());
    OperatorWrite("GemsFirstChargeIndex", "null");
    EXPECT_EQ(Answered<int>([](auto callback) { FirebaseUtility::GetGemsFirstChargeIndex(callback); }), -1);
}

TEST_F(LiveSettings, PicturesAreTriedAgain) {
    struct Case {
        std::int64_t cap;
        int tries;
    };
    for (const Case& each : {Case{65536, 2}, Case{1048576, 4}}) {
        const std::string path = "UserIcons/missing" + std::to_string(each.cap) + ".jpg";
        int tries = 0;
        const int listener = Log::AddListener([&](const std::string& message, const std::string&, Log::Kind kind) {
            tries += kind == Log::Kind::Error && message.starts_with(path + ":LoadImageFromStorage");
        });
        FirebaseUtility::LoadImageFromStorage(path, each.cap, [](const std::string&) { FAIL(); });
        World::Run(20);
        EXPECT_EQ(tries, each.tries);
        Log::RemoveListener(listener);
    }
}

TEST_F(LiveSettings, VideosAreLoadedOnceAndReplaceTheOneBefore) {
    auto path = [](const char* name) {
        return Answered<std::string>([name](auto callback) { FirebaseUtility::DownloadVideo(name, callback); });
    };
    OperatorWrite("GameSetting", R"({"hero":"promo_3"})");
    EXPECT_EQ(Answered<std::string>([](auto callback) { FirebaseUtility::GetVideoRef("hero", callback); }), "promo_3");
    const std::string folder = Files::DataFolder() + "/vid/";
    Files::Write(folder + "promo_2.m4v", "old");
    services::Server::Get().sql.Do("INSERT INTO file(path, bytes) VALUES('Vid/promo_3.m4v', 'new')");
    EXPECT_EQ(path("promo_3"), folder + "promo_3.m4v");
    EXPECT_FALSE(Files::Exists(folder + "promo_2.m4v"));
    Conditions::FailNext(Answer::Failed(13, "lost"), "Get file");
    EXPECT_EQ(path("promo_3"), folder + "promo_3.m4v");  // without asking
    EXPECT_EQ(path("promo_4"), "");
}

TEST_F(LiveSettings, CountersAndPurchasesAreKept) {
    using Kind = FacebookLogEvent::TrackingEvent;
    services::Device::version = "11.01";
    FacebookLogEvent::Tracking(Kind::Win, {std::string("NormalLevel"), 3, 2, "Map"});
    FacebookLogEvent::Tracking(Kind::Win, {0, 3, 2, "Map"});
    FacebookLogEvent::Tracking(Kind::Win, {0, 3});  // lacks a value
    FacebookLogEvent::Tracking(Kind::SpendCurrency, {"Gem", 0, "Shop", "Draw"});
    FacebookLogEvent::Tracking(Kind::LuckyDraw, {"Pool", Value::Array{"A", "B"}});
    FacebookLogEvent::Tracking(Kind::MPStorePurchase, {"MP-Coin", "Gem", "100", 3});
    World::Run(0.2);
    EXPECT_EQ(
        OperatorRead("Analyticz/11-01").Json(),
        R"({"LuckyDraw":{"Pool":{"2025-09-03":{"A":1,"B":1}}},"MPStorePurchase":{"MP-Coin":{"Gem-100":3}},"Win":{"NormalLevel":{"3-2":2.0}}})");

    const auto toldNetwork = [] {
        services::Sql::Run events = services::Server::Get().sql.Query("SELECT count(*) FROM event WHERE name LIKE 'social %'");
        events.Next();
        return events.Whole(0);
    };
    Conditions::FailNext(Answer::Failed(13, "lost"), "Init social network");
    FacebookLogEvent::LogPurchasedEvent(1, "shop", "GemsS", "EUR", 1.99);
    World::Run(0.2);
    EXPECT_EQ(toldNetwork(), 0);
    FacebookLogEvent::LogCustomPurchaseEvent(1, "shop", "GemsS", "EUR", 1.99, "T1");
    World::Run(0.2);
    EXPECT_EQ(toldNetwork(), 3);  // its activation, and both purchases
}

}  // namespace
