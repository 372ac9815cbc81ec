#pragma once

#include "game/Prelude.h"

namespace game {

// A message that goes by itself, also while the game stands still.
class MessageBox : public Component {
public:
    float showTime = 2;  // seconds; a long message stays until it is read

    void OnStart() override;
    void Describe(Fields& f) override;

private:
    Routine GoAway();
};

}  // namespace game
