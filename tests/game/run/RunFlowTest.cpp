// A run from its first pick to its rewards, and what can come between.
#include "ExpectLog.h"
#include "TestTemplate.h"
#include "engine/core/Trouble.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/renderers/Particles.h"
#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "engine/views/input/Finger.h"
#include "game/combat/enemies/TreasureEnemy.h"
#include "game/control/groups/HeroGroup.h"
#include "game/control/input/InputController.h"
#include "game/control/input/SkillSystem.h"
#include "game/data/abilities/AbilityScriptableObject.h"
#include "game/events/records/PeriodBonusEvent.h"
#include "game/run/WholeRun.h"
#include "game/run/choice/AngelBlessViewController.h"
#include "game/run/choice/MultiSelectAbilityCell.h"
#include "game/run/choice/SelectAbilityCell.h"
#include "game/run/choice/TrialModeAbilitySelectViewController.h"
#include "game/run/ending/GameEndViewController.h"
#include "game/run/ending/PlayerReliveCountDownView.h"
#include "game/run/hud/ConditionalTrigger.h"
#include "game/run/hud/InGameMessage.h"
#include "game/run/items/MapItem.h"
#include "game/run/maps/MapData.h"
#include "game/run/maps/MapManager.h"
#include "game/run/rooms/Room.h"
#include "game/shell/scenes/SceneController.h"
#include "game/shop/adverts/AdsCell.h"
#include "game/shop/purchases/IAPManager.h"
#include "game/title/menu/TitleViewMenuManager.h"

using namespace game;

namespace {

using State = GameManager::GameState;
using Loot = LootData::Type;

bool Goes() { return GameManager::IsPlaying() && Time::scale == 1; }

void Earn(float exp) {
    QuestManager::instance->uncalculatedExp = exp;
    QuestManager::instance->EatAllCoin();
}

// The save as the next start would read it.
std::shared_ptr<PlayerSaveData> SaveOnDisk() {
    NewPlayerPrefs::Close();
    return PlayerSaveData::Read(NewPlayerPrefs::GetString("data").value());
}

// --- Choices ---

TEST_F(WholeRun, ACardIsTakenByDragStickOrTapOnceItHasComeToRest) {
    Enter();
    Play("until SelectAbilityView 20; drag pad -200 0; stick 1 0; run 0.1; stick 0 0; run 1.5");
    Play("drag pad 0 -200; drag pad 50 0");  // downwards, and too short
    EXPECT_TRUE(Level().selectedAbilities.empty());
    EXPECT_FALSE(NewPlayerPrefs::HasKey("RestartData")) << "nothing is committed before the first pick";

    const std::pair<std::string, int> ways[] = {
        {"drag pad -200 30", 0},
        {"stick 1 0; run 0.1; stick 0 0; run 0.1", 2},
        {"drag rightCard/cardBody/TakeButton 0 200", 1},
        {"press leftCard/cardBody/TakeButton", 0},
    };
    for (const auto& [commands, card] : ways) {
        const LevelManager::Ability offered = Level().abilityPool.at(Level().selectAbilityCells.at(card)->abilityIndex);
        Play(commands);
        ASSERT_TRUE(Goes()) << commands;
        EXPECT_EQ(Level().selectedAbilities.back(), offered) << commands;
        EXPECT_EQ(Stored().selectedAbilityIndexes, Level().selectedAbilityIndexes);
        Level().DisplayAbilitySelectView(/*fairy=*/false);
        Play("run 1.6");
    }
}

TEST_F(WholeRun, NothingIsTakenUnderAnAdvertOrABoxOrByAWindowThatLosesItsFocus) {
    Enter();
    Play("until SelectAbilityView 20; run 2; set advert fail");
    const glm::vec2 reroll = Object::FindAnywhere("rerollAdsCell")->GetComponent<Rect>()->ScreenBox().Centre();
    const auto pointLeft = [] {
        Input::TellPointerDown(0, {540, 900});
        World::Frame();
        Input::TellPointerMove(0, {300, 900});
        World::Run(0.1);
    };
    pointLeft();
    Input::ReleaseAll();
    World::Run(0.2);
    EXPECT_TRUE(Level().selectedAbilities.empty());

    pointLeft();
    Input::TellPointerDown(1, reroll);
    Input::TellPointerUp(1, reroll);
    World::Run(0.1);
    Input::TellPointerUp(0, {300, 900});
    World::Run(15);
    EXPECT_TRUE(Level().selectedAbilities.empty());

    Play("set offline true; app blur; run 1; app focus; run 1; set offline false; stick 1 0; run 0.1; stick 0 0; run 0.1");
    EXPECT_TRUE(Level().selectedAbilities.empty());
    GameManager::instance->CheckIfInternetBack();
    World::Run(3);
    TakeCard();
    EXPECT_TRUE(Goes());
}

TEST_F(WholeRun, OnlyTheFirstPickTakesThePriceAndInOneWriteWithTheRun) {
    Save().s_stamina = 80;
    ASSERT_TRUE(TitleViewMenuManager::IsStaminaEnough(5, /*startGame=*/true));
    PlayerSaveDataManager::instance->notedPrice.dungeon = "CoinCellar";
    Enter();
    Play("until SelectAbilityView 20; run 1.6");
    EXPECT_EQ(SaveOnDisk()->s_stamina, 80);
    Finger::Press("upperCard/cardBody/TakeButton");
    for (int frame = 0; frame < 50; ++frame) {
        World::Frame();
        const std::shared_ptr<PlayerSaveData> save = SaveOnDisk();
        const bool isStored = NewPlayerPrefs::HasKey("RestartData");
        ASSERT_EQ(std::pair(save->s_stamina, save->sl_todayQuestCounts.Get("CoinCellar")), isStored ? std::pair(75, 1) : std::pair(80, 0));
    }
    Quest().restartData->triggeredRooms.emplace_back(1, 2, 3);
    Level().DisplayAbilitySelectView(/*fairy=*/true);
    TakeCard();
    EXPECT_EQ(Save().s_stamina, 75);
    EXPECT_EQ(Stored().triggeredRooms.size(), 1u);
}

TEST_F(WholeRun, ASettlementGivesOneLevelAndOwesItUntilThePick) {
    Begin();
    Earn(85 + 117 + 20);
    Play("until SelectAbilityView 5; run 6; expect InGameLevelText Lv2");
    EXPECT_EQ(std::pair(Stored().currInGameLevel, Stored().currInGameExp), std::pair(0, 222.f));
    TakeCard();
    EXPECT_EQ(std::pair(Stored().currInGameLevel, Stored().currInGameExp), std::pair(1, 137.f));
    Earn(0);
    TakeCard();
    EXPECT_EQ(Quest().currInGameRequireExp, 149);
    EXPECT_EQ(QuestManager::RequiredInGameExp(7), 341);
}

TEST_F(WholeRun, AnArrowLeadsOnWhoDoesNotFindTheGate) {
    Begin();
    const auto arrow = [] { return Object::FindAnywhere("wayCursor/arrow"); };
    Play("run 1");
    EXPECT_FALSE(arrow());
    Play("run 3");
    ASSERT_TRUE(arrow());
    EXPECT_GT(arrow()->GetComponent<Rect>()->ScreenBox().Centre().y, Screen::Height() / 2) << "the way leads up";
    Play("fight 8");
    EXPECT_FALSE(arrow()) << "foes are there";
}

TEST_F(WholeRun, AnEmptyMapBringsEveryCoinInOnce) {
    Begin();
    const glm::vec3 hero = PartyManager::instance->SpawnedHero->object->Position();
    for (const glm::vec3 way : {glm::vec3(0), {0, 0, 25}, {3, -400, 0}}) {  // under his feet, far off, fallen off the map
        const Ref<MapItem> coin = Instantiate(Content::GetTemplate("Item_Coin"), Quest().coinContainer)->GetComponent<MapItem>();
        coin->Init();
        coin->object->SetPosition(hero + way);
    }
    Quest().EatAllCoin();
    Play("run 3; expect CoinText 30");
    EXPECT_EQ(Stored().inGameCoin, 30);
    EXPECT_EQ(CoinItem::AvailableCoinCount, 0);
}

TEST_F(WholeRun, TheTakingsOfAClearedMapAreStoredBeforeTheyHaveArrived) {
    Begin();
    const auto earn = [] {
        const glm::vec3 farOff = PartyManager::instance->SpawnedHero->object->Position() + glm::vec3(0, 0, 25);
        for (const char* item : {"Item_Coin", "Item_Loot"}) {
            const Ref<MapItem> lying = Instantiate(Content::GetTemplate(item), Quest().coinContainer)->GetComponent<MapItem>();
            lying->Init();
            lying->object->SetPosition(farOff);
        }
        Quest().uncalculatedExp = 90;
    };
    const auto expectStored = [](std::int64_t coins, std::size_t cards, int level, float exp) {
        const RestartGameData stored = Stored();
        EXPECT_EQ(std::tuple(stored.inGameCoin, stored.eatenLoots.size(), stored.currInGameLevel, stored.currInGameExp),
                  std::tuple(coins, cards, level, exp));
    };
    earn();
    Quest().EatAllCoin();
    Play("until SelectAbilityView 5; run 6");
    expectStored(10, 1, 0, 90);
    TakeCard();
    Play("run 2");
    expectStored(10, 1, 1, 5);

    earn();
    Instantiate(Content::GetTemplate("Item_Coin"), MapManager::instance->mapData->object);  // nobody picked it up: it stays behind
    Quest().SkipButtonOnClick();
    ASSERT_TRUE(World::RunUntil([] { return Stored().subLevel == 1; }, 5));
    expectStored(20, 2, 1, 95);
    Play("run 5");
    expectStored(20, 2, 1, 95);
}

TEST_F(WholeRun, GoesOnWhenThereIsNothingToOfferOrAViewFails) {
    ExpectLog("AngelBlessView");
    Begin();
    GameManager::instance->currGameState = State::GameLoad;
    Play("set load-fail AngelBlessView");
    Level().ShowAngelBlessUI();
    Play("run 1");
    EXPECT_TRUE(Goes());

    Level().abilityPool.resize(2);
    Earn(90);
    Play("run 4");
    EXPECT_EQ(Quest().currInGameLevel, 1);
    EXPECT_TRUE(Goes());
    EXPECT_FALSE(InputController::instance->blockUsingSkill);
}

TEST_F(WholeRun, ALevelUpInThePortalHoldsTheNextMapBack) {
    Begin();
    const std::string first = MapManager::instance->currMapName;
    Quest().uncalculatedExp = 90;
    Quest().SkipButtonOnClick();
    Play("until SelectAbilityView 5; run 5; until " + first + " 0");
    TakeCard();
    ASSERT_TRUE(World::RunUntil(&Goes, 3));
    Play("expect levelText \"Act 1 - 2\"");
    EXPECT_EQ(std::pair(Stored().subLevel, Stored().currInGameLevel), std::pair(1, 1));
}

TEST_F(WholeRun, ALevelUpThatBeginsAsThePartyLeavesIsOwedUntilItsPick) {
    Begin();
    Earn(90);
    ASSERT_TRUE(World::RunUntil([] { return Quest().currInGameLevel == 1; }, 5));
    Quest().SkipButtonOnClick();
    Play("until SelectAbilityView 5; run 2");
    const auto stored = [] { return std::tuple(Stored().subLevel, Stored().currInGameLevel, Stored().currInGameExp); };
    EXPECT_EQ(stored(), std::tuple(1, 0, 90.f));
    TakeCard();
    EXPECT_EQ(stored(), std::tuple(1, 1, 5.f));
}

TEST_F(WholeRun, TheAngelGivesOnlyForHerAdvert) {
    Begin();
    Level().ShowAngelBlessUI();
    Play("press AngelBackButton 3");
    EXPECT_EQ(Level().selectedAbilities.size(), 1u);
    Level().ShowAngelBlessUI();
    Play("run 0.1");
    const LevelManager::Ability offered = Level().AngelBlessView->angelBlessAbility;
    Play("set advert watched; press angelBlessAdsCell 3; until-gone AngelBlessView 10; run 0.1");
    EXPECT_EQ(Level().selectedAbilities.at(1), offered);
    EXPECT_TRUE(Goes());
}

TEST_F(WholeRun, AnAdvertRollsTheCardsOnceMore) {
    Enter();
    Play("set advert watched; press rerollAdsCell 20; until-gone rerollAdsCell 10; run 2");
    EXPECT_EQ(Time::scale, 0);
    TakeCard();
    EXPECT_TRUE(Goes());
}

TEST_F(WholeRun, ATrialTakesFivePicksThatGoTogetherAndGivesNothing) {
    Enter(GameMode::TrialMode, /*hero=*/4);
    Play("until TrialStartButton 20; mark");
    TrialModeAbilitySelectViewController& view = *TrialModeAbilitySelectViewController::instance;
    const auto repeated = *std::ranges::find_if(Level().abilityPool, &AbilityScriptableObject::allowMultiple);
    const auto single = *std::ranges::find(Level().abilityPool, false, &AbilityScriptableObject::allowMultiple);
    const auto other = Level().abilityPool.back();
    repeated->mutuallyExclusiveAbilities = single->mutuallyExclusiveAbilities = {other};
    repeated->excludeSkillPercentage = single->excludeSkillPercentage = 0;
    const auto isLocked = [&] { return view.cells.at(other)->LockObject->ActiveSelf(); };

    view.CellOnClick(single);
    for (int i = 0; i < 4; ++i) view.CellOnClick(repeated);
    Play("expect SelectedCountText \"Chosen: 5 of 5\"");
    view.CellOnClick(repeated);  // a sixth takes all four back
    EXPECT_EQ(view.selectedAbilities, std::vector{single});
    EXPECT_TRUE(isLocked());
    view.LockIconOnClick(other);
    Play("run 0.1; expect ExcludedByText \"" + single->GetTranslatedName() + "\"; key Back; press ResetButton");
    EXPECT_FALSE(isLocked());

    view.CellOnClick(repeated);
    Play("press TrialStartButton; run 0.2");
    Earn(500);
    Play("run 5");
    EXPECT_EQ(Quest().currInGameLevel, 0);
    EXPECT_TRUE(Goes());
    Quest().AddInGameCoin(500);
    Defeat();
    Play("press TrialAgainButton 10; until TrialStartButton 20; kept iap_coin");
    EXPECT_FALSE(NewPlayerPrefs::HasKey("RestartData"));
}

// --- Pause ---

TEST_F(WholeRun, PauseFreesAStuckPartyNowAndThenAndLeavesForGood) {
    Begin();
    Play("app pause; app resume; run 0.3");
    EXPECT_EQ(Time::scale, 0);
    Play("key Back; run 0.3; key Back; press PauseMenuTeleportButton 1; run 10");
    EXPECT_TRUE(Goes());
    Play("press PauseButton; press PauseMenuTeleportButton 1; expect EscapeBtnCDText 20");
    EXPECT_EQ(Time::scale, 0);
    Play("press HomeButton; until LeaveButton 1; key Back; press HomeButton 1; until LeaveButton 1; run 5");
    Finger::Press("LeaveButton");
    if (QuestManager::instance) Quest().UpdatePartyHP(/*forceUpdate=*/true);  // a last hit
    Play("until TitleViewMenuManager 20");
    EXPECT_FALSE(NewPlayerPrefs::HasKey("RestartData"));
}

TEST_F(WholeRun, WaitsForAPlayerWhoIsAwayOrAskedToConnect) {
    Begin();
    Play("app blur; run 1; app focus; run 1");
    EXPECT_EQ(Time::scale, 0);
    Play(
        "press ResumeButton 1; run 1; set offline true; app blur; app focus; run 5; set offline false; press NoInternetRetryButton; run 1");
    EXPECT_EQ(Time::scale, 0);
    Play("press ResumeButton 1; run 1");
    EXPECT_TRUE(Goes());
}

TEST_F(WholeRun, APressOnAButtonCastsNothing) {
    Begin();
    const Ref<SkillSystem> bar = InputController::Leader()->skillSystem;
    bar->AddSP(200);
    bar->canCastWithoutTarget = true;
    const float points = bar->currSP;
    Play("press PauseButton; run 0.5; press ResumeButton; run 1; hold PauseButton 0.3; run 0.5; press ResumeButton; run 1");
    EXPECT_GE(bar->currSP, points);
}

TEST_F(WholeRun, ALeaderWhoFellInThePortalHasLostTheRun) {
    Begin();
    const auto leader = PartyManager::instance->SpawnedHero;
    GameManager::instance->currGameState = State::GameLoad;
    leader->HP = 0;
    leader->Death(/*isFall=*/false);
    World::Run(3);
    GameManager::instance->currGameState = State::Playing;
    Play("until ReliveGemButton 10");
}

TEST_F(WholeRun, AChoiceThatComesWhileTheRunIsLeftDoesNotStopTheTitle) {
    Begin();
    Play("press PauseButton; press HomeButton 1; until LeaveButton 1; run 1");
    Finger::Press("LeaveButton");
    Level().DisplayAbilitySelectView(/*fairy=*/false);
    ASSERT_EQ(Time::scale, 0);
    Play("until TitleViewMenuManager 20");
    EXPECT_EQ(Time::scale, 1);
}

TEST_F(WholeRun, APauseGivesWayToADefeatInTheSameFrame) {
    Begin();
    Quest().GamePause(true);
    GameManager::instance->GameOver(2);
    Play("press ReliveGemButton 3");
}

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
    Play("set load-fail Meadow_; until ResumeRunButton 20; set load-fail Ref_; press ResumeRunButton 1; run 3");
    Play("press ResumeRunButton 20; until PauseButton 20; run 3; expect CoinText 700");
}

TEST(StoredDungeon, IsTakenUpInItsOwnModeAfterAFailedLoad) {
    ExpectLog("Keep_");
    Play(R"(prepare saves/MidGame.json; prepare {"s_stamina": 80}; call parts/ToTitle.txt; call parts/IntoCoinCellar.txt; fight 3)");
    QuestManager::instance->SkipButtonOnClick();
    Play("set load-fail Keep_; press ResumeRunButton 20; until PauseButton 20; run 1");
    EXPECT_EQ(PlayerSaveDataManager::instance->currGameMode, GameMode::DailyLevel);
    EXPECT_TRUE(QuestManager::instance->restartData);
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
    Play("set advert watched; press TripleGoldButton/offer 2; run 3; expect doubleCoins \"x 3\"; press DoubleRewardButton/offer 2");
    Play("run 10; expect quadCoins \"x 6\"; expect quadCards \"x 2\"; save iap_coin 8200; save eq_enhancementStone 24");
    EXPECT_EQ(Finger::Read("PlayerCurrExpText"), ToText(Save().pl_playerExp));
    EXPECT_EQ(Save().mp_eventMPRecords.Get("Event_Harvest"), 2 * tokens);
    EXPECT_EQ(Save().mp_eventMPRecords.Get("Event_Market"), 0) << "which takes coins";
}

// --- A stored run ---

TEST_F(WholeRun, ResumesWithItsWoundsTakingsAndWaitingMinions) {
    Begin();
    Play("stick 0 1; run 0.3; stick 0 0; run 1");
    InputController::instance->players->characters.at(1)->Death(/*isFall=*/false);
    Play("run 3");
    PartyManager::instance->SpawnedHero->HP = 33;
    Quest().AddInGameCoin(1500);
    Quest().AddDroppedLoot({Loot::Equipment, 3});
    for (const Loot gone : {Loot::Minion, Loot::Equipment}) Quest().AddDroppedLoot({gone, 9999});  // which this version lacks
    Quest().SaveRestartGameData(/*nextMap=*/false);
    const RestartGameData before = Stored();
    const float attack = PartyManager::instance->SpawnedHero->Final(BuffType::Attack);
    const float wait = before.minionReliveTime.at(1).second - before.gameCurrentTime;

    Level().RestartGame();
    ASSERT_TRUE(World::RunUntil(&Goes, 20));
    Play("run 0.2; expect CoinText 1.5k; expect DropCardCount 1; until MinionReliveIcon 0");
    EXPECT_EQ(PartyManager::instance->SpawnedHero->HP, 33);
    EXPECT_EQ(PartyManager::instance->SpawnedHero->Final(BuffType::Attack), attack);
    EXPECT_EQ(Stored().heroCurrHP, 33);
    EXPECT_EQ(Level().selectedAbilityIndexes, before.selectedAbilityIndexes);
    EXPECT_EQ(MapManager::instance->sortedLevelNames, before.sortedLevelNames);
    World::Run(wait - 3);
    EXPECT_EQ(InputController::instance->players->characters.size(), 1u);
    Play("until-gone MinionReliveIcon 4");
    EXPECT_EQ(InputController::instance->players->characters.size(), 2u);
}

TEST_F(WholeRun, ResumesWithItsOwnCardsInAGameThatHasOthersToo) {
    Begin();
    for (const int index : {20, 21}) Level().ApplyAbility(index, /*apply=*/true);
    const std::vector<LevelManager::Ability> before = Level().selectedAbilities;
    Quest().SaveRestartGameData(/*nextMap=*/false);
    Save().h_heroLevels[1] = 30;  // which adds some to the pool
    Level().RestartGame();
    ASSERT_TRUE(World::RunUntil(&Goes, 20));
    EXPECT_EQ(Level().selectedAbilities, before);
}

TEST_F(WholeRun, ResumesWithItsTakingsWhereItsMapsAreGone) {
    Begin();
    Quest().AddInGameCoin(1500);
    Quest().SaveRestartGameData(/*nextMap=*/false);
    RestartGameData stored = Stored();
    stored.triggeredRooms.emplace_back(MapManager::instance->mapData->rooms.front()->object->Position());
    for (const std::size_t gone : {0, 3}) stored.sortedLevelNames.at(gone) = "Meadow_Old";
    stored.Save();
    Level().RestartGame();
    ASSERT_TRUE(World::RunUntil(&Goes, 20));
    Play("expect CoinText 1.5k");
    EXPECT_TRUE(std::ranges::all_of(MapManager::instance->sortedLevelNames, &Content::Exists));
    EXPECT_TRUE(std::ranges::none_of(MapManager::instance->mapData->rooms, &Room::isTriggered)) << "they were another map's";
}

TEST_F(WholeRun, TheCardThatAMapOwesIsStoredWithItsKill) {
    Begin();
    MapManager::instance->currLevelMustDropEnemyIndex = 1;
    Play("fight-until EnemyGroup 30");
    const Ref<Enemy> enemy = Object::FindAnywhere("EnemyGroup")->GetComponentInChildren<Enemy>();
    enemy->Death(/*isFall=*/false);
    for (int frame = 0; frame < 250; ++frame) {
        ASSERT_EQ(Stored().currLevelKillAmount, std::ssize(Stored().eatenLoots)) << frame;
        World::Frame();
    }
    EXPECT_EQ(Stored().eatenLoots.size(), 1);
}

TEST_F(WholeRun, WhatFailsToLoadAsItDropsIsTakenAtOnce) {
    Begin();
    MapManager::instance->currLevelMustDropEnemyIndex = 1;
    Play("fight-until EnemyGroup 30; set load-fail Item_Loot; set load-fail Item_Coin");
    const Ref<Enemy> enemy = Object::FindAnywhere("EnemyGroup")->GetComponentInChildren<Enemy>();
    Enemy::DropCoin(Enemy::GivenCoins, enemy->object->Position(), 2, 35);
    enemy->Death(/*isFall=*/false);
    Play("run 0.1");
    EXPECT_EQ(Quest().eatenLoots.size(), 1);
    EXPECT_GE(Quest().inGameCoin, 70);
}

TEST_F(WholeRun, EachMapOwesItsOwnCardAlsoAfterAKill) {
    Begin();
    const auto goOn = [] { return World::RunUntil(&Goes, 20); };
    const auto isOwed = [&] {
        Level().RestartGame();
        return goOn() && !MapManager::instance->currLevelMustDropped;
    };
    for (int kill = 0; kill < 10; ++kill) Quest().CheckLevelFixedDrop();
    Quest().SkipButtonOnClick();
    ASSERT_TRUE(World::RunUntil([] { return Stored().subLevel == 1; }, 5) && goOn());
    EXPECT_TRUE(isOwed()) << "nobody has fallen on the second map";
    for (const int owedAt : {3, 2}) {
        MapManager::instance->currLevelMustDropEnemyIndex = owedAt;
        Quest().currLevelKillAmount = 1;
        Quest().CheckLevelFixedDrop();
        Quest().SaveRestartGameData(/*nextMap=*/false);
        EXPECT_EQ(isOwed(), owedAt == 3);
        EXPECT_EQ(MapManager::instance->currLevelMustDropEnemyIndex, owedAt);
    }
}

TEST_F(WholeRun, ABossRoomOwesNoCardAfterAKillEither) {
    Begin();
    MapManager::instance->sortedLevelNames[1] = Quest().restartData->sortedLevelNames[1] = Level().currLevelData->bossRoomName;
    Quest().SkipButtonOnClick();
    ASSERT_TRUE(World::RunUntil([] { return Stored().subLevel == 1; }, 5) && World::RunUntil(&Goes, 20));
    Level().RestartGame();
    ASSERT_TRUE(World::RunUntil(&Goes, 20));
    for (int kill = 0; kill < 10; ++kill) EXPECT_FALSE(Quest().CheckLevelFixedDrop());
}

TEST_F(WholeRun, AnAngelIsThereOrNotAlsoAfterAKill) {
    Begin();
    const Ref<BonusRoom> original = TestTemplate("angel")->AddComponent<BonusRoom>();
    original->appearChanceRate = 0.5f;
    const auto appears = [&] {
        const Ref<Object> room = Instantiate(original->object);
        room->GetComponent<BonusRoom>()->Init();
        World::Frame();
        return static_cast<bool>(room);
    };
    int count = 0;
    for (Level().subLevel = 0; Level().subLevel < 16; ++Level().subLevel) {
        const bool first = appears();
        count += first ? 1 : 0;
        Quest().restartData = Stored();
        EXPECT_EQ(appears(), first);
    }
    EXPECT_TRUE(count > 0 && count < 16) << count;
}

TEST_F(WholeRun, AFairysCardAndItsClearedRoomAreStoredInOneWrite) {
    Begin();
    const Ref<BonusRoom> fairy = TestTemplate("fairy")->AddComponent<BonusRoom>();
    Level().selectAbilityRoom = Instantiate(fairy->object)->GetComponent<BonusRoom>();
    Level().DisplayAbilitySelectView(/*fairy=*/true);
    std::set<std::pair<std::size_t, std::size_t>> written;
    Trouble::decide = [&](Trouble::Place place, std::string_view) {
        if (place == Trouble::Place::File) written.emplace(Stored().selectedAbilityIndexes.size(), Stored().triggeredRooms.size());
        return Trouble::Kind::None;
    };
    TakeCard();
    Trouble::decide = {};
    EXPECT_EQ(written, (std::set<std::pair<std::size_t, std::size_t>>{{2, 1}}));
}

TEST_F(WholeRun, AFairyWaitsForAFallenLeadersRevive) {
    Begin();
    const Ref<BonusRoom> original = TestTemplate("fairy")->AddComponent<BonusRoom>();
    original->m_particleSystem = original->object->AddComponent<Particles>();
    Instantiate(original->object)->GetComponent<BonusRoom>()->TriggerRoom();
    Defeat();
    Play("press ReliveGemButton 10; until SelectAbilityView 5");
}

TEST_F(WholeRun, AWheelComesBackAfterAKillUntilItIsSpun) {
    Save().tm_todayTreasureCount = 3;
    Begin();
    TreasureEnemy::OweWheel("TreasureLuckyDrawWheel");
    Defeat();
    Play("press ReliveGemButton 10");
    const auto goOn = [] {
        Level().RestartGame();
        ASSERT_TRUE(World::RunUntil(&Goes, 20));
        Earn(0);
    };
    goOn();  // killed before it has opened
    Play("until MainWheel 5");
    goOn();
    Play("until MainWheel 5; run 1; press DrawButtonObj");
    EXPECT_EQ(SaveOnDisk()->tm_todayTreasureCount, 2);
    goOn();
    Play("run 3");
    EXPECT_FALSE(Object::FindAnywhere("MainWheel"));
    EXPECT_TRUE(Goes());
}

TEST_F(WholeRun, OnTheLastMapAWheelAndALevelAreOwedAfterAKillToo) {
    Save().tm_todayTreasureCount = 3;
    Begin();
    Level().subLevel = Level().currLevelData->levelCount - 1;
    Quest().uncalculatedExp = 90;
    Quest().SaveRestartGameData(/*nextMap=*/true);
    Level().RestartGame();
    Play("until SelectAbilityView 20");
    TakeCard();
    TreasureEnemy::OweWheel("TreasureLuckyDrawWheel");
    Level().RestartGame();
    Play("until MainWheel 20; run 1; press BackButtonObj; run 1");

    TreasureEnemy::OweWheel("TreasureLuckyDrawWheel");  // a minion ends the thief as the leader leaves
    Quest().SkipButtonOnClick();
    Play("until MainWheel 5; run 2; until-gone GameEndView(Clone) 0; press BackButtonObj; until GameEndView(Clone) 5");
}

TEST_F(WholeRun, AStoredRunThatFitsNoLevelGivesWayToANewOne) {
    for (const std::string wrong :
         {R"("level": 99)", R"("subLevel": -1)", R"("subLevel": 8)", R"("inGameCoin": "x")", R"("sortedLevelNames": ["Meadow_1"])",
          R"("sortedLevelNames": ["../a", "b", "c", "d", "e", "f", "g", "h"])"}) {
        NewPlayerPrefs::SetString("RestartData", R"({"heroCurrHP": 5, "triggeredRooms": [{"x": 1}], )" + wrong + "}");
        Enter();
        Play("until SelectAbilityView 20");
        EXPECT_FALSE(Quest().restartData || NewPlayerPrefs::HasKey("RestartData")) << wrong;
        GameManager::instance->BackToMainFromPause();
        Play("until TitleViewMenuManager 20; run 3");
    }
}

// --- Messages ---

TEST_F(WholeRun, ATriggerSaysTheFirstLineThatFitsThePartyOnce) {
    using Condition = ConditionalAction::Condition;
    Begin();
    const auto place = [](std::vector<ConditionalAction> actions) {
        const Ref<ConditionalTrigger> original = TestTemplate("trigger")->AddComponent<ConditionalTrigger>();
        original->actions = std::move(actions);
        return Instantiate(original->object)->GetComponent<ConditionalTrigger>();
    };
    EXPECT_FALSE(place(
        {{.condition = Condition::MinionExist, .conditionTargetID = 7}, {.condition = Condition::HeroNotEqual, .conditionTargetID = 1}}));
    const Ref<ConditionalTrigger> trigger = place({
        {.condition = Condition::MinionExist, .conditionTargetID = 1, .MessageKey = "Pip is here"},
        {.condition = Condition::HeroExist, .conditionTargetID = 1, .MessageOnTriggerTarget = true, .MessageKey = "Twenty letters, yes."},
    });
    trigger->TriggerMessageDisplay(PartyManager::instance->SpawnedHero);
    EXPECT_FALSE(trigger);
    Play("run 1.9; expect MessageText \"Twenty letters, yes.\"; until-gone MessageText 0.2; run 1.1");
    EXPECT_FALSE(Quest().igm);
}

}  // namespace
