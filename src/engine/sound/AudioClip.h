#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/records/Fields.h"

namespace engine {

class Synth;

// A sound or a piece of music: an Ogg file of content/sounds, or a recipe there that is played into memory.
class AudioClip : public Asset {
public:
    struct Wave {
        int rate = 0;  // samples a second
        int channels = 1;
        std::vector<std::int16_t> samples;
    };

    std::string name;  // its key

    static std::shared_ptr<AudioClip> Named(const std::string& key);  // none for an unknown one
    static std::shared_ptr<AudioClip> FromRecipe(const Value& recipe);
    static std::shared_ptr<AudioClip> FromFile(std::string path);  // Ogg Vorbis

    double Length() const { return length; }  // seconds; known without its samples
    // Takes long for music: the sound output asks from a thread of its own.
    Wave Render() const;

private:
    double length = 0;
    std::shared_ptr<const Synth> synth;
    std::string file;
};

}  // namespace engine
