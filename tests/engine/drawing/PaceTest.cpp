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
             Case{0, {0.9, 0.2, 0.2}, 2},
             Case{0, {0.9, 0.5, 0.5}, 3},
             Case{2, std::vector(400, 0.023), 1},
         }) {
        Pace pace;
        Quality::relief = each.before;
        for (const double seconds : each.pictures) pace.Drawn(seconds);
        EXPECT_EQ(Quality::relief, each.after) << each.pictures.front();
    }
    Quality::relief = 0;
}

// A quiet menu lets pictures get finer, which a fight then can't bear: it goes back to what it had, and no further.
TEST(Pace, AMenuDoesNotMakeFightsPlainer) {
    Pace pace;
    Quality::relief = 2;
    for (int picture = 0; picture < 500; ++picture) pace.Drawn(0.012);
    EXPECT_EQ(Quality::relief, 1);
    for (int picture = 0; picture < 3; ++picture) pace.Drawn(0.14);
    EXPECT_EQ(Quality::relief, 2);
    Quality::relief = Quality::leastRelief = 2;
    for (int picture = 0; picture < 500; ++picture) pace.Drawn(0.012);
    EXPECT_EQ(Quality::relief, 2);
    Quality::relief = Quality::leastRelief = 0;
}

}  // namespace
