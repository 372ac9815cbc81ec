#include "engine/sound/SoundOutput.h"

#include <chrono>
#include <future>

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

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
    bool isLong = false;
    double usedAt = 0;  // real time
};
constexpr double LONG = 15;                               // seconds from which a clip is music
constexpr double MUSIC_FADES = 0.5, EFFECTS_FADE = 0.03;  // seconds

// The voice of a source that has stopped, or plays something else by now: it gets softer, so that nothing breaks off.
struct Fading {
    ALuint voice;
    float gain;
    double since, seconds;
};

ALCdevice* device = nullptr;
ALCcontext* context = nullptr;
std::vector<AudioSource*> sources;
std::map<const AudioClip*, Loaded> loaded;
constexpr double FIRST_PAUSE = 3, LONGEST_PAUSE = 60;  // seconds between two looks for a device
double pause = FIRST_PAUSE;                            // twice as long after each look, since the system may complain each time
double nextTry = 0;                                    // real time at which a lost device is looked for again
std::vector<Fading> fading;
bool isUnheard = false;
constexpr int UNHEARD_RATE = 32000;
bool isResting = false;
double heardAt = 0;  // real time

template <class Function> Function Extension(const char* name) { return reinterpret_cast<Function>(alcGetProcAddress(nullptr, name)); }

// Stops the device's own work. What it was playing goes on where it stood.
void Rest(bool on) {
    if (!device || std::exchange(isResting, on) == on) return;
    Extension<LPALCDEVICEPAUSESOFT>(on ? "alcDevicePauseSOFT" : "alcDeviceResumeSOFT")(device);
}

void Delete(ALuint voice) {
    alSourceStop(voice);
    alSourcei(voice, AL_BUFFER, 0);
    alDeleteSources(1, &voice);
}

void Fade() {
    constexpr double SETTLED = 0.1;  // seconds in which the device has taken over the last gain
    std::erase_if(fading, [](const Fading& each) {
        const double over = Time::real - each.since;
        alSourcef(each.voice, AL_GAIN, each.gain * static_cast<float>(std::max(1 - over / each.seconds, 0.0)));
        if (over < each.seconds + SETTLED) return false;
        Delete(each.voice);
        return true;
    });
}

void DropFading() {
    for (const Fading& each : std::exchange(fading, {})) Delete(each.voice);
}

void Disconnect() {
    for (AudioSource* source : sources) SoundOutput::Silence(*source);
    DropFading();
    for (auto& [clip, entry] : loaded)
        if (entry.buffer) alDeleteBuffers(1, &entry.buffer);
    loaded.clear();
    alcMakeContextCurrent(nullptr);
    if (context) alcDestroyContext(std::exchange(context, nullptr));
    if (device) alcCloseDevice(std::exchange(device, nullptr));
    isResting = false;
}

bool Connect() {
    // Nothing here has a direction. The filter that gives headphones one would only colour all.
    constexpr std::array<ALCint, 3> HEARD{ALC_HRTF_SOFT, ALC_FALSE, 0};
    constexpr std::array<ALCint, 7> UNHEARD{
        ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT, ALC_SHORT_SOFT, ALC_FREQUENCY, UNHEARD_RATE, 0};
    device = isUnheard ? Extension<LPALCLOOPBACKOPENDEVICESOFT>("alcLoopbackOpenDeviceSOFT")(nullptr) : alcOpenDevice(nullptr);
    if (!device) return false;
    context = alcCreateContext(device, isUnheard ? UNHEARD.data() : HEARD.data());
    if (context && alcMakeContextCurrent(context)) return true;
    Disconnect();
    return false;
}

// 0 while the clip is still being rendered.
ALuint BufferOf(const std::shared_ptr<AudioClip>& clip) {
    Loaded& entry = loaded[clip.get()];
    entry.usedAt = Time::real;
    if (entry.buffer) return entry.buffer;
    if (!entry.rendering.valid()) {
        entry.clip = clip;
        entry.isLong = clip->Length() > LONG;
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

// Of music, which is large, the last two pieces stay.
bool IsWanted(const Loaded& entry) {
    constexpr double RINGS_ON = 1;  // seconds
    if (Time::real - entry.usedAt < RINGS_ON) return true;
    if (entry.clip.expired()) return false;
    return !entry.isLong || std::count_if(loaded.begin(), loaded.end(),
                                          [&](const auto& other) { return other.second.isLong && other.second.usedAt > entry.usedAt; }) < 2;
}

void FreeUnused() {
    for (auto at = loaded.begin(); at != loaded.end();) {
        Loaded& entry = at->second;
        const bool isBusy = entry.rendering.valid() && entry.rendering.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
        if (isBusy || IsWanted(entry)) {
            ++at;
            continue;
        }
        if (entry.buffer) alDeleteBuffers(1, &entry.buffer);
        at = loaded.erase(at);
    }
}

// Short sounds are made ready one after the other before somebody wants them.
void PrepareNext() {
    for (const AudioSource* source : sources) {
        if (!source->clip || source->clip->Length() > LONG) continue;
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
    ALfloat gain = 0;
    alGetSourcef(source.voice, AL_GAIN, &gain);
    fading.push_back({std::exchange(source.voice, 0), gain, Time::real, source.group == Mixer::Group::Music ? MUSIC_FADES : EFFECTS_FADE});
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

bool SoundOutput::OpenUnheard() {
    isUnheard = true;
    return Open();
}

std::vector<std::int16_t> SoundOutput::Hear(double seconds) {
    const auto count = static_cast<int>(std::lround(seconds * UNHEARD_RATE));
    std::vector<std::int16_t> samples(static_cast<std::size_t>(count) * 2);
    Extension<LPALCRENDERSAMPLESSOFT>("alcRenderSamplesSOFT")(device, samples.data(), count);
    return samples;
}

bool SoundOutput::IsOpen() { return device != nullptr; }

void SoundOutput::Pause(bool paused) { Rest(paused); }

void SoundOutput::Follow(AudioSource& source) {
    if (!source.IsPlaying()) {
        Silence(source);
        source.restarts = false;
        return;
    }
    const ALuint buffer = BufferOf(source.clip);
    if (!buffer) {
        source.since = Time::real;  // it is heard from where it was to start, as soon as it is there
        if (source.group == Mixer::Group::Music)
            for (Fading& last : fading)
                if (last.seconds == MUSIC_FADES) last.since = Time::real;  // and the last piece plays on until then
        return;
    }
    ALint heard = 0;
    if (source.voice) alGetSourcei(source.voice, AL_BUFFER, &heard);
    if (source.restarts || static_cast<ALuint>(heard) != buffer) Silence(source);
    source.restarts = false;
    const bool isNew = !source.voice;
    if (isNew) {
        alGenSources(1, &source.voice);
        if (alGetError() != AL_NO_ERROR) {  // all voices are taken: this one stays unheard
            source.voice = 0;
            return;
        }
        alSourcei(source.voice, AL_SOURCE_RELATIVE, AL_TRUE);
        alSourcei(source.voice, AL_BUFFER, static_cast<ALint>(buffer));
        alSourcei(source.voice, AL_LOOPING, source.loop ? AL_TRUE : AL_FALSE);
    }
    const bool isMidway = isNew && source.Position() > 0.05f;
    // The wave of a piece that goes on or goes round may stand anywhere there: it begins from silence.
    const bool comesUp = isMidway || (isNew && source.group == Mixer::Group::Music);
    alSourcef(source.voice, AL_GAIN, comesUp ? 0 : std::clamp(source.volume, 0.f, 1.f) * Mixer::Gain(source.group));
    alSourcef(source.voice, AL_PITCH, std::clamp(source.pitch * source.variation, 0.1f, 4.f));
    if (isMidway) alSourcef(source.voice, AL_SEC_OFFSET, source.Position());
    if (isNew) alSourcePlay(source.voice);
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
    Fade();
    if (Mixer::Gain(Mixer::Group::Effects) + Mixer::Gain(Mixer::Group::Music) > 0) heardAt = Time::real;
    Rest(Time::real - heardAt > MUSIC_FADES);
    PrepareNext();
    if (Time::frame % 500 == 0) FreeUnused();
}

}  // namespace engine
