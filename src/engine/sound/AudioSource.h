#pragma once

#include <memory>

#include "engine/core/Component.h"
#include "engine/sound/Mixer.h"

namespace engine {

class AudioClip;

// Plays one clip at a time. Its place in the clip follows the real clock, with or without a device.
class AudioSource : public Component {
public:
    std::shared_ptr<AudioClip> clip;
    float volume = 1;  // 0 to 1
    float pitch = 1;   // 2 plays twice as fast, an octave higher
    bool loop = false;
    bool playOnCreate = false;  // whenever it is switched on; of equal ones that begin together, one is heard
    Mixer::Group group = Mixer::Group::Effects;

    void Play();  // from where it stands; from the start when it had ended
    void Stop();  // and back to the start
    void Pause();
    bool IsPlaying() const;
    float Position() const;  // seconds from the clip's start
    void SetPosition(float seconds);

    void OnEnable() override;
    void OnDisable() override;
    void Describe(Fields& f) override;

private:
    friend class SoundOutput;
    double PositionNow() const;
    bool IsOneOfMany() const;

    bool playing = false;
    double position = 0;    // when `since` was
    double since = 0;       // real time
    unsigned voice = 0;     // of the device; 0: none
    bool restarts = false;  // the device has to follow a jump
    float variation = 1;    // of the pitch: no two shots sound alike
};

}  // namespace engine
