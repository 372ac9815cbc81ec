#include "engine/sound/AudioClip.h"

#include <vorbis/vorbisfile.h>

#include "engine/Engine.h"
#include "engine/content/Content.h"
#include "engine/sound/Synth.h"

namespace engine {

namespace {
const ContentType<AudioClip> sounds("sounds", [](const ContentSource& source) {
    const std::shared_ptr<AudioClip> clip = source.value.IsNull() ? AudioClip::FromFile(source.path) : AudioClip::FromRecipe(source.value);
    clip->name = source.key;
    return clip;
});

// An open Ogg file.
struct Ogg {
    OggVorbis_File file{};
    explicit Ogg(const std::string& path) {
        if (ov_fopen(path.c_str(), &file) != 0) throw std::runtime_error(path + " is no Ogg Vorbis file");
    }
    ~Ogg() { ov_clear(&file); }
    Ogg(const Ogg&) = delete;
};
}  // namespace

std::shared_ptr<AudioClip> AudioClip::Named(const std::string& key) { return Content::Get<AudioClip>(key); }

std::shared_ptr<AudioClip> AudioClip::FromRecipe(const Value& recipe) {
    auto clip = std::make_shared<AudioClip>();
    clip->synth = std::make_shared<const Synth>(recipe);
    clip->length = clip->synth->Length();
    return clip;
}

std::shared_ptr<AudioClip> AudioClip::FromFile(std::string path) {
    auto clip = std::make_shared<AudioClip>();
    Ogg ogg(path);
    clip->length = std::max(ov_time_total(&ogg.file, -1), 0.0);
    clip->file = std::move(path);
    return clip;
}

AudioClip::Wave AudioClip::Render() const {
    if (synth) return {Synth::RATE, 2, synth->Render()};
    Ogg ogg(file);
    const vorbis_info* info = ov_info(&ogg.file, -1);
    Wave wave{static_cast<int>(info->rate), info->channels, {}};
    if (wave.channels > 2) throw std::runtime_error(file + " has more than two channels");
    std::array<char, 16384> part{};
    int section = 0;
    for (long bytes = 0; (bytes = ov_read(&ogg.file, part.data(), static_cast<int>(part.size()), 0, 2, 1, &section)) != 0;) {
        if (bytes < 0) continue;  // a damaged stretch is left out
        const auto* samples = reinterpret_cast<const std::int16_t*>(part.data());
        wave.samples.insert(wave.samples.end(), samples, samples + bytes / 2);
    }
    return wave;
}

}  // namespace engine
