#pragma once

#include <gtest/gtest.h>

#include "TestTemplate.h"
#include "engine/motion/Animator.h"
#include "engine/navigation/Agent.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/physics/Collider.h"
#include "game/Managers.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/core/CharactorAction.h"
#include "game/combat/Units.h"
#include "game/combat/enemies/Enemy.h"
#include "game/combat/units/Minion.h"
#include "game/control/groups/HeroGroup.h"
#include "game/control/input/InputController.h"
#include "game/control/input/SkillSystem.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shell/scenes/PoolingManager.h"

namespace game {

using Condition = ActionSituation::Condition;

// Counts its casts, and notes on whom.
struct Probe : CharactorAction {
    int casts = 0;
    Ref<Character> lastTarget;
    void Cast(const Ref<Character>& target) override {
        ++casts;
        lastTarget = target;
    }
};

// Level ground of 40 by 40 metres, with a hero in the middle who looks along z, and a game that is playing.
// Units have 100 HP and an attack of 10, and do nothing by themselves.
struct Yard : testing::Test {
    static constexpr int PARTY = 8, WALL = 9, ENEMY = 12, GROUND = 17;

    Managers managers;
    Ref<Object> map = Object::Create("map");
    Ref<HeroGroup> party = Object::Create("party")->AddComponent<HeroGroup>();
    Ref<Hero> hero;
    Ref<ActionManager> manager;

    Yard() {
        GameManager::instance->currGameState = GameManager::GameState::Playing;
        Box({0, -0.5f, 0}, {40, 1, 40}, GROUND);
        map->AddComponent<NavigationSurface>();
        Managers::Make<PoolingManager>()->hideContainer = Object::Create("hidden");
        PoolingManager::instance->hideContainer->SetActive(false);
        Managers::Make<InputController>()->players = party;
        InputController::instance->SetEnabled(false);
        hero = Join<Hero>({0, 0, 0});
        manager = hero->actionManager;
    }

    Ref<Object> Box(const glm::vec3& at, const glm::vec3& size, int layer) {
        const Ref<Object> box = Object::Create("box", map);
        box->SetPosition(at);
        box->layer = layer;
        box->AddComponent<BoxCollider>()->SetSize(size);
        return box;
    }

    template <class T> static Ref<T> Unit(const glm::vec3& at, int layer, Stats stats = {}) {
        const Ref<T> unit = MakeUnit<T>(stats);
        unit->object->layer = layer;
        unit->object->SetPosition(at);
        unit->object->template AddComponent<SphereCollider>()->SetRadius(0.3f);
        const Ref<Object> model = Object::Create("model", unit->object);
        model->SetLocalPosition(glm::vec3(0));
        model->AddComponent<ActionManager>();
        return unit;
    }
    static Ref<Enemy> Foe(const glm::vec3& at, Stats stats = {}) { return Unit<Enemy>(at, ENEMY, stats); }

    template <class T = Minion> Ref<T> Join(const glm::vec3& at) {
        const Ref<T> member = Unit<T>(at, PARTY);
        member->group = party;
        party->characters.push_back(member);
        return member;
    }

    // A new action on a child of the unit's model; `author` writes its fields before it is created.
    template <class T> static Ref<T> Action(const Ref<Character>& unit, const std::function<void(T&)>& author = {}) {
        const Ref<Object> original = TestTemplate("action");
        const Ref<T> written = original->AddComponent<T>();
        if (author) author(*written);
        return Instantiate(original, unit->actionManager->object)->template GetComponent<T>();
    }

    static DamageRange Sphere(const Ref<Object>& under, float radius, float rate = 1) {
        const Ref<SphereCollider> sphere = Object::CreateTemplate("zone", under)->AddComponent<SphereCollider>();
        sphere->SetRadius(radius);
        sphere->SetEnabled(false);
        return {sphere, rate};
    }

    // Lists an action, to be cast without an animation.
    static ActionManager::SituationRef List(const Ref<CharactorAction>& action, Condition condition, float cooldown = 0) {
        const auto situation = std::make_shared<ActionSituation>();
        situation->action = action;
        situation->condition = condition;
        situation->CDTime = cooldown;
        situation->animationName = "DirectCast";
        action->character->actionManager->actions.push_back(situation);
        return situation;
    }

    static Ref<Probe> Watch(const Ref<Character>& unit, Condition condition, float cooldown = 0, float range = 5) {
        const Ref<Probe> probe = Action<Probe>(unit, [range](Probe& written) { written.actionRange = range; });
        List(probe, condition, cooldown);
        return probe;
    }

    static Ref<SkillSystem> GiveBar(const Ref<Hero>& unit, float SP) {
        unit->SPMax = 100;
        const Ref<SkillSystem> bar = unit->object->AddComponent<SkillSystem>();
        bar->Init(unit);
        bar->currSP = SP;
        return bar;
    }

    static Ref<Animator> Animate(const Ref<Character>& unit) {
        unit->charAnim = unit->actionManager->object->AddComponent<Animator>();
        const auto controller = std::make_shared<AnimatorController>();
        FromJson(R"({"parameters": {"speedMulti": 1, "Count": 0, "Attack": false, "EndJump": "trigger"}, "states": {"Idle": {}}})",
                 *controller);
        unit->charAnim->SetController(controller);
        return unit->charAnim;
    }

    static float Lost(const Ref<Character>& unit) { return unit->Final(BuffType::MaxHP) - unit->HP; }
    static glm::vec3 Place(const Ref<Character>& unit) { return unit->object->Position(); }
};

}  // namespace game
