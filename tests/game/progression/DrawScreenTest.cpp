#include "engine/text/Numbers.h"
#include "game/Title.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/tables/Tables.h"
#include "game/progression/draws/odds/PatioRedeemPopUpView.h"
#include "game/progression/draws/screen/LuckyDrawLootCard.h"
#include "game/progression/draws/screen/NewLuckyDrawUIController.h"
#include "game/shell/screens/Open.h"

using namespace game;

namespace {

std::shared_ptr<LuckyDrawData> Chest(const std::string& key) {
    auto pool = std::make_shared<LuckyDrawData>();
    pool->InitScriptabltObject(Tables::Find<LuckyDrawPool>(key));
    return pool;
}

void SkipShow() { Play("press RecruitButton 2; press SkipAllButton 6; until ExitButtonObj 1; run 0.5"); }

std::vector<Ref<LuckyDrawLootCard>> Cards() {
    return NewLuckyDrawUIController::instance->object->GetComponentsInChildren<LuckyDrawLootCard>();
}

TEST(DrawScreen, ARedrawGetsCheaperAndCountsNoSecondChest) {
    ToMidGameTitle(R"({"iap_gem": 9000})");
    const struct {
        const char* pool;
        int count;
        std::vector<int> prices;
    } cases[] = {{"MinionLow", 1, {45, 45}}, {"MinionHigh", 1, {145, 140, 135, 135}}, {"MinionHigh", 10, {1350, 1350}}};
    for (const auto& [pool, count, prices] : cases) {
        const int chests = Save().m_openChestCount;
        NewLuckyDrawUIController::Open(Chest(pool), count, /*isFree=*/false);
        for (const int price : prices) {
            SkipShow();
            const int before = CardsOwned();
            Play("mark; press DrawAgainButton; gained iap_gem -" + ToText(price));
            EXPECT_EQ(CardsOwned(), before + count);
        }
        SkipShow();
        Play("key Back; until-gone ExitButtonObj 1");
        EXPECT_EQ(Save().m_openChestCount, chests + 1);
        ExpectNothingHeld();
    }
}

TEST(DrawScreen, APickUpThatEndsMeanwhileIsNotDrawnAgain) {
    ToMidGameTitle(R"({"iap_gem": 9000})");
    const auto pool = std::make_shared<LuckyDrawData>();
    pool->ID = 7;
    pool->EndDate = FirebaseUtility::GetDateTime() + TimeSpan::FromSeconds(60);
    pool->InitServerData();
    NewLuckyDrawUIController::Open(pool, 1, /*isFree=*/false);
    SkipShow();
    Play("mark; press DrawAgainButton; gained iap_gem -145");
    SkipShow();
    Play("run 60; mark; press DrawAgainButton; kept iap_gem; until-gone DrawAgainButton 1; key Back; until-gone ExitButtonObj 1");
    ExpectNothingHeld();
}

TEST(DrawScreen, WithoutGemsARedrawOffersThem) {
    ToMidGameTitle(R"({"iap_gem": 44})");
    NewLuckyDrawUIController::Open(Chest("MinionLow"), 1, /*isFree=*/false);
    SkipShow();
    Play(
        "mark; press DrawAgainButton; until GemsShopContainer 1; key Back; until-gone GemsShopContainer 1; kept iap_gem; kept "
        "p_minionCards");
    Play("key Back; until-gone ExitButtonObj 1");
    ExpectNothingHeld();
}

TEST(DrawScreen, ANewCardHoldsUpTheOthers) {
    ToMidGameTitle();
    NewLuckyDrawUIController::Open(Chest("JustGideon"), 3, /*isFree=*/true);
    Play("press RecruitButton 2; key Back; press SkipOneButton 6; run 12");
    EXPECT_TRUE(Cards().at(1)->CardBackImage->object->Active());

    Play("press CloseCardButton; press SkipOneButton 1; run 0.1");
    EXPECT_FALSE(Cards().at(1)->CardBackImage->object->Active());
    Play("until ExitButtonObj 5; until-gone DrawAgainButton 0");
    for (const Ref<LuckyDrawLootCard>& card : Cards()) EXPECT_EQ(card->object->LocalScale(), glm::vec3(1));
}

TEST(DrawScreen, ANewCardWhoseViewFailsHoldsUpNothing) {
    ToMidGameTitle();
    NewLuckyDrawUIController::Open(Chest("JustGideon"), 3, /*isFree=*/true);
    ExpectLog("NewCardMenu");
    Play("set load-fail NewCardMenu; press RecruitButton 2; until ExitButtonObj 40; press ExitButtonObj");
    ExpectNothingHeld();
}

TEST(DrawScreen, ABackThatPretendsClimbsToItsRarity) {
    ToMidGameTitle(R"({"p_minionLevels": {"1": 0, "8": 0}, "p_minionCards": {"1": 0, "8": 0}, "p_usingMinion": [1, 8192, 8192]})");
    const auto pool = Chest("JustGideon");
    pool->minRarity = 2;
    NewLuckyDrawUIController::Open(pool, 10, /*isFree=*/true);
    const auto lowestBack = [] {
        return std::ranges::min(Cards(), {}, [](const auto& card) { return card->displayingRarity; })->displayingRarity;
    };
    Play("press RecruitButton 2");
    EXPECT_EQ(lowestBack(), 2);
    Play("until ExitButtonObj 60");
    EXPECT_EQ(lowestBack(), 3);
}

TEST(DrawScreen, CardsAreGivenOnceWhateverFailsToLoad) {
    ToMidGameTitle();
    const int before = CardsOwned();
    ExpectLog("LuckDrawMenu");
    Play("set load-fail LuckDrawMenu");
    NewLuckyDrawUIController::Open(Chest("MinionLow"), 10, /*isFree=*/false);
    Play("run 1");
    ExpectNothingHeld();

    Play("set load-fail UIWorld_MinPool");
    NewLuckyDrawUIController::Open(Chest("MinionLow"), 1, /*isFree=*/true);
    NewLuckyDrawUIController::Open(Chest("MinionLow"), 2, /*isFree=*/true);  // it waits for the first
    for (const std::size_t count : {1, 2}) {
        SkipShow();
        EXPECT_EQ(Cards().size(), count);
        Play("press ExitButtonObj");
    }
    EXPECT_FALSE(NewLuckyDrawUIController::instance);
    EXPECT_EQ(CardsOwned(), before + 13);
    ExpectNothingHeld();
}

TEST(DrawScreen, ADrawThatFailsGivesItsGemsBack) {
    ToMidGameTitle();
    const auto broken = Chest("MinionLow");
    broken->rarityProbabilities.clear();
    Play("mark");
    NewLuckyDrawUIController::Open(broken, 10, /*isFree=*/false);
    Play("press ExitButtonObj 2; gained iap_gem 450; kept p_minionCards");
    ExpectNothingHeld();
}

TEST(DrawScreen, OwedDrawsOfTheWeeksMinionsWaitUntilThoseAreRead) {
    Play(R"(prepare saves/MidGame.json; prepare {"owedDraws": [[-100, 10]]}; set delay 2; press StartButton 30)");
    const std::shared_ptr<LuckyDrawData> pool = std::make_shared<LuckyDrawData>();
    const auto knowsPickUps = [&pool] {
        pool->InitWithCurrPickUp(LuckyDrawPool::Type::Minion);
        return !pool->pickUpData.empty();
    };
    Play("until TitleViewMenuManager 60; run 1; save owedDraws [[-100,10]]");
    EXPECT_FALSE(knowsPickUps());
    Play("run 8; key Back; until RecruitButton 5; save owedDraws []");
    EXPECT_TRUE(knowsPickUps());
}

TEST(DrawScreen, APickUpIsTradedForItsDraws) {
    ToMidGameTitle();
    const auto pool = std::make_shared<LuckyDrawData>();
    pool->ID = 7;
    pool->InitServerData();
    const auto openAfter = [&](int draws) {
        Save().iap_drawCounts[pool->GetDrawRecordKey()] = draws;
        OpenPopUp<PatioRedeemPopUpView>("PickUpPatioPopUp", ReferenceAssets::instance,
                                        [&](PatioRedeemPopUpView& view) { view.Init(pool); });
        Play("run 1");
    };
    openAfter(199);
    Play("expect CountText (199/200)");
    EXPECT_FALSE(Finger::CanPress("RedeemButton"));
    Play("key Back");
    openAfter(200);
    Play("press RedeemButton; run 1; home; save p_minionLevels/7 0");
    EXPECT_EQ(Save().GetDrawCount(*pool), 0);
}

}  // namespace
