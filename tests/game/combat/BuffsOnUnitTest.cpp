/*
 * Puts buffs on real units and checks the resulting stats, from the way layers are combined to
 * refreshing, stacking, blocked names, effects over time and passives. Most tests follow one path:
 * SetUpBuff changes the layers, Final reads the combined value, and RemoveBuff or the passing of
 * time must bring the earlier value back. Live lets time pass for a unit, so the checks sit just
 * before and just after the moment at which something should happen. A time of 0 means that the
 * buff stays until it is removed.
 */
#include <gtest/gtest.h>

#include "Units.h"
#include "engine/physics/Collider.h"
#include "game/Managers.h"
#include "game/actions/explosives/Totem.h"
#include "game/combat/buffs/AdditionalPassiveSkill.h"

using namespace game;

namespace {

TEST(Character, PutsItsStatLayersTogether) {
    const Ref<Character> unit = MakeUnit({{BuffType::RepelResist, 1}});
    unit->SetUpBuff(MakeBuff({{BuffType::Attack, 0.2f}, {BuffType::RepelResist, 4}, {BuffType::MeleeAttackReceiveRate, 0.3f}}), nullptr, 0,
                    false, false);
    const auto independent = MakeBuff({{BuffType::Attack, 0.05f}, {BuffType::MeleeAttackReceiveRate, 0.5f}});
    independent->buffMultiplier = BuffMultiplier::Independent;
    unit->SetUpBuff(independent, nullptr, 0, false, false);
    // Bonuses of both layers are summed before they scale the base: 10 * (1 + 0.2 + 0.05).
    EXPECT_FLOAT_EQ(unit->Final(BuffType::Attack), 12.5f);
    // Resistance divides instead: 1 / (1 + 4).
    EXPECT_FLOAT_EQ(unit->Final(BuffType::RepelResist), 0.2f);
    // Receive rates multiply what each buff lets through: (1 - 0.3) * (1 - 0.5).
    EXPECT_FLOAT_EQ(unit->Final(BuffType::MeleeAttackReceiveRate), 0.35f);

    const auto multiplier = MakeBuff({{BuffType::Attack, 1}});
    multiplier->buffMultiplier = BuffMultiplier::Attack;
    unit->SetUpBuff(multiplier, nullptr, 0, false, false);
    // The multiplier takes the primary attack bonus of 0.2 and adds a fifth of it, 0.04, to the
    // sum. The independent 0.05 does not feed it.
    EXPECT_FLOAT_EQ(unit->Final(BuffType::Attack), 10 * (1 + 0.2f + 0.05f + 0.2f * 0.2f));
    unit->RemoveBuff(multiplier, false);
    EXPECT_FLOAT_EQ(unit->Final(BuffType::Attack), 12.5f);
}

TEST(Character, CrawlsUnderManySlowsInsteadOfWalkingBackwards) {
    const Ref<Character> unit = MakeUnit({{BuffType::MovingSpeed, 2}});
    for (const char* name : {"snow", "balloon", "mud"})
        unit->SetUpBuff(MakeBuff({{BuffType::MovingSpeed, -0.4f}}, name), nullptr, 0, false, false);
    // The three slows add up to -1.2, which would give 2 * (1 - 1.2) = -0.4. The speed stops at a
    // tenth of its base instead.
    EXPECT_FLOAT_EQ(unit->Final(BuffType::MovingSpeed), 0.2f);
}

TEST(Character, KeepsItsShareOfHP) {
    const Ref<Character> unit = MakeUnit();
    unit->HP = 50;
    const auto buff = MakeBuff({{BuffType::MaxHP, 1}});
    unit->SetUpBuff(buff, nullptr, 0, false, false);
    // The unit keeps its share, not its number: 50 of 100 becomes 100 of 200, and taking the buff
    // off leads back to 50 of 100.
    EXPECT_FLOAT_EQ(unit->HP, 100);
    unit->RemoveBuff(buff, false);
    EXPECT_FLOAT_EQ(unit->HP, 50);
}

TEST(Character, TimedBuffsAreRefreshedStackAndEnd) {
    const Ref<Character> unit = MakeUnit();
    const auto plain = MakeBuff({{BuffType::Attack, 1}}, "plain");
    unit->SetUpBuff(plain, nullptr, 1, false, false);
    Live(unit, 0.6);
    // The second call starts the time again without adding a stack. The buff now ends at 1.6
    // seconds instead of 1, so it is still there at 1.2 and gone at 1.7.
    unit->SetUpBuff(plain, nullptr, 1, false, false);
    EXPECT_FLOAT_EQ(unit->Final(BuffType::Attack), 20);
    Live(unit, 0.6);
    EXPECT_TRUE(unit->CheckContainBuff(plain));
    Live(unit, 0.5);
    EXPECT_FLOAT_EQ(unit->Final(BuffType::Attack), 10);

    const auto stacking = MakeBuff({{BuffType::Attack, 1}, {BuffType::SPRate, 0.2f}}, "stacking");
    stacking->forceStack = true;
    stacking->maxStackCount = 3;
    // Five calls leave only three stacks, so attack is 10 * (1 + 3).
    for (int i = 0; i < 5; ++i) unit->SetUpBuff(stacking, nullptr, 1, true, false);
    EXPECT_FLOAT_EQ(unit->Final(BuffType::Attack), 40);
    EXPECT_EQ(unit->GetBuffStackCountByBuffName("stacking"), 3);
    Live(unit, 1.1);
    EXPECT_FLOAT_EQ(unit->Final(BuffType::Attack), 10);
    EXPECT_EQ(unit->selfPrimaryBuff.GetTypeValue(BuffType::SPRate), 1);
}

TEST(Character, StacksFillABuffsLimit) {
    const Ref<Character> unit = MakeUnit();
    const auto buff = MakeBuff({{BuffType::Attack, 1}, {BuffType::Defense, 10}});
    buff->forceStack = true;
    buff->stackRemoveOnceCount = 1;
    buff->maxBuffAmount = 2.5f;
    // The limit counts in units of the buff: the third stack adds only half, and the fourth adds
    // nothing. Defence stops at 10 * 2.5 = 25, so the limit is not an amount shared by all types.
    // Three removals are enough for the way back, the first of them taking off just the half.
    for (const float attack : {20, 30, 35, 35}) {
        unit->SetUpBuff(buff, nullptr, 0, false, false);
        EXPECT_FLOAT_EQ(unit->Final(BuffType::Attack), attack);
    }
    EXPECT_FLOAT_EQ(unit->Final(BuffType::Defense), 25);
    for (const float attack : {30, 20, 10}) {
        unit->RemoveBuff(buff, false);
        EXPECT_FLOAT_EQ(unit->Final(BuffType::Attack), attack);
    }
}

TEST(Character, NamesAreBlockedWhileABuffIsHeld) {
    const Ref<Character> unit = MakeUnit();
    const auto poison = MakeBuff({{BuffType::Attack, -0.5f}}, "poison");
    const auto cure = MakeBuff({{BuffType::Defense, 1}}, "cure");
    // The cure does two things with the name: it takes off a poison already there, and it keeps a
    // new one away for as long as the cure is held.
    cure->removeBuffNames = {"poison"};
    unit->SetUpBuff(poison, nullptr, 0, false, false);
    unit->SetUpBuff(cure, nullptr, 0, false, false);
    unit->SetUpBuff(poison, nullptr, 0, false, false);
    EXPECT_FLOAT_EQ(unit->Final(BuffType::Attack), 10);
    unit->RemoveBuff(cure, false);
    unit->SetUpBuff(poison, nullptr, 0, false, false);
    EXPECT_FLOAT_EQ(unit->Final(BuffType::Attack), 5);
    unit->RemoveBuff(cure, false);  // never held now: nothing happens
    EXPECT_EQ(unit->Final(BuffType::Defense), 0);
}

// A unit takes the buff of a totem around it again when another buff had kept it off, but not when the totem takes it away.
TEST(Character, TotemsGiveTheirBuffAgainWhenItsNameIsFree) {
    const Ref<Character> unit = MakeUnit();
    const Ref<Totem> totem = Object::Create("totem")->AddComponent<Totem>();
    totem->object->layer = Layers::Named("Totem");
    totem->object->AddComponent<SphereCollider>();
    totem->buff = MakeBuff({{BuffType::Attack, 1}}, "blessing");
    totem->buff->neverStack = true;
    // Set by hand in place of a collision, so that the totem counts the unit as one it is giving
    // its buff to.
    totem->buffedCharParts[unit] = 1;  // it stands inside
    const auto curse = MakeBuff({{BuffType::Defense, -0.1f}}, "curse");
    curse->removeBuffNames = {"blessing"};

    unit->SetUpBuff(curse, nullptr, 0, false, false);
    EXPECT_FALSE(unit->CheckContainBuff(totem->buff));
    unit->RemoveBuff(curse, false);
    EXPECT_TRUE(unit->CheckContainBuff(totem->buff));
    // Held separately because the totem is destroyed further down, while the buff is still asked
    // about after that.
    const std::shared_ptr<Buff> blessing = totem->buff;
    unit->RemoveBuff(blessing, false);
    EXPECT_FALSE(unit->CheckContainBuff(blessing));

    unit->SetUpBuff(curse, nullptr, 0, false, false);
    // The totem has to be gone before the curse is lifted: freeing the name must not bring back
    // the buff of a totem that no longer exists.
    DestroyAtOnce(totem->object);
    unit->RemoveBuff(curse, false);
    EXPECT_FALSE(unit->CheckContainBuff(blessing));
}

TEST(Character, BuffsHealHurtAndProtectOverTime) {
    Managers managers;
    const Ref<Character> unit = MakeUnit();
    unit->HP = 50;
    const auto heal = MakeBuff({{BuffType::PeriodHeal, 0.05f}}, "heal");
    heal->healHPPeriod = 1;
    // Two whole periods fit into 2.5 seconds, each healing 5 of 100 HP, so 50 becomes 60 and the
    // rest of the 4 seconds adds nothing.
    unit->SetUpBuff(heal, nullptr, 2.5f, false, false);
    Live(unit, 4);
    EXPECT_FLOAT_EQ(unit->HP, 60);

    for (int ring = 0; ring < 2; ++ring) unit->SetUpBuff(heal, nullptr, 0, false, false);
    Live(unit, 1.5);
    EXPECT_FLOAT_EQ(unit->HP, 70) << "two rings of a kind heal twice as much";
    for (int ring = 0; ring < 2; ++ring) unit->RemoveBuff(heal, false);
    unit->HP = 60;

    const auto poison = MakeBuff({{BuffType::PeriodHeal, -0.1f}}, "poison");
    poison->healHPPeriod = 1;
    poison->forceStack = true;
    // Only one period fits into 1.5 seconds. HP falls from 60 to 50, so three stacks cost a tenth
    // of the maximum once and not three times.
    for (int i = 0; i < 3; ++i) unit->SetUpBuff(poison, nullptr, 1.5f, true, false);
    Live(unit, 4);
    EXPECT_FLOAT_EQ(unit->HP, 50) << "a stacked poison ends with its time";

    const auto immunity = MakeBuff({{BuffType::Immune, 2}}, "immunity");
    // The protection starts after 5 seconds and holds for 2: the unit can be hit at 4.9, not at
    // 5.1, and again at 7.1.
    immunity->immuneCoolDown = 5;
    unit->SetUpBuff(immunity, nullptr, 0, false, false);
    Live(unit, 4.9);
    EXPECT_TRUE(unit->readyToHit());
    Live(unit, 0.2);
    EXPECT_FALSE(unit->readyToHit());
    Live(unit, 2);
    EXPECT_TRUE(unit->readyToHit());
}

TEST(Character, PassivesFollowItsHP) {
    Managers managers;
    const Ref<Character> unit = MakeUnit();
    const auto rage = MakeBuff({{BuffType::PassiveSkill, 1}}, "rage");
    rage->passiveSkill = std::make_shared<AdditionalPassiveSkill>();
    rage->passiveSkill->type = AdditionalPassiveSkill::Type::Adrenaline;
    rage->passiveSkill->effectValue = 0.3f;
    rage->passiveSkill->appliedDebuff = MakeBuff({{BuffType::Attack, 1}, {BuffType::MaxHP, 0.5f}}, "strength");
    unit->SetUpBuff(rage, nullptr, 0, false, false);
    // This leaves 25 of 100 HP, below the line of 0.3. The passive raises the maximum to 150, and
    // as the share is kept, the unit stands at 37.5 and still below the line, so the passive does
    // not switch itself off. Healing 50 gives 87.5 of 150, which is above it.
    unit->ITakeDamage(Side::Enemy, 75, DamageKind::Pure, 0, true, false);
    EXPECT_FLOAT_EQ(unit->Final(BuffType::Attack), 20);
    unit->Heal(50, false, false, false, false);
    EXPECT_FLOAT_EQ(unit->Final(BuffType::Attack), 10);
}

TEST(Character, KeepsTheMultiplierBonusThatItCopied) {
    const Ref<Character> summoner = MakeUnit(), summoned = MakeUnit();
    const auto multiplier = MakeBuff({{BuffType::Attack, 1}}, "multiplier");
    multiplier->buffMultiplier = BuffMultiplier::Attack;
    for (const auto& buff : {MakeBuff({{BuffType::Attack, 0.5f}}), multiplier}) summoner->SetUpBuff(buff, nullptr, 0, false, false);
    summoned->CopyStatFrom(summoner, BuffType::Attack, 1);
    // Adding a buff makes the unit calculate its stats again. The copied 16 is 10 * (1 + 0.5 +
    // 0.1), where 0.1 is the multiplier's fifth of the attack bonus; without it the result would
    // fall to 15.
    summoned->AddBuffProperties(MakeBuff({{BuffType::Armour, 1}}), nullptr, /*skipBasicRecalculate=*/false, /*isPuppet=*/true);
    EXPECT_FLOAT_EQ(summoned->Final(BuffType::Attack), 16);
}

}  // namespace
