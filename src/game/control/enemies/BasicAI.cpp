#include "game/control/enemies/BasicAI.h"

#include "engine/motion/BehaviourTree.h"
#include "engine/navigation/Agent.h"
#include "game/actions/core/ActionManager.h"
#include "game/combat/enemies/EnemyFactory.h"
#include "game/combat/units/Character.h"
#include "game/shell/scenes/GameManager.h"

namespace game {

REGISTER(BasicAI);

namespace {

bool IsPlaying() { return GameManager::instance && GameManager::instance->currGameState == GameManager::GameState::Playing; }

}  // namespace

void BasicAI::OnCreate() {
    if (!character) character = GetComponent<Character>();
    if (!actionManager) actionManager = GetComponentInChildren<ActionManager>();
}

void BasicAI::ResetAI() {
    if (const Ref<BehaviourTree> tree = GetComponent<BehaviourTree>()) tree->Reset();
}

bool BasicAI::GetControlable() const {
    return character->stunTimer <= 0 && !(actionManager && actionManager->isTakingAction) && IsPlaying();
}
bool BasicAI::CheckMovable() const { return character->stunTimer <= 0 && character->agent && character->agent->Enabled() && IsPlaying(); }

void BasicAI::DestoryAI() {
    if (const Ref<BehaviourTree> tree = GetComponent<BehaviourTree>()) Destroy(Ref<Component>(tree));
    Destroy(Ref<Component>(this));
}

void BasicAI::SetEnemyFactory(const Ref<EnemyFactory>& factory) { factory->InitEnemies(); }

void BasicAI::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(actionManager);
}

}  // namespace game
