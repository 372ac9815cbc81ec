#pragma once

#include <string>
#include <vector>

#include "engine/sound/AudioClip.h"

namespace engine {

// How loud a sound is for an ear, in LUFS.
class Loudness {
public:
    enum class On { Headphones, Phone };  // a phone's one loudspeaker gives little below 400 Hz

    Loudness(const AudioClip::Wave& wave, On device);

    double Whole() const;    // of all that isn't a pause
    double Loudest() const;  // of its loudest twentieth of a second

private:
    double MeanAbove(double gate) const;

    std::vector<double> powers;  // of each twentieth of a second
};

// What a listener would notice of a clip. Peak and steps are in decibels below full scale.
struct ClipFigures {
    double seconds, peak;
    double start, end, loop;  // steps from silence, to silence, and from the end to the start
    double loudness, onPhone, loudestOnPhone;

    explicit ClipFigures(const AudioClip& clip);
};

// A section of a piece of music. Its first voice has the tune; where there is none, the drums come first.
struct SectionFigures {
    std::string name;
    double seconds = 0;
    bool hasTune = false;
    double onPhone = 0, tuneOverRest = 0;  // only where there is a tune

    // Each once. None for effects and recordings.
    static std::vector<SectionFigures> Of(const std::string& clip);
};

}  // namespace engine
