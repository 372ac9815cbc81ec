/*
 * Registers a component that carries DisplayPropertyTypes as data and describes it after the base
 * component's fields.
 */
#include "game/data/HeroDisplayPropertyCalculator.h"

namespace game {

static const ComponentType& type = ComponentType::Register<HeroDisplayPropertyCalculator>("HeroDisplayPropertyCalculator");

void HeroDisplayPropertyCalculator::Describe(Fields& f) {
    Component::Describe(f);
    f("DisplayPropertyTypes", DisplayPropertyTypes);
}

} // namespace game
