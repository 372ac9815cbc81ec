#include "engine/sound/Synth.h"

#include <cmath>
#include <numbers>
#include <numeric>
#include <sstream>

#include "engine/Engine.h"

namespace engine {

struct Synth::Bus {
    std::vector<float> left, right, room;

    explicit Bus(std::size_t samples) : left(samples), right(samples), room(samples) {}
    void Add(std::size_t at, const std::vector<float>& sound, const Voice& voice) {
        if (at >= left.size()) return;
        const std::size_t count = std::min(sound.size(), left.size() - at);
        const auto mix = [&](std::vector<float>& side, float share) {
            for (std::size_t i = 0; i < count; ++i) side[at + i] += sound[i] * share;
        };
        mix(left, std::min(1 - voice.pan, 1.f));
        mix(right, std::min(1 + voice.pan, 1.f));
        mix(room, voice.room);
    }
};

namespace {
constexpr float TAU = 2 * std::numbers::pi_v<float>;

// Words are divided by blanks; a "|" only helps the eye.
std::vector<std::string> WordsOf(const std::string& written) {
    std::istringstream in(written);
    std::vector<std::string> words;
    for (std::string word; in >> word;)
        if (word != "|") words.push_back(word);
    return words;
}

std::vector<std::string> PartsOf(const std::string& word, char divider) {
    std::istringstream in(word);
    std::vector<std::string> parts;
    for (std::string part; std::getline(in, part, divider);) parts.push_back(part);
    return parts;
}

float Hertz(float pitch) { return 440 * std::pow(2.f, (pitch - 69) / 12); }

float Wrap(float phase) { return phase - static_cast<float>(static_cast<int>(phase)); }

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
float Square(float phase, float step) { return (phase < 0.5f ? 1.f : -1.f) + Edge(phase, step) - Edge(Wrap(phase + 0.5f), step); }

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
        const float mean = std::accumulate(line.begin(), line.end(), 0.f) / static_cast<float>(line.size());
        for (float& each : line) each -= mean;  // it would stay as an offset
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

void Synth::ReadNotes(std::size_t voice, const std::vector<std::string>& words, int steps) {
    if (words.empty()) return;
    const bool isDrum = voices[voice].wave == Voice::Wave::Drums;
    const float octave = isDrum ? 0.f : static_cast<float>(12 * voices[voice].octave);
    constexpr int TAKES = 3;
    std::size_t sounding = 0;  // notes that a "." prolongs
    for (int at = 0; at < steps; ++at) {
        const std::vector<std::string> parts = PartsOf(words[static_cast<std::size_t>(at) % words.size()], '/');
        const double partLength = step / static_cast<double>(parts.size());
        double start = length + (at + (at % 2 ? swing : 0)) * step;
        for (std::string part : parts) {
            if (part == "-") {
                sounding = 0;
            } else if (part == ".") {
                for (std::size_t i = 0; i < sounding; ++i) notes[notes.size() - 1 - i].length += partLength;
            } else {
                const bool loud = part.back() == '!';
                if (loud) part.pop_back();
                sounding = 0;
                for (const std::string& note : PartsOf(part, '+')) {
                    const float pitch = PitchOf(note) + octave;
                    notes.push_back({voice, start, partLength, pitch, pitch, loud ? 1.3f : 1.f, at % TAKES});
                    ++sounding;
                }
            }
            start += partLength;
        }
    }
}

void Synth::ReadMusic(const Value& recipe) {
    isMusic = loops = true;
    float tempo = 100, notesInABeat = 2;
    OrderedMap<std::string, Voice> players;
    OrderedMap<std::string, OrderedMap<std::string, std::string>> sections;
    std::string order;
    Fields fields = Fields::Reader(recipe);
    fields("tempo", tempo);  // beats a minute
    fields("notesInABeat", notesInABeat);
    fields("swing", swing);  // share by which every second note comes late
    fields("voices", players);
    fields("sections", sections);
    fields("order", order);
    fields("loop", loops);  // what rings over the end belongs to the start
    step = 60.0 / tempo / notesInABeat;
    std::vector<std::string> names;
    for (const auto& [name, voice] : players) {
        names.push_back(name);
        voices.push_back(voice);
    }
    for (const std::string& section : WordsOf(order)) {
        std::vector<std::pair<std::size_t, std::vector<std::string>>> lines;
        std::size_t steps = 0;
        for (const auto& [name, written] : sections.at(section)) {
            const auto voice = std::find(names.begin(), names.end(), name);
            if (voice == names.end()) throw std::runtime_error(section + " names no voice with \"" + name + "\"");
            lines.emplace_back(voice - names.begin(), WordsOf(written));
            steps = std::max(steps, lines.back().second.size());
        }
        for (const auto& [voice, words] : lines) ReadNotes(voice, words, static_cast<int>(steps));
        length += static_cast<double>(steps) * step;
    }
    if (!loops) length += 1.5;  // the last notes ring out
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
        notes.push_back({voices.size(), layer.at, layer.length, pitch, layer.to.empty() ? pitch : PitchOf(layer.to)});
        voices.push_back(layer);
        length = std::max(length, static_cast<double>(layer.at + layer.length + layer.release) + (layer.room > 0 ? 0.35 : 0));
    }
}

// --- Playing ---

void Synth::PlayDrum(const Voice& voice, const Note& note, std::vector<float>& sound) {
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
    Random chance(static_cast<std::uint64_t>(note.take) + 7);
    LowPass low(drum.cutoff, RATE);
    float phase = 0;
    sound.resize(static_cast<std::size_t>(drum.length * 2.5f * RATE));
    for (std::size_t i = 0; i < sound.size(); ++i) {
        const float time = static_cast<float>(i) / RATE;
        phase += (drum.to + (drum.from - drum.to) * std::exp(-time / drum.fall)) / RATE;
        const float hiss = chance.NextReal() * 2 - 1;
        const float value = std::sin(TAU * phase) * drum.tone + (hiss - low(hiss)) * drum.noise;
        sound[i] = value * std::exp(-time * 2.6f / drum.length) * note.strength * voice.volume;
    }
}

void Synth::Play(const Voice& voice, const Note& note, std::vector<float>& sound) {
    if (voice.wave == Voice::Wave::Drums) return PlayDrum(voice, note, sound);
    Random chance(static_cast<std::uint64_t>(note.pitch * 31) + static_cast<std::uint64_t>(note.take) * 1000 + 3);
    const float hertz = Hertz(note.pitch), endHertz = Hertz(note.endPitch);
    String string(hertz, RATE, chance);
    LowPass low(voice.cutoff, RATE), breath(hertz * 2, RATE), opening(0, RATE);
    std::array<float, 3> phases{0, 0.37f, 0.71f};
    sound.resize(static_cast<std::size_t>((note.length + voice.release) * RATE));
    for (std::size_t i = 0; i < sound.size(); ++i) {
        const float time = static_cast<float>(i) / RATE, share = std::min(time / static_cast<float>(note.length), 1.f);
        float pace = (note.pitch == note.endPitch ? hertz : hertz * std::pow(endHertz / hertz, share)) / RATE;
        if (voice.vibrato > 0) pace *= 1 + 0.058f * voice.vibrato * std::sin(TAU * 5.3f * time) * std::min(time * 3, 1.f);
        const float phase = phases[0] = Wrap(phases[0] + pace);
        float value = 0;
        switch (voice.wave) {
            case Voice::Wave::Sine: value = std::sin(TAU * phase); break;
            case Voice::Wave::Triangle: value = 4 * std::abs(phase - 0.5f) - 1; break;
            case Voice::Wave::Square: value = Square(phase, pace) * 0.6f; break;
            case Voice::Wave::Saw: value = Saw(phase, pace) * 0.6f; break;
            case Voice::Wave::Noise: value = chance.NextReal() * 2 - 1; break;
            case Voice::Wave::Pluck: value = string.Next(); break;
            case Voice::Wave::Bell:
                phases[1] = Wrap(phases[1] + pace * 3.51f);
                value = std::sin(TAU * phase + 1.6f * std::exp(-time * 5) * std::sin(TAU * phases[1])) * 0.8f;
                break;
            case Voice::Wave::Marimba: value = std::sin(TAU * phase) + 0.35f * std::exp(-time * 28) * std::sin(TAU * phase * 4); break;
            case Voice::Wave::Flute:
                value = std::sin(TAU * phase) + 0.22f * std::sin(2 * TAU * phase) + 0.07f * std::sin(3 * TAU * phase) +
                        0.10f * breath(chance.NextReal() * 2 - 1);
                break;
            case Voice::Wave::Strings:
                phases[1] = Wrap(phases[1] + pace * 1.0045f);
                phases[2] = Wrap(phases[2] + pace * 0.9958f);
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
        sound[i] = value * strength * voice.volume * note.strength;
    }
}

// Four echoes that feed each other. The end of a piece that loops rings on into its start.
void Synth::AnswerOfRoom(Bus& bus, bool loops) {
    struct Way {
        std::vector<float> line;
        LowPass wall;
        std::size_t at = 0;
        Way(std::size_t samples, float cutoff) : line(samples), wall(cutoff, RATE) {}
    };
    std::array<Way, 4> ways{Way(1187, 3800), Way(1423, 3500), Way(1709, 3200), Way(1993, 2900)};
    constexpr float BACK = 0.42f;
    const std::size_t whole = bus.room.size(), before = loops ? std::min<std::size_t>(whole, 3 * RATE) : 0;  // fills the room
    for (std::size_t i = whole - before; i < whole * 2; ++i) {
        const std::size_t at = i < whole ? i : i - whole;
        std::array<float, 4> out{};
        float sum = 0;
        for (std::size_t k = 0; k < 4; ++k) sum += out[k] = ways[k].wall(ways[k].line[ways[k].at]);
        for (std::size_t k = 0; k < 4; ++k) {
            ways[k].line[ways[k].at] = bus.room[at] + (out[k] * 2 - sum) * BACK;
            if (++ways[k].at == ways[k].line.size()) ways[k].at = 0;
        }
        if (i < whole) continue;
        bus.left[at] += (out[0] + out[2]) * 0.6f;
        bus.right[at] += (out[1] + out[3]) * 0.6f;
    }
}

std::vector<std::int16_t> Synth::Render() const {
    const auto samples = static_cast<std::size_t>(length * RATE);
    Bus bus(samples + (loops ? 3 * RATE : 0));
    std::vector<Note> sorted = notes;  // equal ones are played once and heard at each of their places
    std::sort(sorted.begin(), sorted.end(), [](const Note& a, const Note& b) { return a.Sound() < b.Sound(); });
    std::vector<float> sound;
    for (std::size_t i = 0; i < sorted.size(); ++i) {
        const Note& note = sorted[i];
        const Voice& voice = voices[note.voice];
        if (i == 0 || sorted[i - 1].Sound() != note.Sound()) Play(voice, note, sound);
        bus.Add(static_cast<std::size_t>(note.start * RATE), sound, voice);
    }
    if (loops) {
        for (auto* side : {&bus.left, &bus.right, &bus.room}) {
            for (std::size_t i = samples; i < side->size(); ++i) (*side)[i % samples] += (*side)[i];
            side->resize(samples);
        }
    }
    AnswerOfRoom(bus, loops);

    std::vector<std::int16_t> out(samples * 2);
    const auto soft = [this](float value) {  // what is too loud is bent, not cut
        const float x = std::clamp(value * volume, -3.f, 3.f);
        return static_cast<std::int16_t>(x * (27 + x * x) / (27 + 9 * x * x) * 32000);
    };
    for (std::size_t i = 0; i < samples; ++i) {
        const float end = loops ? 0.5f : 0.5f * std::min(static_cast<float>(samples - i) / (0.01f * RATE), 1.f);  // no click
        const float both = (bus.left[i] + bus.right[i]) * 0.8f;
        out[i * 2] = soft((isMusic ? bus.left[i] : both) * end);
        out[i * 2 + 1] = soft((isMusic ? bus.right[i] : both) * end);
    }
    return out;
}

}  // namespace engine
