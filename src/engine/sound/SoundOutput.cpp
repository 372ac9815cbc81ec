#include "engine/sound/SoundOutput.h"

#include <chrono>
#include <future>

#include <AL/al.h>
#include <AL/alc.h>

#include "engine/Engine.h"
#include "engine/sound/AudioClip.h"
#include "engine/sound/AudioSource.h"

namespace engine {

namespace {
constexpr ALCenum CONNECTED = 0x313;  // of the extension that tells when a device was unplugged

// A clip on its way into the device's memory, or there.
struct Loaded {
    std::weak_ptr<AudioClip> clip;
    std::future<AudioClip::Wave> rendering;
    ALuint buffer = 0;
};

ALCdevice* device = nullptr;
ALCcontext* context = nullptr;
std::vector<AudioSource*> sources;
std::map<const AudioClip*, Loaded> loaded;
constexpr double FIRST_PAUSE = 3, LONGEST_PAUSE = 60;  // seconds between two looks for a device
double pause = FIRST_PAUSE;                            // twice as long after each look, since the system may complain each time
double nextTry = 0;                                    // real time at which a lost device is looked for again

void DropVoices() {
    for (AudioSource* source : sources) SoundOutput::Silence(*source);
}

void Disconnect() {
    DropVoices();
    for (auto& [clip, entry] : loaded)
        if (entry.buffer) alDeleteBuffers(1, &entry.buffer);
    loaded.clear();
    alcMakeContextCurrent(nullptr);
    if (context) alcDestroyContext(std::exchange(context, nullptr));
    if (device) alcCloseDevice(std::exchange(device, nullptr));
}

bool Connect() {
    device = alcOpenDevice(nullptr);
    if (!device) return false;
    context = alcCreateContext(device, nullptr);
    if (context && alcMakeContextCurrent(context)) return true;
    Disconnect();
    return false;
}

// 0 while the clip is still being rendered.
ALuint BufferOf(const std::shared_ptr<AudioClip>& clip) {
    Loaded& entry = loaded[clip.get()];
    if (entry.buffer) return entry.buffer;
    if (!entry.rendering.valid()) {
        entry.clip = clip;
        entry.rendering = std::async(std::launch::async, [clip] { return clip->Render(); });
    }
    if (entry.rendering.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return 0;
    AudioClip::Wave wave;
    if (!World::Try(clip->name, [&] { wave = entry.rendering.get(); }) || wave.samples.empty()) wave = {8000, 1, {0, 0}};
    alGenBuffers(1, &entry.buffer);
    alBufferData(entry.buffer, wave.channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, wave.samples.data(),
                 static_cast<ALsizei>(wave.samples.size() * 2), wave.rate);
    return entry.buffer;
}

void FreeUnused() {
    for (auto at = loaded.begin(); at != loaded.end();) {
        Loaded& entry = at->second;
        const bool isBusy = entry.rendering.valid() && entry.rendering.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
        if (isBusy || !entry.clip.expired()) {
            ++at;
            continue;
        }
        if (entry.buffer) alDeleteBuffers(1, &entry.buffer);
        at = loaded.erase(at);
    }
}

// Short sounds are made ready one after the other before somebody wants them.
void PrepareNext() {
    constexpr double SHORT = 10;  // seconds
    for (const AudioSource* source : sources) {
        if (!source->clip || source->clip->Length() > SHORT) continue;
        const auto known = loaded.find(source->clip.get());
        if (known != loaded.end() && known->second.buffer) continue;
        BufferOf(source->clip);
        return;
    }
}

const FrameHook update(Stage::FrameEnd, 50, &SoundOutput::Update);
}  // namespace

void SoundOutput::Enter(AudioSource& source) { sources.push_back(&source); }

void SoundOutput::Leave(AudioSource& source) {
    Silence(source);
    std::erase(sources, &source);
}

void SoundOutput::Silence(AudioSource& source) {
    if (!source.voice) return;
    alSourceStop(source.voice);
    alSourcei(source.voice, AL_BUFFER, 0);
    alDeleteSources(1, &source.voice);
    source.voice = 0;
}

bool SoundOutput::Open() {
    wanted = true;
    if (device || Connect()) return true;
    Log::Info("No sound device answers; the game goes on without sound.");
    nextTry = Time::real + pause;
    return false;
}

void SoundOutput::Close() {
    wanted = false;
    if (device) Disconnect();
}

bool SoundOutput::IsOpen() { return device != nullptr; }

void SoundOutput::Pause(bool paused) {
    for (AudioSource* source : sources)
        if (source->voice && source->IsPlaying()) paused ? alSourcePause(source->voice) : alSourcePlay(source->voice);
}

void SoundOutput::Follow(AudioSource& source) {
    if (!source.IsPlaying()) {
        Silence(source);
        source.restarts = false;
        return;
    }
    const ALuint buffer = BufferOf(source.clip);
    if (!buffer) {
        source.since = Time::real;  // it is heard from where it was to start, as soon as it is there
        return;
    }
    const bool isNew = !source.voice;
    if (isNew) {
        alGenSources(1, &source.voice);
        if (alGetError() != AL_NO_ERROR) {  // all voices are taken: this one stays unheard
            source.voice = 0;
            return;
        }
        alSourcei(source.voice, AL_SOURCE_RELATIVE, AL_TRUE);
    }
    ALint heard = 0;
    alGetSourcei(source.voice, AL_BUFFER, &heard);
    alSourcef(source.voice, AL_GAIN, std::clamp(source.volume, 0.f, 1.f) * Mixer::Gain(source.group));
    alSourcef(source.voice, AL_PITCH, std::clamp(source.pitch, 0.1f, 4.f));
    if (!isNew && !source.restarts && static_cast<ALuint>(heard) == buffer) return;
    source.restarts = false;
    alSourceStop(source.voice);
    alSourcei(source.voice, AL_BUFFER, static_cast<ALint>(buffer));
    alSourcei(source.voice, AL_LOOPING, source.loop ? AL_TRUE : AL_FALSE);
    if (source.Position() > 0.05f) alSourcef(source.voice, AL_SEC_OFFSET, source.Position());
    alSourcePlay(source.voice);
}

void SoundOutput::Update() {
    if (!wanted) return;
    ALCint connected = ALC_TRUE;
    if (device && alcIsExtensionPresent(device, "ALC_EXT_disconnect")) alcGetIntegerv(device, CONNECTED, 1, &connected);
    if (!connected) {
        Log::Info("The sound device is gone; the game goes on without sound.");
        Disconnect();
    }
    if (!device) {
        if (Time::real < nextTry) return;
        nextTry = Time::real + pause;
        pause = std::min(pause * 2, LONGEST_PAUSE);
        if (!Connect()) return;
        pause = FIRST_PAUSE;
    }
    for (AudioSource* source : sources) Follow(*source);
    PrepareNext();
    if (Time::frame % 500 == 0) FreeUnused();
}

}  // namespace engine
