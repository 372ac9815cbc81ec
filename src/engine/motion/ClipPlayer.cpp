#include "engine/motion/ClipPlayer.h"

#include "engine/motion/Motions.h"
#include "engine/motion/Posing.h"

namespace engine {

namespace {
REGISTER(ClipPlayer);
}

std::shared_ptr<const Clip> ClipPlayer::Find(std::string_view name) const {
    for (const std::shared_ptr<ClipSet>& set : clips) {
        if (!set) continue;
        if (name.empty() && set->clips.size() > 0) return set->clips.begin()->second;
        if (std::shared_ptr<const Clip> found = set->Named(name)) return found;
    }
    return nullptr;
}

bool ClipPlayer::Play(std::string_view name, float newSpeed) {
    const std::shared_ptr<const Clip> wanted = Find(name);
    return PlayFrom(name, wanted && newSpeed < 0 ? wanted->length : 0, newSpeed);
}

bool ClipPlayer::PlayFrom(std::string_view name, float from, float newSpeed) {
    std::shared_ptr<const Clip> wanted = Find(name);
    if (!wanted) {
        Log::Fault(object->Path() + " has no clip " + std::string(name));
        return false;
    }
    clip = std::move(wanted);
    seconds = from;
    speed = newSpeed;
    atStart = from == 0 && newSpeed > 0;
    if (!posing) posing = std::make_shared<Posing>(object);
    posing->Bind(clip);
    posing->Show(*clip, seconds);
    return true;
}

void ClipPlayer::Freeze(std::string_view name, float at) { PlayFrom(name, at, 0); }
void ClipPlayer::Stop() { speed = 0; }

bool ClipPlayer::IsPlaying(std::string_view name) const { return clip && speed != 0 && (name.empty() || clip->name == name); }

float ClipPlayer::Length(std::string_view name) const {
    const std::shared_ptr<const Clip> found = Find(name);
    return found ? found->length : 0;
}

void ClipPlayer::Advance(double delta) {
    if (!clip || speed == 0 || delta == 0) return;
    const std::shared_ptr<const Clip> now = clip;  // an event may start another one
    const double before = std::exchange(atStart, false) ? Clip::BEFORE : seconds;
    seconds += delta * speed;
    const bool over = !now->loop && (speed > 0 ? seconds >= now->length - 1e-3 : seconds <= 1e-3);
    if (over) {
        seconds = speed > 0 ? now->length : 0;
        speed = 0;
    }
    posing->Show(*now, seconds);
    for (const Clip::Event* event : now->EventsBetween(before, seconds)) Motions::Tell(object, *event);
}

void ClipPlayer::OnEnable() {
    Motions::Add(*this);
    if (!playOnEnable.empty()) Play(playOnEnable);
}

void ClipPlayer::OnDisable() {
    Motions::Remove(*this);
    speed = 0;
}

void ClipPlayer::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(clips, playOnEnable, realTime);
    f.Call("Play", &ClipPlayer::PlayNamed);
    f.Call("PlayBackwards", &ClipPlayer::PlayNamedBackwards);
    CALLS(Stop);
}

}  // namespace engine
