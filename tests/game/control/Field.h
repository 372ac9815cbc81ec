#pragma once

#include <gtest/gtest.h>

#include "engine/content/Content.h"
#include "engine/motion/Animator.h"
#include "engine/navigation/Agent.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/physics/Collider.h"
#include "game/Managers.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/core/CharactorAction.h"
#include "game/actions/summons/SummonController.h"
#include "game/combat/enemies/Enemy.h"
#include "game/combat/units/Minion.h"
#include "game/control/enemies/EnemyGenerateManager.h"
#include "game/control/groups/HeroGroup.h"
#include "game/control/input/InputController.h"
#include "game/control/input/SkillSystem.h"
#include "game/data/party/PartyManager.h"
#include "game/data/tables/LevelInfoData.h"
#include "game/data/tables/Tables.h"
#include "game/run/levels/LevelManager.h"
#include "game/run/maps/MapManager.h"
#include "game/shell/scenes/GameManager.h"

namespace game {

// Does nothing but count.
class CountedAction : public CharactorAction {
public:
    int casts = 0, triggers = 0;
    void Cast(const Ref<Character>&) override { ++casts; }
    void ActionBeforeCast() override { ++triggers; }
};

// The bench's field, 40 m across, under the rules of a run, with a hero in its middle who has no actions yet.
struct Field : testing::Test {
    Managers managers;
    Ref<Object> stage = MakeStage();
    Ref<HeroGroup> party = InputController::instance->players;
    Ref<EnemyGenerateManager> enemies = EnemyGenerateManager::instance;
    Ref<Character> hero = Join("HeroBase", 1, {0, 0, 0});

    static Ref<Object> MakeStage() {
        Managers::Make<PartyManager>();
        Instantiate(Content::GetTemplate("AudioManager"));
        const Ref<Object> made = Instantiate(Content::GetTemplate("TestBench"));
        DestroyAtOnce(made->Child("Bench"));
        LevelManager::instance->currLevelData = Tables::Find<LevelInfoData>("Meadow");
        LevelManager::instance->currDropRateData = LevelManager::instance->currLevelData->dropRateDatas.at(0);
        Managers::Make<MapManager>()->teleportTrans = Object::Create("teleport");
        GameManager::instance->currGameState = GameManager::GameState::Playing;
        return made;
    }

    Ref<Character> Join(const char* key, int id, const glm::vec3& place) {
        const Ref<Character> unit = Instantiate(Content::GetTemplate(key), place, {1, 0, 0, 0})->GetComponent<Character>();
        unit->ID = id;
        unit->Init();
        party->AddNewMember(unit);
        unit->actionManager->InitActionData(0);
        return unit;
    }
    Ref<Character> JoinMinion(int slot, const glm::vec3& place) {
        Save().p_usingMinion[slot] = slot + 1;
        return Join("MinionBase", slot + 1, place);
    }
    // Of its usual size, facing the middle.
    Ref<Enemy> Spawn(const std::string& name, const glm::vec3& place, const std::function<void(Enemy&)>& prepare = {}) {
        const Ref<Enemy> enemy = Instantiate(Content::GetTemplate("RefEnemy_" + name), place, {1, 0, 0, 0})->GetComponent<Enemy>();
        enemy->object->LookAt({0, 0, 0});
        enemy->randomSize = 0;
        enemy->willDropItemWhenDeath = false;
        if (prepare) prepare(*enemy);
        enemies->NewEnemyInit(enemy, nullptr, false);
        return enemy;
    }
    void Wall(const glm::vec3& centre, const glm::vec2& size, const char* layer = "World") {
        const Ref<Object> wall = Object::Create("wall", stage->Child("Field"));
        wall->layer = Layers::Named(layer);
        wall->SetPosition(centre + glm::vec3(0, 1, 0));
        wall->AddComponent<BoxCollider>()->SetSize({size.x, 2, size.y});
        wall->GetComponentInParent<NavigationSurface>()->Rebuild();
    }

    static Ref<CountedAction> AddAction(Character& unit, ActionSituation::Condition condition = ActionSituation::Condition::None,
                                        const char* animation = "", float cost = 0) {
        const Ref<CountedAction> action = Object::Create("counted", unit.object)->AddComponent<CountedAction>();
        const auto situation = std::make_shared<ActionSituation>();
        situation->action = action;
        situation->condition = condition;
        situation->animationName = animation;
        situation->SPPerCost = cost;
        unit.actionManager->actions.push_back(situation);
        unit.actionManager->AdditionalAddActionSituations(situation, /*isInit=*/false);
        return action;
    }
    static void SetAnimator(Character& unit, const std::string& json) {
        const auto controller = std::make_shared<AnimatorController>();
        FromJson(json, *controller);
        unit.charAnim->SetController(controller);
    }
    static glm::vec3 PlaceOf(const Ref<Character>& unit) { return unit->object->Position(); }
    static float Apart(const Ref<Character>& a, const Ref<Character>& b) { return glm::distance(PlaceOf(a), PlaceOf(b)); }
};

// The field with a hero who only endures.
struct EnduringHero : Field {
    static constexpr float PLENTY = 1e5f;

    EnduringHero() {
        hero->InitProperty(BuffType::MaxHP, PLENTY);
        hero->InitProperty(BuffType::Defense, 0);
        hero->HP = PLENTY;
    }
    static std::vector<Ref<ActionManager>> SonsOf(const Ref<Character>& boss) {
        return boss->actionManager->GetComponent<SummonController>()->sons;
    }
    void Dismiss(const Ref<Character>& boss) {
        boss->Death(/*isFall=*/false);
        EXPECT_TRUE(World::RunUntil([&] { return enemies->enemyGroups.empty(); }, 10));
    }
};

}  // namespace game
