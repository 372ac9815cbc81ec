/*
 * Fires projectiles along z from the hero and checks whom they hit, for how much, and when they go
 * back to the pool. A test usually writes a template with Bullet, puts it on a bow, shoots, lets
 * the world run and compares what the units have lost; a plain hit costs 10. With a speed of 10 a
 * bullet covers 1 m in 0.1 s, which is how the places of the foes and the lengths of the runs fit
 * together. Several tests shoot twice, since a projectile from the pool must not carry over
 * anything from its last flight.
 */
#include "Range.h"
#include "engine/drawing/renderers/Line.h"
#include "game/actions/buffs/AddBuff.h"
#include "game/actions/projectiles/Arrow.h"
#include "game/actions/projectiles/LaserBullet.h"
#include "game/actions/projectiles/PenetrateBulletStayWithCounter.h"
#include "game/actions/projectiles/ProjectileRiders.h"
#include "game/actions/summons/SummonSpell.h"
#include "game/combat/enemies/Boss.h"
#include "game/data/abilities/BuffScriptableObject.h"

using namespace game;

namespace {

using Flight = Range;

TEST_F(Flight, AnArrowHitsTheFirstFoeEvenAfterItsOwnerIsGone) {
    const Ref<Minion> friendInTheWay = Join({0, 0, 1.5f});
    // The arrow has to pass a friend and an immune foe before it reaches its first real target.
    // The second foe stands only 0.2 behind that one, so an arrow that hit all it touches would
    // hurt both.
    const Ref<Enemy> immune = Foe({0, 0, 2.5f}), first = Foe({0, 0, 4}), second = Foe({0, 0, 4.2f});
    immune->immuneTimer = 9;
    const Ref<Projectile> arrow = Shoot(Bullet<Arrow>());
    Destroy(hero->object);
    World::Run(1);
    EXPECT_EQ(std::vector({Lost(friendInTheWay), Lost(immune), Lost(first), Lost(second)}), std::vector<float>({0, 0, 10, 0}));
    EXPECT_TRUE(IsPooled(arrow));
}

TEST_F(Flight, WallsStopAllButTheGroundOnlyWhatWasThrownUp) {
    const Ref<Enemy> near = Foe({0, 0, 2}), behindWall = Foe({0, 0, 6});
    Box({0, 0, 4}, {2, 2, 0.5f}, WALL);
    // Both shots go towards the near foe, yet it loses 10, the worth of one hit: the arrow with a
    // vertical speed ends at the ground, and the level bullet flies on over it. That bullet has a
    // range of 9, so only the wall at 4 keeps it from the foe at 6.
    Shoot(Bullet<Arrow>([](Arrow& arrow) { arrow.ySpeed = 0.01f; }));
    Shoot(Bullet<PenetrateBullet>([](PenetrateBullet& bullet) { bullet.bulletRange = 9; }));
    World::Run(1);
    EXPECT_EQ(Lost(near), 10);
    EXPECT_EQ(Lost(behindWall), 0);
}

TEST_F(Flight, FriendlyFireHitsBothSidesButNeverItsCaster) {
    const Ref<Character> ally = Join({0, 0, 1}), foe = Foe({0, 0, 2});
    const Ref<RangeAttack> bow = Bow(hero, Bullet<PenetrateBullet>([](PenetrateBullet& bullet) { bullet.willReturn = true; }));
    bow->friendlyFire = true;
    bow->SetActionBelongs();
    Shoot(bow);
    World::Run(4);
    EXPECT_EQ(Lost(hero), 0);
    EXPECT_GT(Lost(ally), 0);
    // The bullet hits the foe on its way out and again on its way back, 10 each time. It also
    // comes back to its caster, who must lose nothing even though friendly fire is on.
    EXPECT_EQ(Lost(foe), 20);
}

TEST_F(Flight, ALaunchPaysOnceHoweverManyItHits) {
    const Ref<SkillSystem> bar = GiveBar(hero, 0);
    Sturdy({0, 0, 1});
    const Ref<RangeAttack> bow = Bow(hero, Bullet<PenetrateBullet>());
    const Ref<Projectile> bullet = Shoot(bow);
    World::Run(1);
    const float once = bar->currSP;
    ASSERT_GT(once, 0);
    // The second launch meets two foes instead of one, but must add the same SP as the first. It
    // also reuses the same bullet, so whatever remembers that a launch has paid has to be reset
    // with each shot.
    Sturdy({0, 0, 2});
    EXPECT_EQ(Shoot(bow), bullet);
    World::Run(1);
    EXPECT_FLOAT_EQ(bar->currSP, 2 * once);
}

TEST_F(Flight, BouncesLoseTheirShareAndSkipTheImmune) {
    // The immune foe is the nearest to the first one, 1 m away, and must be passed over for the
    // second at 3 m. The fourth is only 2.5 m from the third and so within the bounce range of 4;
    // it is spared because both bounces are used up.
    const Ref<Enemy> first = Foe({0, 0, 3}), immune = Foe({-1, 0, 3}), second = Foe({3, 0, 3}), third = Foe({3, 0, 4.5f}),
                     fourth = Foe({3, 0, 7});
    immune->immuneTimer = 9;
    const Ref<RangeAttack> bow = Bow(hero, Bullet<Arrow>());
    bow->bounceRange = 4;
    const Ref<Projectile> arrow = Shoot(bow);
    arrow->bounceTime = 2;
    // Each bounce takes a third of the full damage away, not a third of what is left: 10, 6.67,
    // 3.33. Multiplying by two thirds each time would give 4.44 for the last.
    arrow->bounceAttackRate = 1 / 3.f;
    World::Run(2);
    EXPECT_NEAR(Lost(first), 10, 0.01);
    EXPECT_NEAR(Lost(second), 6.67, 0.01);
    EXPECT_NEAR(Lost(third), 3.33, 0.01);
    EXPECT_EQ(Lost(fourth), 0);
}

TEST_F(Flight, ShotsExecuteOnlyWhoCanBeExecuted) {
    hero->executeRate = 0.5f;
    const Ref<Character> foe = Foe({0, 0, 1}), boss = Unit<Boss>({0, 0, 2}, ENEMY);
    foe.As<Enemy>()->willDropItemWhenDeath = false;
    // A hit of 10 would leave both at 30. The foe dies of it because of the hero's executeRate,
    // while the boss just takes the hit.
    foe->HP = boss->HP = 40;
    Shoot(Bullet<PenetrateBullet>());
    World::Run(0.3);
    EXPECT_TRUE(foe->isDying);
    EXPECT_EQ(boss->HP, 30);
}

TEST_F(Flight, AShotFromThePoolForgetsWhatItsLastLaunchChanged) {
    const Ref<Object> original = Bullet<AccArrow>([](AccArrow& arrow) {
        arrow.oneHitBullet = true;
        arrow.FollowTarget = true;
        arrow.overrideHideTime = 1;
    });
    const Ref<Enemy> first = Sturdy({0, 0, 2}), second = Sturdy({0, 0, 4});
    // This attack turns the template's oneHitBullet off for its own launch, so the shot goes
    // through the first foe and reaches the second. The plain bow below shoots from the same
    // template and has to get the written values back: one hit, and following its target.
    const Ref<ScarlettSimpleRangeAttack> piercing = Action<ScarlettSimpleRangeAttack>(hero, [&](ScarlettSimpleRangeAttack& bow) {
        bow.bulletPrefab = original;
        bow.isOneHitButtet = bow.RandomAngle = false;
    });
    hero->currTarget = nullptr;
    piercing->Cast(nullptr);
    // The run outlasts the overrideHideTime of 1 s, so the arrow is back in the pool before the
    // next launch asks for one.
    World::Run(1.5);
    const float passed = Lost(second);
    EXPECT_GT(passed, 0);
    hero->currTarget = first;
    const Ref<AccArrow> arrow = Shoot<AccArrow>(Bow(hero, original));
    EXPECT_TRUE(arrow->FollowTarget);
    World::Run(1.5);
    EXPECT_EQ(Lost(second), passed);
}

TEST_F(Flight, ASeekingArrowTurnsToItsTargetAndGrows) {
    hero->currTarget = Sturdy({3, 0, 6});
    Shoot(Bullet<AccArrow>([](AccArrow& arrow) {
        arrow.speed = 1;
        arrow.acc = 0.5f;
        arrow.FollowTarget = arrow.oneHitBullet = true;
    }));
    World::Run(2);
    // An arrow that did not grow would cost 10, which lies outside the leeway.
    EXPECT_NEAR(Lost(hero->currTarget), 14, 1.5);  // some 34 steps of 1 %
}

TEST_F(Flight, APiercingBulletGoesHarmlessAndThenHome) {
    const Ref<Enemy> early = Foe({0, 0, 3}), late = Foe({0, 0, 9});
    const Ref<Projectile> bullet = Shoot(Bullet<PenetrateBullet>([](PenetrateBullet& written) {
        // A range of 15 at speed 10 makes a flight of 1.5 s, and the damage ends after 0.5 s or 5
        // m. So the foe at 3 is hit, the one at 9 is not, and the bullet is still out at 1.44 s
        // but pooled at 1.54 s.
        written.bulletRange = 15;
        written.damageTime = 0.5f;
    }));
    World::Run(1.44);
    EXPECT_EQ(Lost(early), 10);
    EXPECT_EQ(Lost(late), 0);
    EXPECT_FALSE(IsPooled(bullet));
    World::Run(0.1);
    EXPECT_TRUE(IsPooled(bullet));
}

TEST_F(Flight, AReturningBulletComesHomeThroughAPause) {
    const Ref<Enemy> foe = Foe({0, 0, 2});
    const Ref<Projectile> bullet = Shoot(Bullet<PenetrateBullet>([](PenetrateBullet& written) { written.willReturn = true; }));
    World::Run(0.6);
    // The bullet is under way when time stops. The 20 s that follow are far longer than its
    // flight, so a timer that ignored the scale would end it before it could hit the foe a second
    // time.
    Time::scale = 0;
    World::Run(20);
    Time::scale = 1;
    World::Run(1.5);
    EXPECT_EQ(Lost(foe), 20);
    EXPECT_TRUE(IsPooled(bullet));
}

TEST_F(Flight, WhoStaysInABulletIsHitLessEachTime) {
    const Ref<Enemy> foe = Foe({0, 0, 0.4f});
    Shoot(Bullet<PenetrateBullet>([](PenetrateBullet& bullet) {
        bullet.speed = 0;
        bullet.destroyByScript = true;
        bullet.resetHitTime = 1;
    }));
    World::Run(2.5);
    // Hits fall at about 0, 1 and 2 s, and each is worth 0.8 of the one before.
    EXPECT_NEAR(Lost(foe), 10 + 8 + 6.4, 0.01);
}

TEST_F(Flight, ABossFillsTheStacksAndOnlyItsOwnHitIsHarder) {
    Animate(hero);
    const auto script = std::make_shared<BuffScriptableObject>();
    script->buff = MakeBuff({{BuffType::Defense, 0.1f}}, "sheaf");
    script->buff->forceStack = true;
    script->buff->maxStackCount = 5;
    List(Action<AddBuff>(hero, [&](AddBuff& giver) { giver.buffScriptObject = script; }), Condition::None);
    const Ref<Character> before = Foe({0, 0, 1}), boss = Unit<Boss>({0, 0, 2.5f}, ENEMY), after = Foe({0, 0, 3.5f});
    Shoot(Bullet<BossSpecificPenetrateBullet>([](BossSpecificPenetrateBullet& bullet) {
        // This is the place of the AddBuff action in the hero's list, so the action has to be
        // listed before the bullet hits anyone.
        bullet.AddBuffActionNum = 0;
        bullet.BossBulletSingleActionRate = 3;
    }));
    // After 0.12 s the bullet has gone 1.2 m and met only the foe at 1, which gives one stack.
    // After 0.24 s it touches the boss at 2.5, and that one hit fills the stacks to their maximum
    // of 5.
    World::Run(0.12);
    EXPECT_EQ(hero->GetBuffStackCountByBuffName("sheaf"), 1);
    World::Run(0.12);
    EXPECT_EQ(hero->GetBuffStackCountByBuffName("sheaf"), 5);
    World::Run(1);
    EXPECT_EQ(std::vector({Lost(before), Lost(boss), Lost(after)}), std::vector<float>({10, 30, 10}));
}

TEST_F(Flight, ACounterBulletReleasesTheActionOfItsCountAndGoesWithItsOwner) {
    const Ref<Object> original = Bullet<PenetrateBulletStayWithCounter>([](PenetrateBulletStayWithCounter& counter) {
        counter.speed = 0;
        counter.destroyByScript = true;
        for (int i = 0; i < 4; ++i) counter.bullets.push_back(Object::CreateTemplate("light", counter.object));
        // The third entry is empty on purpose, so the list has a count for which there is nothing
        // to cast.
        counter.actionsAccordingToCount = {counter.bullets[0]->AddComponent<Probe>(), counter.bullets[1]->AddComponent<Probe>(), nullptr};
    });
    const Ref<Minion> owner = Join({1, 0, 0});
    const auto light = Action<PenetrateBulletCounterStackAction>(owner, [](auto& action) { action.activateCount = 3; });
    const auto release = Action<PenetrateBulletControlAction>(owner);
    List(light, Condition::None);
    List(release, Condition::None);
    light->Cast(nullptr);  // there is none yet
    Action<SummonSpell>(owner, [&](SummonSpell& spell) { spell.summonTargetPrefab = original; })->Cast(nullptr);
    const Ref<PenetrateBulletStayWithCounter> counter = light->spawnedBullet;
    light->Cast(nullptr);
    light->Cast(nullptr);
    // Two casts of 3 would make 6, but there are only four lights to switch on.
    EXPECT_EQ(counter->activatedBullet, 4);

    hero->currTarget = Foe({9, 0, 9});
    release->Cast(nullptr);
    EXPECT_EQ(counter->actionsAccordingToCount[0].As<Probe>()->casts, 0);
    // With a count of 4 the second entry is cast and the first is not. Its target is the hero's,
    // although the action belongs to a minion.
    EXPECT_EQ(counter->actionsAccordingToCount[1].As<Probe>()->lastTarget, hero->currTarget);
    EXPECT_FALSE(counter->bullets[0]->ActiveSelf());
    World::Run(15);
    // Time alone does not end this bullet, even after its release; it goes back to the pool when
    // its owner is gone.
    EXPECT_FALSE(IsPooled(counter));
    Destroy(owner->object);
    World::Run(0.1);
    EXPECT_TRUE(IsPooled(counter));
}

TEST_F(Flight, ACalledCompanionCastsWhereTheShotEndedAndIsFreeAgain) {
    struct PointProbe : CharactorAction {
        std::vector<glm::vec3> points;
        void Cast(const glm::vec3& position) override { points.push_back(position); }
    };
    const Ref<Minion> called = Join({5, 0, 0});
    called->ID = 89;
    const Ref<SkillSystem> bar = GiveBar(called, 50);
    const Ref<PointProbe> probe = Action<PointProbe>(called);
    // A cast costs 30 of the 50 SP. The first shot leaves 20, so the second one cannot pay and
    // must neither cast nor leave the companion marked as using a skill.
    List(probe, Condition::None)->SPPerCost = 30;
    Sturdy({0, 0, 3});
    const Ref<Object> bullet = Bullet<Arrow>();
    const Ref<ActionCaller> caller = bullet->AddComponent<ActionCaller>();
    caller->findFrom = ActionCaller::AMONG_MINIONS;
    caller->findId = 89;
    bullet->GetComponent<Arrow>()->onHit.bound.push_back({caller, "CastAction"});
    const Ref<RangeAttack> bow = Bow(hero, bullet);
    for (int i = 0; i < 2; ++i) {  // the second time its SP are short
        Shoot(bow);
        World::Run(2);
    }
    ASSERT_EQ(probe->points.size(), 1u);
    // The shot ends at the near side of the foe, a little short of its centre at z 3.
    EXPECT_NEAR(probe->points[0].z, 2.6f, 0.2f);
    EXPECT_EQ(bar->currSP, 20);
    EXPECT_FALSE(bar->isUsingSkill);
}

TEST_F(Flight, BeamsHitTheFirstFoeAtEveryTickAlsoWhenUsedAgain) {
    const auto brief = [](Projectile& beam) {
        beam.speed = 0;
        beam.overrideHideTime = 0.5f;
    };
    const Ref<Object> line = Bullet<LaserBulletB>(brief);
    line->GetComponent<LaserBulletB>()->Laser = line->AddComponent<Line>();
    const Ref<Enemy> first = Sturdy({0, 0, 3}), second = Sturdy({0, 0, 4});
    for (const Ref<Object>& original : {Bullet<LaserBullet>(brief), line}) {
        first->HP = 1000;
        const Ref<RangeAttack> bow = Bow(hero, original);
        // The beam is long enough for both foes, so the second is spared only because the first
        // stands in front of it.
        bow->actionRange = 6;
        const Ref<Beam> beam = Shoot<Beam>(bow);
        World::Run(0.14);
        // The beam would last 0.5 s but is ended at 0.14 s, after two ticks of 10. Used again and
        // left alone it makes five more, so the loss rises from 20 to 70; a beam that was still
        // switched off would leave it at 20.
        beam->DisablePrepare();
        World::Run(1);
        EXPECT_EQ(Lost(first), 20);
        EXPECT_EQ(Shoot<Beam>(bow), beam);
        World::Run(1);
        EXPECT_EQ(Lost(first), 70);
    }
    EXPECT_EQ(Lost(second), 0);
}

}  // namespace
