// The shop by finger. The clock starts on Wednesday, 10 September 2025, and the season's events run for 42 days from then.
#include <gtest/gtest.h>

#include "engine/text/Translations.h"
#include "engine/views/Views.h"
#include "game/Title.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/run/flow/QuestManager.h"
#include "game/shell/scenes/SceneController.h"
#include "game/shop/bundles/WelcomeBundleCell.h"
#include "game/shop/cells/ShopItemCell.h"
#include "game/shop/screen/ShopViewController.h"
#include "game/shop/tokens/MPStoreCell.h"

using namespace game;

namespace {

void ToTitle(const std::string& fields = "{}") { Play("prepare saves/MidGame.json; prepare " + fields + "; call parts/ToTitle.txt; home"); }

void ToShop(const std::string& page, const std::string& fields = "{}") {
    ToTitle(fields);
    Play("set purchase deliver; press ShopTab; press " + page + "PageButton 1; run 0.5; mark");
}

// A new shop on the same save.
void Return() {
    SceneController::instance->ChangeMainScene(SceneController::eScene::TitleView, /*showLoading=*/true);
    Play("run 1; until TitleViewMenuManager 30; run 3; home");
}

void SleepUntil(const std::string& time) { Play("app blur; set clock " + time + "; app focus; run 4"); }

bool IsShown(const std::string& name) { return static_cast<bool>(Object::FindAnywhere(name)); }

void ScrollTo(const Ref<Object>& cell) {
    cell->GetComponentInParent<ScrollView>()->Show(cell->GetComponent<Rect>(), /*glide=*/false);
    Play("run 0.1");
}

void Tap(const std::string& cell) {
    ASSERT_TRUE(IsShown(cell)) << cell;
    ScrollTo(Object::FindAnywhere(cell));
    Play("press " + cell + " 3; run 0.3");
}

void Buy(const std::string& cell) {
    Tap(cell);
    Play("press BuyButton 1; run 3");
}

TEST(ShopScreen, TenDrawsCostNineAndTooFewGemsLeadToThePacks) {
    ToShop("Main", R"({"iap_gem": 460})");
    Tap("FineMinionChest");
    Play("press BuyButton 1; press ToGemsButton 1; run 1; kept iap_gem; press GemsXS; until ShopConfirmBox 1; key Back");

    const int before = CardsOwned();
    Tap("MinionChest");
    Play("expect BuyButton/BottomPriceObj/BottomText 450; press BuyButton 1");
    Return();
    Play("gained iap_gem -450");
    EXPECT_EQ(CardsOwned() - before, 10);
}

// As fast as a finger can, from the moment that it is there.
void HammerOn(const std::string& button) {
    constexpr double TOO_EARLY = 0.55;  // seconds
    ASSERT_TRUE(World::RunUntil([&] { return Finger::CanPress(button); }, 3)) << button;
    const glm::vec2 at = Finger::Find(button)->GetComponent<Rect>()->ScreenBox().Centre();
    for (const double end = Time::real + TOO_EARLY; Time::real < end;)
        for (const char* action : {"down", "up"}) Finger::Pointer(action, at);
}

TEST(ShopScreen, ATapMeantForSomethingElsePaysNothing) {
    ToTitle(R"({"iap_gem": 9000, "mp_minionMP": 5000, "mp_equipmentMP": 5000, "s_stamina": 2})");
    Save().sl_todayQuestCounts["CoinCellar"] = 9;
    const struct {
        std::string way, button, price;
    } cases[] = {
        {"press StaminaCounter", "BuyStaminaButton", "iap_gem -10"},
        {"press ShopTab; press MainPageButton 1; run 0.5; press EquipmentPickUps/ShopPickUpCell", "SingleDrawButton", "iap_gem -150"},
        {"press ForgeButton 10; press SkipAllButton 10", "DrawAgainButton", "iap_gem -145"},
        {"press ForgeButton 10; press SkipAllButton 10; run 2; press ExitButtonObj; press TokenPageButton; run 0.5; press Amethyst2",
         "BuyButton", "mp_minionMP -500"},
        {"home; press SpecialTab; run 0.5; press CoinCellar 1; press Difficulty1 2", "BuyAttemptButton", "iap_gem -30"},
    };
    for (const auto& [way, button, price] : cases) {
        Play("mark; " + way);
        HammerOn(button);
        Play(Format("kept iap_gem; kept mp_minionMP; press {0}; run 0.5; gained {1}", button, price));
    }
}

TEST(ShopScreen, AFreeChestOpensOnceAndAgainWhenItsTimeIsUp) {
    ToShop("Main", R"({"iap_chestTimersMS": [0, 0, 1900000000000, 1900000000000]})");
    const int before = CardsOwned();
    Play("expect FreeChestCountText 2");
    Tap("FineMinionChest");
    Return();
    Play("expect FreeChestCountText 1; press ShopTab; press MainPageButton 1; run 0.5; set advert watched");
    Tap("ChestAdvert");
    Play("until LuckDrawMenu 10");
    Return();
    EXPECT_FALSE(IsShown("FreeChestCount"));
    EXPECT_EQ(CardsOwned() - before, 2);
    SleepUntil("2025-09-12T00:00:00");
    Play("expect FreeChestCountText 2; kept iap_gem");  // no chest waits longer than its own time, whatever the save says
}

TEST(ShopScreen, AChestWhoseAdvertLosesTheConnectionIsNotFreeAgainAtOnce) {
    ToShop("Main", R"({"iap_chestTimersMS": [0, 0, 1900000000000, 1900000000000]})");
    Play("set advert page");
    Tap("ChestAdvert");
    Play("run 4; app blur; set offline true; app focus; press AdvertTakeButton 40; run 5; set offline false");
    const std::vector<std::int64_t> due = Save().iap_chestTimersMS;
    EXPECT_EQ(std::ranges::count_if(due, [](std::int64_t ms) { return ms > DateTime::UtcNow().Milliseconds(); }), 3);
}

TEST(ShopScreen, APickUpSellsWithoutItsBanner) {
    Play("set fail MinionPickUpImage");
    ToShop("Main");
    Play("run 3; press MinionPickUps/ShopPickUpCell; press SingleDrawButton 1; gained iap_gem -150");
}

TEST(ShopScreen, ACoinPackGrowsWithTheLevelAndSellsOutForTheDay) {
    ToShop("Main", R"({"iap_gem": 2000, "pl_playerLevel": 49})");
    Buy("CoinsL");
    Tap("CoinsL");
    EXPECT_FALSE(IsShown("ShopConfirmBox(Clone)"));
    Play("gained iap_gem -500; gained iap_coin 1000000");
    SleepUntil("2025-09-11T00:00:10");
    EXPECT_FALSE(IsShown("CoinsL/SoldOutBlockObj"));
    while (Save().pl_playerLevel < 79) PlayerSaveDataManager::instance->GainPlayerExp(PlayerSaveDataManager::PlayerRequiredExp());
    Play("expect CoinsL/ValueText 1.5M");
}

TEST(ShopScreen, WhatIsBoughtMakesRoomForTheNext) {
    ToShop("Bundle", R"({"iap_gem": 480})");
    Buy("DailyBundle");
    Play("gained iap_gem 200; until WeeklyBundle 0; press ShortBundles/stage/ArrowObjs/next; until DailyBundle/cover 0");
    Buy("WelcomeBundle");
    Play("home; press ShopTab; until ForestBundle 0");
    Buy("MarenCell");
    Play("save h_heroLevels/2 0; gained iap_gem -130; until HazelCell 0");
}

TEST(ShopScreen, APeriodsBundleComesBackByItself) {
    Play("set clock 2025-09-14T23:58:00");  // a Sunday
    ToShop("Bundle");
    Play("set purchase deliver");
    ScrollTo(Object::FindAnywhere("DailyBundle"));
    Play("press ShortBundles/stage/ArrowObjs/next; run 0.1; expect WeeklyBundle/timer/time 1m left");
    Buy("WeeklyBundle");
    Play("run 125; home; press ShopTab; press ShortBundles/stage/ArrowObjs/next 1; run 0.1; expect WeeklyBundle/timer/time 6d left");
    Buy("WeeklyBundle");
    Play("gained mp_minionMP 30");
}

TEST(ShopScreen, OnlyAPriceThatIsAskedLaterIsStruckOut) {
    ToTitle();
    std::string struck;
    for (const Ref<WelcomeBundleCell>& cell : FindAll<WelcomeBundleCell>(/*inactiveToo=*/true))
        if (const std::string price = cell->StruckPriceText(); !price.empty()) struck += NameOf(cell->productKey) + " " + price + " ";
    EXPECT_EQ(struck, "RenBundle $19.99 AstridBundle $19.99 ");
}

TEST(ShopScreen, AnEventsPanelLiesBesideItsButtonAlsoInAScrolledColumn) {
    ToTitle();
    Play("window 1600 900; run 0.1");
    const auto boxOf = [](const Ref<Object>& widget) { return widget->GetComponent<Rect>()->ScreenBox(); };
    const Ref<Object> button = Finger::Find("MusashiLimitedBundle_Button"), buttons = button->Parent();
    for (const int shown : {0, buttons->ChildCount() - 1}) {
        ScrollTo(buttons->Child(shown));
        Play("press MusashiLimitedBundle_Button; run 1");
        const Box panel = boxOf(Finger::Find("ButtonContainer"));
        EXPECT_LT(panel.min.y, boxOf(button).min.y) << shown;
        EXPECT_GT(panel.max.y, boxOf(button).min.y) << shown;
        Play("key Back; run 1");
    }
}

TEST(ShopScreen, AHerosEarlyBundleTakesItsEventAwayForGood) {
    ToTitle();
    Play("set purchase deliver; press MusashiLimitedBundle_Button; press ShopButton 1; run 1");
    Buy("JuniperBundles(Clone)/stage/cells/EventBundle");
    EXPECT_FALSE(IsShown("IAPUIBlock")) << "its cell was gone before the answer";
    for (int start = 0; start < 2; ++start) {
        Play("save h_heroLevels/7 0; until-gone JuniperBundles 0; until-gone MusashiLimitedBundle_Button 0");
        Play("until TansyBundles 0; until EventMPStoreButton_Harvest 0");
        if (start == 0) Return();
    }
}

TEST(ShopScreen, AHeroWhoseSaleEndsMeanwhileIsFoundAtTheFullPriceAndBoughtOnce) {
    ToTitle();
    Play("set clock 2025-09-30T23:59:50; app blur; app focus; run 1");
    ShopViewController::instance->ShowHeroSale(8);
    Play("run 1; press TansyBundles/stage/cells/EventBundle; press BuyButton 1; until SheetBuyButton 2; run 12; until-gone TansyBundles 0");
    ShopViewController::instance->ShowHeroSale(7);
    Play("run 1; press SheetBuyButton; run 5; home; save h_heroLevels/8 0; press ShopTab; press RenBundleOrigin; until BuyButton 1; home");
    EXPECT_FALSE(ShopViewController::instance->shopIAPCells.at(ProductKey::AstridBundleAfterEarlybird)->isDisplaying);
    SleepUntil("2025-10-30T12:00:00");  // the next season's sale
    Play("home; press ShopTab; until JuniperBundles 1; until-gone TansyBundles 0");
}

TEST(ShopScreen, ABundleThatTheStoreNamesFollowsTheLanguage) {
    ToTitle();
    Play(R"x(press DrawerButton; press SettingsButton 2; press LanguageButton 2; press "Chinese (Simplified)" 2; run 1)x");
    EXPECT_EQ(Object::FindAnywhere("GemSaleBundles(Clone)")->FindDeep("NameText")->GetComponent<Text>()->text,
              Translations::Get("Store_EventGems"));
}

TEST(ShopScreen, JumpsEndAtTheirSections) {
    ToTitle();
    const std::pair<int, const char*> jumps[] = {
        {-2, "LevelBundleA"}, {1, "GemsXXXL"}, {-4, "MonthlyPassACell"}, {2, "CoinsS"}, {-1, "EventBundle"}};
    for (const auto& [section, cell] : jumps) {
        ShopViewController::instance->ShopSC(section);
        Play(std::string("run 0.6; press ") + cell + "; run 0.3; key Back");
    }
    Play("home");
    ShopViewController::instance->OfferFirstPass();
    Play("until BuyPassButton 2");
}

TEST(ShopScreen, ANewLevelsBundleIsAnnouncedAndFound) {
    ToTitle(R"({"pl_playerLevel": 18, "pl_playerExp": 0})");  // the one of level 10 wasn't bought
    EXPECT_FALSE(IsShown("LevelBundleB"));
    PlayerSaveDataManager::instance->GainPlayerExp(PlayerSaveDataManager::PlayerRequiredExp());
    SceneController::instance->ChangeMainScene(SceneController::eScene::TitleView, /*showLoading=*/true);
    Play("until imageContainer/ProductImage 30; run 3; press ToShopButton; press LevelBundleB 2");
}

TEST(ShopScreen, ANewLevelsBundleDoesntCoverTheCardThatALessonHasLedTo) {
    Play(R"(prepare saves/AfterActOne.json; prepare {"t_tutorialPhase": 3, "t_haveUpgradeMinion": false})");
    Play("prepare {\"pl_playerLevel\": 10, \"iap_coin\": 20110, \"p_minionLevels\": {\"97\": 0}, \"p_minionCards\": {\"97\": 1}}; run 1");
    PlayerSaveDataManager::instance->showLevelBundlePopUp = static_cast<int>(ProductKey::LevelBundleA);
    Play("call parts/ToTitle.txt; until UpgradeMinion1 5");
    for (const char* panel : {"UpgradeMinion1", "UpgradeMinion2", "UpgradeMinion3", "UpgradeMinion4"})
        Play(std::string("run 0.6; press ") + panel);
    Play("run 3; until-gone PopUp_LevelBundleUnlock 0");
    Return();
    EXPECT_EQ(PlayerSaveDataManager::instance->showLevelBundlePopUp, 0);
}

TEST(ShopScreen, APassRemindsOnceBeforeItEnds) {
    ToShop("Bundle");
    Tap("MonthlyPassACell");
    Play("press BuyPassButton 1; run 3; expect RemainDayText Days left: 29");
    SleepUntil("2025-10-06T09:00:00");
    Play("press RenewButton 5; run 1; expect RemainDayText Days left: 3");
    SleepUntil("2025-10-07T09:00:00");
    EXPECT_FALSE(IsShown("RenewButton"));
}

TEST(TokenStore, SellsNoMoreThanIsLeftOrPaidFor) {
    ToShop("Token", R"({"mp_minionMP": 260})");
    Tap("Amethyst3");  // 100 gems for 50, three times a week
    Play("press mostButton; expect countText 3; press moreButton; expect countText 3; press lessButton; press BuyButton; run 1");
    Play("gained iap_gem 200; save mp_minionMP 160");
    Tap("Amethyst3");
    Play("press mostButton; expect countText 1; press BuyButton; run 1; until Amethyst3/NotAvailableBlock 0");
    Tap("Amethyst4");  // 200 gems for 100
    Play("press moreButton; press BuyButton; run 1; gained iap_gem 300; save mp_minionMP 110");

    // The next week's goods take the place of what the box asks about.
    Tap("Amethyst1");
    SleepUntil("2025-09-11T00:00:10");
    EXPECT_FALSE(IsShown("ShopConfirmBox(Clone)"));
    EXPECT_FALSE(IsShown("Amethyst3/NotAvailableBlock"));
    EXPECT_FALSE(IsShown("MPStoreClosedObj"));
    ShopViewController::instance->SetMPStore(nullptr);
    EXPECT_TRUE(IsShown("MPStoreClosedObj"));
}

TEST(TokenStore, RefusesWhatItCouldNotGive) {
    ToTitle();
    using Type = MPStoreProduct::ProductType;
    const std::pair<MPStoreProduct, std::optional<int>> cases[] = {
        {{.Type = Type::Minion, .ID = 47}, 1000},
        {{.Type = Type::Equipment, .ID = 1, .rareInt = 4}, 405},
        {{.Type = Type::Minion, .ID = 100, .CustomPrice = 5}, std::nullopt},  // a summon
        {{.Type = Type::Equipment, .ID = 1, .rareInt = 5, .CustomPrice = 5}, std::nullopt},
        {{.Type = Type::Equipment, .ID = 9999}, std::nullopt},
        {{.Type = Type::Message, .ID = 1, .BuyLimit = 5}, std::nullopt},
        {{.Type = Type::Gem, .ID = 5, .CustomPrice = -5}, std::nullopt},
        {{.Type = static_cast<Type>(77), .ID = 5}, std::nullopt},
    };
    for (const auto& [product, price] : cases) EXPECT_EQ(MPStoreCell::PriceOf(product), price) << product.ProductKey();
}

TEST(TokenStore, AnEventsStallTellsItsStoryAndOutlastsTheEvent) {
    ToTitle(R"({"mp_eventMPRecords": {"Event_Harvest": 1600}})");
    Play("mark; press EventMPStoreButton_Harvest; run 1");
    Buy("first/ShopTokenCell(Clone)");
    Play("save p_minionLevels/29 0; key Back; run 0.5");
    Buy("second/ShopTokenCell(Clone)");
    Play("press GetUnlockRewardButton; run 0.5; press CloseButton; run 2; gained iap_gem 30; save mp_eventMPRecords/Event_Harvest 250");
    EXPECT_FALSE(Object::FindAnywhere("GetUnlockRewardButton")->GetComponent<Button>()->interactable);
    Play("press lessButton; expect countText 5; expect MessageText Locked; key Back; until Store 0");

    SleepUntil("2025-10-22T00:00:00");
    Play("until EventEndCover 1; until-gone BossLoopEventButton 0; until EventMPStoreButton_Harvest 0");
    SleepUntil("2025-10-29T00:00:00");
    Play("until-gone Store 1; until-gone EventMPStoreButton_Harvest 0");
}

TEST(TokenStore, AMarketTakesCoinsAndHasItsGoodsAnewEachWeek) {
    ToTitle(R"({"iap_coin": 1700000})");
    Play("mark; press EventMPStoreButton_Market; run 1; expect purse/amount : 1.7M");
    EXPECT_TRUE(
        std::ranges::any_of(FindAll<MPStoreCell>(), [](const Ref<MPStoreCell>& cell) { return cell->GoodsText->text == "Paper Crown"; }));
    Tap("second/ShopTokenCell(Clone)");
    Play("press mostButton; expect BottomText 1.6M; press BuyButton 1; run 3; gained iap_coin -1600000; key Back; run 1");
    Buy("first/ShopTokenCell(Clone)");
    for (const char* goods : {"first", "second"}) EXPECT_TRUE(IsShown(goods + std::string("/ShopTokenCell(Clone)/NotAvailableBlock")));
    SleepUntil("2025-09-11T00:00:10");
    EXPECT_FALSE(IsShown("second/ShopTokenCell(Clone)/NotAvailableBlock"));
    EXPECT_TRUE(IsShown("first/ShopTokenCell(Clone)/NotAvailableBlock")) << "a look that is owned";
}

std::int64_t Prizes() { return Save().iap_gem + Save().iap_coin + Save().eq_enhancementStone + Save().mp_equipmentMP + Save().mp_minionMP; }

// What stands under the pointer, as it is written there.
std::string PointedAt(const std::string& wheel) {
    const std::vector<Ref<Object>> segments = Object::FindAnywhere(wheel)->FindDeep("DrawWheelItemsContainer")->Children();
    const Ref<Object> top = std::ranges::max(segments, {}, [](const Ref<Object>& segment) { return segment->Child(0)->Position().y; });
    return top->FindDeep("amount")->GetComponent<Text>()->text;
}

TEST(Wheel, StopsAtWhatItHasGivenAlready) {
    ToShop("Main");
    Tap("PlainWheel");
    for (int spin = 0; spin < 4; ++spin) {
        const std::int64_t before = Prizes() - 5000;
        Play("press DrawButtonObj");
        const std::int64_t won = Prizes() - before;
        Play("run 1; key Back; until DrawButtonObj 5");
        EXPECT_EQ(PointedAt("MainWheel"), "x" + PlayerSaveDataManager::LongToShortString(won));
    }
    Play("key Back; until-gone MainWheel 1");
}

TEST(Wheel, ATreasureSpinsOnceForFreeAndOnceForAnAdvert) {
    ToTitle(R"({"tm_todayTreasureCount": 3})");
    Play("set advert watched; level 1; fight 8");
    QuestManager::instance->killedTreasureMonsterKey = "TreasureLuckyDrawWheel";
    Play("fight-until MainWheel 120; press DrawButtonObj 2; until adsCell 8");
    EXPECT_FALSE(IsShown("DrawButtonObj"));
    const std::int64_t before = Prizes();
    Play("press adsCell 2; run 6");
    EXPECT_EQ(PointedAt("SubWheel"), "x" + PlayerSaveDataManager::LongToShortString(Prizes() - before));
    Play("until-gone SubWheel 4; run 1");
    EXPECT_FALSE(QuestManager::instance->isDrawWheelLoading);
}

TEST(ShopScreen, GemsBoughtAfterAFallPayForTheRevive) {
    ToTitle(R"({"iap_gem": 0})");
    Play("set purchase deliver; level 1; fight 8; knock-out; press ReliveGemButton 8; press GemCell 2; run 4; save iap_gem 90");
    EXPECT_FALSE(IsShown("PlayerReliveView(Clone)"));
}

}  // namespace
