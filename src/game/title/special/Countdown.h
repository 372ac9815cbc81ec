#pragma once

#include "engine/text/DateTime.h"
#include "game/Prelude.h"

namespace game {

// The time until a moment of the game's clock. It is read once and then counts with the frames.
class Countdown {
public:
    void Start(const DateTime& until);
    bool IsRunning() const { return remaining > 0; }

    // While it runs, `text` (which may be none) shows the term with the largest unit of what is left: "3h".
    void Advance(double seconds, const Ref<Text>& text, const char* term);

private:
    double remaining = 0;  // seconds
    int shown = -1;        // whole seconds
};

}  // namespace game
