// A run from its first pick to its last map, and what can come between.
#include "ExpectLog.h"
#include "TestTemplate.h"
#include "engine/drawing/Screen.h"
#include "engine/views/Views.h"
#include "engine/views/input/Finger.h"
#include "game/control/input/InputController.h"
#include "game/control/input/SkillSystem.h"
#include "game/run/WholeRun.h"
#include "game/run/choice/AngelBlessViewController.h"
#include "game/run/choice/MultiSelectAbilityCell.h"
#include "game/run/choice/TrialModeAbilitySelectViewController.h"
#include "game/run/hud/ConditionalTrigger.h"
#include "game/run/hud/InGameMessage.h"
#include "game/run/items/MapItem.h"
#include "game/run/maps/MapData.h"
#include "game/run/maps/MapManager.h"
#include "game/title/menu/TitleViewMenuManager.h"

using namespace game;

namespace {

using State = GameManager::GameState;

// --- Choices ---

TEST_F(WholeRun, ACardIsTakenByDragStickOrTapOnceItHasComeToRest) {
    Enter();
    const std::string steer = "drag pad -200 0; stick 1 0; run 0.1; stick 0 0; ";
    Play("until SelectAbilityView 20; " + steer + "stick 1 0; run 1; stick 0 0; run 0.2; " + steer);  // by who hasn't seen the cards yet
    Play("run 1; drag pad 0 -200; drag pad 50 0");                                                    // downwards, and too short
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

TEST_F(WholeRun, TheFirstPauseFadesInAndDoesNotFlash) {
    Begin();
    Quest().GamePause(true);
    World::Frame();
    const Ref<Group> menu = Object::FindAnywhere("PauseMenu")->GetComponent<Group>();
    EXPECT_EQ(menu->alpha, 0);
    Play("run 0.3");
    EXPECT_EQ(menu->alpha, 1);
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
