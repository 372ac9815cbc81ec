#include "game/actions/projectiles/PenetrateBulletStayWithCounter.h"

#include <limits>

#include "game/actions/core/ActionUtility.h"
#include "game/combat/units/Character.h"
#include "game/control/groups/CharacterGroup.h"
#include "game/control/input/InputController.h"

namespace game {

REGISTER(PenetrateBulletStayWithCounter);
REGISTER(PenetrateBulletCounterStackAction);
REGISTER(PenetrateBulletControlAction);
REGISTER(PenetrateBulletDestroyAction);

void PenetrateBulletStayWithCounter::Init(const Ref<CharactorAction>& action) {
    PenetrateBullet::Init(action);
    Light(0);
    for (const Ref<CharactorAction>& released : actionsAccordingToCount) {
        if (!released) continue;
        released->character = Owner();
        released->Init();
        released->SetActionBelongs();  // it may have been somebody else's
    }
}

// No time ends it, but an owner who falls off the map casts nothing that would.
Routine PenetrateBulletStayWithCounter::HideSelf() {
    while (Owner()) co_await NextFrame();
    Hide();
}

void PenetrateBulletStayWithCounter::Light(int count) {
    activatedBullet = std::clamp(count, 0, static_cast<int>(bullets.size()));
    for (int i = 0; const Ref<Object>& bullet : bullets) bullet->SetActive(i++ < activatedBullet);
}

void PenetrateBulletStayWithCounter::ActivateBullet(int count) { Light(activatedBullet + count); }

void PenetrateBulletStayWithCounter::CastAction(int removeCount) {
    const Ref<Character> leader = Owner()->group ? Owner()->group->Leader() : nullptr;
    for (std::size_t i = std::min<std::size_t>(activatedBullet, actionsAccordingToCount.size()); leader && i-- > 0;) {
        if (!actionsAccordingToCount[i]) continue;
        actionsAccordingToCount[i]->Cast(leader->currTarget);
        break;
    }
    Light(activatedBullet - removeCount);
}

void PenetrateBulletStayWithCounter::Describe(Fields& f) {
    PenetrateBullet::Describe(f);
    FIELDS(bullets, actionsAccordingToCount);
    CALLS(ActivateBullet, CastAction);
}

// --- Its three actions ---

void PenetrateBulletCounterStackAction::Cast(const Ref<Character>& target) {
    CharactorAction::Cast(target);
    if (!HasBullet(character)) return;
    spawnedBullet->ActivateBullet(activateCount);
    if (const Ref<Character> leader = character->group ? character->group->Leader() : nullptr) character->FaceTarget(leader->object);
}

void PenetrateBulletCounterStackAction::Describe(Fields& f) {
    CharactorAction::Describe(f);
    FIELDS(spawnedBullet, activateCount);
}

void PenetrateBulletControlAction::Cast(const Ref<Character>& target) {
    SingleActionRateAction::Cast(target);
    if (HasBullet(character)) spawnedBullet->CastAction(std::numeric_limits<int>::max());
}

void PenetrateBulletControlAction::UpdateActionValue(bool asSkill) {
    SingleActionRateAction::UpdateActionValue(asSkill);
    if (HasBullet(character)) spawnedBullet->damage = actionValue;
}

void PenetrateBulletControlAction::Describe(Fields& f) {
    SingleActionRateAction::Describe(f);
    FIELDS(spawnedBullet);
}

void PenetrateBulletDestroyAction::Cast(const Ref<Character>&) {
    if (HasBullet(character)) spawnedBullet->Hide();
}

void PenetrateBulletDestroyAction::Describe(Fields& f) {
    CharactorAction::Describe(f);
    FIELDS(spawnedBullet);
}

}  // namespace game
