#include "TestTemplate.h"
#include "Yard.h"
#include "engine/physics/Body.h"
#include "game/actions/melee/MeleeAOEAttack.h"
#include "game/actions/melee/MeleeAttack.h"
#include "game/combat/buffs/AdditionalPassiveSkill.h"

using namespace game;

namespace {

struct Strike : Yard {
    template <class T = MeleeAOEAttack> Ref<T> Sweep(const std::function<void(T&)>& author = {}) {
        return Action<T>(hero, [&](T& sweep) {
            sweep.damageRanges = {Sphere(sweep.object, 4, 1), Sphere(sweep.object, 2, 1.5f)};
            sweep.repelRate = 0.001f;
            if (author) author(sweep);
        });
    }
};

TEST_F(Strike, TheValueFollowsSkillPowerSpeedAndSummoner) {
    const Ref<MeleeAttack> blow = Action<MeleeAttack>(hero, [](MeleeAttack& action) { action.singleActionRate = 10; });
    const auto value = [&](bool asSkill) { return blow->UpdateActionValue(asSkill), blow->actionValue; };
    hero->InitProperty(BuffType::SkillPower, 1.2f);
    EXPECT_FLOAT_EQ(value(false), 100);
    blow->hiddenActionValue += 0.5f;
    EXPECT_FLOAT_EQ(value(true), 180);
    EXPECT_FLOAT_EQ(value(false), 120);  // a skill from now on; the bonus is spent

    hero->SetUpBuff(MakeBuff({{BuffType::MovingSpeedMultiplyAttack, 0.5f}, {BuffType::MovingSpeed, 0.4f}}), nullptr, 0, false, false);
    EXPECT_NEAR(value(false), 144, 0.01);

    hero->isSummoned = true;
    hero->summonedBy = Foe({9, 0, 9}, {{BuffType::Attack, 3}});
    EXPECT_FLOAT_EQ(value(false), 30);
}

TEST_F(Strike, ABlowHurtsPushesAndEarnsSP) {
    const Ref<SkillSystem> bar = GiveBar(hero, 0);
    const Ref<Enemy> foe = Foe({1, 0, 0}, {{BuffType::RepelResist, 1}});
    const Ref<MeleeAttack> blow = Action<MeleeAttack>(hero, [](MeleeAttack& action) { action.repelRate = 1; });
    hero->InitProperty(BuffType::Crit, 0.6f);
    hero->InitProperty(BuffType::CritDamage, 2);
    blow->critalRateMultiplier = 2;
    blow->Cast(foe);
    EXPECT_FLOAT_EQ(Lost(foe), 20);
    EXPECT_NEAR(foe->externalForce.x, 1.01f, 1e-4);
    EXPECT_NEAR(bar->currSP, 34, 0.01);
}

TEST_F(Strike, ASweepHitsEachOnceByItsStrongestVolumeWhileItLasts) {
    const Ref<SkillSystem> bar = GiveBar(hero, 0);
    const Ref<Enemy> close = Foe({0, 0, 1}), far = Foe({0, 0, 3.5f}), late = Foe({9, 0, 0}), tooLate = Foe({-9, 0, 0});
    const Ref<Minion> ally = Join({1, 0, 0});
    close->object->AddComponent<BoxCollider>();
    const Ref<MeleeAOEAttack> sweep = Sweep<MeleeAOEAttack>([](MeleeAOEAttack& action) { action.NoFreezeTime = true; });
    sweep->Cast(nullptr);
    const float SP = bar->currSP;
    World::Run(0.04);
    late->object->SetPosition({3, 0, 0});
    World::Run(0.08);
    tooLate->object->SetPosition({-3, 0, 0});
    World::Run(0.1);
    EXPECT_EQ(std::tuple(Lost(close), Lost(far), Lost(late), Lost(tooLate), Lost(ally)), std::tuple(15, 10, 10, 0, 0));
    EXPECT_GT(SP, 0);
    EXPECT_EQ(bar->currSP, SP);
}

TEST_F(Strike, FriendlyFireHitsBothSidesButNotItsOwnUnit) {
    const Ref<Enemy> foe = Foe({0, 0, 3});
    const Ref<Minion> ally = Join({3, 0, 0});
    Sweep<MeleeAOEAttack>([](MeleeAOEAttack& action) { action.friendlyFire = true; })->Cast(nullptr);
    EXPECT_EQ(std::tuple(Lost(foe), Lost(ally), Lost(hero)), std::tuple(10, 10, 0));
}

TEST_F(Strike, AHerosHitFreezesItForAMomentWhichLengthensTheSweep) {
    GiveBar(hero, 0);
    const Ref<Animator> animator = Animate(hero);
    const Ref<Enemy> late = Foe({9, 0, 0});
    Foe({0, 0, 1});
    const Ref<MeleeAOEAttack> sweep = Sweep();
    sweep->Cast(nullptr);
    World::Run(0.12);
    EXPECT_EQ(animator->GetFloat("speedMulti"), 0);
    World::Run(0.08);
    late->object->SetPosition({3, 0, 0});
    World::Run(0.02);
    EXPECT_EQ(Lost(late), 10);
    EXPECT_EQ(animator->GetFloat("speedMulti"), 1);

    sweep->Cast(nullptr);
    sweep->object->SetActive(false);  // in the middle of the next freeze
    EXPECT_EQ(animator->GetFloat("speedMulti"), 1);
}

TEST_F(Strike, KindAndCountChangeTheDamage) {
    const Ref<Enemy> foe = Foe({0, 0, 3}, {{BuffType::MeleeAttackReceiveRate, 0.5f}, {BuffType::RangeAttackReceiveRate, 0.1f}});
    Sweep()->Cast(nullptr);
    EXPECT_EQ(Lost(foe), 5);
    Sweep<MeleeAOEAttack>([](MeleeAOEAttack& action) { action.damageType = DamageType::RangeAttack; })->Cast(nullptr);
    EXPECT_EQ(Lost(foe), 15);

    Animate(hero)->SetFloat("Count", 15);
    Sweep<MeleeAOEAttackWithCount>([](MeleeAOEAttackWithCount& action) {
        action.baseDamage = 1;
        action.countRatio = 0.2f;
    })->Cast(nullptr);
    EXPECT_EQ(Lost(foe), 30);
    EXPECT_EQ(hero->charAnim->GetFloat("Count"), 0);
}

TEST_F(Strike, LightningFiresOnceInACastAndOtherPassivesAtEveryHit) {
    const std::array foes{Foe({0, 0, 3}), Foe({3, 0, 0}), Foe({-3, 0, 0})};
    const auto passive = [](AdditionalPassiveSkill::Type type) {
        const auto made = std::make_shared<AdditionalPassiveSkill>();
        made->type = type;
        made->passivePercentage = made->effectTime = made->effectValue = made->secondEffectValue = 1;
        return made;
    };
    const Ref<MeleeAOEAttack> sweep = Sweep();
    List(sweep, Condition::None);
    sweep->extraPassiveSkill = {passive(AdditionalPassiveSkill::Type::Lightning), passive(AdditionalPassiveSkill::Type::Stun)};
    sweep->Cast(nullptr);
    EXPECT_GT(Lost(foes[0]), 17);
    EXPECT_EQ(std::pair(Lost(foes[1]), Lost(foes[2])), std::pair(10.f, 10.f));
    for (const Ref<Enemy>& foe : foes) EXPECT_EQ(foe->stunTimer, 1);
}

TEST_F(Strike, ATriggerVolumeHurtsWhoEntersItWhileTheSweepLasts) {
    const Ref<Enemy> foe = Foe({0, 0, 9});
    foe->object->AddComponent<Body>()->kinematic = true;
    const Ref<MeleeAOEAttack> sweep = Action<MeleeAOEAttack>(hero, [](MeleeAOEAttack& action) {
        action.damageTime = 0.3f;
        action.damageRanges = {Sphere(action.object, 2)};
        const Ref<Collider> volume = action.damageRanges[0].damageCollider;
        volume->SetEnabled(true);
        volume->SetTrigger(true);
        volume->object->AddComponent<MeleeAOEColliderOnTrigger>();
    });
    const Ref<Object> volume = sweep->damageRanges[0].damageCollider->object;
    EXPECT_FALSE(volume->Active());
    sweep->Cast(nullptr);
    World::Run(0.1);
    foe->object->SetPosition({0, 0, 1});
    World::Run(0.3);
    EXPECT_EQ(Lost(foe), 10);
    EXPECT_FALSE(volume->Active());
}

TEST_F(Strike, ASplashGrowsWithTheLevel) {
    const Ref<Enemy> foe = Foe({0, 0, 1});
    foe->level = 40;
    const Ref<Object> coin = TestTemplate("coin");
    coin->AddComponent<Body>();
    Action<MeleeSplashAttack>(foe, [&](MeleeSplashAttack& action) { action.splashPrefab = coin; })->Cast(hero);
    const std::vector<Ref<Body>> thrown = FindAll<Body>();
    EXPECT_EQ(thrown.size(), 3u);
    for (const Ref<Body>& body : thrown) EXPECT_GE(body->velocity.y, 6);
}

}  // namespace
