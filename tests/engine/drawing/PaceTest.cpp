#include <gtest/gtest.h>

#include "engine/drawing/Pace.h"
#include "engine/drawing/Quality.h"

using namespace engine;

namespace {

TEST(Pace, KeepsTheGamesSpeedAtFewPicturesButNotThroughAStall) {
    Pace pace;
    const auto framesAfter = [&](double seconds) {
        int frames = 0;
        for (pace.Pass(seconds); pace.TakeFrame();) ++frames;
        return frames;
    };
    int frames = 0;
    for (int picture = 0; picture < 5; ++picture) frames += framesAfter(0.201);
    EXPECT_EQ(frames, 50);
    EXPECT_EQ(framesAfter(3), 12);
}

TEST(Pace, RelievesAsFarAsPicturesAreSlow) {
    struct Case {
        int before;
        std::vector<double> pictures;
        int after;
    };
    for (const Case& each : {
             Case{0, {0.9, 0.4, 0.016}, 0},  // a scene begins
             Case{0, std::vector(100, 0.033), 0},
             Case{0, std::vector(7, 0.05), 1},
             Case{0, {0.9, 0.2, 0.2}, 3},
             Case{2, std::vector(400, 0.0167), 1},
         }) {
        Pace pace;
        Quality::relief = each.before;
        for (const double seconds : each.pictures) pace.Drawn(seconds);
        EXPECT_EQ(Quality::relief, each.after) << each.pictures.front();
    }
    Quality::relief = 0;
}

}  // namespace
