#include "game/shell/audio/AudioVolumeWithCharacterWalkSpeed.h"

#include "engine/navigation/Agent.h"
#include "engine/sound/AudioSource.h"
#include "game/actions/core/CharactorAction.h"
#include "game/combat/units/Character.h"

namespace game {

REGISTER(AudioVolumeWithCharacterWalkSpeed);

static Ref<Character> UnitBeside(const Component& component) {
    const Ref<CharactorAction> action = component.GetComponent<CharactorAction>();
    return action ? action->character : nullptr;
}

void AudioVolumeWithCharacterWalkSpeed::OnCreate() {
    fromCharacter = UnitBeside(*this);
    if (audioSource && audioSource->playOnCreate) isPlaying = true;
}

void AudioVolumeWithCharacterWalkSpeed::OnStart() {
    if (!fromCharacter) fromCharacter = UnitBeside(*this);
    if (!fromCharacter) return;
    if (maxWalkSpeed <= 0 || maxWalkSpeed <= minWalkSpeed) {
        Log::Error("Max Walk Speed must be > 0 and greater than Min Walk Speed");
        return;
    }
    proportion = (maxVolume - minVolume) / (maxWalkSpeed - minWalkSpeed);
    UpdateVolume();
}

void AudioVolumeWithCharacterWalkSpeed::OnUpdate() {
    if (fromCharacter && proportion >= 0 && isPlaying) UpdateVolume();
}

void AudioVolumeWithCharacterWalkSpeed::UpdateVolume() {
    const Ref<Agent> agent = fromCharacter->agent;
    const bool isMoving = agent && agent->Enabled() && Time::scale > 0;
    const float speed = isMoving ? glm::length(agent->velocity) : 0;
    audioSource->volume = speed <= minWalkSpeed ? 0 : std::clamp(minVolume + (speed - minWalkSpeed) * proportion, minVolume, maxVolume);
}

void AudioVolumeWithCharacterWalkSpeed::PlayAudio() {
    audioSource->Play();
    isPlaying = true;
}

void AudioVolumeWithCharacterWalkSpeed::StopAudio() {
    audioSource->Stop();
    isPlaying = false;
}

void AudioVolumeWithCharacterWalkSpeed::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(audioSource, minVolume, maxVolume, minWalkSpeed, maxWalkSpeed);
    CALLS(PlayAudio, StopAudio);
}

}  // namespace game
