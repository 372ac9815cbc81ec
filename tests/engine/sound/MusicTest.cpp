#include <gtest/gtest.h>

#include "SoundFigures.h"
#include "engine/text/Numbers.h"

using namespace engine;

namespace {

struct Piece {
    std::string key;
    double softest, loudest;  // of its sections with a tune, on a phone
    double lasts;             // seconds before anything comes again
};
constexpr double TUNE_OVER_REST = 4;

std::string FaultsOf(const Piece& piece) {
    std::string faults;
    double seconds = 0;
    for (const SectionFigures& section : SectionFigures::Of(piece.key)) {
        seconds += section.seconds;
        if (!section.hasTune) continue;
        const std::string name = piece.key + " \"" + section.name + "\"";
        if (section.tuneOverRest < TUNE_OVER_REST)
            faults += name + ": the tune is lost, " + ToText(section.tuneOverRest) + " dB over the rest\n";
        if (section.onPhone < piece.softest || section.onPhone > piece.loudest)
            faults += name + " is at " + ToText(section.onPhone) + " LUFS\n";
    }
    if (seconds < piece.lasts) faults += piece.key + " comes again after " + ToText(seconds) + " s\n";
    return faults;
}

}  // namespace

// On a phone's loudspeaker each tune stands out, no section jumps, and a boss lifts the energy.
TEST(Music, CarriesARun) {
    std::vector<Piece> pieces;
    for (const char* act : {"Meadow", "Mire", "Wood", "Fair", "Dunes", "Cave", "Snow", "Keep", "Night", "Lava", "Clock", "Peak", "Door"})
        pieces.push_back({"Music_" + std::string(act), -24, -18.5, 90});
    for (const char* boss : {"Boss", "Music_King", "TigerBGM", "FireDungeonBossBGM", "HowlingPlateauBossBGM"})
        pieces.push_back({boss, -21.5, -17.5, 27});
    for (const Piece& piece : pieces) EXPECT_EQ(FaultsOf(piece), "");
}

// Both begin together when a run is won.
TEST(Music, TheHarpComesInAsTheFanfareEnds) {
    constexpr double RINGS_OUT = 1.5;  // seconds
    EXPECT_NEAR(SectionFigures::Of("Rewards").front().seconds, AudioClip::Named("Victory")->Length() - RINGS_OUT, 0.05);
}
