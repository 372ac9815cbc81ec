#include "ExpectLog.h"
#include "Yard.h"
#include "game/actions/buffs/AddBuff.h"
#include "game/data/abilities/BuffScriptableObject.h"
#include "game/shell/scenes/GameManager.h"

using namespace game;

namespace {

struct Firing : Yard {
    void StandReady(double seconds) {
        World::RunUntil([this] { return manager->CheckCondition(), false; }, seconds);
    }
};

TEST_F(Firing, AnAttackWaitsForItsRangeAndItsCooldown) {
    const Ref<Probe> attack = Watch(hero, Condition::OpponentInRange, /*cooldown=*/2, /*range=*/3);
    manager->InitActionSituations();
    const Ref<Enemy> foe = Foe({0, 0, 3.2f});  // its body reaches into the search, its middle doesn't
    StandReady(0.6);
    EXPECT_EQ(attack->casts, 0);

    foe->object->SetPosition({0, 0, 2});
    StandReady(1.9);
    EXPECT_EQ(attack->casts, 1);
    EXPECT_EQ(attack->lastTarget, foe);
    StandReady(0.7);
    EXPECT_EQ(attack->casts, 2);
}

TEST_F(Firing, WhoIsAheadButOutOfRangeDoesntShieldWhoIsBeside) {
    const Ref<Probe> attack = Watch(hero, Condition::OpponentInRange, /*cooldown=*/0, /*range=*/3);
    manager->InitActionSituations();
    Foe({0, 0, 3.2f});
    const Ref<Enemy> beside = Foe({2, 0, 0});
    manager->CheckCondition();
    EXPECT_EQ(attack->lastTarget, beside);
}

TEST_F(Firing, AllAttacksInRangeFireAndWhatGoesAlongGoesWithTheShortest) {
    const Ref<Probe> far = Watch(hero, Condition::OpponentInRange, 0, 6), near = Watch(hero, Condition::OpponentInRange, 0, 2);
    const Ref<Probe> along = Watch(hero, Condition::OnAttack);
    manager->InitActionSituations();
    const Ref<Enemy> foe = Foe({0, 0, 4});
    manager->CheckCondition();
    manager->CheckCondition();  // too soon for another search
    EXPECT_EQ(std::tuple(far->casts, near->casts, along->casts), std::tuple(1, 0, 0));

    foe->object->SetPosition({0, 0, 1});
    World::Run(0.3);
    manager->CheckCondition();
    EXPECT_EQ(std::tuple(far->casts, near->casts, along->casts), std::tuple(2, 1, 1));
}

TEST_F(Firing, OnlyWhatRunsByCooldownFiresWhileStunnedAndNothingOutsideOfPlay) {
    const Ref<Probe> timed = Watch(hero, Condition::OnCD, 10), attack = Watch(hero, Condition::OpponentInRange);
    manager->InitActionSituations();
    Foe({0, 0, 1});
    GameManager::instance->currGameState = GameManager::GameState::GameLoad;
    StandReady(0.3);
    EXPECT_EQ(timed->casts, 0);

    GameManager::instance->currGameState = GameManager::GameState::Playing;
    hero->stunTimer = 5;
    StandReady(0.6);
    EXPECT_EQ(std::pair(timed->casts, attack->casts), std::pair(1, 0));
}

TEST_F(Firing, AHealerPicksTheHurtMemberWithTheFewestHP) {
    const Ref<Minion> healer = Join({1, 0, 0}), small = Join({2, 0, 0});
    const Ref<Probe> heal = Watch(healer, Condition::AllianceHPFall);
    healer->actionManager->InitActionSituations();
    small->InitProperty(BuffType::MaxHP, 20);
    small->HP = 20;
    EXPECT_FALSE(manager->GetWeakestAllience());

    hero->HP = 30;
    small->HP = 19;
    healer->actionManager->CheckCondition();
    EXPECT_EQ(heal->lastTarget, small);
}

TEST_F(Firing, EachEventFiresItsOwnSituationsOnceThoughTheUnitWasSetUpTwice) {
    const std::pair<Condition, std::function<void()>> events[] = {
        {Condition::Start, [] {}},
        {Condition::OnDead, [&] { manager->OnDeath(); }},
        {Condition::OnHeal, [&] { manager->OnHeal(); }},
        {Condition::BossOnHPBarBreak, [&] { manager->OnHPBarBreak(); }},
        {Condition::OnMinionDead, [&] { manager->TriggerOnMinionDeadAction(); }},
        {Condition::OnAttackReal, [&] { manager->CheckOnAttackCondition(); }},
        {Condition::FollowPlayerSkill, [&] { manager->TriggerFollowPlayerSkillActions(); }},
    };
    std::vector<Ref<Probe>> probes;
    for (const auto& [condition, raise] : events) probes.push_back(Watch(hero, condition));
    manager->InitActionSituations();
    manager->InitActionSituations();
    for (std::size_t raised = 0; raised < probes.size(); ++raised) {
        events[raised].second();
        for (std::size_t i = 0; i < probes.size(); ++i) EXPECT_EQ(probes[i]->casts, i <= raised) << NameOf(events[i].first);
    }
}

TEST_F(Firing, ATapPaysAndTakesThePartyAlong) {
    const Ref<SkillSystem> bar = GiveBar(hero, 50);
    const Ref<Probe> skill = Watch(hero, Condition::OnClick);
    manager->actions[0]->SPPerCost = 60;
    manager->DisplayRequireSP(60);
    const Ref<Minion> follower = Join({1, 0, 0});
    const Ref<Probe> cheer = Watch(follower, Condition::FollowPlayerSkill), barless = Watch(follower, Condition::OnHoldRelease);
    manager->InitActionSituations();
    follower->actionManager->InitActionSituations();

    manager->TriggerOnClickAction();
    EXPECT_EQ(std::tuple(skill->casts, cheer->casts, bar->isUsingSkill), std::tuple(0, 0, false));
    bar->currSP = 70;
    manager->TriggerOnClickAction();
    EXPECT_EQ(std::tuple(skill->casts, cheer->casts, bar->isUsingSkill, bar->currSP), std::tuple(1, 1, true, 10));

    manager->TriggerPartyOnClickAction();  // leaves out what costs SP, and who has no bar
    EXPECT_EQ(std::tuple(skill->casts, cheer->casts, barless->casts), std::tuple(1, 2, 0));
}

TEST_F(Firing, TapAndReleaseShareACooldown) {
    GiveBar(hero, 0);
    const Ref<Probe> skill = Watch(hero, Condition::OnClickOrHoldRelease, 1);
    manager->InitActionSituations();
    manager->TriggerOnClickAction();
    manager->TriggerOnHoldReleaseAction();
    EXPECT_EQ(skill->casts, 1);
    World::Run(1);
    manager->TriggerOnHoldReleaseAction();
    EXPECT_EQ(skill->casts, 2);
    EXPECT_FALSE(manager->CheckCanHold());
}

TEST_F(Firing, TheSecondOfThePairLosesItsTapBesideTheFirst) {
    Save().p_usingMinion = {88, 89};
    hero->ID = 89;
    GiveBar(hero, 0);
    const Ref<Probe> spin = Watch(hero, Condition::OnClick);
    manager->InitActionSituations();
    manager->TriggerOnClickAction();
    EXPECT_EQ(spin->casts, 0);
}

TEST_F(Firing, CountsAndCooldowns) {
    Watch(hero, Condition::None, 10);
    const ActionManager::SituationRef situation = manager->actions[0];
    situation->AddSkillWithStack = 3;
    std::string passes;
    for (int i = 0; i < 6; ++i) passes += manager->CheckStack(situation) ? 'x' : '.';
    EXPECT_EQ(passes, "..x..x");

    ASSERT_TRUE(manager->CheckCoolDown(situation));
    manager->SetCoolDown(situation, 0.1f);
    EXPECT_FALSE(manager->CheckCoolDown(situation));
    World::Run(0.1);
    manager->SetCoolDown(situation, 5);  // too late: it has run out
    EXPECT_TRUE(manager->CheckCoolDown(situation));
}

TEST_F(Firing, AStatusGivesItsBuffOnceAndTakesItBack) {
    const auto script = std::make_shared<BuffScriptableObject>();
    script->buff = MakeBuff({{BuffType::Attack, 0.5f}});
    script->buff->forceStack = true;
    const auto rage = List(Action<AddBuff>(hero, [&](AddBuff& action) { action.buffScriptObject = script; }), Condition::SelfStatus);
    rage->conditionOperator = ActionSituation::Operator::Smaller;
    rage->conditionValue = 0.5f;
    manager->InitActionSituations();
    for (const auto& [HP, attack] : {std::pair(50.2f, 10.f), {50.05f, 15.f}, {20.f, 15.f}, {80.f, 10.f}}) {
        hero->HP = HP;
        manager->CheckCharacterStatus(Condition::SelfStatus, ActionSituation::ConditionStatusTarget::HP, BuffType::None);
        EXPECT_FLOAT_EQ(hero->Final(BuffType::Attack), attack) << HP;
    }
}

TEST_F(Firing, AnAnimatedActionIsCastByItsNumberWithItsChain) {
    const Ref<Animator> animator = Animate(hero);
    const Ref<Probe> first = Watch(hero, Condition::None), second = Watch(hero, Condition::None);
    manager->actions[0]->animationName = "Attack";
    manager->actions[0]->chainSkills = {1, -1, 2};
    manager->Trigger(nullptr, manager->actions[0]);
    EXPECT_TRUE(animator->GetBool("Attack"));
    for (const int outside : {-1, 2}) {
        manager->Cast(outside);
        manager->ForceCast(outside);
    }
    EXPECT_EQ(first->casts, 0);

    manager->Cast(0);
    EXPECT_EQ(std::pair(first->casts, second->casts), std::pair(1, 1));
    manager->BackToIdle();
    EXPECT_FALSE(animator->GetBool("Attack"));
}

TEST_F(Firing, AChainThatLeadsBackToItselfEnds) {
    const Ref<Probe> echo = Watch(hero, Condition::None);
    manager->actions[0]->chainSkills = {0};
    ExpectLog("without end");
    manager->Cast(0);
    const int once = echo->casts;
    manager->actions[0]->chainSkills.clear();
    manager->Cast(0);
    EXPECT_EQ(echo->casts, once + 1);
}

// --- Targets ---

TEST_F(Firing, TheNearestTargetWeighsTurningAgainstDistance) {
    const struct {
        const char* what;
        glm::vec3 loser, winner;
    } cases[] = {{"ahead before aside", {3, 0, 0}, {0, 0, 3}},
                 {"far ahead before close behind", {0, 0, -1}, {0, 0, 10}},
                 {"in sight before behind a wall", {-6, 0, 6}, {0, 0, -9}}};
    party->actionRange = 20;
    Box({-3, 1, 3}, {1, 2, 1}, WALL);
    for (const auto& [what, loser, winner] : cases) {
        const Ref<Enemy> other = Foe(loser), best = Foe(winner);
        EXPECT_EQ(manager->GetNearestOpponentInRange(12, /*canTargetImmune=*/false, /*checkRayCast=*/true), best) << what;
        Destroy(other->object);
        Destroy(best->object);
    }
}

TEST_F(Firing, ThePartyKeepsTogetherAndFoesSpareImmuneMinions) {
    const Ref<Minion> scout = Join({0, 0, 5.5f});
    const Ref<Enemy> foe = Foe({0, 0, 7});
    party->actionRange = 4;
    EXPECT_FALSE(scout->actionManager->GetNearestOpponentInRange(2, false, false));
    EXPECT_EQ(scout->actionManager->GetNearestOpponentInRange(3.5f, false, false), foe);

    hero->immuneTimer = scout->immuneTimer = 1;
    EXPECT_FALSE(foe->actionManager->GetNearestOpponentInRange(10, /*canTargetImmune=*/false, false));
    EXPECT_EQ(foe->actionManager->GetNearestOpponentInRange(10, /*canTargetImmune=*/true, false), hero);
    EXPECT_EQ(foe->actionManager->GetOpponentInRange(10, /*canTargetImmune=*/true), hero);
}

TEST_F(Firing, ALostTargetIsReplacedOrTheUnitGoesIdle) {
    const Ref<Enemy> first = Foe({0, 0, 1}), second = Foe({0, 0, 3});
    hero->currTarget = first;
    manager->UpdateCurrentTarget(false);  // before anything was triggered
    EXPECT_EQ(hero->currTarget, first);

    Watch(hero, Condition::OpponentInRange);
    manager->Trigger(first, manager->actions[0]);
    manager->isTakingAction = first->isDying = true;
    manager->UpdateCurrentTarget(false);
    EXPECT_EQ(hero->currTarget, second);
    second->immuneTimer = 1;
    manager->UpdateCurrentTarget(false);
    EXPECT_FALSE(hero->currTarget || manager->isTakingAction);
}

TEST_F(Firing, AUnitTurnsByDegreesOrAtOnce) {
    hero->currTarget = Foe({-0.01f, 2, -5});
    manager->LookUpdate("", 90);
    EXPECT_NEAR(hero->object->Forward().x, -1, 1e-4);
    hero->currTarget->object->SetPosition({5, 2, 0});
    manager->LookUpdate("", 999);
    EXPECT_NEAR(hero->object->Forward().x, 1, 1e-4);
}

}  // namespace
