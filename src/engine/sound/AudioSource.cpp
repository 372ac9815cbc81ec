#include "engine/sound/AudioSource.h"

#include "engine/Engine.h"
#include "engine/sound/AudioClip.h"
#include "engine/sound/SoundOutput.h"

namespace engine {

REGISTER(AudioSource);

double AudioSource::PositionNow() const {
    if (!clip) return 0;
    const double length = clip->Length();
    const double at = playing ? position + (Time::real - since) * pitch * variation : position;
    if (loop && length > 0) return std::fmod(at, length);
    return std::min(at, length);
}

void AudioSource::Play() {
    if (!clip) return;
    if (!IsPlaying() && PositionNow() >= clip->Length()) position = 0;
    else position = PositionNow();
    since = Time::real;
    playing = true;
    restarts = true;
}

void AudioSource::Stop() {
    playing = false;
    position = 0;
}

void AudioSource::Pause() {
    position = PositionNow();
    playing = false;
}

bool AudioSource::IsPlaying() const { return playing && clip && (loop || PositionNow() < clip->Length()); }
float AudioSource::Position() const { return static_cast<float>(PositionNow()); }

void AudioSource::SetPosition(float seconds) {
    position = std::max(seconds, 0.f);
    since = Time::real;
    restarts = true;
}

void AudioSource::OnEnable() {
    SoundOutput::Enter(*this);
    if (!playOnCreate || IsOneOfMany()) return;
    constexpr float SPREAD = 0.1f;  // full width, as a fraction
    if (!loop) variation = 1 + (Random::drawing.NextReal() - 0.5f) * SPREAD;
    Play();
}

// A salvo is heard as one shot: its copies would only add up.
bool AudioSource::IsOneOfMany() const {
    constexpr double TOGETHER = 0.03;  // seconds
    static std::unordered_map<const AudioClip*, double> starts;
    if (loop) return false;
    const auto [last, isFirst] = starts.try_emplace(clip.get(), Time::real);
    if (!isFirst && std::abs(Time::real - last->second) < TOGETHER) return true;
    last->second = Time::real;
    return false;
}

void AudioSource::OnDisable() {
    Stop();
    SoundOutput::Leave(*this);
}

void AudioSource::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(clip, volume, pitch, loop, playOnCreate, group);
    CALLS(Play, Stop, Pause);
}

}  // namespace engine
