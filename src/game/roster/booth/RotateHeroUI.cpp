#include "game/roster/booth/RotateHeroUI.h"

#include "engine/views/input/Input.h"
#include "game/combat/units/Hero.h"
#include "game/data/party/PartyManager.h"
#include "game/roster/heroes/HeroViewController.h"
#include "game/shell/screens/SubBox.h"

namespace game {

REGISTER(RotateHeroUI);

void RotateHeroUI::OnPointerDown(const Pointer& pointer) {
    ableToRotate = pointer.finger == 0;  // a second finger begins a pinch
    lastPos = pointer.position;
}

void RotateHeroUI::OnPointerUp(const Pointer& pointer) {
    constexpr double LONGEST_TAP = 1;  // seconds
    ableToRotate = false;
    const bool isTap =
        Time::real - pointer.pressedSince <= LONGEST_TAP && glm::distance(pointer.pressedAt, pointer.position) <= tapDistanceLimit;
    if (isTap) tapAction.Invoke();
}

void RotateHeroUI::OnUpdate() {
    constexpr float DEGREES_A_UNIT = -0.3f;
    if (!ableToRotate || HeroViewController::instance->IconCapViewObj->IsShown()) return;
    const float way = Input::PointerPosition().x - std::exchange(lastPos, Input::PointerPosition()).x;
    if (const Ref<Hero> model = PartyManager::instance->SpawnedHero) model->object->Rotate({0, way * DEGREES_A_UNIT, 0});
}

void RotateHeroUI::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(tapDistanceLimit, tapAction);
}

}  // namespace game
