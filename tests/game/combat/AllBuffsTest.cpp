/*
 * Throws long seeded sequences of random buff operations at a party, an enemy and a boss, then
 * checks that every unit is back at its base values with no trace left. The constructor of
 * BuffChaos builds the units and a shared pool of buffs, Step applies one random operation and
 * sometimes lets a frame pass, and TakeAllOff strips what is still on. The chance behind all this
 * comes from the shared Random, so the seed must be set before BuffChaos is built, since the
 * constructor already draws from it. The checks make sense only after TakeAllOff.
 */
#include <gtest/gtest.h>

#include "Units.h"
#include "game/Managers.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/core/CharactorAction.h"
#include "game/actions/summons/SummonController.h"
#include "game/combat/buffs/AdditionalPassiveSkill.h"
#include "game/combat/enemies/Boss.h"
#include "game/combat/units/Minion.h"
#include "game/control/groups/EnemyGroup.h"
#include "game/control/groups/HeroGroup.h"
#include "game/data/party/PartyManager.h"

using namespace game;

namespace {

// Random buffs of every kind from random givers, on a party, its summons, an enemy and a boss.
class BuffChaos {
public:
    // The hero has to join first and the minions after it: AddSummon takes the front member of the
    // party as the hero, and Replace takes the back one as a minion.
    BuffChaos() {
        party = Object::Create("party")->AddComponent<HeroGroup>();
        Join(MakeUnit<Hero>({}, "hero"));
        for (int i = 0; i < 3; ++i) Join(MakeUnit<Minion>({}, "minion"));
        // The enemy and the boss each get a group of their own, so the group operations in Step
        // work on three separate groups, counting the party.
        for (const Ref<Character>& enemy : {Ref<Character>(MakeUnit<Enemy>({}, "enemy")), Ref<Character>(MakeUnit<Boss>({}, "boss"))}) {
            const Ref<EnemyGroup> group = Object::Create("enemies")->AddComponent<EnemyGroup>();
            group->AddNewMember(enemy);
            enemies.push_back(enemy);
        }
        AddSummon();
        for (int i = 0; i < 60; ++i) buffs.push_back(RandomBuff(i));
    }

    void Step() {
        const Ref<Character> unit = Any(Units());
        const std::shared_ptr<Buff> buff = Any(buffs);
        // About six in ten operations get a time between 0.05 and 2 seconds. The others get 0,
        // which gives a buff no end of its own, so that only a removal takes it off.
        const float time = Random::Value() < 0.6f ? Random::Range(0.05f, 2.f) : 0;
        // The integer Range leaves out its upper bound, so the draw is 0 to 13 and each value has
        // a case. Adding a buff to a unit has five of the fourteen labels and removing that very
        // buff has two.
        switch (Random::Range(0, 14)) {
            case 0:
            case 1:
            case 2:
            case 3:
            case 4: unit->SetUpBuff(buff, Giver(), time, buff->forceStack, false); break;
            case 5:
            case 6: unit->RemoveBuff(buff, false); break;
            case 7: unit->RemoveBuff(buff->buffName); break;
            case 8: unit->group->AddGroupBuff(buff, time, Giver(), false); break;
            case 9: unit->group->RemoveGroupBuff(buff->buffName, false); break;
            case 10: unit->UpdateNonAttackTimer(Random::Value() < 0.3f); break;
            case 11: unit->RemoveBuffStackCountByBuffName(buff->buffName, Random::Range(1, 4)); break;
            case 12:
                // HP is written directly instead of through damage or healing, so the passives
                // that depend on it are checked by an explicit call.
                unit->HP = unit->Final(BuffType::MaxHP) * Random::Range(0.05f, 1.f);
                unit->CheckAdrenalines();
                break;
            case 13:
                // With one chance in fourteen for this case and one in ten here, a minion is
                // replaced about once in 140 steps, or some 29 times in a run of 4000.
                if (Random::Value() < 0.1f) Replace();
                break;
        }
        if (Random::Value() < 0.3f) Frame();
    }

    // One call may lift only a single stack or holding, so each buff is taken off every unit and
    // its group 200 times over. The inner buffs of passives are not in the pool and are never
    // removed here by hand; the second RunOut gives those still on a timer the time to end.
    void TakeAllOff() {
        RunOut();
        for (int round = 0; round < 200; ++round)
            for (const Ref<Character>& unit : Units()) {
                const Ref<CharacterGroup> group = unit->group;
                for (const std::shared_ptr<Buff>& buff : buffs) {
                    if (group) group->RemoveGroupBuff(buff);
                    unit->RemoveBuff(buff, false);
                }
            }
        RunOut();
    }

    // The list is built anew on each call because Replace changes the party. The summon is left
    // out, so Step never acts on it directly, and the test adds it by itself for the checks.
    std::vector<Ref<Character>> Units() const {
        std::vector<Ref<Character>> units = enemies;
        for (const Ref<Character>& member : party->characters) units.push_back(member);
        return units;
    }
    Ref<Character> summon;

private:
    // The list must not be empty, since the index is drawn from 0 up to, but not including, its
    // size.
    template <class T> static T Any(const std::vector<T>& from) {
        return from[static_cast<std::size_t>(Random::Range(0, static_cast<int>(from.size())))];
    }

    // About three in ten givers are null. Otherwise an action already below the unit is used
    // again, and one is created only if none is found, so the same giver comes back for many
    // buffs.
    Ref<CharactorAction> Giver() {
        const Ref<Character> unit = Any(Units());
        if (Random::Value() < 0.3f) return nullptr;
        const Ref<CharactorAction> action = unit->GetComponentInChildren<CharactorAction>();
        return action ? action : Object::Create("action", unit->object)->AddComponent<CharactorAction>();
    }

    void Join(const Ref<Character>& unit) {
        unit->antiHealing = true;
        party->AddNewMember(unit);
    }

    // The summon joins no group. Its one link to the hero is the ActionManager on its child
    // object, listed among the sons of the hero's controller, so what reaches it has to come
    // through the hero and must also go again through the hero.
    void AddSummon() {
        const Ref<Hero> hero = party->characters.front().As<Hero>();
        hero->summonController = hero->object->AddComponent<SummonController>();
        summon = MakeUnit({}, "summon");
        const Ref<ActionManager> manager = Object::Create("actions", summon->object)->AddComponent<ActionManager>();
        hero->summonController->sons.push_back(manager);
    }

    // A minion dies, and another one takes its place.
    void Replace() {
        const Ref<Character> minion = party->characters.back();
        minion->Death(false);
        minion->Destroy();
        Join(MakeUnit<Minion>({}, "minion"));
    }

    // All that is timed ends.
    void RunOut() {
        // The 200 frames must outlast the longest time that Step hands out, just under 2 seconds,
        // and the 0.3 of the passives. Longer times there need more frames here.
        for (int i = 0; i < 200; ++i) Frame();
    }

    void Frame() {
        for (const Ref<Character>& unit : enemies) unit->group->BasicUpdate();
        party->BasicUpdate();
        World::Frame();
    }

    static std::shared_ptr<Buff> RandomBuff(int number) {
        constexpr BuffType TYPES[] = {BuffType::Attack,
                                      BuffType::Defense,
                                      BuffType::Armour,
                                      BuffType::MaxHP,
                                      BuffType::Repel,
                                      BuffType::RepelResist,
                                      BuffType::ActionSpeed,
                                      BuffType::MovingSpeed,
                                      BuffType::SPRate,
                                      BuffType::SkillPower,
                                      BuffType::HealByKilling,
                                      BuffType::Crit,
                                      BuffType::MeleeAttackReceiveRate,
                                      BuffType::AttackRestore,
                                      BuffType::AgentSpeed,
                                      BuffType::RepelType,
                                      BuffType::MovingSpeedMultiplyAttack};
        // The 60 buffs share 40 names: numbers 3 and 43 are both "buff3". Removal by name
        // therefore meets different buffs under one name.
        const auto buff = MakeBuff({}, "buff" + std::to_string(number % 40));
        for (int i = Random::Range(1, 4); i > 0; --i)
            buff->SetTypeValue(TYPES[Random::Range(0, std::size(TYPES))], Random::Range(-0.4f, 0.7f));
        // The draw runs from -8 to 10, and its nine values up to 0 all become 0, so nearly half of
        // the buffs have the multiplier kind of value 0 and the rest are spread over 1 to 10.
        buff->buffMultiplier = static_cast<BuffMultiplier>(std::max(Random::Range(-8, 11), 0));
        buff->forceStack = Random::Value() < 0.4f;
        buff->maxStackCount = Random::Range(0, 5);
        // Integer division turns the draws 0, 1 and 2 into 0, 0 and 1, so a third of the buffs
        // lose one stack per removal.
        buff->stackRemoveOnceCount = Random::Range(0, 3) / 2;
        buff->stackTimerSeparated = Random::Value() < 0.3f;
        buff->neverStack = Random::Value() < 0.15f;
        // The name is drawn from all 40, so a buff may also name itself or the other buff that
        // shares its name.
        if (Random::Value() < 0.1f) buff->removeBuffNames = {"buff" + std::to_string(Random::Range(0, 40))};
        if (Random::Value() < 0.4f) AddPassive(*buff);
        return buff;
    }

    static void AddPassive(Buff& buff) {
        using Type = AdditionalPassiveSkill::Type;
        buff.passiveSkill = std::make_shared<AdditionalPassiveSkill>();
        buff.passiveSkill->type =
            std::array{Type::Adrenaline, Type::Execute, Type::ApplyDebuff}[static_cast<std::size_t>(Random::Range(0, 3))];
        buff.passiveSkill->effectValue = Random::Range(0.2f, 3.f);
        buff.passiveSkill->effectTime = 0.3f;
        buff.passiveSkill->referenceToHeroStatus = Random::Value() < 0.3f;
        buff.passiveSkill->AdrenalineTeamBuff = Random::Value() < 0.3f;
        // The inner name, such as "buff7 inner", matches no name that Step removes or blocks. Its
        // MaxHP part makes a passive that sets in or ends move the unit's maximum as well.
        buff.passiveSkill->appliedDebuff = MakeBuff({{BuffType::Attack, 0.3f}, {BuffType::MaxHP, 0.2f}}, buff.buffName + " inner");
        buff.SetTypeValue(BuffType::PassiveSkill, 1);
        const BuffType timed[] = {BuffType::PeriodApplyBuffCooldownDuration, BuffType::NonAttackApplyBuffDuration,
                                  BuffType::KeepAttackApplyBuffDuration};
        buff.SetTypeValue(timed[Random::Range(0, 3)], 0.2f);
    }

    Ref<HeroGroup> party;
    std::vector<Ref<Character>> enemies;
    std::vector<std::shared_ptr<Buff>> buffs;
};

class AllBuffs : public testing::TestWithParam<int> {};

TEST_P(AllBuffs, ComeOffAsTheyWentOn) {
    Managers::Make<PartyManager>();
    Log::quietest = Log::Kind::Error;
    Random::Seed(static_cast<std::uint64_t>(GetParam()));
    BuffChaos chaos;
    for (int i = 0; i < 4000; ++i) chaos.Step();
    chaos.TakeAllOff();
    std::vector<Ref<Character>> units = chaos.Units();
    units.push_back(chaos.summon);
    for (const Ref<Character>& unit : units) {
        SCOPED_TRACE(unit->object->name);
        for (int number = 0; number < BUFF_TYPE_COUNT; ++number) {
            const BuffType type = static_cast<BuffType>(number);
            // In the primary layer SPRate rests at 1 instead of 0 once the unit has an entry for
            // it. Without an entry it reads 0 like the other types.
            const float neutral = type == BuffType::SPRate && unit->selfPrimaryBuff.IsContainBuffType(type) ? 1 : 0;
            // The comparison is exact on purpose: a rounding remainder from thousands of additions
            // and subtractions counts as a failure, too.
            EXPECT_EQ(unit->selfPrimaryBuff.GetTypeValue(type), neutral) << NameOf(type);
            EXPECT_EQ(unit->selfSecondaryBuff.GetTypeValue(type), 0) << NameOf(type);
            EXPECT_EQ(unit->Final(type), unit->selfBaseProperties.GetTypeValue(type)) << NameOf(type);
        }
        EXPECT_TRUE(!unit->group || unit->group->buffs.empty());
        EXPECT_TRUE(unit->buffs.empty() && unit->independentBuffs.empty() && unit->buffsMultipliers.empty());
        EXPECT_TRUE(unit->ignoreBuffNames.empty());
        EXPECT_TRUE(unit->passiveSkills.empty() && unit->adrenalines.empty() && unit->executeList.empty());
        // A record may outlive its buff in held; only its list of effects has to be empty.
        for (const auto& [buff, record] : unit->held) EXPECT_TRUE(record.effects.empty()) << buff->buffName;
        EXPECT_EQ(unit->AttackRestore(/*byHP=*/false), 0);
    }
}

// The end of the range is left out, so the seeds are 1 to 12.
INSTANTIATE_TEST_SUITE_P(Seeds, AllBuffs, testing::Range(1, 13));

}  // namespace
