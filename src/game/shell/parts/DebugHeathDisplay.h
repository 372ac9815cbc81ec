#pragma once

#include "game/Prelude.h"

namespace game {

class Character;

// Shows a unit's hit points as the fill of a picture.
class DebugHeathDisplay : public Component {
public:
    Ref<Character> character;
    Ref<Image> image;

    void OnUpdate() override;
    void Describe(Fields& f) override;
};

}  // namespace game
