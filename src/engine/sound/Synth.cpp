#include "engine/sound/Synth.h"

#include <cmath>
#include <numbers>
#include <sstream>

#include "engine/Engine.h"

namespace engine {

struct Synth::Bus {
    std::vector<float> left, right, room;

    explicit Bus(std::size_t samples) : left(samples), right(samples), room(samples) {}
    void Add(std::size_t at, float value, const Voice& voice) {
        if (at >= left.size()) return;
        left[at] += value * std::min(1 - voice.pan, 1.f);
        right[at] += value * std::min(1 + voice.pan, 1.f);
        room[at] += value * voice.room;
    }
};

namespace {
constexpr float TAU = 2 * std::numbers::pi_v<float>;

float Hertz(float pitch) { return 440 * std::pow(2.f, (pitch - 69) / 12); }

// Takes the edge off a jump in a wave, so that high notes don't whistle.
float Edge(float phase, float step) {
    if (phase < step) {
        const float t = phase / step;
        return t + t - t * t - 1;
    }
    if (phase > 1 - step) {
        const float t = (phase - 1) / step;
        return t * t + t + t + 1;
    }
    return 0;
}
float Saw(float phase, float step) { return 2 * phase - 1 - Edge(phase, step); }
float Square(float phase, float step) { return (phase < 0.5f ? 1.f : -1.f) + Edge(phase, step) - Edge(std::fmod(phase + 0.5f, 1.f), step); }

struct LowPass {
    float share, value = 0;
    LowPass(float hertz, float rate) : share(hertz > 0 ? 1 - std::exp(-TAU * hertz / rate) : 1) {}
    float operator()(float in) { return value += (in - value) * share; }
};

// A string that was plucked: a burst of noise that runs around in a loop and gets softer.
class String {
public:
    String(float hertz, float rate, Random& chance) {
        const float period = rate / hertz;
        line.resize(std::max<std::size_t>(static_cast<std::size_t>(std::max(period - 0.6f, 2.f)), 2));
        const float rest = period - 0.5f - static_cast<float>(line.size());  // of the period, which a filter adds
        tuning = (1 - rest) / (1 + rest);
        float soft = 0;
        for (float& each : line) each = soft += (chance.NextReal() * 2 - 1 - soft) * 0.5f;
        fade = std::pow(0.5f, 1 / (hertz * 0.55f));
    }
    float Next() {
        const float out = line[at];
        const float soft = (out + lastOut) * 0.5f * fade;
        lastOut = out;
        const float tuned = tuning * (soft - lastTuned) + lastSoft;
        lastSoft = soft;
        lastTuned = tuned;
        line[at] = tuned;
        at = (at + 1) % line.size();
        return out * 1.6f;
    }

private:
    std::vector<float> line;
    std::size_t at = 0;
    float fade = 1, tuning = 0, lastOut = 0, lastSoft = 0, lastTuned = 0;
};
}  // namespace

void Synth::Voice::Describe(Fields& f) { FIELDS(wave, volume, attack, decay, sustain, release, vibrato, cutoff, pan, room, octave); }

void Synth::Layer::Describe(Fields& f) {
    Voice::Describe(f);
    FIELDS(note, to, at, length);
}

// --- Reading ---

// "C4", "F#5", "Bb3"; drums are k, s, h, o, t, c (kick, snare, hat, open hat, tom, clap).
float Synth::PitchOf(const std::string& note) {
    static constexpr std::string_view DRUMS = "kshotc";
    if (note.size() == 1 && DRUMS.find(note[0]) != std::string_view::npos) return static_cast<float>(DRUMS.find(note[0]));
    static constexpr std::array<int, 7> HALF_TONES{9, 11, 0, 2, 4, 5, 7};  // of A to G above C
    const bool known = note.size() >= 2 && note[0] >= 'A' && note[0] <= 'G' && std::isdigit(static_cast<unsigned char>(note.back()));
    if (!known) throw std::runtime_error("\"" + note + "\" is no note");
    const int sharp = note[1] == '#' ? 1 : note[1] == 'b' ? -1 : 0;
    return static_cast<float>(12 * (note.back() - '0' + 1) + HALF_TONES.at(static_cast<std::size_t>(note[0] - 'A')) + sharp);
}

double Synth::ReadNotes(const Voice& voice, const std::string& written, double start) {
    std::istringstream words(written);
    std::string word;
    int steps = 0;
    std::size_t sounding = 0;  // notes that a "." prolongs
    while (words >> word) {
        if (word == "|") continue;
        const double at = start + (steps + (steps % 2 ? swing : 0)) * step;
        ++steps;
        if (word == "-") {
            sounding = 0;
        } else if (word == ".") {
            for (std::size_t i = 0; i < sounding; ++i) notes[notes.size() - 1 - i].length += step;
        } else {
            const bool loud = word.back() == '!';
            if (loud) word.pop_back();
            std::istringstream together(word);
            sounding = 0;
            for (std::string note; std::getline(together, note, '+'); ++sounding) {
                const float pitch = PitchOf(note) + (voice.wave == Voice::Wave::Drums ? 0.f : static_cast<float>(12 * voice.octave));
                notes.push_back({voice, at, step, pitch, pitch, loud ? 1.3f : 1.f});
            }
        }
    }
    return start + steps * step;
}

void Synth::ReadMusic(const Value& recipe) {
    isMusic = true;
    float tempo = 100, notesInABeat = 2;
    OrderedMap<std::string, Voice> voices;
    OrderedMap<std::string, OrderedMap<std::string, std::string>> sections;
    std::string order;
    Fields fields = Fields::Reader(recipe);
    fields("tempo", tempo);  // beats a minute
    fields("notesInABeat", notesInABeat);
    fields("swing", swing);  // share by which every second note comes late
    fields("voices", voices);
    fields("sections", sections);
    fields("order", order);
    step = 60.0 / tempo / notesInABeat;
    std::istringstream names(order);
    for (std::string name; names >> name;) {
        const double start = length;
        for (const auto& [voice, written] : sections.at(name)) length = std::max(length, ReadNotes(voices.at(voice), written, start));
    }
}

Synth::Synth(const Value& recipe) {
    Fields fields = Fields::Reader(recipe);
    fields("volume", volume);
    if (recipe.Find("sections")) {
        ReadMusic(recipe);
        return;
    }
    std::vector<Layer> layers;
    fields("layers", layers);
    for (const Layer& layer : layers) {
        const float pitch = PitchOf(layer.note);
        notes.push_back({layer, layer.at, layer.length, pitch, layer.to.empty() ? pitch : PitchOf(layer.to), 1});
        length = std::max(length, static_cast<double>(layer.at + layer.length + layer.release) + (layer.room > 0 ? 0.35 : 0));
    }
}

// --- Playing ---

void Synth::PlayDrum(const Note& note, Bus& bus) {
    struct Drum {
        float from, to, fall;               // Hz, Hz, seconds
        float tone, noise, length, cutoff;  // cutoff: the noise below it is left out, Hz
    };
    static constexpr std::array<Drum, 6> DRUMS{{{150, 46, 0.035f, 1.0f, 0.04f, 0.26f, 2000},
                                                {210, 170, 0.02f, 0.35f, 0.5f, 0.16f, 1300},
                                                {0, 0, 1, 0, 0.26f, 0.045f, 7000},
                                                {0, 0, 1, 0, 0.24f, 0.22f, 6500},
                                                {190, 95, 0.09f, 0.8f, 0.05f, 0.28f, 900},
                                                {0, 0, 1, 0, 0.5f, 0.12f, 1100}}};
    const Drum& drum = DRUMS.at(static_cast<std::size_t>(note.pitch));
    Random chance(static_cast<std::uint64_t>(note.start * 1000) + 7);
    LowPass low(drum.cutoff, RATE);
    float phase = 0;
    const auto first = static_cast<std::size_t>(note.start * RATE);
    for (int i = 0; i < static_cast<int>(drum.length * 2.5f * RATE); ++i) {
        const float time = static_cast<float>(i) / RATE;
        phase += (drum.to + (drum.from - drum.to) * std::exp(-time / drum.fall)) / RATE;
        const float hiss = chance.NextReal() * 2 - 1;
        const float value = std::sin(TAU * phase) * drum.tone + (hiss - low(hiss)) * drum.noise;
        bus.Add(first + static_cast<std::size_t>(i), value * std::exp(-time * 2.6f / drum.length) * note.strength * note.voice.volume,
                note.voice);
    }
}

void Synth::Play(const Note& note, Bus& bus) {
    const Voice& voice = note.voice;
    if (voice.wave == Voice::Wave::Drums) return PlayDrum(note, bus);
    Random chance(static_cast<std::uint64_t>(note.start * 1000 + note.pitch * 31) + 3);
    const float hertz = Hertz(note.pitch), endHertz = Hertz(note.endPitch);
    String string(hertz, RATE, chance);
    LowPass low(voice.cutoff, RATE), breath(hertz * 2, RATE), opening(0, RATE);
    std::array<float, 3> phases{0, 0.37f, 0.71f};
    const auto first = static_cast<std::size_t>(note.start * RATE);
    const double whole = note.length + voice.release;
    for (int i = 0; i < static_cast<int>(whole * RATE); ++i) {
        const float time = static_cast<float>(i) / RATE, share = std::min(time / static_cast<float>(note.length), 1.f);
        float pace = (note.pitch == note.endPitch ? hertz : hertz * std::pow(endHertz / hertz, share)) / RATE;
        if (voice.vibrato > 0) pace *= 1 + 0.058f * voice.vibrato * std::sin(TAU * 5.3f * time) * std::min(time * 3, 1.f);
        const float phase = phases[0] = std::fmod(phases[0] + pace, 1.f);
        float value = 0;
        switch (voice.wave) {
            case Voice::Wave::Sine: value = std::sin(TAU * phase); break;
            case Voice::Wave::Triangle: value = 4 * std::abs(phase - 0.5f) - 1; break;
            case Voice::Wave::Square: value = Square(phase, pace) * 0.6f; break;
            case Voice::Wave::Saw: value = Saw(phase, pace) * 0.6f; break;
            case Voice::Wave::Noise: value = chance.NextReal() * 2 - 1; break;
            case Voice::Wave::Pluck: value = string.Next(); break;
            case Voice::Wave::Bell:
                phases[1] = std::fmod(phases[1] + pace * 3.51f, 1.f);
                value = std::sin(TAU * phase + 1.6f * std::exp(-time * 5) * std::sin(TAU * phases[1])) * 0.8f;
                break;
            case Voice::Wave::Marimba: value = std::sin(TAU * phase) + 0.35f * std::exp(-time * 28) * std::sin(TAU * phase * 4); break;
            case Voice::Wave::Flute:
                value = std::sin(TAU * phase) + 0.22f * std::sin(2 * TAU * phase) + 0.07f * std::sin(3 * TAU * phase) +
                        0.10f * breath(chance.NextReal() * 2 - 1);
                break;
            case Voice::Wave::Strings:
                phases[1] = std::fmod(phases[1] + pace * 1.0045f, 1.f);
                phases[2] = std::fmod(phases[2] + pace * 0.9958f, 1.f);
                value = (Saw(phase, pace) + Saw(phases[1], pace) + Saw(phases[2], pace)) * 0.25f;
                break;
            case Voice::Wave::Brass: {
                opening.share = 1 - std::exp(-TAU * hertz * (1.2f + 4 * std::min(time * 14, 1.f) * std::exp(-time * 2)) / RATE);
                value = opening(Saw(phase, pace)) * 0.9f;
                break;
            }
            case Voice::Wave::Drums: break;
        }
        float strength = std::min(time / std::max(voice.attack, 0.001f), 1.f);
        if (voice.decay > 0)
            strength *= voice.sustain + (1 - voice.sustain) * std::exp(-4 * std::max(time - voice.attack, 0.f) / voice.decay);
        const float over = time - static_cast<float>(note.length);
        if (over > 0) strength *= std::max(1 - over / voice.release, 0.f) * std::exp(-2 * over / voice.release);
        if (voice.cutoff > 0) value = low(value);
        bus.Add(first + static_cast<std::size_t>(i), value * strength * voice.volume * note.strength, voice);
    }
}

// Four echoes that feed each other. The end of a piece that loops rings on into its start.
void Synth::AnswerOfRoom(Bus& bus, bool loops, std::size_t loopLength) {
    static constexpr std::array<std::size_t, 4> WAYS{1187, 1423, 1709, 1993};  // samples
    constexpr float BACK = 0.40f;
    std::array<std::vector<float>, 4> lines;
    std::array<LowPass, 4> walls{LowPass(3800, RATE), LowPass(3500, RATE), LowPass(3200, RATE), LowPass(2900, RATE)};
    for (std::size_t i = 0; i < 4; ++i) lines[i].resize(WAYS[i]);
    const std::size_t rounds = loops ? loopLength / 4 : 0;  // enough of the end to fill the room before the start
    const std::size_t whole = bus.room.size();
    for (std::size_t i = 0; i < whole + rounds; ++i) {
        const std::size_t at = loops ? (i + loopLength - rounds) % loopLength : i;
        std::array<float, 4> out{};
        float sum = 0;
        for (std::size_t k = 0; k < 4; ++k) sum += out[k] = walls[k](lines[k][i % WAYS[k]]);
        for (std::size_t k = 0; k < 4; ++k) lines[k][i % WAYS[k]] = bus.room[at] + (out[k] * 2 - sum) * BACK * 1.05f;
        if (i < rounds) continue;
        bus.left[at] += (out[0] + out[2]) * 0.6f;
        bus.right[at] += (out[1] + out[3]) * 0.6f;
    }
}

std::vector<std::int16_t> Synth::Render() const {
    const auto samples = static_cast<std::size_t>(length * RATE);
    Bus bus(samples + (isMusic ? 3 * RATE : 0));
    for (const Note& note : notes) Play(note, bus);
    if (isMusic) {  // what rings over the end belongs to the start
        for (auto* side : {&bus.left, &bus.right, &bus.room}) {
            for (std::size_t i = samples; i < side->size(); ++i) (*side)[i % samples] += (*side)[i];
            side->resize(samples);
        }
    }
    AnswerOfRoom(bus, isMusic, samples);

    const auto channels = static_cast<std::size_t>(Channels());
    std::vector<std::int16_t> out(samples * channels);
    const auto soft = [this](float value) { return static_cast<std::int16_t>(std::lround(std::tanh(value * volume) * 32000)); };
    for (std::size_t i = 0; i < samples; ++i)
        if (isMusic) {
            out[i * 2] = soft(bus.left[i] * 0.5f);
            out[i * 2 + 1] = soft(bus.right[i] * 0.5f);
        } else {
            const float end = std::min(static_cast<float>(samples - i) / (0.01f * RATE), 1.f);  // no click
            out[i] = soft((bus.left[i] + bus.right[i]) * 0.4f * end);
        }
    return out;
}

}  // namespace engine
