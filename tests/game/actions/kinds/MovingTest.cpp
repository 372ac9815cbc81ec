#include "Yard.h"
#include "game/actions/moves/JumpAttack.h"
#include "game/actions/moves/MoveActions.h"
#include "game/actions/moves/RepositionDash.h"
#include "game/actions/summons/SummonController.h"
#include "game/shell/scenes/GameManager.h"

using namespace game;

namespace {

struct Moving : Yard {
    Moving() { hero->agent = hero->object->AddComponent<Agent>(); }

    template <class T = DashAttack> Ref<T> Dash(const Ref<Character>& unit, float speed, const std::function<void(T&)>& author = {}) {
        return Action<T>(unit, [&](T& dash) {
            dash.DashSpeed = speed;
            dash.DashDuration = 0.5f;
            dash.damageRange = Sphere(dash.object, 1);
            if (author) author(dash);
        });
    }

    Ref<Object> Point(const glm::vec3& at) {
        const Ref<Object> point = Object::Create("point");
        point->SetPosition(at);
        return point;
    }

    static void Perform(const Ref<CharactorAction>& action, double seconds) {
        action->ActionBeforeCast();
        action->Cast(action->character->currTarget);
        World::Run(seconds);
    }

    bool IsFree(const Ref<Character>& unit) { return !unit->isRepelDisable && !unit->isJumping && !unit->actionManager->isLockingRotation; }
    static float Gap(const Ref<Character>& unit, const glm::vec3& place) { return glm::distance(Place(unit), place); }
};

TEST_F(Moving, ADashGoesItsWayUntilAWallOrTheEdge) {
    const struct {
        const char* what;
        glm::vec3 from;
        float speed, side;
        glm::vec3 to;
        bool isStopped;
    } cases[] = {{"ahead", {0, 0, 0}, 10, 0, {0, 0, 5}, false},
                 {"aside", {0, 0, 0}, 10, 0.5f, {2.5f, 0, 5}, false},
                 {"back", {0, 0, 0}, -10, 0, {0, 0, -5}, false},
                 {"wall", {-8, 0, 0}, 10, 0, {-8, 0, 2}, true},
                 {"a corner of lava", {8, 0, 5}, 70, 0, {8, 0, 19}, true},
                 {"edge", {0, 0, -16}, -10, 0, {0, 0, -19}, true}};
    Box({-8, 1, 3.5f}, {2, 2, 1}, WALL);
    Box({8, -0.5f, 22.5f}, {4, 1, 4}, GROUND);  // a step ends just before it, where the hero would fall
    const Ref<Animator> animator = Animate(hero);
    for (const auto& way : cases) {
        hero->agent->Warp(way.from);
        hero->object->SetPosition(way.from);
        hero->object->SetRotation({1, 0, 0, 0});
        animator->ResetTrigger("EndJump");
        Perform(Dash<DashAttack>(hero, way.speed, [&](DashAttack& dash) { dash.SideDashFactor = way.side; }), 0.8);
        EXPECT_LT(Gap(hero, way.to), way.isStopped ? 1 : 0.3f) << way.what;
        EXPECT_EQ(animator->GetBool("EndJump"), way.isStopped) << way.what;
        EXPECT_TRUE(IsFree(hero)) << way.what;
    }
}

TEST_F(Moving, ADashHitsEachOnceEarnsSPOnceAndIgnoresASecondCast) {
    const Ref<SkillSystem> bar = GiveBar(hero, 0);
    const Ref<Enemy> first = Foe({0, 0, 1}), second = Foe({0, 0, 4});
    const Ref<DashAttack> dash = Dash<DashAttack>(hero, 10, [](DashAttack& action) { action.repelRate = 1; });
    Perform(dash, 0.1);
    Perform(dash, 1);
    EXPECT_EQ(std::pair(Lost(first), Lost(second)), std::pair(10.f, 10.f));
    EXPECT_NEAR(bar->currSP, 34, 0.01);
    EXPECT_LT(Gap(hero, {0, 0, 5}), 0.3f);
}

TEST_F(Moving, ADashThatIsCutShortLetsGoOfItsUnitAndItsPreview) {
    const Ref<DashAttack> dash = Dash(hero, 4);
    List(dash, Condition::None);
    dash->actionAreaPreviewGO = Object::Create("preview", dash->object);
    const std::function<void()> endings[] = {[] { GameManager::instance->currGameState = GameManager::GameState::GameLoad; },
                                             [&] { manager->ForceStopDashing(); }, [&] { dash->object->SetActive(false); }};
    for (const auto& end : endings) {
        GameManager::instance->currGameState = GameManager::GameState::Playing;
        manager->Cast(0);
        World::Run(0.1);
        ASSERT_FALSE(IsFree(hero));
        end();
        World::Run(0.04);
        EXPECT_TRUE(IsFree(hero) && !dash->isDashing);
        EXPECT_EQ(dash->actionAreaPreviewGO->Parent(), dash->object);
    }
}

TEST_F(Moving, AnEasedDashStandsStillInAPause) {
    Perform(Dash<DashAttack>(hero, 4, [](DashAttack& dash) { dash.lerpMotion = true; }), 0.04);
    const glm::vec3 before = Place(hero);
    Time::scale = 0;
    World::Run(0.2);
    EXPECT_EQ(Place(hero), before);
}

TEST_F(Moving, ADashHurtsByItsUnitsSpeed) {
    const Ref<SpeedDashAttack> dash = Dash<SpeedDashAttack>(hero, 0.1f, [](SpeedDashAttack& action) { action.scale = 2; });
    const Ref<Enemy> foe = Foe({0, 0, 1});
    for (const auto& [speed, lost] : {std::pair(5.25f, 5.f), {9.f, 15.f}}) {
        hero->agent->speed = speed;
        Perform(dash, 1);
        EXPECT_EQ(Lost(foe), lost);
    }
}

TEST_F(Moving, DashesFindTheirEndPoints) {
    const Ref<RepositionDash> around =
        Dash<RepositionDash>(hero, 10, [](RepositionDash& dash) { dash.MinRandomDistance = dash.MaxRandomDistance = 3; });
    hero->currTarget = Foe({-8, 0, 0});
    Perform(around, 1);
    EXPECT_NEAR(Gap(hero, {-8, 0, 0}), 3, 0.7);
    manager->targetCachedPosition = {8, 0, 0};
    hero->currTarget = nullptr;
    Perform(around, 1);
    EXPECT_NEAR(Gap(hero, {8, 0, 0}), 3, 0.7) << "where its target has just died";

    const Ref<Minion> son = Join({9, 0, -9});
    Perform(Dash<DashMasterAttack>(son, 10), 1);
    EXPECT_LT(Gap(son, Place(hero)), 1);

    const Ref<SummonController> sons = manager->object->AddComponent<SummonController>();
    sons->sons = {son->actionManager};
    son->object->SetPosition({0, 0, 8});
    const Ref<DashSummonAttack> toSon = Dash<DashSummonAttack>(hero, 10);
    toSon->summonController = sons;
    Perform(toSon, 1);
    EXPECT_LT(Gap(hero, {0, 0, 8}), 0.7f);
}

TEST_F(Moving, APulledSummonHitsOnItsWayAndIsLetGo) {
    const Ref<Minion> son = Join({8, 0, 0});
    const Ref<Enemy> between = Foe({4, 0, 0});
    const Ref<ForceDashAttack> pull = Dash<ForceDashAttack>(hero, 10);
    pull->summonController = manager->object->AddComponent<SummonController>();
    pull->summonController->sons = {son->actionManager};
    pull->UpdateActionValue(false);
    Perform(pull, 1);
    EXPECT_LT(Gap(son, {0, 0, 0}), 0.5f);
    EXPECT_EQ(Lost(between), 10);
    EXPECT_TRUE(IsFree(son) && !son->isAgentActivePause);

    son->object->SetPosition({8, 0, 0});
    pull->summonController->sons.clear();
    Perform(pull, 1);
    EXPECT_EQ(Place(son), glm::vec3(8, 0, 0));
}

TEST_F(Moving, APackSharesOutItsLeadersPoints) {
    const Ref<RepositionDashWithSons> dash = Dash<RepositionDashWithSons>(hero, 10);
    dash->sc = manager->object->AddComponent<SummonController>();
    std::vector<Ref<Character>> pack{hero};
    for (float x : {-6.f, -2.f, 2.f, 6.f}) dash->targetPoss.push_back(Point({x, 0, 8}));
    for (int i = 0; i < 3; ++i) {
        pack.push_back(Join({0, 0, 0}));
        List(Dash<RepositionDash>(pack.back(), 10), Condition::None);
        dash->sc->sons.push_back(pack.back()->actionManager);
    }
    Perform(dash, 1);
    for (const Ref<Object>& point : dash->targetPoss)
        EXPECT_EQ(std::ranges::count_if(pack, [&](const Ref<Character>& unit) { return Gap(unit, point->Position()) < 0.6f; }), 1);
}

// --- Jumps ---

TEST_F(Moving, AJumpLandsOnItsTargetStrikesAndLetsGo) {
    const auto author = [](JumpAttack& jump) {
        jump.damageRanges = {Sphere(jump.object, 3, 1), Sphere(jump.object, 2, 2)};
        jump.lerpSpeed = 0.3f;
        jump.JumpChainAction = {0};
    };
    const Ref<Probe> chained = Watch(hero, Condition::None);
    const Ref<JumpAttack> jumps[] = {Action<JumpAttack>(hero, author), Action<LancerJumpAttack>(hero, author)};
    for (const Ref<JumpAttack>& jump : jumps) {
        const Ref<Enemy> foe = Foe(Place(hero) + glm::vec3(6, 0, 0));
        hero->currTarget = foe;
        jump->UpdateActionValue(false);
        Perform(jump, 0.04);
        EXPECT_GT(Place(hero).y, 0.5f);
        World::Run(1.5);
        EXPECT_LT(Gap(hero, Place(foe)), 0.6f);
        EXPECT_EQ(Lost(foe), 20);
        EXPECT_TRUE(IsFree(hero) && hero->agent->Enabled() && !manager->isTakingAction);
        EXPECT_EQ(chained->casts, 1);  // the lancer's has no chain
    }
}

TEST_F(Moving, AJumpThatFallsShortStillLands) {
    const Ref<JumpAttack> jump =
        Action<JumpAttack>(hero, [](JumpAttack& action) { action.StopOnlyAtTarpos = action.ignoreNavMesh = true; });
    for (const auto& [from, to] : {std::pair(0.f, 15.f), {-28.f, -19.f}}) {  // the second ends over lava: the ground begins at -20
        hero->object->SetPosition({from, 0, 0});
        hero->currTarget = Foe({to, 0, 0});
        Perform(jump, 0.9);
        EXPECT_TRUE(Navigation::HasGround(Place(hero), 0.1f)) << from;
        World::Run(1.1);
        EXPECT_NEAR(Place(hero).y, 0, 0.1) << from;
        EXPECT_TRUE(IsFree(hero)) << from;
    }
}

TEST_F(Moving, ALeapAtWhoIsInTheAirEndsOnTheGround) {
    const Ref<Object> warning = Point({0, 3, 0});
    const Ref<JumpAttack> jump = Action<JumpAttack>(hero, [&](JumpAttack& action) {
        action.actionAreaPreviewGO = warning;
        action.lerpSpeed = 0.5f;
    });
    for (const float x : {6.f, 22.f}) {  // the ground ends at 20
        hero->currTarget = Foe({x, 3, 0});
        Perform(jump, 2);
        for (const glm::vec3& place : {Place(hero), warning->Position()}) EXPECT_TRUE(Navigation::HasGround(place, 0.3f)) << x;
    }
}

TEST_F(Moving, ALeapThatIsCutShortEndsOnTheGround) {
    const Ref<JumpAttack> jump = Action<JumpAttack>(hero, [](JumpAttack& action) { action.height = 1.6f; });
    hero->currTarget = Foe({6, 3, 0});
    hero->deathAnimationTime = 9;
    const std::pair<const char*, std::function<void()>> endings[] = {{"the next leap", [&] { jump->ActionBeforeCast(); }},
                                                                     {"switched off", [&] { jump->object->SetActive(false); }},
                                                                     {"death", [&] { hero->Death(/*isFall=*/false); }}};
    for (const auto& [what, end] : endings) {
        jump->object->SetActive(true);
        hero->object->SetPosition({0, 0, 0});
        Perform(jump, 0.16);
        ASSERT_GT(Place(hero).y, 2) << what;
        end();
        World::Run(1);
        EXPECT_NEAR(Place(hero).y, 0, 0.01) << what;
    }
}

TEST_F(Moving, WhoIsInTheAirAtTheRunsEndComesDownAsEver) {
    hero->currTarget = Foe({6, 0, 0});
    Perform(Action<JumpAttack>(hero, [](JumpAttack& jump) { jump.height = 1.6f; }), 0.16);
    const float height = Place(hero).y;
    GameManager::instance->currGameState = GameManager::GameState::GameOver;
    World::Frame();
    EXPECT_GT(Place(hero).y, height / 2);
    World::Run(1);
    EXPECT_NEAR(Place(hero).y, 0, 0.01);
}

TEST_F(Moving, SlowMotionAlwaysEnds) {
    const Ref<LauraJumpAttack> breath = Action<LauraJumpAttack>(hero);
    Perform(breath, 0.5);
    EXPECT_EQ(Time::scale, 0.1f);
    Perform(breath, 2);
    EXPECT_EQ(Time::scale, 1);

    Perform(breath, 0.5);
    EXPECT_EQ(Time::scale, 0.1f);
    Destroy(hero->object);
    World::Frame();
    EXPECT_EQ(Time::scale, 1);
}

// --- Walking and teleporting ---

TEST_F(Moving, AUnitWalksToItsTargetOrAwayUnlessItIsBusy) {
    hero->currTarget = Foe({6, 0, 0});
    const Ref<MoveTowards> approach = Action<MoveTowards>(hero);
    manager->isTakingAction = true;
    Perform(approach, 0.1);
    EXPECT_FALSE(hero->agent->HasDestination());
    Perform(Action<EscapeFromTarget>(hero), 1);
    EXPECT_LT(Gap(hero, {-1, 0, 0}), 0.2f);
    manager->isTakingAction = false;
    Perform(approach, 3);
    EXPECT_LT(Gap(hero, {6, 0, 0}), 0.2f);
}

TEST_F(Moving, ATeleportGoesToAnAreaAPointOnTheGroundOrASummon) {
    using Type = TeleportAction::TeleportType;
    const Ref<Minion> son = Join({-7, 0, -7});
    const Ref<Probe> greeting = Watch(son, Condition::None);
    manager->object->AddComponent<SummonController>()->sons = {son->actionManager};
    const Ref<TeleportAction> teleport = Action<TeleportAction>(hero);
    teleport->p1 = Point({4, 0, 4});
    teleport->p2 = Point({5, 0, 5});
    teleport->targetPos = {Point({90, 0, 0})};
    World::Frame();
    for (const auto& [type, place] :
         {std::pair(Type::p1p2, glm::vec3(4.5f, 0, 4.5f)), {Type::targetPoint, {4.5f, 0, 4.5f}}, {Type::SummonSon, Place(son)}}) {
        teleport->teleportType = type;
        Perform(teleport, 0.1);
        EXPECT_LT(Gap(hero, place), 0.75f) << NameOf(type);
    }
    EXPECT_EQ(greeting->casts, 1);
}

}  // namespace
