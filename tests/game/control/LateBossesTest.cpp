// The ideas of the last acts' bosses, against a hero who doesn't fight back.
#include "Field.h"
#include "engine/drawing/renderers/GroundPreview.h"
#include "engine/text/Numbers.h"
#include "game/actions/moves/MoveActions.h"
#include "game/combat/enemies/Boss.h"
#include "game/combat/enemies/CharacterPart.h"
#include "game/data/save/PlayerSaveDataManager.h"

using namespace game;

namespace {

struct LateBosses : EnduringHero {
    LateBosses() { hero->InitProperty(BuffType::RepelResist, 0); }
    static float Hit(const Ref<Character>& unit, float damage) {
        return unit->ITakeDamage(Side::Hero, damage, DamageKind::Melee, 0, /*showText=*/false, /*ignoreImmune=*/false);
    }
    static bool Begins(const Ref<Character>& boss, const std::string& move, double seconds) {
        return World::RunUntil(
            [&] {
                const auto& playing = boss->actionManager->currPlayingAction;
                return boss->actionManager->isTakingAction && playing && playing->animationName == move;
            },
            seconds);
    }
    float LossIn(double seconds) {
        hero->HP = PLENTY;
        World::Run(seconds);
        return PLENTY - hero->HP;
    }
};

TEST_F(LateBosses, ABrokenBarBringsANewMoveThatStays) {
    for (const auto& [name, move] : {std::pair{"GrannyGloom", "Ring"},
                                     {"TheKettle", "Boil"},
                                     {"TheCauldron", "Boil"},
                                     {"OldNoon", "Dial"},
                                     {"Grumble", "Storm"},
                                     {"KingTrouble", "Tantrum"}}) {
        SCOPED_TRACE(name);
        const Ref<Enemy> boss = Spawn(name, {0, 0, 5});
        EXPECT_FALSE(Begins(boss, move, 20));
        boss->actionManager->OnHPBarBreak();
        EXPECT_TRUE(Begins(boss, move, 7));
        World::Run(5);
        EXPECT_TRUE(Begins(boss, move, 20));
        Dismiss(boss);
    }
}

TEST_F(LateBosses, AboveNormalOneMoveIsAnother) {
    PlayerSaveDataManager::instance->currGameMode = GameMode::NightmareLevel;
    for (const auto& [name, action] : {std::pair{"GrannyGloom", "moreSpores"},
                                       {"TheKettle", "openLong"},
                                       {"OldNoon", "moreChimes"},
                                       {"Grumble", "twinSpiral"},
                                       {"KingTrouble", "throwThree"}}) {
        const Ref<Enemy> boss = Spawn(name, {0, 0, 5});
        World::Run(0.1);
        boss->HP *= 0.9f;
        bool isCast = false;
        boss->object->Child(action)->GetComponent<CharactorAction>()->onCast.Add(boss, [&] { isCast = true; });
        EXPECT_TRUE(World::RunUntil([&] { return isCast; }, 15)) << name;
        Dismiss(boss);
    }
}

TEST_F(LateBosses, OnWorldEndEachHasOneMoveMoreThatGoesWhenItFalls) {
    for (const auto& [name, move] : {std::pair{"OldTusk", "FirstCharge"},
                                     {"MireQueen", "LeapTogether"},
                                     {"MotherTangle", "Draw"},
                                     {"CaptainFuse", "Sprint"},
                                     {"BigPrickle", "Dive"},
                                     {"GreatWobble", "Split"},
                                     {"Greymuzzle", "Lunge"},
                                     {"SirRattle", "Hurl"},
                                     {"GrannyGloom", "Flee"},
                                     {"TheKettle", "Whistle"},
                                     {"OldNoon", "QuickChimes"},
                                     {"Grumble", "Rise"},
                                     {"KingTrouble", "Part"}})
        for (const GameMode mode : {GameMode::NormalLevel, GameMode::WorldEndLevel}) {
            SCOPED_TRACE(name);
            PlayerSaveDataManager::instance->currGameMode = mode;
            const Ref<Enemy> boss = Spawn(name, {0, 0, 5});
            World::Run(0.1);
            boss->HP *= 0.5f;
            boss->actionManager->OnHPBarBreak();
            EXPECT_EQ(Begins(boss, move, 20), mode == GameMode::WorldEndLevel);
            World::Run(1.2);
            Dismiss(boss);
            EXPECT_TRUE(World::RunUntil([] { return !FindAny<GroundPreview>(); }, 8));
        }
}

TEST_F(LateBosses, GrannyAndHerDoublesStandWhereSheStood) {
    const Ref<Enemy> granny = Spawn("GrannyGloom", {0, 0, 8});
    const Ref<Object> ring = Object::Create("ring");
    granny->GetComponentInChildren<TeleportAction>()->targetPos = {ring};
    for (const float x : {-7.f, 7.f}) {
        ring->SetPosition({x, 0, 4});
        ASSERT_TRUE(World::RunUntil([&] { return glm::distance(PlaceOf(granny), ring->Position()) < 0.5f; }, 10));
    }
    ASSERT_TRUE(World::RunUntil([&] { return !SonsOf(granny).empty(); }, 10));
    std::vector<int> places{RoundToInt(PlaceOf(granny).x)};
    for (const Ref<ActionManager>& son : SonsOf(granny)) places.push_back(RoundToInt(PlaceOf(son->character).x));
    std::ranges::sort(places);
    EXPECT_EQ(places, (std::vector{-7, 0, 7}));
    Dismiss(granny);
}

TEST_F(LateBosses, TheKettlesJetSweepsItsFanAndItsLidIsSoft) {
    for (const auto& [refuge, isHit] :
         {std::pair{glm::vec3(0, 0, -1), true}, {{-5, 0, 2}, true}, {{5, 0, 2}, true}, {{2, 0, 7}, false}, {{0, 0, -4}, false}}) {
        SCOPED_TRACE(ToText(refuge.x) + " " + ToText(refuge.z));
        hero->agent->Warp({0, 0, 0});
        const Ref<Enemy> kettle = Spawn("TheKettle", {0, 0, 6});
        ASSERT_TRUE(Begins(kettle, "Open", 5));
        EXPECT_EQ(LossIn(0.9), 0);
        hero->agent->Warp(refuge);
        EXPECT_NEAR(LossIn(2) / kettle->Final(BuffType::Attack), isHit ? 1.8f : 0, 0.3f);
        const float onBody = Hit(kettle, 5);
        EXPECT_NEAR(Hit(kettle->GetComponentInChildren<CharacterPart>(), 5), 2 * onBody, 1);
        Dismiss(kettle);
    }
}

TEST_F(LateBosses, ChimesTollAfterTwelveSecondsOrLeaveOldNoonDazed) {
    const Ref<Enemy> noon = Spawn("OldNoon", {0, 0, 3});
    World::Run(2);
    const float usual = Hit(noon, 20);
    noon->HP *= 0.9f;
    ASSERT_TRUE(World::RunUntil([&] { return SonsOf(noon).size() == 3; }, 6));
    Hit(SonsOf(noon).front()->character, 1e4f);
    EXPECT_FALSE(Begins(noon, "Toll", 11.9));
    ASSERT_TRUE(Begins(noon, "Toll", 3));
    hero->agent->Warp(PlaceOf(SonsOf(noon).front()->character) + glm::vec3(4, 0, 0));
    EXPECT_GT(LossIn(2), 1.7f * noon->Final(BuffType::Attack));
    EXPECT_TRUE(SonsOf(noon).empty());

    ASSERT_TRUE(World::RunUntil([&] { return SonsOf(noon).size() == 3; }, 25));
    for (const Ref<ActionManager>& chime : SonsOf(noon)) Hit(chime->character, 1e4f);
    ASSERT_TRUE(Begins(noon, "Dazed", 3));
    World::Run(0.5);
    EXPECT_NEAR(Hit(noon, 20), 1.5f * usual, 1);
    EXPECT_FALSE(Begins(noon, "Toll", 15));
}

TEST_F(LateBosses, TheStrawOxRagesByTheClock) {
    PlayerSaveDataManager::instance->currGameMode = GameMode::RaidBoss;
    const Ref<Enemy> ox = Spawn("TheStrawOx", {0, 0, 6});
    World::Run(2);
    Hit(ox, 5);
    EXPECT_FALSE(Begins(ox, "Enrage", 19));
    EXPECT_TRUE(Begins(ox, "Enrage", 7));
}

TEST_F(LateBosses, TheKingRushesIntoHisShadow) {
    const Ref<Enemy> king = Spawn("KingTrouble", {0, 0, 9});
    ASSERT_TRUE(Begins(king, "Charge", 8));
    const glm::vec3 shadow = PlaceOf(SonsOf(king).at(0)->character);
    EXPECT_LT(glm::length(shadow), 1.5f);
    hero->agent->Warp({5, 0, 0});
    EXPECT_EQ(LossIn(1.7), 0);
    EXPECT_LT(glm::distance(PlaceOf(king), shadow), 1.5f);
    EXPECT_TRUE(SonsOf(king).empty());
}

TEST_F(LateBosses, TheKingFallsOnlyAsAGiantWheneverHeIsStunned) {
    for (const double moment : {0.0, 0.5, 1.9, 2.3, 4.0}) {
        SCOPED_TRACE(moment);
        const Ref<Enemy> king = Spawn("KingTrouble", {0, 0, 6});
        king->object->GetComponent<Boss>()->HPLock = false;
        World::Run(5);
        for (int blow = 0; blow < 8; ++blow) Hit(king, 1e4f);
        World::Run(moment);
        king->ApplyStun(1);
        World::Run(9);
        ASSERT_FALSE(king->isDying);
        EXPECT_EQ(king->actionManager->object->name, "Giant");
        EXPECT_EQ(king->HP, king->Final(BuffType::MaxHP));
        EXPECT_GT(LossIn(10), 0);
        Hit(king, 1e4f);
        EXPECT_TRUE(king->isDying);
        Dismiss(king);
    }
}

}  // namespace
