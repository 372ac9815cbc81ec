#include "engine/physics/Physics.h"
#include "game/Prelude.h"

namespace game {

namespace {

void MeetOnly(std::string_view layer, std::initializer_list<std::string_view> others) {
    const int mask = Layers::Mask(others);
    for (int other = 0; other < 32; ++other) Physics::SetLayersMeet(Layers::Named(layer), other, mask >> other & 1);
}

// The layers that rules ask for by number; content names them.
const bool named = [] {
    Layers::Name(1, "Barrier");        // stops pushed units, as World and Prop do
    Layers::Name(2, "TransparentFX");  // scenery that fades while it hides the hero
    Layers::Name(3, "Brink");          // stops the party and fliers: other foes are pushed over it, and fall
    Layers::Name(8, "Party");
    Layers::Name(9, "World");  // walls: they hide what is behind them
    Layers::Name(10, "Shot");
    Layers::Name(11, "Item");
    Layers::Name(12, "Enemy");
    Layers::Name(14, "Prop");
    Layers::Name(17, "Ground");
    Layers::Name(22, "Trap");
    Layers::Name(23, "Totem");
    // Hundreds of projectiles may be in the air, and they have nothing to say to each other.
    Physics::SetLayersMeet(10, 10, false);
    Physics::SetLayersMeet(10, 23, false);
    MeetOnly("TransparentFX", {});
    MeetOnly("Item", {"Ground", "World", "Prop", "Barrier", "Brink", "Party"});
    return true;
}();

}  // namespace

}  // namespace game
