#pragma once

#include <memory>
#include <string>

#include "engine/sound/Mixer.h"
#include "game/Prelude.h"

namespace game {

// A sound that is played by its name.
class Sound {
public:
    std::string name;  // may be empty: the clip's own name is a second key
    std::shared_ptr<AudioClip> clip;
    float volume = 0.7f;  // 0 to 1
    float pitch = 1;
    float randomVolume = 0.1f;  // full width of the spread, as a fraction
    float randomPitch = 0.1f;
    bool loop = false;
    Mixer::Group audioMixerGroup = Mixer::Group::Effects;

    void SetSource(const Ref<AudioSource>& player);
    void Play();  // anew, or on from where it was paused; volume and pitch are drawn out of the spread
    void Stop();
    void Pause();
    float GetPlayTime() const;  // seconds
    void SetPlayTime(float seconds);

    void Describe(Fields& f);

private:
    Ref<AudioSource> source;
};

}  // namespace game
