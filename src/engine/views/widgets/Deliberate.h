#pragma once

#include <string_view>

#include <glm/vec2.hpp>

#include "engine/core/Component.h"

namespace engine {

// Beside a Button whose press takes what can't be had back, such as gems. The button takes none before it could be seen in its
// place for a moment, so that a tap that was meant for something else buys nothing. The moment begins when the button
// appears, when what covered it has gone, or when it takes another one's place; scrolling doesn't begin it again.
class Deliberate : public Component {
public:
    static constexpr double MOMENT = 0.6;  // seconds of real time

    bool WasSeen(double when) const;             // for a moment, by then
    void BeginIn(double seconds);                // the moment: the player still looks at something else
    static void Expect(std::string_view price);  // was the button that was pressed last such a one? Else it is a fault

    void OnEnable() override;
    void OnUpdate() override;

private:
    double since = 0;    // when the moment began or begins, in Time::real
    glm::vec2 place{0};  // where it was then, as if nothing were scrolled
};

}  // namespace engine
