// The foes as they are authored, against a hero who doesn't fight back.
#include "Field.h"
#include "engine/drawing/renderers/GroundPreview.h"
#include "engine/sound/AudioSource.h"
#include "engine/views/input/Input.h"
#include "game/actions/explosives/ExplodeArrow.h"
#include "game/control/enemies/BasicAI.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/EnemyScriptData.h"

using namespace game;

namespace {

struct Foes : EnduringHero {
    static bool IsWarned() { return bool(FindAny<GroundPreview>()); }
    // What is worse than a bite must have been shown for long enough. Returns how long the longest warning was.
    double WatchBlows(float attack, double seconds) {
        float last = hero->HP;
        double warnedSince = -1, warnedFor = 0, longest = 0;
        World::RunUntil(
            [&] {
                if (!IsWarned()) warnedSince = -1;
                else if (warnedSince < 0) warnedSince = Time::now;
                else warnedFor = Time::now - warnedSince;
                longest = std::max(longest, warnedFor);
                const float blow = (std::exchange(last, hero->HP) - hero->HP) / attack;
                EXPECT_LT(blow, warnedFor >= 0.8 ? 2.25f : 1.15f);
                return false;
            },
            seconds);
        return longest;
    }
    static void MakeChampion(Enemy& foe) {
        foe.randomSize = 0.4f;
        foe.isElite = true;
    }
    // Whether a foe that begins at one place hits a hero who stands still at another.
    bool Hurts(const char* name, const glm::vec3& from, const glm::vec3& at, const std::function<void(Enemy&)>& prepare = {}) {
        hero->agent->Warp(at);
        hero->HP = PLENTY;
        const Ref<Enemy> foe = Spawn(name, from, prepare);
        const bool hurts = World::RunUntil([&] { return hero->HP < PLENTY; }, 12);
        foe->Destroy();
        World::Run(3);  // its last shots
        return hurts;
    }
    static void Fell(const Ref<Character>& foe) { foe->ITakeDamage(Side::Hero, 1e4f, DamageKind::Pure, 0, false, true); }
    bool AreGone() {
        return World::RunUntil([&] { return enemies->enemyGroups.empty() && !IsWarned(); }, 8);
    }
};

struct Pace {
    const char* name;
    float seconds;  // for damage worth its attack
    bool showsBlows;
};
void PrintTo(const Pace& pace, std::ostream* out) { *out << pace.name; }
struct EachFoe : Foes, testing::WithParamInterface<Pace> {};

TEST_P(EachFoe, HurtsAtItsPaceAndShowsWhatIsWorseThanABite) {
    const Ref<Enemy> foe = Spawn(GetParam().name, {0, 0, 8});
    const float attack = foe->Final(BuffType::Attack);
    ASSERT_TRUE(World::RunUntil([&] { return hero->HP < PLENTY; }, 8));
    World::Run(0.5);

    constexpr float SECONDS = 40;
    const float before = hero->HP;
    const double longest = WatchBlows(attack, SECONDS);
    EXPECT_NEAR((before - hero->HP) / attack * GetParam().seconds / SECONDS, 1, 0.25f);
    EXPECT_EQ(longest > 0.5, GetParam().showsBlows);
}

INSTANTIATE_TEST_SUITE_P(All, EachFoe,
                         testing::Values(Pace{"Sprout", 1.4f, false}, Pace{"Scuttler", 1.4f, false}, Pace{"Bat", 1.4f, false},
                                         Pace{"Slimelet", 1.4f, false}, Pace{"Wolf", 1.4f, true}, Pace{"Thornling", 1.8f, true},
                                         Pace{"Mudhopper", 1.8f, true}, Pace{"Goblin", 1.8f, true}, Pace{"Rattler", 1.8f, true},
                                         Pace{"Slime", 1.8f, true}, Pace{"Webber", 2.4f, false}, Pace{"Slinger", 2.4f, false},
                                         Pace{"Bonebow", 2.4f, true}, Pace{"Wisp", 2.4f, false}, Pace{"Gloomcap", 3.2f, true},
                                         Pace{"Prickle", 3.2f, false}, Pace{"Drummer", 3.2f, true}, Pace{"Imp", 3.2f, true},
                                         Pace{"Lampeye", 3.2f, true}, Pace{"Bristleback", 3, true}, Pace{"Golem", 3, true},
                                         Pace{"BigBramble", 3.2f, true}, Pace{"OldTusk", 2.5f, true}, Pace{"MireQueen", 2.5f, true},
                                         Pace{"MotherTangle", 2.5f, true}, Pace{"CaptainFuse", 2.5f, true}, Pace{"BigPrickle", 2.5f, true},
                                         Pace{"Greymuzzle", 2.5f, true}, Pace{"SirRattle", 2.5f, true}, Pace{"MajorRocket", 2.5f, true},
                                         Pace{"Whitefang", 2.5f, true}, Pace{"GrannyGloom", 4.2f, true}, Pace{"TheKettle", 2.5f, true},
                                         Pace{"OldNoon", 2.5f, true}, Pace{"Grumble", 3.2f, true}, Pace{"KingTrouble", 2.5f, true}),
                         [](const auto& info) { return info.param.name; });

TEST_F(Foes, WhatTheyLearnAboveNormalIsAsFairAsWhatTheyKnew) {
    PlayerSaveDataManager::instance->currGameMode = GameMode::NightmareLevel;
    struct Learner {
        const char* name;
        int leaves = 0;  // so many others when it falls
    };
    for (const auto& [name, leaves] :
         {Learner{"Sprout"}, {"Scuttler"}, {"Bat"},    {"Wolf"},    {"Thornling", 2}, {"Mudhopper"}, {"Goblin"},
          {"Rattler", 1},    {"Slime", 4}, {"Webber"}, {"Slinger"}, {"Bonebow"},      {"Wisp"},      {"Gloomcap"},
          {"Prickle"},       {"Drummer"},  {"Imp"},    {"Lampeye"}, {"Bristleback"},  {"Golem"}}) {
        SCOPED_TRACE(name);
        hero->agent->Warp({0, 0, 0});
        hero->HP = PLENTY;
        const Ref<Enemy> foe = Spawn(name, {0, 0, 4});
        const float attack = foe->Final(BuffType::Attack);
        WatchBlows(attack, 20);
        const float blows = (PLENTY - hero->HP) / attack;
        EXPECT_GT(blows, 5);
        EXPECT_LT(blows, 22);
        Fell(foe);
        World::Run(1);
        EXPECT_EQ(enemies->GroupCount(), leaves);
        enemies->ForceRemoveEnemies();
        EXPECT_TRUE(AreGone());
    }
}

// A leap strikes with the value of its last update.
TEST_F(Foes, AChampionsFuryCountsForItsLeaps) {
    PlayerSaveDataManager::instance->currGameMode = GameMode::HellLevel;
    const Ref<Enemy> frog = Spawn("Mudhopper", {0, 0, 9}, [](Enemy& foe) {
        MakeChampion(foe);
        foe.enlarged = true;  // always a furious one
    });
    EXPECT_EQ(frog->actionManager->actions[0]->action->actionValue, frog->Final(BuffType::Attack));
}

TEST_F(Foes, AChampionsShotReachesWhomItAimsAt) {
    for (const char* name : {"Webber", "Slinger", "Bonebow", "Wisp", "Gloomcap", "Prickle", "Imp", "Lampeye"})
        for (const float away : {11.f, 0.7f}) EXPECT_TRUE(Hurts(name, {0.5f, 0, away}, {0, 0, 0}, MakeChampion)) << name << " " << away;
}

TEST_F(Foes, AShooterLeavesWhatItsShotsHit) {
    Wall({2.9f, 0, 2.5f}, {3, 0.6f});
    Wall({1.3f, 0, -2.5f}, {0.3f, 0.3f}, "Prop");
    // In the open behind the wall's corner; close to it; behind a lantern.
    for (const char* name : {"Slinger", "Bonebow", "Wisp", "Gloomcap"})
        for (const glm::vec3& place : {glm::vec3(1.3f, 0, 0), glm::vec3(1.5f, 0, 1.9f), glm::vec3(1.3f, 0, -3.5f)}) {
            EXPECT_TRUE(Hurts(name, {1.3f, 0, 5}, place)) << name << " " << place.z;
            EXPECT_TRUE(Hurts(name, {1.3f, 0, 5}, place, MakeChampion)) << name << " " << place.z << " champion";
        }
}

TEST_F(Foes, WhoShootsOrLeapsHitsAcrossWater) {
    Wall({0, 0, 2.2f}, {8, 1}, "Barrier");
    for (const char* name : {"Slinger", "Bonebow", "Wisp", "Gloomcap", "Lampeye", "Mudhopper"}) {
        hero->agent->Warp({0, 0, 0});
        hero->HP = PLENTY;
        const Ref<Enemy> foe = Spawn(name, {0, 0, 4});
        World::RunUntil([&] { return hero->HP < PLENTY || std::abs(PlaceOf(foe).x) > 1; }, 8);
        EXPECT_LT(hero->HP, PLENTY) << name;
        foe->Destroy();
        World::Run(3);  // its last shots
    }
}

TEST_F(Foes, TheLineOfAnArrowIsAsLongAsItsWay) {
    struct Shot {
        const char* wall;
        bool isChampion;
        float length;
    };
    for (const auto& [wall, isChampion, length] :
         {Shot{"Barrier", false, 9.3f}, {"Barrier", true, 9.3f}, {"Prop", false, 3}, {"Prop", true, 3}}) {
        SCOPED_TRACE(std::string(wall) + (isChampion ? " champion" : ""));
        const Ref<Enemy> foe = Spawn("Bonebow", {0, 0, 6}, [&](Enemy& enemy) {
            if (isChampion) MakeChampion(enemy);
        });
        ASSERT_TRUE(World::RunUntil(IsWarned, 8));
        const Ref<GroundPreview> line = FindAny<GroundPreview>();
        const Ref<Object> screen = Object::Create("wall", stage->Child("Field"));
        screen->layer = Layers::Named(wall);
        screen->SetPosition(line->object->Position() + line->object->Forward() * 3.5f + glm::vec3(0, 1, 0));
        screen->SetRotation(line->object->Rotation());
        screen->AddComponent<BoxCollider>()->SetSize({8, 2, 1});
        World::Run(0.1);
        EXPECT_NEAR(line->size.y * line->object->WorldScale().z, length, 0.1f);
        DestroyAtOnce(screen);
        foe->Destroy();
        EXPECT_TRUE(AreGone());
    }
}

TEST_F(Foes, TheMarkOfALobbedShotStaysUntilItBursts) {
    Spawn("Gloomcap", {0, 0, 5.5f}, MakeChampion);  // throws from the greatest height
    ASSERT_TRUE(World::RunUntil(IsWarned, 8));
    const Ref<GroundPreview> mark = FindAny<GroundPreview>();
    const Ref<ExplodeArrow> shell = FindAny<ExplodeArrow>();
    ASSERT_TRUE(World::RunUntil([&] { return shell->explosed; }, 3));
    EXPECT_TRUE(mark->object->Active());
}

TEST_F(Foes, ADrummersRedGroundIsFullWhenItStrikes) {
    Spawn("Drummer", {0, 0, 8});
    float filled = 0;
    const auto isHurt = [&] {
        if (const Ref<GroundPreview> red = FindAny<GroundPreview>()) filled = red->fillAmount;
        return hero->HP < PLENTY;
    };
    for (int blow = 0; blow < 3; ++blow) {  // it drums in between
        ASSERT_TRUE(World::RunUntil(isHurt, 10));
        EXPECT_GT(filled, 0.9f);
        hero->HP = PLENTY;
        World::Run(0.5);
    }
}

TEST_F(Foes, WhoStepsOffTheRedGroundIsNotHit) {
    for (const char* name : {"Thornling", "Goblin", "Mudhopper", "Bristleback", "Wolf", "Gloomcap", "Imp", "Fusehead", "Bonebow", "Lampeye",
                             "Golem", "BigBramble", "OldTusk", "MireQueen", "GrannyGloom", "OldNoon", "KingTrouble"}) {
        SCOPED_TRACE(name);
        hero->agent->Warp({0, 0, 0});
        const Ref<Enemy> foe = Spawn(name, {0, 0, 4});
        ASSERT_TRUE(World::RunUntil(IsWarned, 5));
        World::Run(0.35);  // to notice it
        Input::TellKey("D", true);
        World::Run(0.8);
        Input::TellKey("D", false);
        World::RunUntil([] { return !IsWarned(); }, 1);
        World::Run(0.3);
        EXPECT_EQ(std::exchange(hero->HP, PLENTY), PLENTY);
        if (foe) foe->Destroy();
        EXPECT_TRUE(AreGone());
    }
}

TEST_F(Foes, WhoChargesComesRoundTheWater) {
    Wall({1.2f, 0, 1.2f}, {1.6f, 1.6f}, "Barrier");
    for (const char* name : {"Bristleback", "Wolf"}) {
        hero->HP = PLENTY;
        const Ref<Enemy> foe = Spawn(name, {2.5f, 0, 2.5f});
        EXPECT_TRUE(World::RunUntil([&] { return hero->HP < PLENTY; }, 10)) << name;
        Fell(foe);
        EXPECT_TRUE(AreGone());
    }
}

TEST_F(Foes, NoneIsStuckAfterAStunAtAnyMomentOfItsMove) {
    for (const char* name : {"Thornling", "Mudhopper", "Bristleback", "Scuttler", "Wolf", "Lampeye", "OldTusk", "MireQueen", "MotherTangle",
                             "BigPrickle", "GreatWobble", "Greymuzzle", "SirRattle", "GrannyGloom", "TheKettle", "OldNoon", "Grumble"})
        for (const double moment : {0.1, 0.6, 1.1, 1.6}) {
            SCOPED_TRACE(name + (" " + std::to_string(moment)));
            hero->agent->Warp({0, 0, 0});
            const Ref<Enemy> foe = Spawn(name, {0, 0, 4});
            ASSERT_TRUE(World::RunUntil([&] { return foe->actionManager->currPlayingAction != nullptr; }, 5));
            World::Run(moment);
            foe->ApplyStun(1);
            World::Run(1.2);
            hero->HP = PLENTY;
            EXPECT_TRUE(World::RunUntil([&] { return hero->HP < PLENTY; }, 7));
            EXPECT_LT(PlaceOf(foe).y, 4);
            Fell(foe);
            if (!foe->isDying) foe->Destroy();
            EXPECT_TRUE(AreGone());
        }
}

TEST_F(Foes, SomeBringOthersOrGoByThemselves) {
    const Ref<Enemy> slime = Spawn("Slime", {0, 0, 8});
    Fell(slime);
    World::Run(1);
    EXPECT_EQ(enemies->GroupCount(), 2);
    enemies->ForceRemoveEnemies();
    ASSERT_TRUE(AreGone());

    const Ref<Enemy> nest = Spawn("Nest", {0, 0, 8});
    World::Run(1);
    EXPECT_EQ(enemies->GroupCount(), 4);
    Fell(nest);
    ASSERT_TRUE(AreGone());

    hero->HP = PLENTY;
    const float attack = Spawn("Fusehead", {0, 0, 4})->Final(BuffType::Attack);
    ASSERT_TRUE(AreGone());
    EXPECT_NEAR(PLENTY - hero->HP, 2 * attack, 0.3f * attack);
}

TEST_F(Foes, ATreasureThiefHidesUntilItIsFoundAndLeavesLater) {
    const Ref<Enemy> thief = Spawn("Pinch", {0, 0, 9});
    const Ref<AudioSource> loot = thief->GetComponentInChildren<AudioSource>();
    World::Run(30);
    EXPECT_EQ(enemies->GroupCount(), 0);
    EXPECT_EQ(loot->volume, 0);
    hero->agent->Warp({0, 0, 7});
    World::Run(1.5);
    EXPECT_GT(loot->volume, 0.1f);
    World::Run(1.5);
    EXPECT_EQ(enemies->GroupCount(), 1);
    EXPECT_GT(Apart(thief, hero), 2.5f);
    EXPECT_TRUE(thief->readyToHit());
    World::Run(20);
    EXPECT_FALSE(thief);
}

TEST_F(Foes, BossesRageAtHalfHealthAndTheQueensFrogsLeaveWithHer) {
    for (const char* name : {"OldTusk", "MireQueen"}) {
        const Ref<Enemy> boss = Spawn(name, {0, 0, 6});
        World::Run(3);
        EXPECT_FALSE(boss->GetComponent<BasicAI>()->rage);
        boss->HP *= 0.4f;
        World::Run(12);
        EXPECT_TRUE(boss->GetComponent<BasicAI>()->rage);
        EXPECT_EQ(boss->buffs.size(), 1u);
        EXPECT_EQ(enemies->GroupCount(), name == std::string("OldTusk") ? 1 : 3);
        boss->Death(false);
        EXPECT_TRUE(AreGone()) << name;
    }
}

}  // namespace
