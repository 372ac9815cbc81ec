#include "engine/motion/Clip.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/content/Content.h"

namespace engine {

namespace {
const ContentType<ClipSet> clipSets("clips");

// One to four numbers, or a colour.
glm::vec4 Numbers(const Value& value) {
    glm::vec4 read(0);
    if (value.IsNumber()) {
        read = glm::vec4(static_cast<float>(value.Fraction()));
    } else if (value.IsBool()) {
        read.x = value.Bool() ? 1.f : 0.f;
    } else if (value.IsArray()) {
        if (value.Size() > 4) throw std::runtime_error("a value has up to four numbers");
        for (std::size_t i = 0; i < value.Size(); ++i) read[static_cast<int>(i)] = static_cast<float>(value[i].Fraction());
    } else {
        Fields::Reader(value).Read(read);
    }
    return read;
}

Track TrackFrom(const Value& value) {
    Track track;
    if (!value.IsArray()) {
        for (const auto& [member, content] : value.Fields()) {
            if (member == "wave") track.wave = Numbers(content);
            else if (member == "spin") track.spin = Numbers(content);
            else if (member == "period") track.period = std::max(1e-3f, static_cast<float>(content.Fraction()));
            else if (member == "phase") track.phase = static_cast<float>(content.Fraction());
            else throw std::runtime_error("a motion is a list of keys, or has wave, period, phase or spin, not " + member);
        }
        return track;
    }
    for (const Value& key : value.Items()) {
        if (key.Size() < 2) throw std::runtime_error("a key is [seconds, value] or [seconds, value, ease]");
        const auto at = static_cast<float>(key[std::size_t(0)].Fraction());
        if (!track.keys.empty() && at < track.keys.back().at) throw std::runtime_error("the keys are not in the order of time");
        // On or off stays as it is until its next key.
        if (key[std::size_t(1)].IsBool() && !track.keys.empty()) track.keys.push_back({at, track.keys.back().to});
        track.keys.push_back({at, Numbers(key[std::size_t(1)])});
        if (key.Size() > 2) track.keys.back().ease = EaseNamed(key[std::size_t(2)].Text());
    }
    return track;
}
}  // namespace

glm::vec4 Track::At(double moment) const {
    if (keys.empty()) {
        constexpr double WHOLE_TURNS = 3600;  // seconds, for a spin of whole tenths of a degree; so it stays exact for days
        const double turn = (moment / period + phase) * 2 * std::numbers::pi;
        return wave * static_cast<float>(std::sin(turn)) + spin * static_cast<float>(std::fmod(moment, WHOLE_TURNS));
    }
    const auto seconds = static_cast<float>(moment);
    const auto next = std::upper_bound(keys.begin(), keys.end(), seconds, [](float at, const Key& key) { return at < key.at; });
    if (next == keys.begin()) return keys.front().to;
    const Key& last = *std::prev(next);
    if (next == keys.end()) return last.to;
    return glm::mix(last.to, next->to, Eased(next->ease, (seconds - last.at) / (next->at - last.at)));
}

void Clip::Describe(Fields& f) {
    FIELDS(length, loop);
    Value writtenParts, writtenEvents;
    f("parts", writtenParts);
    f("events", writtenEvents);
    if (!f.Reading()) return;
    parts.clear();
    events.clear();
    if (!writtenParts.IsNull())
        for (const auto& [path, values] : writtenParts.Fields())
            for (const auto& [value, track] : values.Fields()) parts.push_back({path, value, TrackFrom(track)});
    if (!writtenEvents.IsNull())
        for (const Value& event : writtenEvents.Items()) {
            if (event.Size() < 2) throw std::runtime_error("an event is [seconds, operation] or [seconds, operation, argument]");
            events.push_back({static_cast<float>(event[std::size_t(0)].Fraction()), event[std::size_t(1)].Text(),
                              event.Size() > 2 ? event[std::size_t(2)] : Value()});
        }
    std::stable_sort(events.begin(), events.end(), [](const Event& a, const Event& b) { return a.at < b.at; });
    if (length > 0) return;
    for (const Part& part : parts) length = std::max(length, part.track.keys.empty() ? part.track.period : part.track.keys.back().at);
    for (const Event& event : events) length = std::max(length, event.at);
    if (length <= 0) length = 1;
}

glm::vec4 Clip::ValueOf(const Part& part, double seconds) const {
    if (!loop) return part.track.At(std::clamp(seconds, 0., static_cast<double>(length)));
    return part.track.At(part.track.keys.empty() ? seconds : seconds - std::floor(seconds / length) * length);
}

std::vector<const Clip::Event*> Clip::EventsBetween(double from, double to) const {
    constexpr double TOLERANCE = 1e-3;  // seconds that may be missing, as for routines
    std::vector<const Event*> due;
    if (events.empty() || from == to) return due;
    const bool back = to < from;
    const double low = std::min(from, to), high = std::max(from, to);
    const auto runAt = [&](double seconds) { return loop ? static_cast<int>(std::floor(seconds / length)) : 0; };
    const int first = back ? runAt(low) : std::max(0, runAt(low)), last = std::min(runAt(high + TOLERANCE), first + 100);
    for (int run = first; run <= last; ++run)
        for (const Event& event : events) {
            const double at = event.at + static_cast<double>(run) * length + (back ? TOLERANCE : -TOLERANCE);
            if (back ? at >= low && at < high : at > low && at <= high) due.push_back(&event);
        }
    if (back) std::reverse(due.begin(), due.end());
    return due;
}

std::shared_ptr<const Clip> ClipSet::Named(std::string_view name) const {
    for (const auto& [key, clip] : clips)
        if (key == name) return clip;
    return nullptr;
}

void ClipSet::Describe(Fields& f) {
    FIELDS(clips);
    for (auto& [name, clip] : clips)
        if (clip) clip->name = name;
}

// A file is the clips by their names.
bool ClipSet::Expand(const Value& written, Value& whole) {
    if (written.IsObject() && written.Find("clips")) return false;
    whole = Value(Value::Members{{"clips", written}});
    return true;
}

}  // namespace engine
