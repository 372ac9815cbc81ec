#include "game/shell/audio/Sound.h"

#include "engine/sound/AudioClip.h"
#include "engine/sound/AudioSource.h"

namespace game {

void Sound::SetSource(const Ref<AudioSource>& player) {
    source = player;
    source->clip = clip;
    source->loop = loop;
    source->group = audioMixerGroup;
}

void Sound::Play() {
    source->volume = volume * (1 + Random::drawing.NextReal() * randomVolume - randomVolume / 2);
    source->pitch = pitch * (1 + Random::drawing.NextReal() * randomPitch - randomPitch / 2);
    if (source->IsPlaying()) source->Stop();  // so that each of several hits is heard
    source->Play();
}

void Sound::Stop() { source->Stop(); }
void Sound::Pause() { source->Pause(); }
float Sound::GetPlayTime() const { return source->Position(); }
void Sound::SetPlayTime(float seconds) { source->SetPosition(seconds); }

void Sound::Describe(Fields& f) { FIELDS(name, clip, volume, pitch, randomVolume, randomPitch, loop, audioMixerGroup); }

}  // namespace game
