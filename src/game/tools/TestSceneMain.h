#pragma once

#include "game/Prelude.h"

namespace game {

// The developers' test scene. While it exists, several rules of a run are off.
class TestSceneMain : public Component {
public:
    static inline Ref<TestSceneMain> instance;

    int enemyStartingLevel = 1;
    int heroStartingLevel = 1;
    int minionStartingLevel = 1;

    void OnCreate() override;
    void Describe(Fields& f) override;
};

}  // namespace game
