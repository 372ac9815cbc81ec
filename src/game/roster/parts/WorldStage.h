#pragma once

#include "game/Prelude.h"

namespace game {

// A little scene far from everything else, whose camera's picture a view shows. Each stands where no other one is seen.
class WorldStage : public Component {
public:
    glm::vec2 pixels{512, 512};  // of its picture

    void ShowIn(const Ref<Image>& image);

    void OnCreate() override;
    void Describe(Fields& f) override;
};

}  // namespace game
