/*
 * Checks what the displays of actions show: orbs and ground circles that light up with SP,
 * lightning between two objects, and eggs coloured by weighted chance. The tests build each
 * component by hand from empty objects and templates, call it, and read back what it lit, drew or
 * chose.
 */
#include "Range.h"
#include "TestTemplate.h"
#include "engine/drawing/models/Material.h"
#include "engine/drawing/renderers/GroundRing.h"
#include "engine/drawing/renderers/Line.h"
#include "engine/drawing/renderers/Particles.h"
#include "game/actions/displays/Easter_RandomColor.h"
#include "game/actions/displays/LightningManager.h"
#include "game/actions/displays/MageSkillDisplay.h"

using namespace game;

namespace {

using Displays = Range;

TEST_F(Displays, OrbsFollowTheSPAndGoWithTheirMage) {
    const Ref<SkillSystem> bar = GiveBar(hero, 0);
    const Ref<MageSkillDisplay> display = manager->object->AddComponent<MageSkillDisplay>();
    display->ballsMaster = Object::Create("orbs", manager->object);
    display->groundMagicMaster = Object::Create("circles", manager->object);
    display->requiredSP = {30, 60, 90};
    for (int i = 0; i < 3; ++i) {
        display->balls.push_back(Object::Create("orb", display->ballsMaster)->AddComponent<Particles>());
        display->balls.back()->loop = true;
        display->GroundCircle.push_back(Object::Create("circle", display->groundMagicMaster)->AddComponent<GroundRing>());
    }
    World::Frame();
    // Asking for n orbs needs the SP at index n - 1 of requiredSP, and it is all or nothing: 2
    // orbs need 60, so with 59 not even the first one lights, although 30 would do for it. A
    // negative number puts out what the row before has lit.
    for (const auto& [SP, asked, lit] : {std::tuple(59.f, 2, 0), {60.f, 2, 2}, {60.f, 1, 1}, {60.f, -1, 0}, {90.f, 3, 3}, {90.f, -3, 0}}) {
        bar->currSP = SP;
        display->ShowBall(asked, 1);
        World::Run(1);
        for (int i = 0; i < 3; ++i) {
            EXPECT_EQ(display->balls[i]->IsEmitting(), i < lit) << asked;
            EXPECT_EQ(display->GroundCircle[i].As<GroundRing>()->colour.a, i < lit ? 1 : 0) << asked;
        }
        EXPECT_FLOAT_EQ(display->ballsMaster->LocalScale().x, 1);
    }
    // A Ref turns false once its object is destroyed, so this one can still be asked about the
    // orbs after their mage is gone.
    const Ref<Object> orbs = display->ballsMaster;
    Destroy(hero->object);
    World::Run(0.1);
    EXPECT_FALSE(orbs);
}

TEST_F(Displays, LightningUsesItsBeamsAgainAndOutlastsItsEnds) {
    const Ref<LightningManager> lightning = Managers::Make<LightningManager>();
    lightning->lightningPrefab = TestTemplate("beam");
    lightning->lightningPrefab->AddComponent<Line>();
    for (int round = 0; round < 2; ++round) {
        // The foe stands at z 0 in the first round and at z 1 in the second, so an end point left
        // over in a reused beam would show.
        const Ref<Enemy> foe = Foe({4, 0, round});
        lightning->CastBeam(hero->object, foe->object, 0.1f);
        lightning->CastBeam(hero->object, foe->object, 0.1f);
        Destroy(foe->object);
        World::Run(0.06);
        ASSERT_EQ(FindAll<Line>().size(), 2u);
        EXPECT_EQ(FindAny<Line>()->Point(1).z, round);
        // The beams last 0.1 s: at 0.06 s both are still there without their foe, at 0.16 s
        // neither is.
        World::Run(0.1);
        EXPECT_FALSE(FindAny<Line>());
    }
    // Four beams were cast, two at a time, so two children mean that the second round took those
    // of the first.
    EXPECT_EQ(lightning->object->ChildCount(), 2);
}

TEST_F(Displays, EachEggIsColouredByItsOwnWeights) {
    for (const float weight : {1.f, 50.f}) {
        const Ref<Easter_RandomColor> egg = TestTemplate("egg")->AddComponent<Easter_RandomColor>();
        const auto gold = std::make_shared<Material>();
        // Gold has 2 of 4 parts, or 100 of 200, which is half in both rounds. Of 1000 draws some
        // 500 are golden with a standard deviation of about 16, so a leeway of 60 leaves chance
        // little room to fail the test.
        egg->eggColors = {{weight}, {weight}, {2 * weight, gold}};
        int golden = 0;
        for (int i = 0; i < 1000; ++i) golden += egg->GetRandomColor() == gold;
        EXPECT_NEAR(golden, 500, 60);
    }
}

}  // namespace
