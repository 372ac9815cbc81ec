// The bosses of acts 3 to 8 and their descended kin: each one's idea, against a hero who doesn't fight back.
#include "Field.h"
#include "game/actions/summons/SummonController.h"
#include "player/script/fight/Dangers.h"

using namespace game;

namespace {

struct MiddleBosses : EnduringHero {
    Ref<Enemy> Meet(const char* name) {
        hero->HP = PLENTY;
        hero->agent->Warp({0, 0, 0});
        return Spawn(name, {0, 0, 4});
    }
    static bool Comes(const char* object, double seconds = 25) {
        return World::RunUntil([&] { return bool(Object::FindAnywhere(object)); }, seconds);
    }

    // The hero walks off all red ground, and pops the blobs, whose bites nothing shows.
    // Returns the damage, in attacks of the boss.
    float Dodge(const Ref<Enemy>& boss, double seconds) {
        constexpr float LOOK = 0.1f;  // seconds
        Random chance(1);
        script::Dangers dangers(/*care=*/1, chance);
        for (const double end = Time::now + seconds; Time::now < end; World::Run(LOOK)) {
            dangers.Look();
            if (const Ref<Object> blob = Object::FindAnywhere("WobbleBlob(Clone)"))
                blob->GetComponent<Enemy>()->ITakeDamage(Side::Hero, 1e4f, DamageKind::Pure, 0, false, false);
            const glm::vec3 here = PlaceOf(hero);
            const std::optional<glm::vec3> refuge = dangers.IsRed(here) ? dangers.Refuge(here) : std::nullopt;
            if (refuge) hero->agent->Warp(here + glm::normalize(*refuge - here) * hero->agent->speed * LOOK);
        }
        return (PLENTY - hero->HP) / boss->Final(BuffType::Attack);
    }
};

struct Moves {
    const char* name;
    const char* afterABar;    // an object that only its new move brings
    const char* aboveNormal;  // its sharpened action; none: it is never met there
};
void PrintTo(const Moves& moves, std::ostream* out) { *out << moves.name; }
struct EachMiddleBoss : MiddleBosses, testing::WithParamInterface<Moves> {};

TEST_P(EachMiddleBoss, LearnsAMoveWhenABarBreaks) {
    const Ref<Enemy> boss = Meet(GetParam().name);
    EXPECT_FALSE(Comes(GetParam().afterABar));
    boss->actionManager->OnHPBarBreak();
    EXPECT_TRUE(Comes(GetParam().afterABar, 10));
    Dismiss(boss);
}

TEST_P(EachMiddleBoss, CanBeDodgedAtItsWorst) {
    PlayerSaveDataManager::instance->currGameMode = GameMode::WorldEndLevel;
    const Ref<Enemy> boss = Meet(GetParam().name);
    World::Run(0.1);
    boss->HP *= 0.5f;
    boss->actionManager->OnHPBarBreak();
    if (const char* sharpened = GetParam().aboveNormal) {
        const auto uses = [&] {
            const auto move = boss->actionManager->currPlayingAction;
            return move && move->action->object->name == sharpened;
        };
        EXPECT_TRUE(World::RunUntil(uses, 20));
        World::Run(4);
        hero->HP = PLENTY;
    }
    EXPECT_LT(Dodge(boss, 60), 4);  // of about 24 for who stands still
}

INSTANTIATE_TEST_SUITE_P(
    All, EachMiddleBoss,
    testing::Values(Moves{"MotherTangle", "WebPatch(Clone)", "tightRightRing"}, Moves{"CaptainFuse", "SaluteBomb(Clone)", "moreBombs"},
                    Moves{"BigPrickle", "HarrowStrike(Clone)", "firstFurrows"}, Moves{"GreatWobble", "JellyStrike(Clone)", "moreBlobs"},
                    Moves{"Greymuzzle", "RollingSnowball(Clone)", "greatHowl"}, Moves{"SirRattle", "sweep/warning", "joust"},
                    Moves{"MajorRocket", "SaluteBomb(Clone)", nullptr}, Moves{"Whitefang", "RollingSnowball(Clone)", nullptr}),
    [](const auto& info) { return info.param.name; });

TEST_F(MiddleBosses, ThePackLungesFromAllSidesWhenItsLeaderRuns) {
    const Ref<Enemy> boss = Meet("Greymuzzle");
    ASSERT_TRUE(Comes("run/warning"));
    ASSERT_EQ(SonsOf(boss).size(), 3u);
    ASSERT_TRUE(Comes("attack/warning", 1.5));
    World::Run(0.6);
    for (const Ref<ActionManager>& wolf : SonsOf(boss)) {
        const glm::vec3 toHero = glm::normalize(PlaceOf(hero) - PlaceOf(wolf->character));
        EXPECT_GT(glm::dot(wolf->character->object->Forward(), toHero), 0.9f);
    }
    hero->HP = PLENTY;
    World::Run(1.1);
    EXPECT_LT(hero->HP, PLENTY);
}

TEST_F(MiddleBosses, TheWobbleHealsOnlyWhileABlobKeepsWatch) {
    const Ref<Enemy> boss = Meet("GreatWobble");
    World::Run(0.1);
    const float hurt = boss->HP *= 0.5f;
    ASSERT_TRUE(Comes("snore"));
    World::Run(1.6);
    const float healed = boss->HP;
    EXPECT_GT(healed, hurt);
    boss->actionManager->GetComponent<SummonController>()->KillSons();
    World::Run(3);
    EXPECT_EQ(boss->HP, healed);
}

TEST_F(MiddleBosses, SirRattlesShieldGuardsHisFrontUnlessHisLanceSticks) {
    const Ref<Enemy> boss = Meet("SirRattle");
    const auto hit = [&](float along) {
        boss->immuneTimer = 0;
        return boss->ITakeDamage(Side::Hero, 10, boss->object->Forward() * along, DamageKind::Melee, 0, false);
    };
    ASSERT_TRUE(Comes("stars"));
    const float whole = hit(-1);
    ASSERT_TRUE(Comes("blow/warning"));
    World::Run(0.2);
    EXPECT_LT(hit(-1), whole / 2);
    EXPECT_FLOAT_EQ(hit(1), whole);
}

}  // namespace
