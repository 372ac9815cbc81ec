#pragma once

#include <cstdint>
#include <string>
#include <tuple>
#include <vector>

#include "engine/records/Fields.h"

namespace engine {

// Plays a written sound or piece of music into memory. docs/sounds.md tells how it is written.
class Synth {
public:
    struct Voice {
        enum class Wave { Sine, Triangle, Square, Saw, Noise, Pluck, Bell, Marimba, Flute, Strings, Brass, Drums };
        Wave wave = Wave::Sine;
        float volume = 0.5f;
        float attack = 0.005f;  // seconds to full strength
        float decay = 0;        // seconds to fade towards `sustain`; 0: stays
        float sustain = 0;      // share that is left then
        float release = 0.08f;  // seconds after the note's end
        float vibrato = 0;      // half tones
        float cutoff = 0;       // Hz above which it gets softer; 0: all of it
        float pan = 0;          // -1 left, 1 right
        float room = 0.2f;      // share that the room answers
        int octave = 0;         // added to the written notes

        void Describe(Fields& f);
    };

    // Throws a std::runtime_error that tells what can't be read.
    explicit Synth(const Value& recipe);

    double Length() const { return length; }   // seconds
    std::vector<std::int16_t> Render() const;  // left and right in turn; an effect is the same on both sides

    static constexpr int RATE = 32000;  // samples a second

private:
    struct Note {
        std::size_t voice;
        double start, length;   // seconds
        float pitch, endPitch;  // half tones, 69 is the A of 440 Hz; of drums: which one
        float strength = 1;
        int take = 0;  // plucked and noisy notes sound a little different each time

        auto Sound() const { return std::tie(voice, pitch, endPitch, length, strength, take); }
    };
    // A layer of an effect: a voice with the one note that it plays.
    struct Layer : Voice {
        std::string note = "A4", to;  // `to`: glides there
        float at = 0, length = 0.1f;

        void Describe(Fields& f);
    };
    struct Bus;

    void ReadMusic(const Value& recipe);
    void ReadNotes(std::size_t voice, const std::vector<std::string>& words, int steps);  // from the end of what was read
    static float PitchOf(const std::string& note);
    static void Play(const Voice& voice, const Note& note, std::vector<float>& sound);
    static void PlayDrum(const Voice& voice, const Note& note, std::vector<float>& sound);
    static void AnswerOfRoom(Bus& bus, bool loops);

    std::vector<Voice> voices;
    std::vector<Note> notes;
    double length = 0;
    double step = 0.25;  // seconds of one written note
    float swing = 0;
    float volume = 1;
    bool isMusic = false, loops = false;
};

}  // namespace engine
