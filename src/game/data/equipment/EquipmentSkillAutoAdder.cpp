#include "game/data/equipment/EquipmentSkillAutoAdder.h"

#include "game/actions/core/ActionManager.h"
#include "game/actions/core/ActionUtility.h"
#include "game/actions/core/CharactorAction.h"
#include "game/combat/units/Hero.h"
#include "game/data/equipment/HeroEquipmentPos.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

REGISTER(EquipmentSkillAutoAdder);

void EquipmentSkillAutoAdder::OnStart() {
    Destroy(Ref<Component>(this));
    const Ref<Hero> hero = GetComponentInParent<Hero>();
    const Ref<CharactorAction> action = GetComponent<CharactorAction>();
    if (TitleViewMenuManager::instance || !hero || !action) return;

    if (const Ref<HeroEquipmentPos> places = hero->GetComponent<HeroEquipmentPos>()) {
        object->SetParent(places->GetEquipmentTransform(equipPos), Attach::KeepWorld);
        places->SetOriginalVisiable(equipPos, false);
    }
    ActionUtility::TakeOn(hero,
                          {.condition = addSkillsSituation, .animationName = animatorBool, .action = action, .CDTime = addSkillsCDTime});
}

void EquipmentSkillAutoAdder::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(animatorBool, addSkillsCDTime, addSkillsSituation, equipPos);
}

}  // namespace game
