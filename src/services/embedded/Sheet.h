#pragma once

#include "engine/Engine.h"
#include "engine/views/Views.h"

namespace services {

// A question of another company, over all of the game. The back key says no.
class Sheet : public engine::Component {
public:
    std::function<void(bool isWanted)> answer;

    void Choose(bool isWanted) {
        Destroy(object);
        if (answer) std::exchange(answer, {})(isWanted);
    }
    void OnUpdate() override {
        if (engine::Input::Back()) Choose(false);
    }
    void Describe(engine::Fields& f) override {
        Component::Describe(f);
        CALLS(Choose);
    }
};

}  // namespace services
