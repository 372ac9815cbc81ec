// What is declared and not yet built; each says so once.
#include "engine/Engine.h"
#include "engine/sound/AudioClip.h"
#include "engine/sound/SoundOutput.h"

namespace engine {

std::shared_ptr<AudioClip> AudioClip::Named(const std::string&) {
    Log::Warning("Not built yet: AudioClip::Named");
    return nullptr;
}
float AudioClip::Length() { return 0; }
const std::vector<std::int16_t>& AudioClip::Samples() { return samples; }
bool SoundOutput::Open() { return false; }
void SoundOutput::Close() {}
bool SoundOutput::IsOpen() { return false; }
void SoundOutput::Pause(bool) {}
void SoundOutput::Enter(AudioSource&) {}
void SoundOutput::Leave(AudioSource&) {}
void SoundOutput::Update() {}

} // namespace engine
