#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/records/Fields.h"

namespace engine {

class Value;

// A sound or a piece of music: an Ogg file of content/sounds, or a recipe there that is played into memory.
class AudioClip : public Asset {
public:
    std::string name;                   // its key

    static std::shared_ptr<AudioClip> Named(const std::string& key);    // none for an unknown one
    static std::shared_ptr<AudioClip> FromRecipe(const std::string& key, const Value& recipe);

    float Length();                     // seconds; renders the recipe at first use
    int Rate() const { return rate; }   // samples a second
    int Channels() const { return channels; }
    const std::vector<std::int16_t>& Samples();

private:
    void Prepare();

    int rate = 44100;
    int channels = 1;
    std::vector<std::int16_t> samples;
    std::shared_ptr<Value> recipe;
    std::string file;
    bool prepared = false;
};

} // namespace engine
