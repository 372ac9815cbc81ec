/*
 * Checks the HP bars of units: where they are drawn, how they fade and go back to the pool, and
 * what their fills, text and dividers show. The fixture puts up the pool, the run with its two bar
 * templates and the canvas that holds the bars. UnitWithBar then makes a unit and calls InitHpBar,
 * which relies on all of these being in place.
 */
#include <gtest/gtest.h>

#include "Units.h"
#include "engine/content/Content.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Smoothing.h"
#include "engine/views/Views.h"
#include "engine/views/painting/Brush.h"
#include "game/Managers.h"
#include "game/combat/displays/HpBar.h"
#include "game/combat/enemies/Enemy.h"
#include "game/combat/extentions/EnergyBlock.h"
#include "game/combat/units/Hero.h"
#include "game/run/flow/QuestManager.h"
#include "game/shell/scenes/PoolingManager.h"

using namespace game;

namespace {

class Bars : public testing::Test {
protected:
    Bars() {
        Object::Create("pool")->AddComponent<PoolingManager>();
        const Ref<QuestManager> run = Object::Create("run")->AddComponent<QuestManager>();
        run->HPBarPrefab = Content::GetTemplate("HPBar");
        run->HPBarHeroPrefab = Content::GetTemplate("HeroHPBar");
        run->HPViewContainer = Object::Create("bars");
        run->HPViewContainer->AddComponent<Canvas>();
    }
    template <class T> static Ref<T> UnitWithBar() {
        const Ref<T> unit = MakeUnit<T>();
        unit->InitHpBar();
        return unit;
    }
    // As a member it is constructed before the body of the fixture's constructor runs, so the
    // managers exist when the pool and the run are created.
    Managers managers;
};

TEST_F(Bars, AreDrawnBesideTheirUnitsAlsoBetweenTwoFrames) {
    Object::Create("camera")->AddComponent<Camera>();
    QuestManager::instance->mainCanvas = QuestManager::instance->HPViewContainer;
    const Ref<Enemy> enemy = UnitWithBar<Enemy>();
    // Moves the enemy, forces its bar to follow and returns where the bar is drawn. There is just
    // one bar, so the front item on screen belongs to it.
    const auto barAt = [&](float x) {
        enemy->object->SetPosition({x, 0, 10});
        enemy->SetHPBarPosition(/*forceSet=*/true);
        return Brush::OnScreen().front().box.Centre().x;
    };
    const float from = barAt(0);
    World::Frame();
    const float to = barAt(0.1f);
    Smoothing::on = true;
    Smoothing::share = 0.25f;
    // With a share of 0.25 the bar is drawn a quarter of the way from its place in the last frame
    // to its new one.
    EXPECT_NEAR(barAt(0.1f), from + (to - from) * 0.25f, 0.01f);
    EXPECT_GT(to, from);
    // Smoothing is global, so it has to be switched off again or the tests that follow would run
    // with it.
    Smoothing::on = false;
}

TEST_F(Bars, AnOldFadeLeavesTheNextBarAlone) {
    const Ref<Enemy> enemy = UnitWithBar<Enemy>();
    enemy->HPBarFadeOutTween();
    World::Run(0.3);
    enemy->HPBarFadeOutTween();
    ASSERT_TRUE(World::RunUntil([&] { return !enemy->HPBar; }, 1));
    PoolingManager::instance->GetGameObject(QuestManager::instance->HPBarPrefab);  // so that the next bar is another one
    enemy->Damage();
    // This outlasts both fades, so a leftover of the first would have taken the new bar away by
    // now.
    World::Run(1);
    EXPECT_TRUE(enemy->HPBar);
}

TEST_F(Bars, GoBackWhoeverDestroysTheirUnit) {
    const Ref<Enemy> enemy = UnitWithBar<Enemy>();
    const Ref<HpBar> bar = enemy->HPBar;
    Destroy(enemy->object);
    World::Frame();
    EXPECT_TRUE(bar->owners.empty());
}

TEST_F(Bars, AHeroWhoIsAboutToFallHasARedOne) {
    const Ref<Hero> hero = UnitWithBar<Hero>();
    const glm::vec4 usual = hero->HPBarFill->color;
    // The hit leaves 29 of 100 HP and turns the bar red; healing 10 brings it to 39, where the
    // usual colour is back.
    hero->ITakeDamage(Side::Enemy, 71, DamageKind::Pure, 0, /*showText=*/false, /*ignoreImmune=*/true);
    EXPECT_GT(hero->HPBarFill->color.r, hero->HPBarFill->color.g);
    hero->Heal(10, false, false, false, false);
    EXPECT_EQ(hero->HPBarFill->color, usual);
}

TEST_F(Bars, TheShieldFillGoesWithTheLastShield) {
    const Ref<Enemy> enemy = UnitWithBar<Enemy>();
    const Ref<EnergyBlock> shield = enemy->object->AddComponent<EnergyBlock>();
    shield->hpPercent = 0.25f;
    shield->Init();
    EXPECT_FLOAT_EQ(enemy->HPBarShieldFill->fill, 0.25f);
    Destroy(shield);
    World::Frame();
    EXPECT_EQ(enemy->HPBarShieldFill->fill, 0);
}

TEST_F(Bars, TheNumberFollowsAMultiplier) {
    const Ref<Hero> hero = UnitWithBar<Hero>();
    const auto multiplier = MakeBuff({{BuffType::MaxHP, 1}}, "multiplier");
    multiplier->buffMultiplier = BuffMultiplier::Attack;
    // The multiplier goes on first, while there is no attack bonus to work with. The attack buff
    // has no MaxHP of its own, yet the number must change once more when it arrives.
    for (const auto& buff : {multiplier, MakeBuff({{BuffType::Attack, 1.25f}})}) hero->SetUpBuff(buff, nullptr, 0, false, false);
    EXPECT_EQ(hero->HPBarText->text, "250");
}

TEST_F(Bars, DividersPartTheSkillBarEvenly) {
    const Ref<Hero> hero = MakeUnit<Hero>();
    hero->SkillCount = 3;
    hero->InitHpBar();
    const Ref<Object> skillBar = hero->HPBar->object->Child("SPBar"), divider = hero->muiltBar->bars.at(1);
    EXPECT_EQ(divider->Parent(), skillBar);
    // Seen from the middle of the bar, the borders between three equal parts lie a sixth of its
    // width to either side. The expected place is the one on the right.
    EXPECT_FLOAT_EQ(Rect::On(*divider)->Position().x, Rect::On(*skillBar->Child("fill"))->Size().x / 6);
}

}  // namespace
