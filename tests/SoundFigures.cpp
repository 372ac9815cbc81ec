#include "SoundFigures.h"

#include <cmath>
#include <future>
#include <numbers>
#include <sstream>

#include "engine/Engine.h"
#include "engine/content/Content.h"
#include "engine/records/Files.h"

namespace engine {

namespace {

class Filter {
public:
    static Filter HighPass(int rate, double hertz, double q) {
        const double k = std::tan(std::numbers::pi * hertz / rate), whole = 1 + k / q + k * k;
        return {1 / whole, -2 / whole, 1 / whole, 2 * (k * k - 1) / whole, (1 - k / q + k * k) / whole};
    }
    // An ear hears better above 1500 Hz, by 4 dB.
    static Filter Ear(int rate) {
        const double k = std::tan(std::numbers::pi * 1682 / rate), q = 0.707, high = 1.585, middle = std::sqrt(high);
        const double whole = 1 + k / q + k * k;
        return {(high + middle * k / q + k * k) / whole, 2 * (k * k - high) / whole, (high - middle * k / q + k * k) / whole,
                2 * (k * k - 1) / whole, (1 - k / q + k * k) / whole};
    }
    double operator()(double value) {
        const double out = in0 * value + first;
        first = in1 * value - out1 * out + second;
        second = in2 * value - out2 * out;
        return out;
    }

private:
    Filter(double in0, double in1, double in2, double out1, double out2) : in0(in0), in1(in1), in2(in2), out1(out1), out2(out2) {}

    double in0, in1, in2, out1, out2, first = 0, second = 0;
};

double Decibels(double power) { return 10 * std::log10(std::max(power, 1e-12)); }

Value RecipeOf(const std::string& clip) { return Value::Parse(Files::Read(Content::Path("sounds", clip)), /*authored=*/true); }

// Of the tune in the section's first half, or of what lies beneath in its first bars. Rendered in a thread of its own.
std::future<double> PartOnPhone(Value recipe, const std::string& section, const std::string& tune, bool isTune) {
    const int most = isTune ? 32 : 16;  // words
    Value::Members part;
    for (const auto& [voice, notes] : recipe["sections"][section].Fields()) {
        if ((voice == tune) != isTune) continue;
        std::istringstream in(notes.Text());
        std::string first;
        int words = 0;
        for (std::string word; words < most && in >> word; words += word != "|") first += word + " ";
        part.emplace_back(voice, first);
    }
    recipe.Set("sections", Value::Members{{section, std::move(part)}});
    recipe.Set("order", section);
    return std::async(std::launch::async,
                      [clip = AudioClip::FromRecipe(recipe)] { return Loudness(clip->Render(), Loudness::On::Phone).Whole(); });
}

}  // namespace

Loudness::Loudness(const AudioClip::Wave& wave, On device) {
    const auto channels = static_cast<std::size_t>(wave.channels), window = static_cast<std::size_t>(wave.rate) / 20;
    const std::size_t samples = wave.samples.size() / channels, sides = device == On::Phone ? 1 : channels;
    powers.resize(samples / window + 1);
    for (std::size_t side = 0; side < sides; ++side) {
        std::vector<Filter> filters{Filter::Ear(wave.rate), Filter::HighPass(wave.rate, 38, 0.5)};
        if (device == On::Phone)
            for (const double q : {0.54, 1.31}) filters.push_back(Filter::HighPass(wave.rate, 400, q));
        for (std::size_t i = 0; i < samples; ++i) {
            double value = wave.samples[i * channels + side];
            if (sides < channels) value = (value + wave.samples[i * channels + 1]) / 2;
            value /= 32768;
            for (Filter& filter : filters) value = filter(value);
            powers[i / window] += value * value * 2 / static_cast<double>(window * sides);
        }
    }
}

double Loudness::MeanAbove(double gate) const {
    double sum = 0;
    int count = 0;
    for (const double power : powers) {
        if (power <= gate) continue;
        sum += power;
        ++count;
    }
    return count ? sum / count : 0;
}

double Loudness::Whole() const { return Decibels(MeanAbove(MeanAbove(1e-7) / 10)) - 0.7; }
double Loudness::Loudest() const { return Decibels(*std::max_element(powers.begin(), powers.end())) - 0.7; }

ClipFigures::ClipFigures(const AudioClip& clip) : seconds(clip.Length()) {
    const AudioClip::Wave wave = clip.Render();
    const auto below = [](int sample) { return Decibels(std::pow(sample / 32768.0, 2)); };
    const int first = wave.samples.front(), last = wave.samples.back();
    const auto [lowest, highest] = std::minmax_element(wave.samples.begin(), wave.samples.end());
    peak = below(std::max(-*lowest, +*highest));
    start = below(first);
    end = below(last);
    loop = below(first - last);
    loudness = Loudness(wave, Loudness::On::Headphones).Whole();
    const Loudness phone(wave, Loudness::On::Phone);
    onPhone = phone.Whole();
    loudestOnPhone = phone.Loudest();
}

std::vector<SectionFigures> SectionFigures::Of(const std::string& clip) {
    if (!Content::Path("sounds", clip).ends_with(".json")) return {};
    const Value recipe = RecipeOf(clip);
    if (!recipe.Find("sections")) return {};
    std::vector<SectionFigures> figures;
    std::map<std::string, std::pair<std::future<double>, std::future<double>>> loudness;  // of the tune, and of all else
    std::istringstream order(recipe["order"].Text());
    for (std::string name; order >> name;) {
        if (std::any_of(figures.begin(), figures.end(), [&](const SectionFigures& section) { return section.name == name; })) continue;
        const std::string tune = recipe["sections"][name].Fields().front().first;
        Value alone = recipe;
        alone.Set("order", name);
        figures.push_back({name, AudioClip::FromRecipe(alone)->Length(), recipe["voices"][tune]["wave"].Text() != "Drums"});
        if (figures.back().hasTune) loudness[name] = {PartOnPhone(recipe, name, tune, true), PartOnPhone(recipe, name, tune, false)};
    }
    for (SectionFigures& section : figures) {
        if (!section.hasTune) continue;
        const double tune = loudness.at(section.name).first.get(), rest = loudness.at(section.name).second.get();
        section.tuneOverRest = tune - rest;
        section.onPhone = Decibels(std::pow(10, tune / 10) + std::pow(10, rest / 10));
    }
    return figures;
}

}  // namespace engine
