#pragma once

#include <gtest/gtest.h>

#include "engine/content/Content.h"
#include "engine/motion/Animator.h"
#include "engine/navigation/Agent.h"
#include "game/Play.h"
#include "game/actions/core/ActionManager.h"
#include "game/combat/enemies/Enemy.h"
#include "game/combat/units/Hero.h"
#include "game/control/enemies/BasicAI.h"
#include "game/control/enemies/EnemyGenerateManager.h"
#include "game/control/groups/HeroGroup.h"
#include "game/control/input/InputController.h"
#include "game/control/input/SkillSystem.h"
#include "game/data/abilities/AbilityScriptableObject.h"
#include "game/data/tables/Tables.h"
#include "game/tools/bench/TestSceneMain.h"

namespace game {

// A hero of the content before foes who neither move, hit back nor die. No chance spreads the damage, and nothing is critical.
struct Sparring {
    static constexpr float FOE_HP = 5000;

    Ref<Hero> hero;
    Ref<SkillSystem> bar;
    Ref<HeroGroup> party;
    std::vector<Ref<Enemy>> foes;

    explicit Sparring(const std::string& heroName, const std::vector<std::string>& minions = {}) {
        Random::Seed(1);
        Scene::Define("Sparring", [=](Scene& scene) {
            Scene::findBuilder("TestScene")(scene);
            for (const Ref<Character>& unit : FindAll<Character>()) unit->Destroy();
            TestSceneMain& bench = *TestSceneMain::instance;
            bench.dummies.clear();
            bench.hero = Content::GetTemplate("Ref_" + heroName);
            bench.minions.clear();
            for (const std::string& minion : minions) bench.minions.push_back(Content::GetTemplate("Ref_" + minion));
        });
        Scene::Load("Sparring");
        World::Run(0.3);
        hero = TestSceneMain::instance->tester.As<Hero>();
        bar = hero->skillSystem;
        party = InputController::instance->players;
        for (const Ref<Character>& member : party->characters) {
            member->actionManager->attackFloatingRate = 0;
            member->InitProperty(BuffType::Crit, 0);
        }
    }
    ~Sparring() {
        Play("stick 0 0");
        World::Shutdown();
    }

    Ref<Enemy> AddFoe(const glm::vec3& at, const std::string& kind = "Thornling") {
        const Ref<Enemy> foe = Instantiate(Content::GetTemplate("RefEnemy_" + kind), at, {1, 0, 0, 0})->GetComponent<Enemy>();
        foe->willDropItemWhenDeath = false;
        foe->randomSize = 0;
        EnemyGenerateManager::instance->NewEnemyInit(foe, nullptr, false);
        foe->GetComponent<BasicAI>()->DestoryAI();
        foe->InitProperty(BuffType::MaxHP, FOE_HP);
        for (const BuffType stat : {BuffType::RepelResist, BuffType::Defense, BuffType::Armour}) foe->InitProperty(stat, 0);
        foe->HP = FOE_HP;
        foes.push_back(foe);
        return foe;
    }

    float Dealt() const {
        float sum = 0;
        for (const Ref<Enemy>& foe : foes) sum += FOE_HP - foe->HP;
        return sum;
    }

    // These two fill the bar first.
    void Tap() {
        bar->currSP = bar->maxSP;
        bar->TryUsingSkill();
    }
    void Hold(double seconds) {
        bar->currSP = bar->maxSP;
        bar->TryHoldSkill(true);
        World::Run(seconds);
        bar->TryHoldSkill(false);
    }

    // Puts the finger down and steers ahead, and leaves it so.
    void Walk() { Play("stick 0 1; run 0.2"); }

    // The HP that a blow from there takes.
    float Hit(float damage, const glm::vec3& from = {0, 0, 1}) {
        const float before = hero->HP;
        hero->immuneTimer = 0;
        hero->ITakeDamage(Side::Enemy, damage, -from * 0.02f, DamageKind::Melee, 0.f, /*isCritical=*/false);
        return before - hero->HP;
    }
};

}  // namespace game
