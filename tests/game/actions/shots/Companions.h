/*
 * Loads the test scene, leaves nobody in it but the leader, and hands out minions and foes close
 * to him. Call has to wait for PartyManager to report the minion, while Foe gets its enemy at once
 * and then overrides its properties by hand. Dismiss clears both kinds away again, so one scene
 * can serve many bouts in a row.
 */
#pragma once

#include <gtest/gtest.h>

#include "engine/content/Content.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/core/CharactorAction.h"
#include "game/combat/enemies/Enemy.h"
#include "game/combat/units/Minion.h"
#include "game/control/enemies/EnemyGenerateManager.h"
#include "game/control/groups/HeroGroup.h"
#include "game/control/input/InputController.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"

namespace game {

// The test scene with its hero alone, who only watches.
struct Companions : testing::Test {
    Ref<Character> hero;

    void SetUp() override {
        const std::shared_ptr<Operation> loading = Scene::Load("TestScene");
        ASSERT_TRUE(World::RunUntil([&] { return loading->done && InputController::Leader(); }, 5));
        hero = InputController::Leader();
        hero->actionManager->actions.at(0)->action->actionRange = 0;
        for (const Ref<Character>& unit : FindAll<Character>())
            if (unit != hero) unit->Destroy();
        World::Frame();
    }

    Ref<Minion> Call(int id) {
        Ref<Minion> called;
        // The minion may arrive after this call has returned, so the callback writes to a local
        // that the wait below watches. If none comes within a second the result is an empty Ref.
        PartyManager::instance->AddMinion(id, hero->object->Position() + glm::vec3(1, 0, -1),
                                          [&](const Ref<Minion>& minion) { called = minion; });
        World::RunUntil([&] { return bool(called); }, 1);
        return called;
    }

    // It takes anything, and neither yields nor, unless asked to, fights.
    Ref<Enemy> Foe(bool fights = false) {
        const glm::vec3 place = hero->object->Position() + glm::vec3(0, 0, 3);
        const Ref<Enemy> foe =
            EnemyGenerateManager::instance->SummonNewEnemy(place, Content::GetTemplate("RefEnemy_Thornling"), /*elite=*/false);
        foe->InitProperty(BuffType::MaxHP, 1e4f);
        foe->InitProperty(BuffType::RepelResist, 0);
        // HP is set apart from MaxHP, so the two numbers have to be changed together.
        foe->HP = 1e4f;
        if (!fights) foe->ApplyStun(NEVER);
        return foe;
    }

    void Dismiss(const Ref<Character>& foe) {
        foe->Destroy();
        for (const Ref<Minion>& minion : FindAll<Minion>()) minion->Destroy();  // one that dies would come back
        World::Run(2);
    }
};

}  // namespace game
