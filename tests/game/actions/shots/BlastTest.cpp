#include "Range.h"
#include "game/actions/explosives/Meteor.h"
#include "game/actions/explosives/RemoteBomb.h"
#include "game/actions/explosives/RemoteBombController.h"
#include "game/actions/explosives/Totem.h"
#include "game/actions/summons/SummonController.h"
#include "game/actions/summons/SummonSpell.h"
#include "game/combat/buffs/AdditionalPassiveSkill.h"
#include "game/combat/enemies/Boss.h"
#include "game/shell/scenes/GameManager.h"

using namespace game;

namespace {

struct Blasts : Range {
    static Ref<SummonSpell> Placer(const Ref<Character>& unit, const Ref<Object>& original) {
        return Action<SummonSpell>(unit, [&](SummonSpell& spell) {
            spell.summonTargetPrefab = original;
            spell.summonPositionType = SummonSpell::SummonPosition::NearbySelf;
            spell.errorRadius = 0;
        });
    }

    // Of 2 m, for 3 s; its buff doubles the attack.
    template <class T = Totem> static Ref<Object> Zone(const std::function<void(T&)>& author = {}) {
        return Bullet<T>(
            [&](T& totem) {
                totem.remainTime = 3;
                totem.buff = MakeBuff({{BuffType::Attack, 1}});
                if (author) author(totem);
            },
            2);
    }

    Ref<SummonControllerWithRemoteBomb> lists = manager->object->AddComponent<SummonControllerWithRemoteBomb>();

    // Its arrows deal 10, and so do its bombs for each stack.
    Ref<RangeAttack> CrackerBow() {
        return Bow(hero, Bullet<RemoteBombArrow>([](RemoteBombArrow& arrow) {
                       arrow.oneHitBullet = true;
                       arrow.MaxBombAmount = 2;
                       arrow.BombPrefab = {Bullet<RemoteBomb>([](RemoteBomb& bomb) { bomb.speed = 0; })};
                   }));
    }
    static void Stick(const Ref<RangeAttack>& bow, const Ref<Character>& unit, int crackers) {
        for (int i = 0; i < crackers; ++i) {
            Shoot(bow);
            World::Run(0.4);
            unit->HP = unit->Final(BuffType::MaxHP);
        }
    }
};

struct CountingPassive : AdditionalPassiveSkill {
    int triggers = 0;
    void Trigger(const Ref<Character>&, const Ref<Character>&, const Ref<CharactorAction>&) override { ++triggers; }
};

TEST_F(Blasts, AShellExplodesOnceAndTicksMoreWeaklyAfter) {
    const Ref<Enemy> struck = Foe({-0.1f, 0, 3}), alsoTouched = Foe({0.1f, 0, 3}), near = Foe({1.5f, 0, 3}), far = Foe({4, 0, 3});
    const Ref<RangeAttack> bow = Bow(hero, Bullet<ExplodeArrow>([](ExplodeArrow& shell) {
                                         shell.DamageCount = 3;
                                         shell.LongDamageScale = 0.5f;
                                         shell.ApplyPassiveOnlyOnFirstHit = true;
                                     }));
    const auto passive = std::make_shared<CountingPassive>();
    passive->passivePercentage = 1;
    bow->passiveSkill = passive;
    const Ref<Projectile> shell = Shoot(bow);
    World::Run(0.5);
    EXPECT_EQ(Lost(near), 10);
    World::Run(2);
    EXPECT_EQ(std::vector({Lost(struck), Lost(alsoTouched), Lost(near), Lost(far)}), std::vector<float>({20, 20, 20, 0}));
    EXPECT_EQ(passive->triggers, 3);
    EXPECT_TRUE(IsPooled(shell));
}

TEST_F(Blasts, ALobbedShellExplodesOnWaterWhichHasNoGround) {
    DestroyAtOnce(map->Child(0));
    const Ref<Enemy> near = Foe({0, 0, 6}), far = Foe({0, 0, 2});
    const Ref<Object> lobbed = Bullet<ExplodeArrow>([](ExplodeArrow& shell) {
        shell.speed = shell.ySpeed = 5;
        shell.exploseOnGround = true;
    });
    lobbed->GetComponent<Body>()->useGravity = true;
    Shoot(lobbed);
    World::Run(1.2);
    EXPECT_EQ(std::pair(Lost(near), Lost(far)), std::pair(10.f, 0.f));
}

TEST_F(Blasts, AMeteorWaitsAndSplitsItsDamage) {
    const Ref<Enemy> foe = Foe({2, 0, 0});
    Placer(hero, Bullet<Meteor>([](Meteor& meteor) { meteor.DamageDividedByCount = true; }))->Cast(nullptr);
    World::Run(2.9);
    EXPECT_EQ(Lost(foe), 0);
    World::Run(0.14);
    EXPECT_EQ(Lost(foe), 2);
    World::Run(1);
    EXPECT_EQ(Lost(foe), 10);
}

TEST_F(Blasts, CrackersStackToTheirLimitButOnBossesWithoutOne) {
    const Ref<RangeAttack> bow = CrackerBow();
    for (const auto& [isBoss, blast] : {std::pair(false, 20.f), {true, 40.f}}) {
        const Ref<Enemy> foe = isBoss ? Ref<Enemy>(Unit<Boss>({0, 0, 3}, ENEMY)) : Foe({0, 0, 3});
        Stick(bow, foe, 4);
        lists->ForceRemoteBombExplode();
        for (const Ref<RemoteBomb>& bomb : std::vector(lists->bombs)) bomb->ForceExplosion();  // it is going off already
        World::Run(1);
        EXPECT_EQ(Lost(foe), blast);
        EXPECT_FALSE(foe->GetComponent<RemoteBombController>());
        Destroy(foe->object);
    }
}

TEST_F(Blasts, ABombThatWasNeverSetOffForgetsItsStacksAndItsOwner) {
    const Ref<RangeAttack> bow = CrackerBow();
    const Ref<Enemy> foe = Foe({0, 0, 3});
    Stick(bow, foe, 2);
    foe->GetComponent<RemoteBombController>()->SpawnBomb(/*forceExplode=*/false);
    const Ref<RemoteBomb> bomb = lists->bombs.at(0);
    World::Run(11);
    EXPECT_TRUE(IsPooled(bomb));
    EXPECT_TRUE(lists->bombs.empty());

    Stick(bow, foe, 1);
    foe->GetComponent<RemoteBombController>()->SpawnBomb(/*forceExplode=*/false);
    bomb->ForceExplosion();
    World::Run(1);
    EXPECT_EQ(Lost(foe), 10);
}

TEST_F(Blasts, AtTheOwnersDeathNoCrackerIsLeft) {
    const Ref<RangeAttack> bow = CrackerBow();
    const Ref<Enemy> foe = Foe({0, 0, 3});
    Stick(bow, foe, 1);
    foe->GetComponent<RemoteBombController>()->SpawnBomb(/*forceExplode=*/false);
    const Ref<RemoteBomb> bomb = lists->bombs.at(0);
    Stick(bow, foe, 1);
    Shoot(bow);
    lists->onDeathRemoveAll();
    World::Run(1);
    EXPECT_TRUE(IsPooled(bomb));
    EXPECT_FALSE(foe->GetComponent<RemoteBombController>());
}

TEST_F(Blasts, ATotemsBuffLastsUntilAUnitIsWhollyOutside) {
    const Ref<Minion> ally = Join({1, 0, 0});
    const Ref<Object> tail = Object::Create("tail", ally->object);
    tail->layer = PARTY;
    tail->SetLocalPosition({-1, 0, 0});
    tail->AddComponent<SphereCollider>();
    const Ref<Enemy> foe = Foe({0, 0, 1});
    Placer(hero, Zone<Totem>([](Totem& totem) {
               totem.excludeSelf = true;
               totem.buffRemainTimeAfterExit = 1;
           }))
        ->Cast(nullptr);
    World::Run(0.1);
    EXPECT_EQ(hero->Final(BuffType::Attack) + foe->Final(BuffType::Attack), 20);
    for (const auto& [x, seconds, attack] : {std::tuple(1.f, 0.1, 20.f), {3.f, 1.2, 20.f}, {6.f, 0.8, 20.f}, {6.f, 0.4, 10.f}}) {
        ally->object->SetPosition({x, 0, 0});
        Live(ally, seconds);
        EXPECT_EQ(ally->Final(BuffType::Attack), attack) << x << " after " << seconds;
    }
}

TEST_F(Blasts, WhereTwoZonesOverlapTheSecondTakesOver) {
    const Ref<Object> original = Zone<Totem>([](Totem& totem) {
        totem.object->layer = Layers::Named("Totem");
        totem.buff->buffName = "Song";
        totem.buff->neverStack = true;
    });
    const Ref<SummonSpell> song = Placer(hero, original);
    song->Cast(nullptr);
    World::Run(1.5);
    song->Cast(nullptr);
    for (const auto& [seconds, attack] : {std::pair(1.4, 20.f), {0.3, 20.f}, {1.2, 20.f}, {0.3, 10.f}}) {
        World::Run(seconds);
        EXPECT_EQ(hero->Final(BuffType::Attack), attack);
    }
}

TEST_F(Blasts, ATotemOutlivesItsOwnerAndKeepsNothingOfItForTheNext) {
    const Ref<Minion> owner = Join({1, 0, 0});
    const Ref<Object> original = Zone<Totem>([](Totem& totem) { totem.activeForever = true; });
    const Ref<SummonSpell> strong = Placer(owner, original);
    strong->overrideTotemBuff = MakeBuff({{BuffType::Attack, 4}});
    strong->Cast(nullptr);
    World::Run(1);
    owner->Destroy();
    World::Run(1.9);
    EXPECT_EQ(hero->Final(BuffType::Attack), 50);
    World::Run(0.2);
    EXPECT_EQ(hero->Final(BuffType::Attack), 10);
    Placer(hero, original)->Cast(nullptr);
    World::Run(9);
    EXPECT_EQ(hero->Final(BuffType::Attack), 20);
}

TEST_F(Blasts, ACarriedTotemIsOnlySwitchedOff) {
    const Ref<Totem> totem = Instantiate(Zone(), hero->object)->GetComponent<Totem>();
    totem->object->SetActive(false);
    const Ref<ActivateTotem> activation = Action<ActivateTotem>(hero, [&](ActivateTotem& action) { action.totem = totem; });
    for (int i = 0; i < 2; ++i) {
        activation->Cast(nullptr);
        World::Run(2.9);
        EXPECT_EQ(hero->Final(BuffType::Attack), 20);
        World::Run(0.2);
        EXPECT_EQ(hero->Final(BuffType::Attack), 10);
    }
}

TEST_F(Blasts, ATauntHoldsAsLongAsTheEquipmentSaysOrUntilTheMapChanges) {
    for (int button = 0; button < 2; ++button)
        Watch(hero, Condition::None, 0, /*range=*/1)->object->name = "EquipmentAddSkill_TauntTotemExtend";
    manager->InitActionSituations();
    const Ref<SummonSpell> spell =
        Placer(hero, Zone<TotemTaunt>([](TotemTaunt& taunt) { taunt.m_character = taunt.object->AddComponent<Character>(); }));
    const Ref<Enemy> foe = Foe({0, 0, 1});
    spell->Cast(nullptr);
    World::Run(3.5);
    const Ref<Character> standIn = std::exchange(foe->currTarget, hero);
    World::Run(1.1);
    EXPECT_EQ(foe->currTarget, standIn);
    World::Run(0.5);
    EXPECT_FALSE(foe->currTarget);
    EXPECT_TRUE(IsPooled(standIn));

    spell->Cast(nullptr);
    World::Run(0.1);
    EXPECT_FALSE(foe->currTarget->isDying);
    GameManager::instance->currGameState = GameManager::GameState::GameLoad;
    World::Frame();
    EXPECT_TRUE(IsPooled(standIn));
}

}  // namespace
