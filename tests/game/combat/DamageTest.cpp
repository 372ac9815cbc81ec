/*
 * Follows a hit from the raw number to its effects: armour and defence, guards, body parts,
 * healing of the attacker, the extensions that change damage, the texts on screen and the rules of
 * bosses. Taken asks for the calculated damage alone, while ITakeDamage also changes HP, starts
 * immunity and can kill. Extensions are added through Protect and take part in both ways, so even
 * a mere calculation can use up a shield. The tests rely on this and on the order of their hits.
 */
#include <gtest/gtest.h>

#include "Units.h"
#include "engine/content/Content.h"
#include "engine/drawing/Camera.h"
#include "engine/views/layout/Canvas.h"
#include "engine/views/widgets/Group.h"
#include "engine/views/widgets/Text.h"
#include "game/Managers.h"
#include "game/actions/core/CharactorAction.h"
#include "game/combat/displays/DamageText.h"
#include "game/combat/enemies/Boss.h"
#include "game/combat/enemies/CharacterPart.h"
#include "game/combat/extentions/DamageExtentions.h"
#include "game/combat/extentions/DamageReductionShield.h"
#include "game/combat/extentions/EnergyBlock.h"
#include "game/combat/extentions/EscapeDeath.h"
#include "game/combat/units/Minion.h"
#include "game/control/groups/HeroGroup.h"
#include "game/data/abilities/BuffScriptableObject.h"
#include "game/run/flow/QuestManager.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shell/scenes/PoolingManager.h"

using namespace game;

namespace {

float Taken(const Ref<Character>& unit, float damage, DamageKind kind, bool isCritical = false, float spread = 0) {
    return unit->DamageCalculate(damage, Side::Hero, kind, spread, isCritical, false, true);
}

TEST(Damage, PassesArmourAndDefence) {
    Managers managers;
    struct Case {
        float defence, armour, damage;
        DamageKind kind;
        float ordinary, hero;
    };
    // Pure damage ignores both stats. For the ordinary unit armour comes off first and defence 1
    // then halves the rest: (50 - 20) / 2 = 15. A hit of 10 against armour 20 still costs 1.
    // Negative defence raises the damage, and the last row shows that heroes and other units part
    // ways there.
    for (const Case& c : {Case{1, 20, 50, DamageKind::Pure, 50, 50}, Case{1, 20, 50, DamageKind::Melee, 15, 10},
                          Case{1, 20, 10, DamageKind::Range, 1, 1}, Case{-1, 0, 10, DamageKind::None, 30, 30},
                          Case{-3, 0, 10, DamageKind::None, 38, 38}, Case{-0.5f, 0, 10, DamageKind::None, 20, 38}}) {
        const Stats stats = {{BuffType::Defense, c.defence}, {BuffType::Armour, c.armour}};
        EXPECT_NEAR(Taken(MakeUnit(stats), c.damage, c.kind), c.ordinary, 1e-3) << c.defence;
        EXPECT_NEAR(Taken(MakeUnit<Hero>(stats), c.damage, c.kind), c.hero, 1e-3) << c.defence;
    }
    EXPECT_FLOAT_EQ(Taken(MakeUnit(), 10, DamageKind::Melee, true, 0.5f), 15);
}

TEST(Damage, HitsReduceAndKill) {
    Managers managers;
    const Ref<Hero> hero = MakeUnit<Hero>();
    // A hit of 0 must not start the immunity, or the 30 on the next line would be lost.
    EXPECT_EQ(hero->ITakeDamage(Side::Enemy, 0, DamageKind::Melee, 0, true, false), 0);
    EXPECT_EQ(hero->ITakeDamage(Side::Enemy, 30, DamageKind::Melee, 0, true, false), 30);
    EXPECT_EQ(hero->ITakeDamage(Side::Enemy, 30, DamageKind::Melee, 0, true, false), 0) << "immune after a hit";
    // This gives 99.95, which has to end up as the full 100 and not just below it.
    hero->Heal(29.95f, false, false, false, false);
    EXPECT_EQ(hero->HP, 100);
    // The last argument lets this hit through the immunity that is still running.
    hero->ITakeDamage(Side::Enemy, 300, DamageKind::Melee, 0, true, true);
    EXPECT_TRUE(hero->isDying);
    // A dying unit can't be healed, so HP stays below zero and the death goes on to its end, where
    // the reference turns empty.
    hero->Heal(50, false, false, false, false);
    EXPECT_LT(hero->HP, 0);
    World::Run(2);
    EXPECT_FALSE(hero);
}

TEST(Damage, AGuardWeakensBlocksOrEvadesFrontalHits) {
    Managers managers;
    const glm::vec3 front(0, 0, -0.001f), back(0, 0, 0.001f);  // a push against, or along, its forward
    const auto hit = [](const Ref<Character>& unit, const glm::vec3& push) {
        return unit->ITakeDamage(Side::Hero, 20, push, DamageKind::Melee, 0, false);
    };
    const Ref<Character> unit = MakeUnit();
    unit->isShieldOn = true;
    unit->shieldRadio = 0.5f;
    unit->shieldMaxCapacity = 0.15f;
    // The full capacity, 0.15 of 100 HP. The hit from behind leaves it alone, while the one from
    // the front is halved to 10 and takes as much from it, which leaves 5.
    unit->shieldCapacity = 15;
    EXPECT_EQ(hit(unit, back), 20);
    EXPECT_EQ(hit(unit, front), 10);
    EXPECT_FLOAT_EQ(unit->shieldCapacity, 5);
    unit->prefectBlock = true;
    EXPECT_EQ(hit(unit, front), 1) << "a perfect block still takes the least damage";
    // A perfect block costs no capacity and fills it up again, from 5 to 15.
    EXPECT_FLOAT_EQ(unit->shieldCapacity, 15);

    // With nothing to weaken the hit and no capacity, the guard evades the hit as a whole instead
    // of letting 1 through.
    unit->shieldRadio = unit->shieldCapacity = 0;
    EXPECT_EQ(hit(unit, front), 0);
}

TEST(Damage, PartsPassItOnWithTheirFactor) {
    Managers managers;
    const Ref<Character> owner = MakeUnit();
    const Ref<CharacterPart> part = Object::Create("head", owner->object)->AddComponent<CharacterPart>();
    part->radio = 2;
    EXPECT_EQ(part->_character(), owner);
    // The part doubles the hit, so its owner loses 40 of 100 HP.
    part->ITakeDamage(Side::Hero, 20, DamageKind::Melee, 0, true, false);
    EXPECT_EQ(owner->HP, 60);
}

TEST(Damage, AttackersHealOrHurtThemselves) {
    Managers managers;
    const Ref<Character> attacker = MakeUnit();
    attacker->HP = 50;
    const Ref<CharactorAction> action = Object::Create("action", attacker->object)->AddComponent<CharactorAction>();
    const auto vampire = MakeBuff({{BuffType::AttackRestore, 0.5f}});
    // Makes the restored amount depend on the damage instead of on HP: 0.5 of 20 is 10.
    vampire->isHealByHPPercentage = false;
    attacker->SetUpBuff(vampire, nullptr, 0, false, false);
    const Ref<Character> victim = MakeUnit<Enemy>();
    victim->ITakeDamage(action, 20, DamageKind::Melee, 0, true, false);
    EXPECT_EQ(attacker->HP, 60);
    attacker->RemoveBuff(vampire, false);
    victim->ITakeDamage(action, 20, DamageKind::Melee, 0, true, false);
    EXPECT_EQ(attacker->HP, 60);
}

// --- Extensions ---

template <class T> Ref<T> Protect(const Ref<Character>& unit, std::function<void(T&)> set) {
    const Ref<T> extension = unit->object->AddComponent<T>();
    set(*extension);
    // Init comes after the fields are set because it works from them, as with the worth of an
    // EnergyBlock, which is a share of the unit's HP.
    extension->Init();
    return extension;
}

TEST(DamageExtention, ShieldsAbsorbThenBreakThenReturn) {
    Managers managers;
    const Ref<Character> unit = MakeUnit({{BuffType::MaxHP, 1000}});
    const Ref<EnergyBlock> shield = Protect<EnergyBlock>(unit, [](EnergyBlock& block) {
        // The shield is worth 200. It takes 150, then 50 of the next 80, which breaks it and lets
        // 30 through, and the third hit meets no shield. After the regeneration time the full 200
        // are back.
        block.hpPercent = 0.2f;
        block.regenTime = 1;
    });
    EXPECT_EQ(Taken(unit, 150, DamageKind::Pure), 0);
    EXPECT_EQ(Taken(unit, 80, DamageKind::Pure), 30);
    EXPECT_EQ(Taken(unit, 80, DamageKind::Pure), 80);
    World::Run(1.1);
    EXPECT_EQ(Taken(unit, 200, DamageKind::Pure), 0) << "exactly its worth breaks it, too";
    EXPECT_EQ(Taken(unit, 10, DamageKind::Pure), 10);
}

TEST(DamageExtention, DeathIsEscapedOnceInItsCooldown) {
    Managers managers;
    const Ref<Character> unit = MakeUnit({{BuffType::MaxHP, 1000}});
    unit->HP = 100;
    Protect<EscapeDeath>(unit, [](EscapeDeath& escape) { escape.hpHealPercentage = 0.5f; });
    // HP goes from 100 to 100 - 50 + 500 = 550, the 500 being half of the maximum. The 600 that
    // follow come within the cooldown and kill.
    EXPECT_EQ(unit->ITakeDamage(Side::Enemy, 150, DamageKind::Pure, 0, true, false), 50);
    EXPECT_EQ(unit->HP, 550);
    unit->ITakeDamage(Side::Enemy, 600, DamageKind::Pure, 0, true, false);
    EXPECT_TRUE(unit->isDying);
    EXPECT_NEAR(EscapeDeath::NearlyMaxHP(123.45f), 123.44f, 1e-4);
    EXPECT_FLOAT_EQ(EscapeDeath::NearlyMaxHP(57), 56);
    EXPECT_NEAR(EscapeDeath::NearlyMaxHP(0.05f), 0.04f, 1e-6);
    // The result has to be lower even where a small step is lost in rounding: near 123456789
    // neighbouring floats lie 8 apart, so taking off 1 would give the same number again.
    for (float HP : {1234.5678f, 99999.99f, 3.1415926f, 123456789.f}) EXPECT_LT(EscapeDeath::NearlyMaxHP(HP), HP);
}

TEST(DamageExtention, ActInTheOrderOfTheirPriority) {
    Managers managers;
    const Ref<Character> unit = MakeUnit();
    Protect<FaithOnDamage>(unit, [](FaithOnDamage&) {});
    Protect<EnergyBlock>(unit, [](EnergyBlock& block) { block.hpPercent = 0.5f; });
    // The shield must act first although it was added last: it takes 50 of the 1000, and
    // FaithOnDamage then cuts the rest to 99.5. The other way round the shield would bring the
    // 99.5 down to 49.5.
    EXPECT_FLOAT_EQ(Taken(unit, 1000, DamageKind::Pure), 99.5f);
    EXPECT_EQ(unit->damageExtention.front()->GetPriority(), 10);
}

TEST(DamageExtention, WhatItGivesGoesWithIt) {
    Managers managers;
    const Ref<HeroGroup> party = Object::Create("party")->AddComponent<HeroGroup>();
    const Ref<Hero> giver = MakeUnit<Hero>(), friendly = MakeUnit<Hero>();
    party->AddNewMember(giver);
    party->AddNewMember(friendly);
    const auto table = std::make_shared<BuffScriptableObject>();
    table->buff = MakeBuff({{BuffType::Armour, 5}}, "");
    table->isTeamBuff = true;
    const Ref<HealthBuff> extension = Protect<HealthBuff>(giver, [&](HealthBuff& held) {
        held.buffScriptObject = table;
        held.hpPercent = 0.5f;
        held.moreThan = true;
    });
    // The giver is at full HP, above the line of 0.5, so the buff is active, and as a team buff it
    // reaches the other hero as well.
    EXPECT_EQ(friendly->Final(BuffType::Armour), 5);
    Destroy(Ref<Component>(extension));
    // The component goes only when the world moves on, and the buff it gave to the group has to go
    // with it.
    World::Run(0.1);
    EXPECT_EQ(friendly->Final(BuffType::Armour), 0);
}

TEST(DamageReductionShield, CutsOneHitThatDoesNotKill) {
    const Ref<Character> unit = MakeUnit({{BuffType::MaxHP, 1000}});
    for (int i = 0; i < 2; ++i) {
        const Ref<DamageReductionShield> shield = unit->object->AddComponent<DamageReductionShield>();
        shield->ReductionPercentage = 0.4f;
        shield->Init();
    }
    // The hit would kill even after the cut, so it passes whole and uses up neither shield. The
    // next two hits use one shield each, 300 * 0.6 = 180, and the fourth meets none.
    EXPECT_EQ(Taken(unit, 2000, DamageKind::Pure), 2000);
    EXPECT_EQ(Taken(unit, 300, DamageKind::Pure), 180);
    EXPECT_EQ(Taken(unit, 300, DamageKind::Pure), 180);
    EXPECT_EQ(Taken(unit, 300, DamageKind::Pure), 300);
}

// --- Texts ---

Ref<Object> MakeTexts() {
    const Ref<PoolingManager> pool = Object::Create("pool")->AddComponent<PoolingManager>();
    pool->hideContainer = Object::Create("hidden");
    // Texts at rest are kept under an inactive object, apart from the returned one, whose child
    // count therefore tells how many texts are showing.
    pool->hideContainer->SetActive(false);
    Object::Create("run")->AddComponent<QuestManager>()->DamageTextPrefab = Content::GetTemplate("DamageText");
    return Object::Create("texts")->AddComponent<DamageTextManager>()->object;
}

TEST(DamageText, AWordLeavesAndANumberTakesItsPlace) {
    Managers managers;
    const Ref<Object> texts = MakeTexts();
    const Ref<Character> unit = MakeUnit();
    unit->DisplayEffectMessageText("<b>EVADE</b>");
    EXPECT_EQ(texts->ChildCount(), 1);
    World::Run(1.2);
    EXPECT_EQ(texts->ChildCount(), 0);
    unit->DisplayDamageText(Side::Hero, 12.25f, {}, false, true, false);
    const Ref<Text> number = texts->GetComponentInChildren<Text>();
    // The number is shown doubled and without its fraction, so 12.25 reads 24.
    EXPECT_EQ(number->text, "24<color=#FF0000>!</color>");
    // The word before it has faded out, so the text that is shown now must start again at full
    // opacity and normal size.
    EXPECT_EQ(number->GetComponent<Group>()->alpha, 1);
    EXPECT_EQ(number->object->LocalScale().x, 1);
}

TEST(DamageText, NumbersAtOneSpotCanAllBeRead) {
    Managers managers;
    Object::Create("eye")->AddComponent<Camera>();
    const Ref<Object> texts = MakeTexts();
    texts->AddComponent<Canvas>();
    const Ref<Character> unit = MakeUnit();
    for (int hit = 0; hit < 8; ++hit) unit->DisplayDamageText(Side::Hero, 50, {0, 0, 12}, false, false, false);
    World::Run(0.3);
    std::vector<Box> numbers;
    for (const Ref<Text>& text : texts->GetComponentsInChildren<Text>()) {
        // The boxes compared are 90 percent of the text's width and 70 percent of its height, so a
        // slight touch at the edges is allowed. Each text is held against those before it, which
        // covers each pair once.
        const glm::vec2 centre = text->rect->ScreenBox().Centre(), half = text->NaturalSize(Rect::AUTO) * glm::vec2(0.45f, 0.35f);
        for (const Box& other : numbers) EXPECT_FALSE(other.Meets({centre - half, centre + half}));
        numbers.push_back({centre - half, centre + half});
    }
    EXPECT_EQ(numbers.size(), 8);
}

// --- Bosses ---

TEST(Boss, TheSameActionHurtsLessAndLess) {
    Managers managers;
    // A boss can be hurt only while the game is in this state; the last check of the test switches
    // to another one and gets 0.
    GameManager::instance->currGameState = GameManager::GameState::Playing;
    const Ref<Boss> boss = MakeUnit<Boss>({{BuffType::MaxHP, 10000}});
    boss->damageReduceTriggerHPLine = 1000;
    boss->damageReductInitPercentage = 0.2f;
    boss->maxReduceCount = 4;
    const Ref<Character> hero = MakeUnit<Hero>();
    const auto hit = [&](const char* name, float damage) {
        // Looking the child up by name makes hits of one name share one action, which the boss
        // needs to recognise it.
        const Ref<Object> child = hero->object->Child(name);
        const Ref<CharactorAction> action =
            child ? child->GetComponent<CharactorAction>() : Object::Create(name, hero->object)->AddComponent<CharactorAction>();
        return boss->ITakeDamage(action, damage, DamageKind::Pure, 0, true, false);
    };
    // Each full 1000 of raw damage from one action lowers its effect by 0.2. The fourth hit
    // crosses the first line, 100 * 1 + 200 * 0.8 = 260, and the seventh the second, 200 * 0.8 +
    // 100 * 0.6 = 220. The damage is counted before the reduction; otherwise the second line would
    // be crossed later.
    for (float expected : {300.f, 300.f, 300.f, 260.f, 240.f, 240.f, 220.f, 180.f, 180.f}) EXPECT_NEAR(hit("first", 300), expected, 0.01f);
    // Another action of the same hero has a count of its own and starts at full effect.
    EXPECT_NEAR(hit("second", 300), 300, 0.01f);

    GameManager::instance->currGameState = GameManager::GameState::GameLoad;
    EXPECT_EQ(hit("second", 300), 0);
}

TEST(Boss, WhatABeatenOneLeftBehindHurtsNobody) {
    Managers managers;
    const Ref<Boss> boss = MakeUnit<Boss>();
    const Ref<CharactorAction> action = Object::Create("spit", boss->object)->AddComponent<CharactorAction>();
    const Ref<Hero> hero = MakeUnit<Hero>();
    const auto hit = [&] { return hero->ITakeDamage(action, 10, DamageKind::Pure, 0, /*showText=*/false, /*ignoreImmune=*/true); };
    EXPECT_EQ(hit(), 10);
    // The flag is set directly, so the boss and its action still exist; it alone has to make the
    // hit harmless.
    boss->isDying = true;
    EXPECT_EQ(hit(), 0);
}

}  // namespace
