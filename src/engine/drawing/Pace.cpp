#include "engine/drawing/Pace.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Time.h"
#include "engine/drawing/Quality.h"

namespace engine {

void Pace::Pass(double seconds) {
    constexpr double MOST_OWED = 0.25;  // seconds
    owed = std::min(owed + seconds, MOST_OWED);
}

bool Pace::TakeFrame(bool butLast) {
    if (owed < Time::STEP * (butLast ? 2 : 1)) return false;
    owed -= Time::STEP;
    return true;
}

float Pace::Share() const { return static_cast<float>(std::min(owed / Time::STEP, 1.0)); }

void Pace::Drawn(double seconds) {
    constexpr double SLOW = 0.036, FAST = 0.025;  // seconds; a picture that only waits for a screen of 50 Hz is fast, even a late one
    // The first picture of a scene or a relief prepares shaders and textures, so one or two slow ones tell nothing.
    constexpr int LEAST_SLOW_PICTURES = 3;
    constexpr double PATIENCE = 0.3;                 // seconds
    constexpr int TRUST = 400, MOST_RECOVERIES = 3;  // pictures; then it stays, instead of going to and fro

    fastPictures = seconds < FAST ? fastPictures + 1 : 0;
    if (fastPictures >= TRUST && Quality::relief > Quality::leastRelief && recoveries < MOST_RECOVERIES) {
        proven = Quality::relief--;
        ++recoveries;
        fastPictures = 0;
    }

    slowPictures = seconds > SLOW ? slowPictures + 1 : 0;
    slowSeconds = slowPictures > 1 ? slowSeconds + seconds : seconds;
    leastSlow = slowPictures > 1 ? std::min(leastSlow, seconds) : seconds;
    if (slowPictures < LEAST_SLOW_PICTURES || slowSeconds < PATIENCE) return;
    slowPictures = 0;
    // What was only tried since a quiet menu is taken back: that menu told nothing of fights.
    if (const int before = std::exchange(proven, 0); before > Quality::relief) {
        Quality::relief = before;
        return;
    }
    for (double cost = leastSlow; cost > SLOW && Quality::relief < Quality::MOST_RELIEF; ++Quality::relief)
        cost /= Quality::GAINS[Quality::relief];
}

}  // namespace engine
