/*
 * Tests the data side of buffs without any unit: reading amounts from JSON, sharing or copying
 * them, converting the older field layout, counting dropped stacks and deep copies.
 * PropertyContainer holds one amount per type, and Buff builds on it with its name, passive and
 * rules for stacks.
 */
#include <climits>

#include <gtest/gtest.h>

#include "game/combat/buffs/AdditionalPassiveSkill.h"
#include "game/combat/buffs/Buff.h"

using namespace game;

namespace {

TEST(PropertyContainer, ReadsWhatItHolds) {
    PropertyContainer sheet;
    FromJson(R"({"properties": [{"buffType": 4, "amount": 100}, {"buffType": 1, "amount": 20}], "stats": {"Defense": 0.5}})", sheet);
    EXPECT_FLOAT_EQ(sheet.GetTypeValue(BuffType::Attack), 20);
    EXPECT_FLOAT_EQ(sheet.GetTypeValue(BuffType::Defense), 0.5f);
    EXPECT_FLOAT_EQ(sheet.GetTypeValue(BuffType::Armour), 0);

    PropertyContainer same;
    // CopyPropertyContainer shares the entries that exist: adding 5 through the copy turns the 20
    // of the source into 25. A type set later goes into the copy alone. The copy constructor, in
    // contrast, gives own its own amounts.
    same.CopyPropertyContainer(sheet);
    PropertyContainer own = sheet;
    same.AddTypeValue(BuffType::Attack, 5);
    same.SetTypeValue(BuffType::Armour, 3);
    EXPECT_FLOAT_EQ(sheet.GetTypeValue(BuffType::Attack), 25);
    EXPECT_FALSE(sheet.IsContainBuffType(BuffType::Armour));
    EXPECT_FLOAT_EQ(own.GetTypeValue(BuffType::Attack), 20);

    // A type listed twice is refused instead of being summed or overwritten.
    EXPECT_THROW(PropertyContainer({{BuffType::Attack, 1}, {BuffType::Attack, 2}}), std::runtime_error);
}

TEST(Buff, ConvertsItsOlderLayoutOnTheFirstRead) {
    Buff buff;
    FromJson(R"({"attackBuff": 0.2, "hpBuff": 0.1, "isChangeRepelType": true, "healHPPercentageBuff": 0.1, "isHealByHPPercentage": false,
                 "passiveSkill": {"type": 2, "effectValue": 0.5, "appliedDebuff": {"defenseBuff": 0.75}}})",
             buff);
    EXPECT_FLOAT_EQ(buff.GetTypeValue(BuffType::MaxHP), 0.1f);
    EXPECT_EQ(buff.properties.front()->buffType, BuffType::Attack);
    EXPECT_TRUE(buff.IsContainBuffType(BuffType::RepelType));
    EXPECT_FLOAT_EQ(buff.GetTypeValue(BuffType::PassiveSkill), 0.75f);
    // The healing becomes an amount for the HP handed in, here 0.1 of 50.
    buff.ReInitWhenApply(50);
    EXPECT_FLOAT_EQ(buff.healHPActualValue, 5);
}

TEST(Buff, DropsMoreStacksEachTime) {
    using Drop = Buff::StackDropType;
    Buff buff;
    buff.stackRemoveOnceCount = 2;
    // The argument counts the drops before this one. With a base of 2 and two earlier drops, the
    // kinds give 2, 2 + 2 * 2 = 6 and 2 * 2 * 2 = 8. After 40 drops the last kind would pass the
    // range of int and stays at INT_MAX.
    for (auto [kind, third, late] :
         {std::tuple(Drop::Constant, 2, 2), std::tuple(Drop::Addictive, 6, 82), std::tuple(Drop::Multiplicative, 8, INT_MAX)}) {
        buff.stackDropType = kind;
        EXPECT_EQ(buff.GetStackingDropCount(2), third);
        EXPECT_EQ(buff.GetStackingDropCount(40), late);
    }
}

TEST(Buff, CopiesHaveTheirOwnAmountsAndPassive) {
    Buff buff{{BuffType::Attack, 0.2f}};
    buff.buffName = "Rage";
    buff.buffIcon = "icon";
    buff.passiveSkill = std::make_shared<AdditionalPassiveSkill>();
    buff.passiveSkill->appliedDebuff = std::make_shared<Buff>();
    std::shared_ptr<Buff> copy = Buff::DeepCopyBuff(buff);
    copy->SetTypeValue(BuffType::Attack, 1);
    EXPECT_FLOAT_EQ(buff.GetTypeValue(BuffType::Attack), 0.2f);
    EXPECT_EQ(copy->buffName, "Rage");
    // The icon is the one field checked here that a deep copy leaves behind.
    EXPECT_EQ(copy->buffIcon, "");
    EXPECT_NE(copy->passiveSkill->appliedDebuff, buff.passiveSkill->appliedDebuff);
    EXPECT_EQ(copy->minDefense, -std::numeric_limits<float>::infinity());
}

}  // namespace
