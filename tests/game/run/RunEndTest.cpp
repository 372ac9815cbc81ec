// How a run is lost or won, and what it gives.
#include "ExpectLog.h"
#include "engine/text/Numbers.h"
#include "engine/views/input/Finger.h"
#include "game/combat/enemies/TreasureEnemy.h"
#include "game/events/records/PeriodBonusEvent.h"
#include "game/run/WholeRun.h"
#include "game/run/ending/PlayerReliveCountDownView.h"
#include "game/run/items/MapItem.h"
#include "game/run/maps/MapData.h"
#include "game/run/maps/MapManager.h"
#include "game/run/rooms/Room.h"
#include "game/shop/adverts/AdsCell.h"
#include "game/shop/purchases/IAPManager.h"
#include "game/title/menu/TitleViewMenuManager.h"

using namespace game;

namespace {

using Loot = LootData::Type;

// --- Defeat ---

TEST_F(WholeRun, APaidReviveIsKeptAndIsTheOnlyOne) {
    Begin();
    Play("mark");
    const float fullHP = std::exchange(PartyManager::instance->SpawnedHero->HP, 3.f);
    Quest().SaveRestartGameData(/*nextMap=*/false);
    Defeat();
    Play("until ReliveGemButton 10");
    Quest().SaveRestartGameData(/*nextMap=*/false);
    Quest().CheckLevelFixedDrop();
    EXPECT_EQ(Stored().heroCurrHP, 0) << "nothing brings a lost run back but a revive";

    Play("press ReliveGemButton; gained iap_gem -10");
    Quest().PlayerRelive();
    EXPECT_EQ(Stored().heroCurrHP, fullHP);
    EXPECT_EQ(Stored().playerReliveCount, 1);
    Play("run 2; gained iap_gem -10; key Back; until ResumeButton 1; key Back; run 1");
    EXPECT_EQ(Stored().heroCurrHP, PartyManager::instance->SpawnedHero->HP);

    Defeat();
    Play("until GameEndView 4");
}

TEST_F(WholeRun, IsRevivedAlsoWhenTheBoxThatSellsGemsStoodOpenForAnHour) {
    Save().iap_gem = 0;
    Begin();
    Defeat();
    Play("press ReliveGemButton 10; until InGameShopConfirmBox 5");
    Time::now += 3600;
    Play("run 1");
    Save().iap_gem = 10;
    Quest().PlayerRelive();
    Play("run 2");
    EXPECT_TRUE(Goes());
    EXPECT_GT(Stored().heroCurrHP, 0);
}

TEST_F(WholeRun, IsLostAsSoonAsItsLeaderFalls) {
    Begin();
    Level().treasureEnemySpawnedIndex = 1;
    Defeat();
    while (Goes()) {
        Quest().CheckLevelFixedDrop();  // minions fight on
        TreasureEnemy::OweWheel("TreasureLuckyDrawWheel");
        ASSERT_EQ(Stored().heroCurrHP, 0);
        World::Frame();
    }
    Play("press ReliveGemButton 10; run 1");
    EXPECT_EQ(Stored().treasureEnemySpawnedIndex, 1) << "its thief is gone, also after a revive and a kill";
}

TEST_F(WholeRun, ARoomWhoseLastFoeFellWithTheLeaderIsStoredWithWhatItGave) {
    Begin();
    const Ref<EnemySpawnRoom> room = MapManager::instance->mapData->GetComponentInChildren<EnemySpawnRoom>();
    room->waves.resize(1);
    room->TriggerRoom();
    Play("run 0.1");
    for (const Ref<Enemy>& enemy : room->object->GetComponentsInChildren<Enemy>(/*inactiveToo=*/false)) enemy->Death(/*isFall=*/false);
    Defeat();
    Play("press ReliveGemButton 10");
    ASSERT_TRUE(World::RunUntil([] { return !Stored().triggeredRooms.empty(); }, 5));
    EXPECT_GT(Stored().currInGameExp, 0);
}

TEST_F(WholeRun, ABonusEventThatIsReadLateCountsAllTheSame) {
    IAPManager& schedule = *IAPManager::instance;
    const auto events = std::exchange(schedule.periodBonusEvents, {});
    schedule.eventInited = false;
    Begin();
    Play("run 3");
    schedule.periodBonusEvents = events;
    schedule.eventInited = true;
    Play("run 0.1");
    EXPECT_GT(Quest().periodBonusEvent->PlayerExpBonus, 0);
}

TEST_F(WholeRun, ALostRunGivesTheSameAfterAKill) {
    Begin();
    Play("run 1");  // until the bonus event counts
    Quest().tagEnemyKillCounts.at(2) = 9;
    Level().subLevel = Level().calculatedLevel = Quest().restartData->subLevel = 7;
    Defeat();
    Play("until ReliveGemButton 10");
    const int exp = Quest().gainPlayerExp;
    Level().RestartGame();
    Play("until GameEndView(Clone) 20");
    EXPECT_EQ(Save().m_tagEnemyKillCounts.at(2), 9);
    EXPECT_EQ(Quest().gainPlayerExp, exp);
}

TEST_F(WholeRun, ALostRunGivesWhatFliesToItsPanelAfterAKillToo) {
    Begin();
    for (const char* name : {"Item_Coin", "Item_Loot"}) {
        const Ref<MapItem> item = Instantiate(Content::GetTemplate(name), Quest().coinContainer)->GetComponent<MapItem>();
        item->Init();
        item->EatenByHero();
    }
    for (const std::string_view moment : {"in flight", "there"}) {
        SCOPED_TRACE(moment);
        Quest().SetUpLoseRestartData();
        EXPECT_EQ(Stored().inGameCoin, 10);
        EXPECT_EQ(Stored().eatenLoots.size(), 1);
        Play("run 2");
    }
}

TEST_F(WholeRun, AnOfferThatIsNotTakenEndsInTheLoss) {
    Save().iap_gem = 9;
    for (const std::string way :
         {"run 7.1", "key Back", "press ReliveGemButton; run 20; press GiveUpButton", "press ReliveGemButton; run 1; key Back"}) {
        Begin();
        Defeat();
        Play("until ReliveGemButton 10; " + way +
             "; until GameEndView 0.2; press continueButtonGO 10; until TitleViewMenuManager 20; run 3");
    }
    EXPECT_EQ(Save().iap_gem, 9);
}

TEST_F(WholeRun, AnOfferWaitsForAPlayerWhoIsAwayOrAskedToConnect) {
    Begin();
    Defeat();
    Play("run 1; app blur; run 12; app focus; set offline true; app blur; app focus; run 8");
    Play("set offline false; press NoInternetRetryButton; run 1; press ReliveGemButton");
}

TEST_F(WholeRun, AnAdvertThatFailsBringsTheOfferBackAndOneThatIsWatchedRevives) {
    Begin();
    Play("mark");
    Defeat();
    Play("until ReliveGemButton 10");
    const Ref<AdsCell> offer = Quest().playerReliveView->ReliveAdsCell;  // which only some first offers show
    offer->object->Parent()->SetActive(true);
    offer->SceneAllowToClick(/*resetForcePlay=*/false);
    for (const std::string outcome : {"fail", "fail", "fail", "watched"})
        Play("set advert " + outcome + "; press ReliveAdsCell 2; until-gone ReliveGemButton 1; run 3");
    Play("run 3; kept iap_gem");
    EXPECT_EQ(Stored().playerReliveCount, 1);
    EXPECT_TRUE(Goes());
}

// --- The end ---

class Ending : public WholeRun {
protected:
    void Win(const std::vector<LootData>& loot) {
        Begin();
        Play("run 1");  // until the bonus event counts
        Quest().AddInGameCoin(700);
        for (const LootData& card : loot) Quest().AddDroppedLoot(card);
        Level().subLevel = Level().calculatedLevel = 7;
        Quest().SkipButtonOnClick();
    }
};

TEST_F(Ending, RewardsAndTheStoredRunChangePlacesInOneWrite) {
    Win({{Loot::Stone, 12}});
    Play("set load-delay 0.6");
    for (int frame = 0; frame < 120; ++frame) {
        const bool isRewarded = SaveOnDisk()->iap_coin == 4700;
        ASSERT_NE(isRewarded, NewPlayerPrefs::HasKey("RestartData")) << frame;
        World::Frame();
    }
    EXPECT_EQ(SaveOnDisk()->eq_enhancementStone, 12);
}

TEST_F(Ending, RewardsAreGivenWithoutItsScreenToo) {
    ExpectLog("GameEndView");
    Win({});
    Play("set load-fail GameEndView; until TitleViewMenuManager 20");
    EXPECT_EQ(SaveOnDisk()->iap_coin, 4700);
    EXPECT_GT(SaveOnDisk()->mp_eventMPRecords.Get("Event_Harvest"), 0);
}

// A pass adds its half to them once.
TEST_F(Ending, EventTokensWaitUntilTheEventsAndPassesAreKnown) {
    IAPManager& schedule = *IAPManager::instance;
    schedule.eventInited = false;
    schedule.currDropEvents.clear();
    PlayerSaveDataManager::instance->isEventMPBonus = true;
    Win({});
    Play("until WinBanner 20; save mp_eventMPRecords/Event_Harvest 0");
    schedule.eventInited = true;
    schedule.SetUpLimitSale();
    EXPECT_EQ(Save().mp_eventMPRecords.Get("Event_Harvest"), 26);

    const auto passes = std::exchange(schedule.passes, nullptr);
    Quest().DoubleBonusCount();
    EXPECT_EQ(Save().mp_eventMPRecords.Get("Event_Harvest"), 26);
    schedule.passes = passes;
    schedule.SetUpLimitSale();
    EXPECT_EQ(Save().mp_eventMPRecords.Get("Event_Harvest"), 52);
}

TEST_F(Ending, TokensOfATimeWithoutEventsDoNotWaitForTheNextOne) {
    IAPManager& schedule = *IAPManager::instance;
    schedule.eventInited = false;
    schedule.currDropEvents.clear();
    const auto later = std::exchange(schedule.eventBases, {});
    Win({});
    Play("until WinBanner 20");
    schedule.eventInited = true;
    schedule.SetUpLimitSale();
    schedule.eventBases = later;
    schedule.SetUpLimitSale();
    EXPECT_EQ(Save().mp_eventMPRecords.Get("Event_Harvest"), 0);
}

TEST_F(Ending, AFailedLoadLeavesTheRunToBeTakenUp) {
    for (const char* key : {"Meadow_", "Ref_"}) ExpectLog(key);
    Begin();
    Quest().AddInGameCoin(700);
    Quest().SkipButtonOnClick();
    Play("set load-fail Meadow_; until ResumeRunButton 20; key Back; set load-fail Ref_; press ResumeRunButton 1; run 3");
    Play("press ResumeRunButton 20; until PauseButton 20; run 3; expect CoinText 700");
}

TEST_F(Ending, CountsUpToTheSaveAndShowsEachNewThingOnce) {
    Win({{Loot::Minion, 2}, {Loot::Minion, 1}, {Loot::Minion, 2}, {Loot::Equipment, 3}});
    Play("until NewCardMenu 30; expect GameEndCoinText 700");
    EXPECT_EQ(Finger::Read("PlayerLevelText"), ToText(Save().pl_playerLevel + 1));
    EXPECT_EQ(Finger::Read("PlayerCurrExpText"), ToText(Save().pl_playerExp));
    Play("key Back; run 1.1; until NewCardMenu 0");  // not so soon
    Play("key Back; until NewItemCardView 4; run 1.1; key Back; press continueButtonGO 1");
}

TEST_F(Ending, SkippingStillShowsWhatIsNew) {
    Win({{Loot::Stone, 5}, {Loot::Minion, 2}, {Loot::Equipment, 3}});
    Play("press SkipButton 5; press SkipButton; until NewCardMenu 1; key Back; until NewItemCardView 1; key Back");
    Play("press continueButtonGO 1");
}

TEST_F(Ending, AdvertsMultiplyWhatWasGiven) {
    TitleViewMenuManager::requiredStamina = 5;
    Win({{Loot::Stone, 12}});
    Play("press SkipButton 5; until TripleGoldButton 3; until DoubleRewardButton 0");
    const int tokens = std::stoi(Finger::Read("EventDropCountText"));
    EXPECT_GT(tokens, 0);
    EXPECT_EQ(Quest().gainPlayerExp, 136) << "113 and a fifth from the running bonus event";
    Play("set advert watched; press TripleGoldButton/offer 2; run 3; expect coinFactor \"x 3\"; press DoubleRewardButton/offer 2");
    Play("run 10; expect coinFactor \"x 6\"; expect cardFactor \"x 2\"; save iap_coin 8200; save eq_enhancementStone 24");
    EXPECT_EQ(Finger::Read("PlayerCurrExpText"), ToText(Save().pl_playerExp));
    EXPECT_EQ(Save().mp_eventMPRecords.Get("Event_Harvest"), 2 * tokens);
    Play("press DoubleRewardButton/again 2; run 10; expect coinFactor \"x 12\"; expect cardFactor \"x 4\"; expect tokenFactor \"x 4\"");
    Play("expect quadBonus 4; save eq_enhancementStone 48; until-gone DoubleRewardButton/again 0");
    EXPECT_EQ(Save().mp_eventMPRecords.Get("Event_Harvest"), 4 * tokens);
    EXPECT_EQ(Save().mp_eventMPRecords.Get("Event_Market"), 0) << "which takes coins";
}

}  // namespace
