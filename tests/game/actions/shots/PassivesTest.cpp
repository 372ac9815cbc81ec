// The number in the text of each minion's passive is the one that a fight shows.
#include "Companions.h"
#include "game/actions/explosives/Totem.h"
#include "game/control/enemies/BasicAI.h"
#include "game/data/tables/UpgradeManager.h"

using namespace game;

namespace {

// No chance spreads the minion's damage, and the foe has no defence.
struct Bout {
    Ref<Character> hero;
    Ref<Minion> minion;
    Ref<Enemy> foe;

    Ref<CharactorAction> Attack() const { return minion->actionManager->actions.at(0)->action; }
    Ref<CharactorAction> Special() const { return minion->actionManager->minionSpecialAttack; }
};

void EachFrame(double seconds, const std::function<void()>& look) {
    // The comma drops what look returns and yields false, so the wait is never fulfilled and look
    // runs through the whole time.
    World::RunUntil([&] { return look(), false; }, seconds);
}

// The least by which the value grows from one frame to the next.
float SmallestStep(const std::function<float()>& value) {
    // Several heals or hits can fall into one frame and add up, so the smallest step is the best
    // guess at a single one. If the value never grows, the result stays at NEVER and no promise
    // can match it.
    float last = value(), smallest = NEVER;
    EachFrame(13, [&] {
        const float step = value() - last;
        if (step > 0) smallest = std::min(smallest, step);
        last = value();
    });
    return smallest;
}

// This divides by the base value, so it suits stats whose base is not zero; Plus takes the
// difference instead.
float Factor(Character& unit, BuffType stat) { return unit.Final(stat) / unit.selfBaseProperties.GetTypeValue(stat); }

// --- Measures ---

template <BuffType stat> float More(Bout& bout) { return Factor(*bout.hero, stat) - 1; }
template <BuffType stat> float Less(Bout& bout) { return 1 - Factor(*bout.hero, stat); }
template <BuffType stat> float Plus(Bout& bout) { return bout.hero->Final(stat) - bout.hero->selfBaseProperties.GetTypeValue(stat); }

// The 1 taken off is the rate that the test writes into dropRateDict before it calls the minion.
// Without that reset a bonus from an earlier row could be counted again.
float Coins(Bout& bout) { return bout.hero->group.As<HeroGroup>()->dropRateDict.at("Item_Coin") - 1; }
float Experience(Bout& bout) { return bout.hero->group.As<HeroGroup>()->groupInGameExpBuff - 1; }

float OwnAttack(Bout& bout) {
    World::Run(8);
    return Factor(*bout.minion, BuffType::Attack) - 1;
}

float AttackAfterASkill(Bout& bout) {
    World::Run(5);
    // The hero does not really use a skill here; only the minion's answer to one is set off.
    bout.minion->actionManager->TriggerFollowPlayerSkillActions();
    World::Run(1);
    return More<BuffType::Attack>(bout);
}

float SmallestHeal(Bout& bout) {
    // A hero with full HP could not show a heal, and one near the maximum might show only part of
    // it.
    bout.hero->HP /= 4;
    return SmallestStep([&] { return bout.hero->HP / bout.hero->Final(BuffType::MaxHP); });
}

float SmallestHit(Bout& bout) {
    // The sign is turned so that a loss counts as growth. Dividing by the minion's attack leaves
    // the multiplier that its text speaks of.
    return SmallestStep([&] { return -bout.foe->HP; }) / bout.minion->Final(BuffType::Attack);
}

float SpecialHit(Bout& bout) {
    // With no reach for the plain attack, only the special one is left to be measured.
    bout.Attack()->actionRange = 0;
    return SmallestHit(bout);
}

float Slowing(Bout& bout) {
    World::Run(4);
    return 1 - Factor(*bout.foe, BuffType::MovingSpeed);
}

float Shielding(Bout& bout) {
    World::Run(9);
    // The hero is dealt 5, and the share that does not come through is the shield: if 4 came
    // through, the result would be 0.2.
    return 1 - bout.hero->ITakeDamage(Side::Enemy, 5, DamageKind::Pure, 0, /*showText=*/false, /*ignoreImmune=*/true) / 5;
}

float SecondsOfATotem(Bout&) {
    Ref<Totem> totem;
    // The condition also assigns, so the totem is caught in the frame in which it appears and the
    // time starts there.
    World::RunUntil([&] { return !FindAll<Totem>().empty() && (totem = FindAll<Totem>().front()); }, 13);
    const double start = Time::now;
    // A totem that goes back to the pool is switched off and not destroyed, so both ends count.
    World::RunUntil([&] { return !totem || !totem->object->Active(); }, 13);
    return static_cast<float>(Time::now - start);
}

float SecondsBetweenHeals(Bout& bout) {
    bout.Attack()->actionRange = 0;
    std::vector<double> times;
    // The listener refers to a local of this function, so the minion must not cast again once the
    // function has returned. The test dismisses it right after the measurement; the other counting
    // measures rely on that too.
    bout.Special()->onCast.Add([&] { times.push_back(Time::now); });
    // The hero is kept at 1 HP in every frame so that there is something to heal again and again.
    // With fewer than two casts, at(1) below throws.
    EachFrame(20, [&] { bout.hero->HP = 1; });
    return static_cast<float>(times.at(1) - times.at(0));
}

float AttacksASpecial(Bout& bout) {
    float attacks = 0, specials = 0;
    bout.Attack()->onCast.Add([&] { ++attacks; });
    bout.Special()->onCast.Add([&] { ++specials; });
    World::Run(150);
    return attacks / specials;
}

// From the number of attacks to one special comes the share of specials in all blows: four to one
// gives 1 / 5 = 0.2.
float ShareOfSpecials(Bout& bout) { return 1 / (1 + AttacksASpecial(bout)); }

float ShareOfStuns(Bout& bout) {
    float blows = 0, stuns = 0;
    // The foe was stunned for good to keep it quiet. That stun has to go, or it would count as the
    // minion's, so its AI is taken away instead.
    bout.foe->GetComponent<BasicAI>()->DestoryAI();
    bout.foe->stunTimer = 0;
    bout.Attack()->onCast.Add([&] { ++blows; });
    // The exchange reads the timer and clears it at once, so a stun counts in one frame only and
    // the next blow can be seen to stun again.
    EachFrame(240, [&] { stuns += std::exchange(bout.foe->stunTimer, 0.f) > 0; });
    return stuns / blows;
}

float LevelOfABee(Bout&) {
    World::Run(3);
    const std::vector<Ref<Minion>> all = FindAll<Minion>();
    // The first minion found is taken to be the caller and the second the one it brought; if none
    // came, at(1) throws.
    return static_cast<float>(all.at(1)->level);
}

struct Promise {
    float (*measure)(Bout&);
    float leeway = 0.05f;  // as a share of the number
};
constexpr float BY_CHANCE = 0.25f;

// The keys must match the Name of a row in the database exactly. Effects that depend on chance get
// the wider leeway, since even some hundred blows do not settle a share to within 5 %.
const std::map<std::string, Promise> PROMISES{
    {"Pip", {More<BuffType::Attack>}},
    {"Burr", {Coins}},
    {"Dot", {More<BuffType::MaxHP>}},
    {"Barley", {More<BuffType::PotionEffect>}},
    {"Midge", {SpecialHit}},
    {"Clod", {Slowing}},
    {"Wick", {Experience}},
    {"Marlow", {SmallestHeal}},
    {"Sable", {Plus<BuffType::Crit>}},
    {"Thistle", {ShareOfStuns, BY_CHANCE}},
    {"Puddle", {SecondsOfATotem}},
    {"Crumb", {AttacksASpecial, 0.1f}},
    {"Nib", {SpecialHit}},
    {"Bobbin", {SecondsBetweenHeals}},
    {"Russet", {Less<BuffType::MeleeAttackReceiveRate>}},
    {"Slate", {SecondsOfATotem}},
    {"Ginger", {AttackAfterASkill}},
    {"Soot", {SmallestHit}},
    {"Fennel", {More<BuffType::ActionSpeed>}},
    {"Moss", {SmallestHeal}},
    {"Brisket", {Plus<BuffType::CritDamage>}},
    {"Rime", {SpecialHit}},
    {"Spark", {ShareOfSpecials, BY_CHANCE}},
    {"Bumble", {LevelOfABee}},
    {"Linnet", {Shielding}},
    {"Rook", {Coins}},
    {"Tumble", {SpecialHit}},
    {"Brock", {OwnAttack}},
    {"Pansy", {Plus<BuffType::Crit>}},
    {"Tuck", {Plus<BuffType::Defense>}},
    {"Skipper", {More<BuffType::MovingSpeed>}},
    {"Gourd", {OwnAttack}},
    {"Flurry", {Less<BuffType::RangeAttackReceiveRate>}},
    {"Truffle", {More<BuffType::Repel>}},
    {"Tick", {More<BuffType::SPRate>}},
    {"Tock", {More<BuffType::SkillPower>}},
    {"Oriel", {More<BuffType::MaxHP>}},
    {"Gideon", {Plus<BuffType::Defense>}},
    {"Cinder", {More<BuffType::Attack>}},
    {"Vesper", {More<BuffType::SkillPower>}},
};

struct Passives : Companions {};

TEST_F(Passives, AtTheHighestLevelEachGivesWhatItsTextSays) {
    for (const auto& row : PartyManager::instance->minionDatabase->datas) {
        if (row->rare == CharacterRarity::NotAvailable) continue;
        SCOPED_TRACE(row->Name);
        ASSERT_TRUE(PROMISES.contains(row->Name)) << "PROMISES has to tell how the number in its text is measured";
        const Promise& promise = PROMISES.at(row->Name);
        // The level is written both to the save and to fixedLevels, so that the called minion and
        // the text below speak of the same one.
        const int level = Save().p_minionLevels[row->ID] = UpgradeManager::MinionMaxLevel(row->rare);
        PartyManager::instance->fixedLevels->minion = level;
        // Seeding anew for each row keeps its chances from depending on how many rows came before.
        Random::Seed(1);
        hero->group.As<HeroGroup>()->dropRateDict["Item_Coin"] = 1;
        Bout bout{hero, Call(row->ID), Foe()};
        bout.minion->actionManager->attackFloatingRate = 0;
        bout.minion->InitProperty(BuffType::Crit, 0);
        for (const BuffType stat : {BuffType::Defense, BuffType::Armour}) bout.foe->InitProperty(stat, 0);

        // A text may show a reduction as a negative number, while the measures return its size.
        const float said = std::abs(MinionScriptData::MinionSkillDisplayValue(level, row->passives.at(0)));
        EXPECT_NEAR(promise.measure(bout), said, said * promise.leeway);
        Dismiss(bout.foe);
        World::Run(12);  // what it has left behind ends
    }
}

}  // namespace
