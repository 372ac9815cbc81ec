// Each ability that a run offers is tried in two fights that are the same but for it: what its text promises must grow.
#include "Sparring.h"
#include "engine/drawing/models/Material.h"
#include "engine/drawing/models/Model.h"
#include "engine/drawing/renderers/Part.h"
#include "game/actions/core/CharactorAction.h"
#include "game/data/abilities/RandomSkillDatabase.h"
#include "game/run/items/MapItem.h"
#include "game/run/maps/MapData.h"
#include "game/run/maps/MapManager.h"

using namespace game;

namespace {

// The ability is picked between the two. A measure answers what is the better, the larger it is.
struct Trial {
    float (*measure)(Sparring&);
    void (*before)(Sparring&) = [](Sparring&) {};
};

// --- Before the pick ---

void Wounded(Sparring& ring) { ring.hero->HP *= 0.4f; }
void WithFullBar(Sparring& ring) { ring.bar->AddSP(ring.bar->maxSP); }
void WithCoinsToFind(Sparring& ring) { ring.party->dropRateDict["Item_Coin"] = 1; }  // as a level says
void WithExtraHealth(Sparring&) { Tables::Find<AbilityScriptableObject>("ThickSkin")->ApplyAbility(false, nullptr, false); }

// --- Measures ---

// Three foes in a row ahead, and one beside them.
void Engage(Sparring& ring) {
    for (const glm::vec3& place : {glm::vec3(0, 0, 2), {0, 0, 3}, {0, 0, 4.2f}, {1.6f, 0, 2.6f}}) ring.AddFoe(place);
}

float Damage(Sparring& ring) {
    Engage(ring);
    World::Run(25);
    return ring.Dealt();
}

// For what goes by its victim's health: these foes have that of six hits, as in a run, and are filled up in every frame.
float DamageToOrdinaryFoes(Sparring& ring) {
    const float health = 6 * ring.hero->Final(BuffType::Attack);
    Engage(ring);
    for (const Ref<Enemy>& foe : ring.foes) {
        foe->InitProperty(BuffType::MaxHP, health);
        foe->HP = health;
    }
    float dealt = 0;
    for (const double end = Time::now + 25; Time::now < end; World::Frame())
        for (const Ref<Enemy>& foe : ring.foes) dealt += health - std::exchange(foe->HP, health);
    return dealt;
}

float DamageAfterATap(Sparring& ring, double seconds) {
    Engage(ring);
    World::Run(6);
    const float before = ring.Dealt();
    ring.Tap();
    World::Run(seconds);
    return ring.Dealt() - before;
}
float TapDamage(Sparring& ring) { return DamageAfterATap(ring, 3); }
float DashDamage(Sparring& ring) { return DamageAfterATap(ring, 0.4); }  // before the next attack

float BiggestBlowAfterATap(Sparring& ring) {
    ring.AddFoe({0, 0, 4});
    World::Run(6);
    ring.Tap();
    float dealt = ring.Dealt(), biggest = 0;
    for (const double end = Time::now + 3; Time::now < end; dealt = ring.Dealt()) {
        World::Frame();
        biggest = std::max(biggest, ring.Dealt() - dealt);
    }
    return biggest;
}

float HoldDamage(Sparring& ring) {
    Engage(ring);
    World::Run(7);
    const float before = ring.Dealt();
    ring.Hold(1.4);
    return ring.Dealt() - before;
}

float DamageWithAFoeBetween(Sparring& ring) {
    ring.AddFoe({0, 0, 5});
    World::Run(2);
    const Ref<Enemy> between = ring.AddFoe(ring.party->characters.back()->object->Position() * 0.3f);
    ring.party->characters.back()->actionManager->operatedByPanda = true;
    World::Run(5);
    return Sparring::FOE_HP - between->HP;
}

float DamageForAFallenFriend(Sparring& ring) {
    Engage(ring);
    World::Run(1);
    ring.party->characters.at(1)->Death(/*isFall=*/false);
    World::Run(4);
    return ring.Dealt();
}

float DamageWhenHit(Sparring& ring) {
    ring.AddFoe({0, 0, -2.4f});
    World::Run(1);
    const float before = ring.Dealt();
    ring.Hit(5);
    return ring.Dealt() - before;
}

// For so many seconds of a fight the first foe is so.
template <bool (*isSo)(Enemy&)> float SecondsThatAFoe(Sparring& ring) {
    Engage(ring);
    float seconds = 0;
    World::RunUntil([&] { return seconds += isSo(*ring.foes[0]) ? Time::delta : 0, false; }, 25);
    return seconds;
}
bool IsStunned(Enemy& foe) { return foe.stunTimer > 0; }
bool IsFooled(Enemy& foe) { return foe.currTarget && !foe.currTarget.As<Hero>(); }
bool IsSlowed(Enemy& foe) { return foe.finalMovingSpeed < foe.selfBaseProperties.GetTypeValue(BuffType::MovingSpeed); }

float Kills(Sparring& ring) {
    Engage(ring);
    for (const Ref<Enemy>& foe : ring.foes) foe->HP = Sparring::FOE_HP / 10;
    World::Run(2);
    return static_cast<float>(std::ranges::count_if(ring.foes, [](const Ref<Enemy>& foe) { return foe->isDying; }));
}

float Push(Sparring& ring) {
    ring.AddFoe({0, 0, 2})->InitProperty(BuffType::RepelResist, 1);
    World::Run(0.8);
    return ring.foes[0]->object->Position().z - 2;
}

float Health(Sparring& ring) { return ring.hero->HP; }

float HealthAfterAFight(Sparring& ring) {
    Damage(ring);
    return ring.hero->HP;
}

float HealthFromAKill(Sparring& ring) {
    const float before = ring.hero->HP;
    ring.AddFoe({0, 0, 2})->HP = 1;
    World::Run(2);
    return ring.hero->HP - before;
}

float HealthUnderFire(Sparring& ring) {
    for (int i = 0; i < 100; ++i) {
        World::Run(0.2);
        ring.hero->ITakeDamage(Side::Enemy, 2.f, glm::vec3(0), DamageKind::Melee, 0.f, /*isCritical=*/false);
        if (ring.hero->HP < 10) return static_cast<float>(i);
    }
    return 100;
}

float HealthAfterAHeavyHit(Sparring& ring) {
    World::Run(7);
    ring.Hit(100);
    return ring.hero->HP;
}

float HealthAfterAHitInAFight(Sparring& ring) {
    Engage(ring);
    World::Run(2);
    ring.Hit(100);
    return ring.hero->HP;
}

float HealthAfterADeadlyHit(Sparring& ring) {
    ring.Hit(1000);
    return std::max(ring.hero->HP, 0.f);
}

template <int damage, bool isFrontal> float HealthAfterAHitWhileWalking(Sparring& ring) {
    ring.Walk();
    ring.Hit(damage, isFrontal ? ring.hero->object->Forward() : -ring.hero->object->Forward());
    return std::max(ring.hero->HP, 0.f);
}

float HealthAfterAHitOnThePuppet(Sparring& ring) {
    World::Run(1);
    ring.party->characters.back()->ITakeDamage(Side::Enemy, 100.f, glm::vec3(0), DamageKind::Melee, 0.f, /*isCritical=*/false);
    return ring.hero->HP;
}

float SP(Sparring& ring) {
    ring.AddFoe({0, 0, 2});
    World::Run(4);
    return ring.bar->currSP;
}

float SPAfterATap(Sparring& ring) {
    ring.Tap();
    World::Run(2);
    return ring.bar->currSP;
}

float Speed(Sparring& ring) {
    ring.Walk();
    World::Run(1);
    return glm::length(ring.hero->object->Position());
}

float SpeedAfterATap(Sparring& ring) {
    TapDamage(ring);
    return ring.hero->finalMovingSpeed;
}

float CoinsWhenHit(Sparring& ring) {
    const Ref<Object> map = Object::Create("map");
    map->SetActive(false);  // it has no rooms to start
    Object::Create("maps")->AddComponent<MapManager>()->mapData = map->AddComponent<MapData>();
    ring.Hit(5);
    World::Run(0.2);
    return static_cast<float>(FindAll<MapItem>(/*inactiveToo=*/true).size());
}

float CoinChance(Sparring& ring) { return ring.party->dropRateDict.Get("Item_Coin", 0); }
float Experience(Sparring& ring) { return ring.party->groupInGameExpBuff; }
float RevivalSpeed(Sparring& ring) { return 1 / ring.party->groupReviveBuff; }
float CompanionsAttack(Sparring& ring) { return ring.party->characters.at(1)->Final(BuffType::Attack); }

const std::map<std::string, Trial> TRIALS = {
    {"SharpEdge", {Damage}},
    {"ThickSkin", {Health}},
    {"QuickHands", {Damage}},
    {"LightFeet", {Speed}},
    {"KeenEye", {Damage}},
    {"FullHeal", {Health, Wounded}},
    {"GoldFind", {CoinChance, WithCoinsToFind}},
    {"FieldRations", {Health, Wounded}},
    {"FastLearner", {Experience}},
    {"LoyalFriends", {RevivalSpeed}},
    {"PackSpirit", {CompanionsAttack}},
    {"StoneCoat", {HealthAfterAHeavyHit}},
    {"ColdSnap", {SecondsThatAFoe<IsSlowed>}},
    {"NettleRash", {Damage}},
    {"HotPepper", {Damage}},
    {"Bonk", {SecondsThatAFoe<IsStunned>}},
    {"Static", {Damage}},
    {"LastStraw", {Kills}},
    {"Haymaker", {Damage}},
    {"SoupSpoon", {HealthAfterAFight, Wounded}},
    {"Temper", {Damage, Wounded}},
    {"FullOfBeans", {Damage, WithFullBar}},
    {"SnackBreak", {HealthFromAKill, Wounded}},
    {"Nibble", {HealthAfterAFight, Wounded}},
    {"DeepBreath", {SP}},
    {"BigPush", {Push}},
    {"GlassJaw", {Damage}},
    {"BellyFlop", {Damage, WithExtraHealth}},
    {"Rhythm", {Damage}},
    {"PepTalk", {CompanionsAttack}},
    {"Blink", {HealthUnderFire}},
    {"SoapBubble", {HealthAfterAHeavyHit}},
    {"NineLives", {HealthAfterADeadlyHit}},
    {"Prickly", {DamageWhenHit}},
    {"LooseChange", {CoinsWhenHit}},
    {"StiffLip", {HealthAfterAHeavyHit, WithFullBar}},
    {"FallingAcorns", {Damage}},
    {"RingOfLeaves", {Damage}},
    {"Campfire", {HealthAfterAFight, Wounded}},
    {"StrayBee", {DamageToOrdinaryFoes}},
    {"Squibs", {TapDamage}},
    {"Hoopla", {Damage}},
    {"Hiccup", {Damage}},
    {"Marbles", {Damage}},
    {"Snowman", {SecondsThatAFoe<IsSlowed>}},
    {"Lighthouse", {Damage}},
    {"Scarecrow", {SecondsThatAFoe<IsFooled>, Wounded}},
    {"AngryFriends", {DamageForAFallenFriend}},
    {"PumpkinRow", {Damage}},
    {"Balloons", {Damage}},
    {"Ninepins", {TapDamage}},
    {"Umbrella", {HealthAfterAHitInAFight}},

    {"ThornBurst", {Damage}},
    {"Parry", {HealthAfterAHitWhileWalking<100, true>}},
    {"AllRoundGuard", {HealthAfterAHitWhileWalking<100, false>}},
    {"FaithfulHeart", {HealthAfterAHitWhileWalking<1000, true>}},
    {"LongWick", {TapDamage}},
    {"BrightMind", {SP}},
    {"WarmGlow", {HealthAfterAFight, Wounded}},
    {"StarShower", {TapDamage}},
    {"BouncingArrows", {Damage}},
    {"SteadyAim", {Damage}},
    {"PiercingArrows", {Damage}},
    {"FireArrows", {Damage}},
    {"LoudBell", {SecondsThatAFoe<IsStunned>}},
    {"Echo", {Damage}},
    {"Evensong", {TapDamage}},
    {"Encore", {SPAfterATap}},
    {"OakHeart", {HealthAfterAHitOnThePuppet}},
    {"ComeAlong", {TapDamage}},
    {"Tripwire", {DamageWithAFoeBetween}},
    {"Carousel", {DamageWithAFoeBetween}},
    {"FullBarn", {HoldDamage}},
    {"Threshing", {DashDamage}},
    {"FourthWind", {SPAfterATap}},
    {"LateHarvest", {TapDamage}},
    {"MorePowder", {Damage}},
    {"QuickFuse", {SpeedAfterATap}},
    {"BigBang", {TapDamage}},
    {"HeldBreath", {BiggestBlowAfterATap}},
};

// By how much the measure grows, where the text names a number that the fight can show.
const std::map<std::string, float> FACTORS = {
    {"SharpEdge", 1.25f}, {"ThickSkin", 1.2f},   {"LightFeet", 1.15f}, {"FastLearner", 1.2f}, {"PackSpirit", 1.15f},
    {"Temper", 1.6f},     {"FullOfBeans", 1.4f}, {"BigPush", 1.6f},    {"GlassJaw", 1.55f},   {"PepTalk", 1.4f},
    {"LongWick", 1.3f},   {"BrightMind", 1.33f}, {"Threshing", 1.6f},  {"LateHarvest", 1.5f}, {"HeldBreath", 1.5f},
};

float Try(const std::string& hero, const std::string& key, bool isPicked) {
    const Trial& trial = TRIALS.at(key);
    const bool hasFriend = trial.measure == CompanionsAttack || trial.measure == DamageForAFallenFriend;
    Sparring ring(hero, hasFriend ? std::vector<std::string>{"Pip"} : std::vector<std::string>());
    trial.before(ring);
    if (isPicked)
        Tables::Find<AbilityScriptableObject>(key)->ApplyAbility(/*skipBasicRecalculate=*/false, nullptr, /*oppositeSkill=*/false);
    World::Run(0.2);
    return trial.measure(ring);
}

// A list of the table, and who tries it.
struct Abilities : testing::TestWithParam<std::pair<std::size_t, std::string>> {};

TEST_P(Abilities, DoWhatTheirTextsSay) {
    constexpr float MOST_DAMAGE = 4;  // times as much: what hits the whole row of foes comes near it
    const auto& [list, hero] = GetParam();
    const auto abilities = Tables::Get<RandomSkillDatabase>()->abilitiesData.at(list).ability;
    EXPECT_EQ(abilities.size(), list == 0 ? 52u : 4u);
    std::map<std::pair<decltype(Trial::measure), decltype(Trial::before)>, float> bare;  // many trials are the same fight
    for (const auto& ability : abilities) {
        if (std::ranges::count(ability->excludeHeroID, hero == "Tobin" ? 4 : hero == "Odo" ? 6 : 1) > 0) continue;
        ASSERT_TRUE(TRIALS.contains(ability->key)) << "TRIALS has to tell what " << ability->key << " gives more of";
        const std::pair fight(TRIALS.at(ability->key).measure, TRIALS.at(ability->key).before);
        if (!bare.contains(fight)) bare[fight] = Try(hero, ability->key, /*isPicked=*/false);
        const float without = bare[fight], with = Try(hero, ability->key, /*isPicked=*/true);
        EXPECT_GT(with, without * 1.04f) << ability->key;
        const bool isDamage = fight.first == Damage || fight.first == DamageToOrdinaryFoes;
        EXPECT_TRUE(!isDamage || with < without * MOST_DAMAGE) << ability->key << ": " << with << " for " << without;
        if (const auto said = FACTORS.find(ability->key); said != FACTORS.end()) {
            EXPECT_NEAR(with / without, said->second, 0.1f) << ability->key;
        }
        EXPECT_NE(ability->GetTranslatedDesc(/*inEquipment=*/false, /*highlight=*/false), ability->name);
    }
}

using List = std::pair<std::size_t, std::string>;
INSTANTIATE_TEST_SUITE_P(, Abilities,
                         testing::Values(List{0, "Alder"}, List{0, "Tobin"}, List{0, "Odo"}, List{1, "Alder"}, List{2, "Maren"},
                                         List{4, "Tobin"}, List{5, "Hazel"}, List{6, "Odo"}, List{7, "Juniper"}, List{8, "Tansy"}),
                         [](const auto& test) { return test.param.second + (test.param.first == 0 ? "Shared" : "Own"); });

// The boss of a raid stands alone, so a card that he doesn't feel is wasted there.
TEST(AbilitiesMeet, ARaidOffersWhatHoldsFoesUpOnlyIfItHoldsItsBossUp) {
    for (const char* key : {"ColdSnap", "Bonk", "Snowman", "Scarecrow"}) {
        Sparring ring("Alder");
        Wounded(ring);
        const auto ability = Tables::Find<AbilityScriptableObject>(key);
        ability->ApplyAbility(/*skipBasicRecalculate=*/false, nullptr, /*oppositeSkill=*/false);
        Enemy& boss = *ring.AddFoe({0, 0, 2}, "TheStrawOx");
        const bool isHeldUp = World::RunUntil([&] { return IsSlowed(boss) || IsStunned(boss) || IsFooled(boss); }, 25);
        EXPECT_EQ(isHeldUp, std::ranges::count(Tables::Get<RandomSkillDatabase>()->idleInRaids, ability) == 0) << key;
    }
}

TEST(AbilitiesMeet, ARaidOffersWhatHurtsOnlyIfItHurtsItsLoneBossMore) {
    for (const auto& [hero, key] : std::vector<std::pair<std::string, std::string>>{{"Tobin", "SharpEdge"},
                                                                                    {"Tobin", "NettleRash"},
                                                                                    {"Tobin", "HotPepper"},
                                                                                    {"Tobin", "BouncingArrows"},
                                                                                    {"Tobin", "PiercingArrows"},
                                                                                    {"Tobin", "FireArrows"},
                                                                                    {"Tansy", "BigBang"}}) {
        const auto ability = [&] { return Tables::Find<AbilityScriptableObject>(key); };  // each fight reads the tables anew
        const auto damage = [&](bool isPicked) {
            Sparring ring(hero);
            if (isPicked) ability()->ApplyAbility(/*skipBasicRecalculate=*/false, nullptr, /*oppositeSkill=*/false);
            ring.AddFoe({0, 0, 2}, "TheStrawOx");
            World::Run(25);
            return ring.Dealt();
        };
        const bool isWorthIt = damage(true) > damage(false) * 1.04f;
        EXPECT_EQ(isWorthIt, std::ranges::count(Tables::Get<RandomSkillDatabase>()->idleInRaids, ability()) == 0) << key;
    }
}

TEST(AbilitiesMeet, ABigPushIsThatOfTheCardsToo) {
    Sparring ring("Alder");
    Tables::Find<AbilityScriptableObject>("Prickly")->ApplyAbility(/*skipBasicRecalculate=*/false, nullptr, /*oppositeSkill=*/false);
    World::Run(0.2);
    const Ref<CharactorAction> prick = ring.hero->actionManager->AddedActions.back()->action;
    const float before = prick->RepelForce();
    Tables::Find<AbilityScriptableObject>("BigPush")->ApplyAbility(/*skipBasicRecalculate=*/false, nullptr, /*oppositeSkill=*/false);
    EXPECT_NEAR(prick->RepelForce(), 1.6f * before, 1e-4);
}

// Three arrows burst in place of one, but not one more for each foe in each blast.
TEST(AbilitiesMeet, ArrowsThatBounceAndBurstDontMultiply) {
    const auto damage = [](const std::vector<const char*>& cards) {
        Sparring ring("Tobin");
        for (const char* key : cards)
            Tables::Find<AbilityScriptableObject>(key)->ApplyAbility(/*skipBasicRecalculate=*/false, nullptr, /*oppositeSkill=*/false);
        for (const float x : {-0.6f, -0.2f, 0.2f, 0.6f}) ring.AddFoe({x, 0, 3});
        World::Run(10);
        return ring.Dealt();
    };
    const float bursting = damage({"FireArrows"}), both = damage({"BouncingArrows", "FireArrows"});
    EXPECT_GT(both, bursting);
    EXPECT_LT(both, bursting * 2);
}

// Maren strikes every 1.3 s, and the toy car alone takes part in every other attack.
TEST(AbilitiesMeet, WhatComesAlongWithAttacksAllGetsItsTurn) {
    Sparring ring("Maren");
    for (const char* key : {"Worn_ToyCar", "FallingAcorns", "Marbles", "PumpkinRow"})
        Tables::Find<AbilityScriptableObject>(key)->ApplyAbility(/*skipBasicRecalculate=*/false, nullptr, /*oppositeSkill=*/false);
    World::Run(0.2);
    std::map<std::string, int> casts;
    for (const auto& situation : ring.hero->actionManager->AddedActions)
        if (situation->condition == ActionSituation::Condition::OnAttackReal)
            situation->action->onTrigger.Add([&count = casts[situation->action->object->name]] { ++count; });
    EXPECT_EQ(casts.size(), 4u);
    Engage(ring);
    World::Run(30);
    for (const auto& [name, count] : casts) EXPECT_GE(count, 3) << name;
}

TEST(AbilitiesMeet, TheColdColoursAFoeWhoKeepsHisFaceAndGetsHisColoursBack) {
    Sparring ring("Alder");
    Tables::Find<AbilityScriptableObject>("ColdSnap")->ApplyAbility(false, nullptr, false);
    const std::vector<Ref<Renderer>> body = ring.AddFoe({0, 0, 2}, "Goblin")->GetComponentInChildren<Model>()->Renderers();
    const auto colours = [&] {
        std::vector<glm::vec4> all;
        for (const Ref<Renderer>& part : body) all.push_back(part->SharedMaterial()->colour);
        return all;
    };
    const std::vector<glm::vec4> own = colours();
    ASSERT_TRUE(World::RunUntil([&] { return colours() != own; }, 3));
    for (std::size_t i = 0; i < own.size(); ++i)
        for (std::size_t other = 0; other < own.size(); ++other)
            EXPECT_EQ(own[i] == own[other], colours()[i] == colours()[other]) << "what could be told apart still can";
    ring.hero->actionManager->operatedByPanda = true;
    World::Run(4);
    EXPECT_EQ(colours(), own);
}

TEST(AbilitiesMeet, ABarnIsFullWithFiveSheavesAlsoWhenSomeLayThereBefore) {
    Sparring ring("Juniper");
    Engage(ring);
    World::Run(8);
    EXPECT_EQ(ring.hero->GetBuffStackCountByBuffName("Sheaf"), 3);
    Tables::Find<AbilityScriptableObject>("FullBarn")->ApplyAbility(/*skipBasicRecalculate=*/false, nullptr, /*oppositeSkill=*/false);
    World::Run(10);
    EXPECT_EQ(ring.hero->GetBuffStackCountByBuffName("Sheaf"), 5);
    EXPECT_FLOAT_EQ(ring.hero->Final(BuffType::Attack), 1.2f * ring.hero->selfBaseProperties.GetTypeValue(BuffType::Attack));
}

}  // namespace
