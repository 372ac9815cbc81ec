// The hero tab and the new hero's view by finger. Rich.json owns the heroes 1, 4 and 6, and the player's level is 20.
#include "ExpectLog.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/models/Material.h"
#include "engine/drawing/renderers/Renderer.h"
#include "engine/motion/Animator.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/combat/units/Hero.h"
#include "game/data/equipment/HeroEquipmentPos.h"
#include "game/data/party/PartyManager.h"
#include "game/roster/Roster.h"
#include "game/roster/cards/CharacterCell.h"
#include "game/roster/heroes/HeroViewController.h"
#include "game/roster/parts/WorldStage.h"
#include "game/shell/scenes/SceneController.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {
namespace {

HeroViewController& HeroTab() { return *HeroViewController::instance; }

void ToHeroTab(const std::string& fields = "{}") {
    ToRichTitle(fields);
    Play("home; press HeroTab; run 0.6");
}

TEST(HeroTab, LevelsUpToThePlayersLevelWhileTheCoinsLast) {
    ToHeroTab(R"({"pl_playerLevel": 5, "iap_coin": 5000, "h_heroLevels": {"1": 3, "4": 0}})");
    Save().t_tutorialPhase = 2;  // he needs no lesson on this any more
    Play("mark; press UpgradeButton; gained iap_coin -715; save t_tutorialPhase 3; expect HeroCollectProgressText \"Level 5\"");
    EXPECT_EQ(HeroTab().abilityBarFillImage->fill, 0);  // the first of three is open
    Play("press UpgradeButton; mark; press UpgradeButton; kept iap_coin; save h_heroLevels/1 5; until FailureMessageBox 1");

    Play("press HeroNext; run 1");
    Save().iap_coin = 109;  // spent behind the panel's back
    Play("press UpgradeButton; save h_heroLevels/4 0; save iap_coin 109");
}

TEST(HeroTab, PromisesNothingBeyondTheHighestLevel) {
    ToHeroTab(R"({"pl_playerLevel": 139, "iap_coin": 2000000000, "h_heroLevels": {"1": 139}})");
    Play("expect UpgradeButton/label Max; mark; press UpgradeButton; kept iap_coin; save h_heroLevels/1 139; until FailureMessageBox 1");
    EXPECT_EQ(HeroTab().HeroAttackText->text.find('+'), std::string::npos) << HeroTab().HeroAttackText->text;
}

TEST(HeroTab, ChargesForTheShownHeroWhileHisModelIsOnItsWay) {
    ToHeroTab();
    Play(
        "set load-delay 3; mark; press HeroNext; press UpgradeButton; gained iap_coin -715; save h_heroLevels/4 4; save h_heroLevels/1 12");
    Play("mark; press HeroNext; press HeroNext");
    HeroTab().UpgradeHero();
    Play("kept iap_coin; kept h_heroLevels");
}

TEST(HeroTab, OnlyAnOwnedHeroLeads) {
    ToHeroTab(R"({"h_heroLevels": {"1": 0, "6": 0}})");
    const struct {
        const char* button;
        int shown, leader;
        const char *line, *offer;
    } steps[] = {
        {"HeroNext", 6, 6, "Level 1", "UpgradeButton"},
        {"HeroNext", 2, 6, "Locked", "HeroPurchaseCell"},
        {"HeroNext", 4, 6, "Joins after act 1", ""},
        {"HeroBefore", 2, 6, "Locked", "HeroPurchaseCell"},
        {"HeroBefore", 6, 6, "Level 1", "UpgradeButton"},
        {"HeroBefore", 1, 1, "Level 1", "UpgradeButton"},
        {"HeroBefore", 8, 1, "Comes with a bundle", "GoToShopButton"},
    };
    for (const auto& step : steps) {
        SCOPED_TRACE(&step - steps);
        Play(std::string("press ") + step.button + "; run 0.6");
        EXPECT_EQ(PartyManager::instance->SpawnedHero->ID, step.shown);
        EXPECT_EQ(Save().h_leader, step.leader);
        EXPECT_EQ(Finger::Read("HeroCollectProgressText"), step.line);
        for (const std::string offer : {"UpgradeButton", "HeroPurchaseCell", "GoToShopButton"})
            EXPECT_EQ(Finger::CanPress(offer), offer == step.offer) << offer;
    }
    HeroTab().ReadyCamMode();
    EXPECT_FALSE(HeroTab().isCamMode);
    Play("press EquipPageButton; press SetEffectButton 1; until FailureMessageBox 1; until-gone StatAttack 0");  // all would be 0
    Play("press WorldTab; run 1");
    EXPECT_EQ(PartyManager::instance->SpawnedHero->ID, 1);
}

TEST(HeroTab, AHeroWhoIsBoughtHereLeadsWithHisOwnEquipment) {
    ToHeroTab(R"({"h_heroLevels": {"1": 0}})");
    Play("press HeroNext; run 1; mark; press HeroPurchaseCell; press BuyButton 1; press BackToTitleButton 1; run 0.2");
    Play("gained iap_gem -480; save h_leader 2; until UpgradeButton 0");
    EXPECT_EQ(PartyManager::instance->heroEquipmentProperties.GetTypeValue(BuffType::Attack), 0);  // not Alder's sword
}

TEST(HeroTab, AHeroWhoseViewFailsLeadsAllTheSame) {
    ToHeroTab(R"({"h_heroLevels": {"1": 0}})");
    ExpectLog("GetNewHeroView");
    Play("press HeroNext; run 1; set load-fail GetNewHeroView; press HeroPurchaseCell; press BuyButton 1; run 1");
    Play("save h_leader 2; until UpgradeButton 0; expect HeroCollectProgressText \"Level 1\"");
}

// On every page, with and without his model.
TEST(HeroTab, WhatIsShownOfAHeroComesFromTheSave) {
    ToHeroTab();
    Play("press EquipPageButton; run 1");
    const std::string worn = Finger::Read("HeroAttack/value");
    Play("press SkinPageButton; run 1; press HeroNext; run 1; press HeroBefore; run 1");
    EXPECT_EQ(Finger::Read("HeroAttack/value"), worn);

    Play("press EquipPageButton; run 1");
    HeroTab().UpgradeHero();
    EXPECT_NE(Finger::Read("HeroAttack/value"), worn);

    Save().eq_hero_equippings[4] = {};
    ExpectLog("Ref_Tobin");
    Play("set load-fail Ref_Tobin; press HeroNext; run 1; expect HeroNameText Tobin; until-gone Worn0 0");
    EXPECT_FALSE(PartyManager::instance->SpawnedHero);
    Play("press EquipItem_14; press UseButton 1; run 1");
    EXPECT_EQ(std::ranges::count(Save().eq_hero_equippings.at(4), 14), 1);
    Play("press WorldTab; run 1");
    EXPECT_EQ(PartyManager::instance->SpawnedHero->ID, 4);
}

// A desktop's wide window gives the shortest screen.
TEST(HeroTab, AllIsWithinReachOnTheShortestScreen) {
    ToHeroTab();
    Play("window 1600 900; run 1");
    const float feet = Camera::Main()->WorldToScreen(PartyManager::instance->SpawnedHero->object->Position()).y;
    EXPECT_GT(feet, Object::FindAnywhere("PageBar")->GetComponent<Rect>()->ScreenBox().max.y);
    for (const char* name : {"HeroInfoButton", "TrialButton", "Worn0", "Worn1", "Worn2"}) EXPECT_TRUE(Finger::CanPress(name)) << name;
    Play("press SkinPageButton; run 1");
    for (const char* name : {"HeroInfoButton", "Look0", "CamButton"}) EXPECT_TRUE(Finger::CanPress(name)) << name;
}

TEST(HeroTab, AHiddenHeroHasNoCardThoughHeLeads) {
    ToRichTitle(R"({"h_leader": 4})");
    FirebaseUtility::hideHeroes = {4};
    SceneController::instance->ChangeMainScene(SceneController::eScene::TitleView, /*showLoading=*/true);
    Play("run 5; home; press HeroTab; run 0.6; expect HeroNameText Tobin; press HeroNext; expect HeroNameText Alder");
    EXPECT_EQ(HeroTab().HeroCardContainer->ChildCount(), 6);
}

TEST(HeroTab, EveryHeroHasHisPageAndAWornHelperJoinsIt) {
    ToHeroTab(R"({"eq_equipments": {"1": {"ID": 1, "dataTreeID": 48, "rare": 2}}, "eq_hero_equippings": {"1": [1, 0, 0, 0, 0, 0, 0, 0]}})");
    for (int card = 0; card < HeroTab().HeroCardContainer->ChildCount(); ++card) {
        Play("press HeroInfoButton; until HoldSkill 1; run 0.1");
        EXPECT_EQ(static_cast<bool>(Object::FindAnywhere("HelperSkill")), HeroTab().currID == 1);
        Play("key Back; press HeroNext; run 0.6");
    }
    Play("press TrialButton; press TrialDetailsButton 1; until HoldSkill 1; until-gone HelperSkill 0");
}

TEST(HeroTab, EveryHeroKeepsHisFaceAndShowsWhatHeWears) {
    ToHeroTab(R"({"h_heroLevels": {"1": 0, "2": 0, "4": 0, "5": 0, "6": 0, "7": 0, "8": 0}})");
    for (const auto& [id, level] : Save().h_heroLevels) Save().eq_hero_equippings[id] = Save().TryGetEquippings(1);
    for (int card = 0; card < HeroTab().HeroCardContainer->ChildCount(); ++card) {
        Play("press HeroNext; run 1");
        const Ref<Hero> hero = PartyManager::instance->SpawnedHero;
        SCOPED_TRACE(hero->object->name);
        const Ref<Object> face = hero->GetComponent<HeroEquipmentPos>()->GetEquipmentTransform(EquipPos::Face);
        EXPECT_TRUE(face->GetComponent<Renderer>()->SharedMaterial()->Texture());
        for (const char* look : {"Worn_FarmersBlade(Clone)", "Worn_WayfarersCap(Clone)", "Worn_WayfarersCloak(Clone)"})
            EXPECT_TRUE(hero->object->FindDeep(look)) << look;
    }
}

TEST(NewHeroView, ShowsHimAfterItsWaitAndCleansUpWhenClosedEarly) {
    ToHeroTab();
    TitleViewMenuManager::instance->ShowGetNewHero(6);
    World::Run(0.5);
    const Ref<Renderer> part = FindAny<WorldStage>()->GetComponentInChildren<Hero>()->charAnim->GetComponentInChildren<Renderer>();
    EXPECT_NE(part->object->layer, 5);
    Play("key Back; run 1.5; until GetNewHeroView 0");  // too early for the key
    EXPECT_EQ(part->object->layer, 5);
    Play("key Back; until-gone GetNewHeroView 0");

    Play("set load-delay 1");
    TitleViewMenuManager::instance->ShowGetNewHero(2);
    Play("press BackToTitleButton 2; run 4");
    EXPECT_TRUE(FindAll<WorldStage>().empty());
    EXPECT_EQ(TitleViewMenuManager::instance->lastViewIndex, TitleViewMenuManager::HERO_TAB);
    Play("key Back; run 0.1");
    EXPECT_EQ(TitleViewMenuManager::instance->lastViewIndex, TitleViewMenuManager::WORLD_TAB);
}

TEST(NewHeroView, NoMessageLiesOnHisName) {
    Screen::insets.y = 130;  // a notch
    ToHeroTab();
    TitleViewMenuManager::instance->ShowGetNewHero(6);
    ReferenceAssets::instance->DisplayFailureMessage("PurchaseSuccess", /*isSuccess=*/true);
    World::Run(1);
    const auto boxOf = [](const char* widget) { return Finger::Find(widget)->GetComponent<Rect>()->ScreenBox(); };
    EXPECT_FALSE(boxOf("GetNewHeroView/Ribbon").Meets(boxOf("SuccessMessageBox")));
}

}  // namespace
}  // namespace game
