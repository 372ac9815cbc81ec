#include "Field.h"
#include "game/combat/Units.h"
#include "game/data/abilities/BuffScriptableObject.h"

using namespace game;

namespace {

struct GroupBuffs : Field {
    float attack = hero->Final(BuffType::Attack);
    float AttackFactor() { return hero->Final(BuffType::Attack) / attack; }
};

TEST_F(GroupBuffs, TimedOnesOfEveryKindEndAndDontStack) {
    for (const BuffMultiplier kind : {BuffMultiplier::None, BuffMultiplier::Independent}) {
        const auto buff = MakeBuff({{BuffType::Attack, 0.5f}});
        buff->buffMultiplier = kind;
        party->AddGroupBuff(buff, 1, nullptr, false);
        World::Run(0.6);
        party->AddGroupBuff(buff, 1, nullptr, false);
        EXPECT_FLOAT_EQ(AttackFactor(), 1.5f);
        World::Run(0.5);
        EXPECT_FLOAT_EQ(AttackFactor(), 1);
    }
}

TEST_F(GroupBuffs, OneThatFollowsTheLeadersHealthGoesWithItsPassive) {
    const auto buff = MakeBuff({{BuffType::PassiveSkill, 1}}, "desperate");
    buff->passiveSkill = std::make_shared<AdditionalPassiveSkill>();
    FromJson(R"({"type": "Adrenaline", "referenceToHeroStatus": true, "effectValue": 0.3, "appliedDebuff": {"stats": {"Attack": 1}}})",
             *buff->passiveSkill);
    party->AddGroupBuff(buff, 0, nullptr, false);
    EXPECT_FLOAT_EQ(AttackFactor(), 1);
    hero->ITakeDamage(Side::Enemy, hero->HP * 0.8f, DamageKind::Pure, 0, false, true);
    EXPECT_FLOAT_EQ(AttackFactor(), 2);
    party->RemoveGroupBuff("desperate", false);
    EXPECT_FLOAT_EQ(AttackFactor(), 1);
}

TEST_F(GroupBuffs, ProtectHurtAndGivePointsOverTime) {
    const auto buff = MakeBuff({{BuffType::Immune, 1}, {BuffType::PeriodHeal, -0.1f}, {BuffType::KeepGainingSP, 0.1f}});
    buff->immuneCoolDown = 2.5f;
    buff->healHPPeriod = buff->keepGainingSPPeriod = 1;
    party->AddGroupBuff(buff, 0, nullptr, false);
    World::Run(3.3);
    EXPECT_NEAR(hero->HP / hero->Final(BuffType::MaxHP), 0.8f, 0.02f) << "the third one found it immune";
    EXPECT_FLOAT_EQ(hero->skillSystem->currSP, 30);
}

TEST_F(GroupBuffs, AMinionsTeamBuffComesAndGoesWithIt) {
    const auto script = std::make_shared<BuffScriptableObject>();
    FromJson(R"({"isTeamBuff": true, "dropItemKey": "Item_Potion", "dropItemRate": 0.5, "inGameExpBonusRate": 0.2,
                 "buff": {"buffName": "team", "buffMultiplier": "Independent", "stats": {"Attack": 0.5}}})",
             *script);
    party->SetUpDropRate(nullptr);
    for (int life = 0; life < 2; ++life) {
        const Ref<Minion> minion = Instantiate(Content::GetTemplate("MinionBase"))->GetComponent<Minion>();
        minion->minionPassives.emplace_back().skillBuff = script;
        party->AddNewMember(minion);
        EXPECT_FLOAT_EQ(AttackFactor(), 1.5f);
        EXPECT_FLOAT_EQ(party->dropRateDict.at("Item_Potion"), 0.0045f);
        EXPECT_FLOAT_EQ(party->groupInGameExpBuff, 1.2f);
        minion->Destroy();
        EXPECT_FLOAT_EQ(AttackFactor(), 1);
    }
}

}  // namespace
