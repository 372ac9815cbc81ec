/*
 * Adds the skill of an equipment piece to the hero above it, once, at start. OnStart finds the
 * hero and the action, moves the piece to its slot, makes the hero the action's owner and
 * registers the action as a situation with the hero's action manager.
 */
#include "game/data/EquipmentSkillAutoAdder.h"

#include "game/actions/ActionManager.h"
#include "game/actions/CharactorAction.h"
#include "game/combat/Hero.h"
#include "game/data/HeroEquipmentPos.h"
#include "game/title/TitleViewMenuManager.h"

namespace game {

static const ComponentType& type = ComponentType::Register<EquipmentSkillAutoAdder>("EquipmentSkillAutoAdder");

void EquipmentSkillAutoAdder::OnStart() {
    // Requested first so that the early return is covered too. The code below still uses the
    // members, so it relies on the removal not happening within this call.
    Destroy(Ref<Component>(this));
    const Ref<Hero> hero = GetComponentInParent<Hero>();
    const Ref<CharactorAction> action = GetComponent<CharactorAction>();
    if (TitleViewMenuManager::instance || !hero || !action) return;

    if (const Ref<HeroEquipmentPos> places = hero->GetComponent<HeroEquipmentPos>()) {
        object->SetParent(places->GetEquipmentTransform(equipPos), Attach::KeepWorld);
        places->SetOriginalVisiable(equipPos, false);
    }
    // The owner has to be set before the calls below work on the action.
    action->character = hero;
    action->SetActionBelongs();

    auto situation = std::make_shared<ActionSituation>();
    situation->action = action;
    situation->animationName = animatorBool;
    situation->CDTime = addSkillsCDTime;
    situation->condition = addSkillsSituation;
    hero->actionManager->AdditionalAddActionSituations(situation, false);
    action->UpdateActionValue(true);
    action->UpdateRepelValue();
}

void EquipmentSkillAutoAdder::Describe(Fields& f) {
    Component::Describe(f);
    f("animatorBool", animatorBool);
    f("addSkillsCDTime", addSkillsCDTime);
    f("addSkillsSituation", addSkillsSituation);
    f("equipPos", equipPos);
}

} // namespace game
