#include "Sparring.h"
#include "engine/views/input/Input.h"
#include "game/actions/core/CharactorAction.h"
#include "game/actions/summons/SummonController.h"
#include "game/combat/buffs/AdditionalPassiveSkill.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/enemies/Boss.h"
#include "game/data/abilities/BuffScriptableObject.h"
#include "game/run/flow/QuestManager.h"
#include "game/shell/scenes/GameManager.h"

using namespace game;

namespace {

struct HeroCase {
    std::string name;
    float secondsAnAttack;
    bool holdHurts = true;
};

void PrintTo(const HeroCase& hero, std::ostream* out) { *out << hero.name; }

struct Heroes : testing::TestWithParam<HeroCase> {
    Sparring ring{GetParam().name};
    float attack = ring.hero->Final(BuffType::Attack);

    // In attacks, by whatever the action brings about; ordinary blows are left out.
    float DamageOf(const std::function<void()>& action) {
        for (const Ref<Character>& member : ring.party->characters) member->actionManager->operatedByPanda = true;
        World::Run(1.5);
        const float before = ring.Dealt();
        action();
        World::Run(3);
        for (const Ref<Character>& member : ring.party->characters) member->actionManager->operatedByPanda = false;
        return (ring.Dealt() - before) / attack;
    }

    void ExpectFree(const std::string& after) {
        for (const Ref<Character>& member : ring.party->characters) {
            const ActionManager& manager = *member->actionManager;
            SCOPED_TRACE(member->object->name);
            EXPECT_TRUE(member->agent->Enabled()) << after;
            EXPECT_FALSE(member->isRepelDisable) << after;
            EXPECT_FALSE(member->isJumping) << after;
            EXPECT_TRUE(member->charAnim->IsIn("Idle") && !manager.isTakingAction && !manager.isLockingRotation) << after;
            EXPECT_EQ(member->charAnim->GetFloat("speedMulti"), 1) << after;
            EXPECT_NEAR(member->object->Position().y, 0, 0.2) << after;
        }
        EXPECT_FALSE(ring.bar->isUsingSkill) << after;
    }
};

TEST_P(Heroes, AttacksAtItsPaceAndEarnsASkillInAboutSixHits) {
    ring.AddFoe({0, 0, 2});
    ASSERT_TRUE(World::RunUntil([&] { return ring.Dealt() > 0; }, 3));
    const double began = Time::now;
    ASSERT_TRUE(World::RunUntil([&] { return ring.bar->currSP >= ring.bar->skillRequireSP; }, 15));
    EXPECT_NEAR((Time::now - began) / GetParam().secondsAnAttack + 1, 6, 1.5);

    const float before = ring.Dealt();
    World::Run(20 * GetParam().secondsAnAttack);
    EXPECT_NEAR((ring.Dealt() - before) / attack, 19, 4.5);
}

TEST_P(Heroes, ItsTapAndItsHoldCostSPAndHurt) {
    ring.AddFoe({0, 0, 2});
    World::Run(4);
    const float byTap = DamageOf([&] { ring.Tap(); });
    const float skills = std::round((ring.bar->maxSP - ring.bar->currSP) / ring.bar->skillRequireSP);
    ASSERT_GE(skills, 1);
    EXPECT_NEAR(byTap / skills, 4.5, 1.6);

    ring.foes[0]->agent->Warp(ring.hero->object->Position() + ring.hero->object->Forward() * 2.f);
    World::Run(3);
    const float byHold = DamageOf([&] { ring.Hold(1.4); });
    if (!GetParam().holdHurts) return;
    EXPECT_LT(ring.bar->currSP, ring.bar->maxSP - 50);
    EXPECT_NEAR(byHold, 4.5, 3.1);
}

TEST_P(Heroes, FollowsALightPushAfterItsHold) {
    ring.AddFoe({0, 0, 1.6f});
    World::Run(2);
    ring.bar->AddSP(1000);
    Input::TellPointerDown(0, {540, 500});
    World::Run(0.5);
    ASSERT_TRUE(World::RunUntil([&] { return !ring.bar->isUsingSkill; }, 6));
    World::Run(0.5);
    const glm::vec3 before = ring.hero->object->Position();
    Input::TellPointerMove(0, {605, 500});
    World::Run(0.5);
    EXPECT_GT(glm::distance(ring.hero->object->Position(), before), 1);
    Input::TellPointerUp(0, {605, 500});
}

TEST_P(Heroes, IsFreeAgainWhateverCutsItsSkillShort) {
    const std::pair<const char*, std::function<void()>> troubles[] = {
        {"a second tap", [&] { ring.bar->TryUsingSkill(); }},
        {"a stun", [&] { ring.hero->ApplyStun(0.3f); }},
        {"the foe's end", [&] { ring.foes.back()->Death(false); }},
        {"a pause of the run",
         [] {
             GameManager::instance->currGameState = GameManager::GameState::GameLoad;
             World::Run(0.3);
             GameManager::instance->currGameState = GameManager::GameState::Playing;
         }},
    };
    for (const auto& [what, trouble] : troubles)
        for (const bool isHold : {false, true})
            for (const double moment : {0.0, 0.14, 0.26, 0.4}) {
                for (const Ref<Character>& member : ring.party->characters) member->agent->Warp(glm::vec3(0));
                ring.party->object->SetPosition(glm::vec3(0));
                const Ref<Enemy> foe = ring.AddFoe({0, 0, 3});
                World::Run(0.6);
                ring.bar->currSP = ring.bar->maxSP;
                if (isHold) ring.bar->TryHoldSkill(true);
                else ring.bar->TryUsingSkill();
                World::Run(moment);
                trouble();
                World::Run(0.5);
                if (isHold) ring.bar->TryHoldSkill(false);
                if (foe) foe->Death(false);
                World::Run(2);
                ExpectFree(std::string(what) + (isHold ? " in a hold at " : " in a tap at ") + std::to_string(moment));
            }
}

INSTANTIATE_TEST_SUITE_P(, Heroes,
                         testing::Values(HeroCase{"Alder", 0.9f}, HeroCase{"Maren", 1.3f}, HeroCase{"Tobin", 0.8f}, HeroCase{"Hazel", 1.3f},
                                         HeroCase{"Odo", 0.9f}, HeroCase{"Juniper", 0.55f}, HeroCase{"Tansy", 0.9f, /*holdHurts=*/false}),
                         [](const auto& test) { return test.param.name; });

TEST(Alder, GuardsHisFrontWhileHeWalks) {
    Sparring ring("Alder");
    const float plain = ring.Hit(20);
    ring.Walk();
    EXPECT_NEAR(ring.Hit(20, ring.hero->object->Forward()), plain * 0.4f, 0.01);
    EXPECT_GT(ring.bar->currSP, 0);
    EXPECT_NEAR(ring.Hit(20, -ring.hero->object->Forward()), plain, 0.01);
}

// Its passive works the value out anew, and must not forget what the winding up gave.
TEST(Heroes_, AWoundUpBlowGainsFromHaymaker) {
    for (const char* name : {"Alder", "Odo"}) {
        std::array<float, 2> strongest{};
        for (const bool hasCard : {false, true}) {
            Sparring ring(name);
            const auto card = Tables::Find<AbilityScriptableObject>("Haymaker");
            card->buffScript->buff->passiveSkill->passivePercentage = 1;
            if (hasCard) card->ApplyAbility(false, nullptr, false);
            World::Run(1);
            ring.AddFoe({0, 0, 2.2f});
            ring.bar->currSP = ring.bar->maxSP;
            ring.bar->TryHoldSkill(true);
            float dealt = 0;
            for (int frame = 0; frame < 150; ++frame) {
                if (frame == 60) ring.bar->TryHoldSkill(false);
                World::Frame();
                strongest[hasCard] = std::max(strongest[hasCard], ring.Dealt() - std::exchange(dealt, ring.Dealt()));
            }
        }
        EXPECT_NEAR(strongest[true] / strongest[false], 2, 0.1) << name;
    }
}

TEST(Hazel, HerTollTakesTheEdgeOffOneHitForEverybody) {
    Sparring ring("Hazel", {"Pip"});
    const float plain = ring.Hit(40);
    for (int toll = 0; toll < 2; ++toll) {
        ring.hero->HP = ring.hero->Final(BuffType::MaxHP);
        ring.Hold(1);
        EXPECT_EQ(ring.party->characters[1]->damageReductionShield.size(), 1u);
        EXPECT_NEAR(ring.Hit(40), plain * 0.1f, 0.01);
        EXPECT_NEAR(ring.Hit(40), plain, 0.01);
    }
}

// A boss takes less and less from one cast, and all from the next.
TEST(Heroes_, EachCastIsNewToABoss) {
    for (const auto& [name, minion] : {std::pair("Odo", ""), {"Alder", "Flurry"}}) {
        Sparring ring(name, *minion ? std::vector<std::string>{minion} : std::vector<std::string>{});
        const Ref<Boss> boss = ring.AddFoe({0, 0, 4}, "OldTusk").As<Boss>();
        World::Run(0.5);
        boss->level = 100;
        boss->InitHpBar();
        boss->immuneTimer = 0;
        boss->HPLock = false;
        QuestManager::instance->lastBoss = boss;
        ActionManager& caster = *ring.party->characters.back()->actionManager;
        caster.operatedByPanda = true;  // nothing but what follows
        const Ref<CharactorAction> action = *minion ? caster.minionSpecialAttack : ring.hero->actionManager->actions.at(1)->action;
        std::array<float, 2> received{};
        for (float& each : received) {
            if (*minion) action->Cast(Ref<Character>(boss));
            else ring.Tap();
            World::Run(3);
            each = boss->ReceivedDamages.Get(action, 0);
        }
        EXPECT_GT(received[0], 0) << name << minion;
        EXPECT_EQ(received[0], received[1]) << name << minion;
    }
}

// It faces the hero, and so does its lid.
static Ref<Enemy> AddKettle(Sparring& ring, bool isLidLoose) {
    const Ref<Enemy> kettle = ring.AddFoe({0, 0, 2.1f}, "TheKettle");
    kettle->immuneTimer = 0;
    kettle->object->LookAt({0, 0, 0});
    const Ref<Object> lid = kettle->object->FindDeep("looseLid");
    lid->Parent()->GetComponentInParent<Animator>()->SetEnabled(false);
    lid->SetActive(isLidLoose);
    return kettle;
}

TEST(Heroes_, TheLooseLidOfTheKettleTakesTwiceAsMuch) {
    for (const char* name : {"Alder", "Maren", "Tobin", "Odo", "Juniper", "Tansy"}) {
        std::array<float, 2> dealt{};
        for (const bool isLoose : {false, true}) {
            Sparring ring(name);
            AddKettle(ring, isLoose);
            World::Run(6);
            dealt[isLoose] = ring.Dealt();
        }
        EXPECT_NEAR(dealt[true] / dealt[false], 2, 0.1) << name;
    }
}

TEST(Odo, SwingsHisPuppetIntoTheLooseLidOfTheKettle) {
    std::array<float, 2> dealt{};
    for (const bool isLoose : {false, true}) {
        Sparring ring("Odo");
        World::Run(1.2);
        const Ref<Enemy> kettle = AddKettle(ring, isLoose);
        ring.party->characters.back()->object->SetPosition({2, 0, 0});
        ring.hero->object->FindDeep("carousel")->GetComponent<CharactorAction>()->Cast(Ref<Character>(kettle));
        dealt[isLoose] = ring.Dealt();
    }
    EXPECT_GT(dealt[false], 0);
    EXPECT_EQ(dealt[true], 2 * dealt[false]);
}

TEST(Odo, KeepsHisPuppetThroughAHitThatIsMoreThanItsHealth) {
    Sparring ring("Odo");
    World::Run(1.2);
    const Ref<Character> puppet = ring.party->characters.at(1);
    puppet->ITakeDamage(Side::Enemy, puppet->HP * 1.5f, glm::vec3(0), DamageKind::Melee, 0.f, /*isCritical=*/false);
    EXPECT_LT(ring.hero->HP, ring.hero->Final(BuffType::MaxHP) / 2);
    EXPECT_EQ(ring.hero->summonController->FirstSon(), puppet->actionManager);
}

TEST(Hazel, EncoreGivesBackAShareOfTheLastSkillAlone) {
    Sparring ring("Hazel");
    for (int i = 0; i < 3; ++i) {
        ring.Tap();
        World::Run(3);
    }
    Tables::Find<AbilityScriptableObject>("Encore")->ApplyAbility(false, nullptr, false);
    ring.Tap();
    World::Run(3);
    EXPECT_NEAR(ring.bar->currSP, ring.bar->maxSP - 100 + 40, 1);
}

TEST(Tansy, AStunBeforeThePegStandsLeavesNoPeg) {
    Sparring ring("Tansy");
    ring.bar->AddSP(ring.bar->maxSP);
    ring.bar->TryHoldSkill(true);
    World::Run(0.1);
    ring.hero->ApplyStun(0.3f);
    ring.bar->TryHoldSkill(false);
    World::Run(1);
    ring.Hold(0.6);
    EXPECT_FALSE(ring.hero->summonController->Marks().empty());
}

TEST(Tansy, ASecondHoldBringsHerBackToHerPeg) {
    Sparring ring("Tansy");
    ring.Hold(0.6);
    ring.hero->agent->Warp({7, 0, 3});
    ring.Hold(1);
    EXPECT_LT(glm::length(ring.hero->object->Position()), 0.8f);
    EXPECT_TRUE(ring.hero->summonController->Marks().empty());
}

}  // namespace
