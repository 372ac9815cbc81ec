// Everybody fights everybody in a real run, and anything may happen at any moment.
#include <gtest/gtest.h>

#include <map>
#include <set>

#include "TestTemplate.h"
#include "engine/motion/Animator.h"
#include "engine/navigation/Agent.h"
#include "game/Play.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/displays/ParticleObject.h"
#include "game/actions/explosives/Totem.h"
#include "game/actions/marks/LauraMark.h"
#include "game/actions/projectiles/PenetrateBulletStayWithCounter.h"
#include "game/actions/projectiles/ProjectileRiders.h"
#include "game/combat/enemies/Enemy.h"
#include "game/combat/units/Minion.h"
#include "game/control/enemies/EnemyGenerateManager.h"
#include "game/control/groups/HeroGroup.h"
#include "game/control/input/InputController.h"
#include "game/control/input/SkillSystem.h"
#include "game/data/abilities/AbilityScriptableObject.h"
#include "game/data/abilities/RandomSkillDatabase.h"
#include "game/data/party/PartyManager.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/EnemyScriptData.h"
#include "game/data/tables/Tables.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/flow/RunState.h"
#include "game/run/levels/LevelManager.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/shell/scenes/PoolingManager.h"

using namespace game;

namespace {

constexpr std::array HEROES = {1, 2, 4, 5, 6, 7, 8};
constexpr int ROUNDS = 3;

// Each hero meets its share of all minions and foes. With another --gtest_random_seed they are paired anew.
class Brawl : public testing::TestWithParam<int> {
protected:
    const int seed = GTEST_FLAG_GET(random_seed);
    Random dice{static_cast<std::uint64_t>(seed * 100 + GetParam())};
    Ref<Character> taught;

    void SetUp() override {
        const std::string hero = std::to_string(HEROES[static_cast<std::size_t>(GetParam())]);
        Play("prepare saves/AfterActOne.json; prepare {\"p_usingMinion\": [8192, 8192, 8192], \"h_leader\": " + hero +
             ", \"h_heroLevels\": {\"" + hero + "\": 19}}");
        Play("call parts/ToTitle.txt");
        ASSERT_EQ(std::ranges::distance(PartyManager::instance->heroDatabase->datas), std::ssize(HEROES));
        Save().tm_todayTreasureCount = Save().tm_todayEventTreasureCount = 0;  // no wheel stops the fight
        NewPlayerPrefs::SetInt("AbilityTutorial", 1);
        MapLevelSetting::instance->selectedLevelIndex = 0;
        GameManager::instance->StartGame();
        ASSERT_TRUE(World::RunUntil([] { return IsChoosing(); }, 20));
        ASSERT_TRUE(GoOn());
    }

    // Every row goes to one hero and one round.
    template <class Row> std::vector<std::shared_ptr<Row>> ShareOf(const IdTable<Row>& table, int round) const {
        std::vector<std::shared_ptr<Row>> all(table.begin(), table.end()), share;
        Random shuffle(static_cast<std::uint64_t>(seed + 1));
        for (int i = static_cast<int>(all.size()); i > 1; --i) std::swap(all[i - 1], all[shuffle.NextWhole(0, i)]);
        for (std::size_t i = round * HEROES.size() + GetParam(); i < all.size(); i += ROUNDS * HEROES.size()) share.push_back(all[i]);
        return share;
    }

    static bool IsChoosing() { return LevelManager::instance && LevelManager::instance->SelectAbilityView->Active(); }
    static Ref<Character> Leader() { return InputController::Leader(); }

    // Takes what is offered, until the run moves again.
    static bool GoOn() {
        for (int waited = 0; waited < 40; ++waited) {
            if (IsChoosing()) Play("press upperCard/cardBody/TakeButton 10; run 1");
            if (RunState::Is(RunState::State::Playing) && Time::scale > 0 && Leader()) return true;
            World::Run(0.5);
        }
        return false;
    }

    void Gather(int round) {
        const glm::vec3 here = Leader()->object->Position();
        for (const auto& row : ShareOf(PartyManager::instance->minionDatabase->datas, round))
            if (row->rare != CharacterRarity::NotAvailable) PartyManager::instance->AddMinion(row->ID, here, {});
        for (const auto& row : ShareOf(EnemyGenerateManager::instance->enemyDatabase->datas, round)) {
            const glm::vec3 place = Navigation::NearestPoint(here + glm::vec3(dice.NextWhole(-3, 4), 0, 3), 9).value();
            EnemyGenerateManager::instance->SummonNewEnemy(place, Content::GetTemplate("RefEnemy_" + row->Name), /*elite=*/false);
        }
    }

    // Its own four bring moves that nothing else has, such as slow motion. A revived hero is a new unit.
    void TeachHero() {
        if (std::exchange(taught, Leader()) == Leader()) return;
        for (const auto& ability : Tables::Get<RandomSkillDatabase>()->abilitiesData.at(static_cast<std::size_t>(Leader()->ID)).ability)
            ability->ApplyAbility(/*skipBasicRecalculate=*/false, nullptr, /*oppositeSkill=*/false);
        const auto isSign = [](const Ref<Object>& child) { return child->name == "LevelUp(Clone)"; };
        EXPECT_EQ(std::ranges::count_if(Leader()->object->Children(), isSign), 1);  // many would hide him
    }

    // All last long enough to show what they can do.
    static void Refresh() {
        for (const Ref<Character>& unit : FindAll<Character>()) {
            if (unit->isDying) continue;
            if (unit->HP < unit->Final(BuffType::MaxHP) / 2 || unit->isLeader) unit->HP = unit->Final(BuffType::MaxHP) * 0.9f;
            if (unit->skillSystem) unit->skillSystem->AddSP(50);
        }
        if (Leader()) Leader()->InitProperty(BuffType::Defense, 100);
    }

    template <class Kind> void KillOne() {
        const std::vector<Ref<Kind>> units = FindAll<Kind>();
        if (!units.empty()) units[dice.NextWhole(0, static_cast<int>(units.size()))]->Death(/*isFall=*/false);
    }

    void Meddle() {
        Refresh();
        switch (dice.NextWhole(0, 16)) {
            case 0: KillOne<Enemy>(); break;
            case 1: KillOne<Minion>(); break;
            case 2:
                QuestManager::instance->GamePause(true);
                World::Run(0.6);
                QuestManager::instance->GamePause(false);
                break;
            case 3:
            case 4:
                Play("stick " + std::to_string(dice.NextWhole(-1, 2)) + " " + std::to_string(dice.NextWhole(-1, 1)) +
                     "; run 0.3; stick 0 0");
                break;
            case 5:
            case 6: Play("pointer down 540 700; run 1.2; pointer up 540 700"); break;
            case 7:
            case 8:
            case 9: Play("pointer down 540 700; run 0.06; pointer up 540 700"); break;
        }
        World::Run(dice.NextReal() * 0.8);
    }

    static void ChangeMap() {
        LevelManager::instance->StartRoutine(LevelManager::instance->MoveNextLevel());
        World::Frame();
    }

    static void DieAndReturn() {
        Leader()->Death(/*isFall=*/false);
        ASSERT_TRUE(World::RunUntil([] { return bool(QuestManager::instance->playerReliveView); }, 10));
        QuestManager::instance->PlayerReliveCore();
    }

    static void ExpectNothingLeftOut() {
        for (const Ref<ParticleObject>& effect : FindAll<ParticleObject>()) ADD_FAILURE() << "still shown: " << effect->object->Path();
        for (const Ref<Projectile>& projectile : FindAll<Projectile>()) {
            const bool isCarried = projectile.As<Totem>() && !projectile.As<Totem>()->usePooling;  // an ability lights it again and again
            const bool stays = isCarried || projectile.As<LauraMark>() || projectile.As<PenetrateBulletStayWithCounter>() ||
                               projectile->GetComponent<ProjectileFollow>();
            EXPECT_TRUE(stays && projectile->Owner()) << "still out: " << projectile->object->Path();
        }
    }

    // The pool hands out each thing that waits in it once, and after them a new one.
    static void ExpectEachPooledOnce() {
        std::map<std::string, std::set<Ref<Object>>> waiting;
        for (const Ref<Object>& item : PoolingManager::instance->hideContainer->Children())
            waiting[item->name.substr(0, item->name.rfind('('))].insert(item);
        for (auto& [name, items] : waiting) {
            const Ref<Object> original = TestTemplate(name);
            while (!items.empty()) ASSERT_TRUE(items.erase(PoolingManager::instance->GetGameObject(original))) << name;
            EXPECT_GT(PoolingManager::instance->GetGameObject(original).Number(), original.Number()) << name;
        }
    }

    static void ExpectAllAtEase() {
        EXPECT_EQ(Time::scale, 1);
        for (const Ref<Character>& member : RunState::Party()->characters) {
            SCOPED_TRACE(member->object->name + " in " + std::string(member->charAnim->State().name));
            EXPECT_FALSE(member->actionManager->isTakingAction);
            EXPECT_FALSE(member->actionManager->isLockingRotation);
            EXPECT_FALSE(member->isJumping || member->isRepeling || member->isRepelDisable);
            EXPECT_FALSE(member->skillSystem && (member->skillSystem->isUsingSkill || member->skillSystem->StopAddSP));
            EXPECT_GT(member->charAnim->GetFloat("speedMulti"), 0);
            EXPECT_TRUE(member->agent->OnMesh());
        }
    }
};

TEST_P(Brawl, LeavesNothingBehindAndNobodyStuck) {
    const int fatalRound = dice.NextWhole(0, ROUNDS);
    for (int round = 0; round < ROUNDS; ++round) {
        Gather(round);
        if (round > 0) TeachHero();
        for (const double end = Time::now + 14; Time::now < end;) {
            Meddle();
            ASSERT_TRUE(GoOn()) << "in round " << round;
        }
        if (round == fatalRound) DieAndReturn();
        else ChangeMap();
        ASSERT_TRUE(GoOn()) << "after round " << round;
    }
    ChangeMap();
    ASSERT_TRUE(GoOn());
    QuestManager::instance->CheckMinionRelive(/*forceReliveAll=*/true);
    for (const double end = Time::now + 12; Time::now < end; World::Run(0.5)) {
        ASSERT_TRUE(GoOn());
        RunState::Party()->HealAll();  // or the healers would never rest
    }
    ExpectAllAtEase();
    ExpectNothingLeftOut();
    ExpectEachPooledOnce();
}

INSTANTIATE_TEST_SUITE_P(WithEachHero, Brawl, testing::Range(0, static_cast<int>(HEROES.size())));

}  // namespace
