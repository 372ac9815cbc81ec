#include "game/combat/SampleFight.h"

#include "engine/content/Content.h"
#include "game/actions/ActionManager.h"
#include "game/combat/Enemy.h"
#include "game/combat/Hero.h"
#include "game/control/EnemyGenerateManager.h"
#include "game/control/EnemyGroup.h"
#include "game/control/HeroGroup.h"
#include "game/control/InputController.h"
#include "game/shell/GameManager.h"

namespace game {

static const ComponentType& type = ComponentType::Register<SampleFight>("SampleFight");

void SampleFight::OnStart() {
    if (!GameManager::instance) Object::Create("GameManager")->AddComponent<GameManager>();
    GameManager::instance->currGameState = GameManager::GameState::Playing;
    for (std::size_t i = 0; i < party.size(); ++i) Place(party[i], static_cast<int>(i), static_cast<int>(party.size()), false);
    for (std::size_t i = 0; i < enemies.size(); ++i) Place(enemies[i], static_cast<int>(i), static_cast<int>(enemies.size()), true);
}

void SampleFight::Place(const std::string& key, int index, int count, bool isEnemy) {
    constexpr float GAP = 1.6f;     // metres between two of a side
    const Ref<Object> original = Content::GetTemplate(key);
    if (!original) throw std::runtime_error("there is no unit " + key);
    const float side = (static_cast<float>(index) - static_cast<float>(count - 1) / 2) * GAP;
    const Ref<Object> made = Instantiate(original, {side, 0, isEnemy ? distance / 2 : -distance / 2}, glm::angleAxis(isEnemy ? glm::pi<float>() : 0, glm::vec3(0, 1, 0)));
    const Ref<Character> unit = made->GetComponent<Character>();
    unit->Init();
    for (const auto& [stat, value] : {std::pair(BuffType::MaxHP, HP), {BuffType::Attack, attack}, {BuffType::Repel, 1.f}, {BuffType::RepelResist, 0.1f},
                                      {BuffType::Crit, 0.2f}, {BuffType::CritDamage, 1.75f}, {BuffType::MeleeAttackReceiveRate, 1.f}, {BuffType::RangeAttackReceiveRate, 1.f}})
        unit->InitProperty(stat, value);
    unit->HP = HP;
    if (isEnemy) {
        const Ref<EnemyGroup> group = Object::Create("EnemyGroup")->AddComponent<EnemyGroup>();
        group->AddNewMember(unit);
        if (EnemyGenerateManager::instance) EnemyGenerateManager::instance->enemyGroups.push_back(group);
    } else if (InputController::instance && InputController::instance->players) {
        InputController::instance->players->AddNewMember(unit);
        unit->InitHpBar();
    }
    unit->actionManager->RssetRepelValue();
    unit->actionManager->ResetAttackValue();
    unit->actionManager->InitActionSituations();
}

void SampleFight::Describe(Fields& f) {
    Component::Describe(f);
    f("party", party);
    f("enemies", enemies);
    f("distance", distance);
    f("HP", HP);
    f("attack", attack);
}

} // namespace game
