#pragma once

#include "game/Prelude.h"

namespace game {

class Character;

// Makes a unit's movement sound as loud as the unit is fast. Stands beside one of its actions.
class AudioVolumeWithCharacterWalkSpeed : public Component {
public:
    Ref<AudioSource> audioSource;
    float minVolume = 0;
    float maxVolume = 1;
    float minWalkSpeed = 0;  // metres a second
    float maxWalkSpeed = 1;
    bool isPlaying = false;

    void PlayAudio();
    void StopAudio();

    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;
    void Describe(Fields& f) override;

private:
    void UpdateVolume();

    Ref<Character> fromCharacter;
    float proportion = -1;  // volume for each metre a second; negative: not set up
};

}  // namespace game
