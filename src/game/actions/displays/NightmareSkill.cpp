#include "game/actions/displays/NightmareSkill.h"

#include "game/actions/core/ActionManager.h"
#include "game/actions/core/CharactorAction.h"
#include "game/combat/units/Character.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/run/flow/RunState.h"

namespace game {

REGISTER(NightmareSkill);

void NightmareSkill::OnEnable() {
    if (!PlayerSaveDataManager::instance) return;  // none while a map is surveyed, before any game
    const GameMode mode = RunState::Mode();
    if (mode == GameMode::NightmareLevel || mode == GameMode::HellLevel || mode == GameMode::WorldEndLevel) Replace();
    Destroy(Ref<Component>(this));
}

void NightmareSkill::Replace() {
    Ref<ActionManager> manager = GetComponentInParent<ActionManager>();
    if (!manager) manager = GetComponentInParent<Character>()->GetComponentInChildren<ActionManager>();
    ActionSituation& situation = *manager->actions.at(static_cast<std::size_t>(replaceTarget));
    const Ref<CharactorAction> replaced = std::exchange(situation.action, GetComponent<CharactorAction>());
    if (!newAnimationName.empty()) situation.animationName = newAnimationName;
    if (replaced) Destroy(replaced->object);
}

void NightmareSkill::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(replaceTarget, newAnimationName);
}

}  // namespace game
