#pragma once

#include "engine/content/Content.h"
#include "engine/motion/BehaviourTree.h"
#include "engine/navigation/Agent.h"
#include "game/actions/core/ActionManager.h"
#include "game/combat/enemies/Enemy.h"
#include "game/control/enemies/EnemyGenerateManager.h"
#include "game/control/groups/HeroGroup.h"
#include "game/control/input/InputController.h"
#include "game/data/abilities/AbilityScriptableObject.h"
#include "game/data/tables/LevelInfoData.h"
#include "game/data/tables/Tables.h"
#include "game/run/WholeRun.h"
#include "game/run/maps/MapData.h"
#include "game/run/maps/MapManager.h"

namespace game {

// A run of act 1 that begins on a map of the test's choice. The leader neither strikes nor has a defence, and no ability has changed it.
class OnMap : public WholeRun {
protected:
    static void Begin(const std::string& map, bool withMinion = false) {
        if (!withMinion) Save().p_usingMinion.fill(PartyManager::EMPTY_MINION_INDEX);
        MapLevelSetting::instance->levelInfos[0]->levelArrangement[0] = map;
        Enter();
        Play("until SelectAbilityView 20; run 1.6");
        Level().abilityPool.assign(Level().abilityPool.size(), Tables::Find<AbilityScriptableObject>("GoldFind"));
        TakeCard();
        Leader().immuneTimer = 0;
        Leader().InitProperty(BuffType::Defense, 0);
        Leader().actionManager->actions.clear();
        Leader().actionManager->InitActionSituations();
    }

    static Hero& Leader() { return *PartyManager::instance->SpawnedHero; }
    static Ref<Object> Find(const std::string& name) { return MapManager::instance->mapData->object->FindDeep(name); }
    template <class T> static Ref<T> Find(const std::string& name) { return Find(name)->GetComponentInChildren<T>(); }
    static glm::vec3 At(const std::string& name, float x = 0, float z = 0) { return Find(name)->Position() + glm::vec3(x, 0, z); }

    static void GoTo(const glm::vec3& place, double seconds = 0.1) {
        InputController::instance->players->object->SetPosition(place);
        Leader().TeleportToPosition(place);
        World::Run(seconds);
    }
    // An enemy with 1,000 HP that does nothing and can't be pushed.
    static Ref<Enemy> Dummy(const glm::vec3& place) {
        const Ref<Enemy> enemy =
            EnemyGenerateManager::instance->SummonNewEnemy(place, Content::GetTemplate("RefEnemy_Thornling"), /*elite=*/false);
        enemy->GetComponent<BehaviourTree>()->SetEnabled(false);
        enemy->agent->Stop();
        enemy->InitProperty(BuffType::MaxHP, 1000);
        enemy->InitProperty(BuffType::RepelResist, 0);
        enemy->HP = 1000;
        enemy->immuneTimer = 0;
        return enemy;
    }
    static float Lost(Character& unit) { return unit.Final(BuffType::MaxHP) - unit.HP; }
};

}  // namespace game
