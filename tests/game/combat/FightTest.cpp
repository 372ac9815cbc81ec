#include <gtest/gtest.h>

#include "Units.h"
#include "engine/navigation/NavigationObstacle.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/physics/Collider.h"
#include "game/Managers.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/melee/MeleeAttack.h"
#include "game/combat/enemies/Enemy.h"
#include "game/combat/enemies/EnemyFactory.h"
#include "game/combat/units/Hero.h"
#include "game/control/groups/EnemyGroup.h"
#include "game/control/groups/HeroGroup.h"
#include "game/shell/scenes/GameManager.h"

using namespace game;

namespace {

// A body to hit, and a blow every half second.
void Arm(const Ref<Character>& unit, int layer, const glm::vec3& place) {
    unit->object->layer = layer;
    unit->object->SetPosition(place);
    unit->object->AddComponent<CapsuleCollider>();
    const Ref<ActionManager> manager = Object::Create("actions", unit->object)->AddComponent<ActionManager>();
    const auto situation = std::make_shared<ActionSituation>();
    situation->condition = ActionSituation::Condition::OpponentInRange;
    situation->animationName = "DirectCast";
    situation->CDTime = 0.5f;
    situation->action = manager->object->AddComponent<MeleeAttack>();
    situation->action->actionRange = 2;
    manager->actions = {situation};
    manager->InitActionSituations();
    manager->ResetAttackValue();
}

TEST(Fight, GoesOnUntilOneDies) {
    Managers managers;
    GameManager::instance->currGameState = GameManager::GameState::Playing;
    const Ref<Hero> hero = MakeUnit<Hero>({{BuffType::Attack, 12}}, "hero");
    const Ref<Enemy> enemy = MakeUnit<Enemy>({{BuffType::Attack, 12}}, "enemy");
    Arm(hero, 8, {0, 0, 0});
    Arm(enemy, 12, {0, 0, 1.5f});
    hero->InitProperty(BuffType::Defense, 0.5f);  // so the hero wins
    const Ref<HeroGroup> party = Object::Create("party")->AddComponent<HeroGroup>();
    const Ref<EnemyGroup> enemies = Object::Create("enemies")->AddComponent<EnemyGroup>();
    party->AddNewMember(hero);
    enemies->AddNewMember(enemy);

    const bool over = World::RunUntil(
        [&] {
            party->BasicUpdate();
            if (enemies) enemies->BasicUpdate();
            for (const Ref<Character>& unit : {Ref<Character>(hero), Ref<Character>(enemy)})
                if (unit) unit->actionManager->CheckCondition();
            return !enemy;
        },
        20);
    EXPECT_TRUE(over);
    EXPECT_FALSE(enemies) << "the group goes with its last member";
    EXPECT_TRUE(hero);
    EXPECT_GT(hero->HP, 0);
    EXPECT_LT(hero->HP, 100);
}

TEST(Fight, ANestHatchesNobodyBehindAClosedDoor) {
    const Ref<Object> ground = Object::Create("ground"), door = Object::Create("door");
    ground->layer = Layers::Named("Ground");
    ground->AddComponent<NavigationSurface>();
    ground->AddComponent<BoxCollider>()->SetSize({20, 1, 20});
    door->SetPosition({0, 0.5f, 1});
    door->AddComponent<NavigationObstacle>()->size = {20, 1, 0.5f};
    const Ref<EnemyFactory> nest = Object::Create("nest")->AddComponent<EnemyFactory>();
    nest->object->SetPosition({0, 0.5f, 0});
    for (int i = 0; i < 20; ++i) EnemyFactory::SpawnEnemy("RefEnemy_Scuttler", nest, nullptr, 2);
    World::Run(0.1);
    ASSERT_EQ(nest->spawnedChildren.size(), 20u);
    for (const Ref<Enemy>& hatched : nest->spawnedChildren) EXPECT_LT(hatched->object->Position().z, 1);
}

TEST(Fight, AnInactiveEnemysDeathReachesItsSpawner) {
    const Ref<EnemyFactory> nest = Object::Create("nest")->AddComponent<EnemyFactory>();
    nest->isGenable = false;
    const Ref<EnemyGroup> group = Object::Create("group")->AddComponent<EnemyGroup>();
    const Ref<Enemy> enemy = MakeUnit<Enemy>();
    group->spawnedRoom = nest;
    group->AddNewMember(enemy);
    enemy->object->SetActive(false);
    enemy->Death(/*isFall=*/false);
    EXPECT_EQ(nest->waitingForRespawnList.size(), 1u);
}

}  // namespace
