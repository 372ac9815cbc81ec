#pragma once

#include "game/Prelude.h"

namespace game {

// A message that goes by itself, also while the game stands still.
class MessageBox : public Component {
public:
    float showTime = 0;  // seconds; 0: as long as it takes to read

    void OnStart() override;
    void Describe(Fields& f) override;

private:
    Routine GoAway();
};

}  // namespace game
