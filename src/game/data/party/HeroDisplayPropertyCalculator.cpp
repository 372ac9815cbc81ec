#include "game/data/party/HeroDisplayPropertyCalculator.h"

namespace game {

REGISTER(HeroDisplayPropertyCalculator);

void HeroDisplayPropertyCalculator::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(DisplayPropertyTypes);
}

}  // namespace game
