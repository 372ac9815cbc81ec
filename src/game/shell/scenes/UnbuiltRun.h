#pragma once

#include "game/Prelude.h"

namespace game {

// Stands in the in-game scene until levels can be played: it says so, counts the first run as won and leads back.
class UnbuiltRun : public Component {
public:
    void GoOn();

    void OnStart() override;
    void Describe(Fields& f) override;
};

}  // namespace game
