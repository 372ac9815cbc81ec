#include <gtest/gtest.h>

#include "engine/content/Content.h"
#include "engine/motion/Animator.h"
#include "game/Managers.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/core/CharactorAction.h"
#include "game/combat/displays/CharacterStateEffectControl.h"
#include "game/combat/enemies/Enemy.h"
#include "game/combat/enemies/EnemyFactory.h"
#include "game/combat/units/Minion.h"
#include "game/control/enemies/EnemyGenerateManager.h"
#include "game/data/tables/EnemyScriptData.h"
#include "game/data/tables/Tables.h"
#include "game/data/tables/UpgradeManager.h"
#include "game/run/levels/LevelManager.h"

using namespace game;

namespace {

// Every row of the tables has its unit, which can fight and show what happens to it.
template <class Unit, class Table> void CheckUnits(const std::string& prefix) {
    for (const auto& row : Tables::Get<Table>()->datas) {
        SCOPED_TRACE(row->Name);
        const Ref<Object> original = Content::GetTemplate(prefix + row->Name);
        ASSERT_TRUE(original.IsSet());
        const Ref<Unit> unit = Instantiate(original)->template GetComponent<Unit>();
        ASSERT_TRUE(unit);
        EXPECT_EQ(unit->ID, row->ID);
        EXPECT_TRUE(unit->charAnim && unit->charAnim->Controller());
        EXPECT_EQ(unit->stateEffectControl->effectTrans.size(), static_cast<std::size_t>(BUFF_VISUAL_EFFECT_COUNT));
        if (unit->template GetComponent<EnemyFactory>()) continue;  // others fight for a nest
        ASSERT_FALSE(unit->actionManager->actions.empty());
        EXPECT_EQ(unit->actionManager->actions.front()->action->character, unit);
    }
}

TEST(Units, EveryRowHasItsTemplate) {
    CheckUnits<Hero, HeroDatabase>("Ref_");
    CheckUnits<Minion, MinionDatabase>("Ref_");
    CheckUnits<Enemy, EnemyDatabase>("RefEnemy_");
}

TEST(Units, EnemiesEnterPlayWithTheStatsOfTheirLevel) {
    Managers managers;
    Object::Create("level")->AddComponent<LevelManager>();
    const Ref<EnemyGenerateManager> manager = Object::Create("enemies")->AddComponent<EnemyGenerateManager>();
    const Ref<Enemy> enemy = Instantiate(Content::GetTemplate("RefEnemy_Thornling"))->GetComponent<Enemy>();
    enemy->extraLevel = 10;
    enemy->randomSize = 0;
    manager->NewEnemyInit(enemy, nullptr, false);
    const std::shared_ptr<EnemyScriptData> row = manager->enemyDatabase->datas[enemy->ID];
    EXPECT_EQ(enemy->level, 10);
    EXPECT_FLOAT_EQ(enemy->HP, row->Stats.GetTypeValue(BuffType::MaxHP) * UpgradeManager::Growth(10, row->HPUpgradeRate));
    EXPECT_FLOAT_EQ(enemy->Final(BuffType::MeleeAttackReceiveRate), 1);
    EXPECT_GT(enemy->actionManager->actions.front()->action->actionValue, 0);
    EXPECT_EQ(manager->enemyGroups.size(), 1u);
}

}  // namespace
