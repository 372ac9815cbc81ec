#pragma once

#include "engine/core/Component.h"
#include "engine/views/painting/Brush.h"

namespace engine {

// A small motion with which a panel comes each time it is switched on. It is drawn only: where things are, and what a
// finger reaches, is their final place from the start.
class Appear : public Component {
public:
    enum class Kind { Pop, Rise, Fall, Fade };  // grows, comes from below, from above, only fades in

    Kind kind = Kind::Pop;
    float seconds = 0.24f;  // real time
    float delay = 0;

    Pose2 Motion(const glm::vec2& centre) const;
    float Alpha() const;

    void OnEnable() override;
    void Describe(Fields& f) override;

private:
    float Progress() const;  // 0 to 1
    double since = 0;
};

}  // namespace engine
