#include "game/shell/parts/DebugHeathDisplay.h"

#include "engine/views/widgets/Image.h"
#include "game/combat/units/Character.h"

namespace game {

REGISTER(DebugHeathDisplay);

void DebugHeathDisplay::OnUpdate() { image->fill = character->HP / character->Final(BuffType::MaxHP); }

void DebugHeathDisplay::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(character, image);
}

}  // namespace game
