/*
 * Checks the actions that put something into the scene: plain things, totems, pegs, ropes, marks
 * and a puppet, along with an enemy's action that depends on the difficulty. Most tests write a
 * spell at the hero, cast it and compare the cells where things have appeared. The others follow
 * what a summon does later: how it is refreshed, replaced, handed back to the pool or released
 * from its hold. The spells made by Spell share one controller, which keeps track of what is the
 * hero's.
 */
#include <set>

#include "Range.h"
#include "TestTemplate.h"
#include "engine/drawing/renderers/Line.h"
#include "game/actions/displays/NightmareSkill.h"
#include "game/actions/explosives/Totem.h"
#include "game/actions/marks/LauraMark.h"
#include "game/actions/marks/LauraRopeArrow.h"
#include "game/actions/marks/MarkActions.h"
#include "game/actions/projectiles/Arrow.h"
#include "game/actions/summons/PuppetAOEAttack.h"
#include "game/actions/summons/SummonController.h"
#include "game/actions/summons/SummonPatterns.h"
#include "game/actions/summons/SummonSpellSub.h"
#include "game/run/maps/MapManager.h"

using namespace game;

namespace {

using Where = SummonSpell::SummonPosition;
using Cell = std::pair<int, int>;  // x and z, in decimetres

// Marks a plain thing that was summoned.
struct Summoned : Component {};

struct Summons : Range {
    // This runs while the fixture is constructed, before SetUp, so the yard must have its manager
    // by then.
    Ref<SummonController> controller = manager->object->AddComponent<SummonController>();

    static Ref<Object> Thing(const std::string& name = "thing") {
        const Ref<Object> original = TestTemplate(name);
        original->AddComponent<Summoned>();
        return original;
    }

    // Of things, right at the hero unless `author` says otherwise.
    template <class T = SummonSpell> Ref<T> Spell(const std::function<void(T&)>& author = {}) {
        return Action<T>(hero, [&](T& spell) {
            spell.summonTargetPrefab = Thing();
            spell.summonPositionType = Where::NearbySelf;
            spell.errorRadius = 0;
            spell.summonController = controller;
            // The author comes last, so a test can replace any of these defaults, the controller
            // included.
            if (author) author(spell);
        });
    }

    // Where things have come since the last call.
    static std::vector<Cell> Cells() {
        std::vector<Cell> cells;
        for (const Ref<Summoned>& thing : FindAll<Summoned>()) {
            // Whole decimetres can be compared exactly, where raw floats would fail on tiny
            // differences. Height is left out.
            const glm::vec3 place = glm::round(thing->object->Position() * 10.f);
            cells.emplace_back(place.x, place.z);
            // Each thing is removed as it is read, so a second call shows only what has come in
            // between.
            Destroy(thing->object);
        }
        return cells;
    }
};

TEST_F(Summons, TheyScatterNoNearerThanTheLeastDistance) {
    Spell<SummonSpell>([](SummonSpell& spell) {
        spell.summonCount = 20;
        spell.minDistance = 4;
    })->Cast(nullptr);
    const std::vector<Cell> cells = Cells();
    EXPECT_EQ(std::set(cells.begin(), cells.end()).size(), 20u);
    // Distances from 3.9 to 5.7 m pass. The lower end lies just under the least distance of 4
    // because the cells are rounded.
    for (const auto& [x, z] : cells) EXPECT_NEAR(std::hypot(x, z), 48, 9);
}

TEST_F(Summons, NothingComesWhereNobodyCanWalkTo) {
    // The island reaches from x 27 to 33 with its top at height 0, so it is ground to stand on,
    // but there is no way to it from the hero.
    Box({30, -0.5f, 0}, {6, 1, 6}, GROUND);  // an island
    Managers::Make<MapManager>()->teleportTrans = hero->object;
    const Ref<SummonSpell> spell = Spell();
    // The first place is on the island, the second is out at z 30, and the third is 1 m up in the
    // air near the hero. Only the last one gets its thing, at x 5.
    for (const glm::vec3& place : {glm::vec3(30, 0, 0), glm::vec3(0, 0, 30), glm::vec3(5, 1, 0)}) spell->Cast(place);
    EXPECT_EQ(Cells(), std::vector<Cell>({{50, 0}}));
}

TEST_F(Summons, TemplatesTakeTurns) {
    Spell<SummonSpell>([](SummonSpell& spell) {
        spell.summonRandomPrefabs = {{Thing("a")}, {Thing("b")}, {Thing("c")}};
        spell.summonInOrder = true;
        // One more than there are templates, so the fourth has to start again with the first.
        spell.summonCount = 4;
    })->Cast(nullptr);
    std::string names;
    for (const Ref<Summoned>& thing : FindAll<Summoned>()) names += thing->object->name.front();
    EXPECT_EQ(names, "abca");
}

TEST_F(Summons, ThePreviewFindsTheTargetAndTheSummonComesThere) {
    hero->currTarget = Foe({4, 0, 2});
    const Ref<SummonSpell> spell = Spell<SummonSpell>([](SummonSpell& written) {
        written.summonPositionType = Where::Target;
        written.actionAreaPreviewGO = Object::CreateTemplate("preview", written.object);
        written.targetingSpeed = 10;
    });
    spell->ActionBeforeCast();
    World::Run(1);
    hero->currTarget->object->SetPosition({-9, 0, 0});  // too late to be followed
    spell->Cast(hero->currTarget);
    // The thing comes to within 0.2 m of where the foe stood during the preview, not to where it
    // stands at the cast.
    EXPECT_EQ(Cells(), std::vector<Cell>({{40, 22}}));
}

TEST_F(Summons, ATotemIsRefreshedOnlyWhileItIsStillOnesOwn) {
    const Ref<Object> original = Bullet<Totem>();
    const auto totemSpell = [&](SummonSpell& spell) {
        spell.summonTargetPrefab = original;
        spell.canRefreshSummonRemainTime = true;
    };
    const Ref<SummonSpell> own = Spell<SummonSpell>(totemSpell);
    own->Cast(nullptr);
    World::Run(8);
    own->Cast(nullptr);
    // Now 16 s have passed since the first cast. The totem is still there only because the cast at
    // 8 s started its time again; 3 s later it has run out and is back in the pool.
    World::Run(8);
    ASSERT_EQ(FindAll<Totem>().size(), 1u);
    World::Run(3);

    Action<SummonSpell>(Join({3, 0, 0}), totemSpell)->Cast(nullptr);  // gets the same one from the pool
    // The hero's spell and controller may still remember this totem, which now belongs to the
    // minion. Hiding the hero's projectiles must leave it alone, and his next cast must make a
    // second one instead of refreshing it.
    controller->HideProjectiles();
    EXPECT_EQ(FindAll<Totem>().size(), 1u);
    own->Cast(nullptr);
    EXPECT_EQ(FindAll<Totem>().size(), 2u);
}

TEST_F(Summons, PatternsComeInWavesAndGridsInRows) {
    const Ref<PatternSummonAttack> fan = Spell<PatternSummonAttack>([](PatternSummonAttack& spell) {
        spell.randomAngle = false;
        spell.angleBetween = 90;
        spell.waitEvery = 2;
        spell.DistanceBetweenChange = 1;
    });
    fan->Cast(nullptr);
    World::Run(0.1);
    // The fan lies at -90, 0 and 90 degrees, and the distance grows by 1 with each thing: 1, 2 and
    // 3 m. After two of them it waits, so the third comes in a wave of its own.
    EXPECT_EQ(Cells(), std::vector<Cell>({{-10, 0}, {0, 20}}));
    World::Run(1);
    EXPECT_EQ(Cells(), std::vector<Cell>({{30, 0}}));

    hero->object->SetEulerAngles({0, 90, 0});
    Spell<SquardSummonAttack>([](SquardSummonAttack& spell) {
        spell.XNumber = 3;
        spell.ChangingXNumber = -1;
    })->Cast(hero);
    World::Run(0.1);
    // The hero turns after the first row has come. The second row must still follow the heading he
    // had at the cast, which was along x.
    hero->object->SetEulerAngles({0, 200, 0});
    World::Run(2);
    // The first row has three things and the next one fewer, 2 m further on. Within a row they are
    // 1 m apart, and both rows have their middle at z 0.5.
    EXPECT_EQ(Cells(), std::vector<Cell>({{0, 15}, {0, 5}, {0, -5}, {20, 10}, {20, 0}}));
}

TEST_F(Summons, AFormationUsesTheLatestMarkersAndEachIsHandedBackOnce) {
    const Ref<FormationSummonSpell> formation = Spell<FormationSummonSpell>([](auto& spell) { spell.moveSelf = spell.clearList = true; });
    const Ref<MarkLocationAction> marking = Action<MarkLocationAction>(hero, [&](MarkLocationAction& action) {
        action.formationSummonSpell = formation;
        action.marker = TestTemplate("marker");
        action.maxCount = 2;
    });
    for (int x = 1; x <= 4; ++x) {
        hero->object->SetPosition({x, 0, 0});
        marking->Cast(nullptr);
    }
    formation->Cast(nullptr);
    std::vector<Cell> taken = Cells();
    // The hero moves to one of the markers himself, so his place is added to those of the things.
    // Sorting makes it unimportant which marker he took.
    taken.emplace_back(std::lround(Place(hero).x * 10), 0);
    std::ranges::sort(taken);
    // Markers were set at x 1 to 4, and the oldest is no longer used.
    EXPECT_EQ(taken, std::vector<Cell>({{20, 0}, {30, 0}, {40, 0}}));

    // The formation has already handed its markers back, so the pool may give one of them to
    // somebody else. Clearing the list once more must not take it away from them.
    const Ref<Object> anothers = PoolingManager::instance->GetGameObject(marking->marker);
    marking->ClearList();
    EXPECT_FALSE(IsPooled(anothers));
}

TEST_F(Summons, AProjectileSummonsWithItsShareOfTheValue) {
    const Ref<Object> carrier = Bullet<Arrow>();
    const Ref<SummonSpellSub> sub = carrier->AddComponent<SummonSpellSub>();
    sub->summonTargetPrefab = Bullet<Arrow>();
    sub->summonPositionType = SummonSpellSub::SummonPosition::Forward;
    sub->errorRadius = 0;
    sub->summonCount = 2;
    sub->actionRadio = 0.3f;
    carrier->GetComponent<Arrow>()->onHit.bound.push_back({sub, "Cast"});
    const Ref<Enemy> first = Foe({0, 0, 2}), behind = Foe({0, 0, 5});
    Shoot(carrier);
    World::Run(1);
    // Two arrows come from the hit, each with 0.3 of the value: 2 x 10 x 0.3 = 6.
    EXPECT_EQ(Lost(behind), 6);
}

TEST_F(Summons, ANewPegTakesThePlaceOfTheOld) {
    const auto spell = Spell<SummonLauraMark>([](SummonLauraMark& written) { written.summonTargetPrefab = Bullet<LauraMark>(); });
    spell->Cast(nullptr);
    const Ref<LauraMark> old = controller->Marks().at(0);
    hero->object->SetPosition({3, 0, 0});
    spell->Cast(nullptr);
    // The old peg has to go because of the new one, while the new one must outlast these 20 s.
    World::Run(20);
    EXPECT_TRUE(IsPooled(old));
    ASSERT_EQ(controller->Marks().size(), 1u);
    EXPECT_NEAR(controller->Marks()[0]->object->Position().x, 3, 0.01);
}

TEST_F(Summons, ARopeHoldsItsFoeAndIsFreeAgainHoweverItEnds) {
    Animate(hero);
    const Ref<RopeArrowAttack> rope = Action<RopeArrowAttack>(hero, [](RopeArrowAttack& attack) {
        attack.bulletPrefab = Bullet<LauraRopeArrow>();
        attack.ropeRenderer = attack.object->AddComponent<Line>();
    });
    hero->currTarget = Foe({0, 0, 4});
    rope->Cast(hero->currTarget);
    World::Run(1);
    // The foe is moved by hand, and a rope that holds it has to be at its new place one frame
    // later.
    hero->currTarget->object->Translate({2, 0, 0});
    World::Frame();
    EXPECT_NEAR(rope->currentRope->object->Position().x, 2, 0.01);
    World::Run(5);
    EXPECT_FALSE(rope->currentRope);

    // With the wall in the way the rope cannot reach the foe. It then ends by its own time,
    // between 9 and 11 s after the cast, and has to free the attack for another rope just as a
    // finished hold does.
    Box({0, 0, 2}, {2, 2, 0.5f}, WALL);
    rope->Cast(hero->currTarget);
    World::Run(9);
    EXPECT_TRUE(rope->currentRope);
    World::Run(2);
    EXPECT_FALSE(rope->currentRope);
}

TEST_F(Summons, AMarkBurstsOnceForEachCast) {
    const Ref<Probe> blow = Watch(hero, Condition::None);
    // Watch has already listed the blow, so the hero now has it twice, and a hit must still be
    // counted once.
    List(blow, Condition::None);
    const Ref<ZedMarkAction> mark = Action<ZedMarkAction>(hero, [](ZedMarkAction& action) {
        action.timer = 1;
        action.damageMultiplier = 2;
    });
    const Ref<Enemy> foe = Sturdy({0, 0, 1});
    const auto hit = [&](float damage, double thenSeconds) {
        // Only the event is raised, with no real blow behind it, so all that the foe loses comes
        // from the burst.
        blow->onDamagedAction.Invoke(foe, damage);
        World::Run(thenSeconds);
    };
    mark->Cast(nullptr);
    hit(100, 0.8);
    hit(70, 0.3);
    hit(5, 0.1);  // after the burst
    // The burst comes 1 s after the cast and takes (100 + 70) x 2 = 340. If the second hit had
    // started the time again, nothing would have been lost yet.
    EXPECT_EQ(Lost(foe), 340);
    mark->Cast(nullptr);
    hit(10, 0.9);
    EXPECT_EQ(Lost(foe), 340);
    World::Run(0.2);
    // Only the hit of 10 is added, as 20; the 5 that came between the two marks is forgotten.
    EXPECT_EQ(Lost(foe), 360);
}

TEST_F(Summons, ThePuppetSwingsAtEveryCastAndNobodyStaysFrozen) {
    const Ref<Animator> animator = Animate(hero);
    const Ref<SkillSystem> bar = GiveBar(hero, 0);
    const Ref<Minion> puppet = Join({4, 0, 0});
    controller->Add(puppet);
    const Ref<Enemy> inside = Foe({0, 0, -3.5f}), outside = Foe({0, 0, 5});
    const Ref<PuppetAOEAttack> swing = Action<PuppetAOEAttack>(hero, [](PuppetAOEAttack& attack) {
        attack.damageRanges = {{nullptr, 2}, {nullptr, 1}};
        attack.repelRate = 1;
    });
    // The second cast shows that the first has put everything back: it must swing, hit and pay
    // just the same.
    for (int casts = 1; casts <= 2; ++casts) {
        const float before = bar->currSP;
        swing->Cast(nullptr);
        // The hero's animation stands still while the puppet swings, and it has to run again once
        // the swing is over.
        EXPECT_EQ(animator->GetFloat("speedMulti"), 0);
        World::Run(0.2);
        // By now the puppet is on the other side of the hero; 0.3 s later it is back at x 4.
        EXPECT_LT(Place(puppet).x, -3);
        World::Run(0.3);
        EXPECT_NEAR(Place(puppet).x, 4, 0.01);
        EXPECT_EQ(Lost(inside), 20 * casts);
        EXPECT_GT(bar->currSP, before);
        EXPECT_EQ(animator->GetFloat("speedMulti"), 1);
        EXPECT_FALSE(puppet->object->Parent() || puppet->isRepelDisable || puppet->actionManager->isLockingRotation);
    }
    EXPECT_EQ(Lost(outside), 0);

    swing->Cast(nullptr);
    // Switching the action off breaks the swing short. The hero must move again at once, and the
    // puppet must still come free of its parent and its locks.
    swing->object->SetActive(false);  // in the middle of it
    EXPECT_EQ(animator->GetFloat("speedMulti"), 1);
    World::Run(0.5);
    EXPECT_FALSE(puppet->object->Parent() || puppet->isRepelDisable || puppet->actionManager->isLockingRotation);
}

TEST_F(Summons, HarderDifficultiesSwapAnAction) {
    for (const auto& [mode, swaps] :
         {std::pair(GameMode::NormalLevel, false), {GameMode::DailyLevel, false}, {GameMode::HellLevel, true}}) {
        PlayerSaveDataManager::instance->currGameMode = mode;
        const Ref<Enemy> foe = Foe({0, 0, 3});
        const Ref<Probe> plain = Watch(foe, Condition::None);
        const Ref<Probe> sharp = Action<Probe>(foe, [](Probe& written) { written.object->AddComponent<NightmareSkill>(); });
        EXPECT_EQ(foe->actionManager->actions[0]->action, swaps ? sharp : plain);
        // Where the action is swapped the plain one is destroyed and its Ref turns false; in the
        // other modes it stays in its place.
        EXPECT_EQ(bool(plain), !swaps);
    }
}

}  // namespace
