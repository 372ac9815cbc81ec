#include "engine/motion/Tween.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Random.h"
#include "engine/motion/MotionValue.h"
#include "engine/motion/TweenState.h"

namespace engine {

namespace {
constexpr double TOLERANCE = 1e-3;  // seconds that may be missing at an end, as for routines

std::vector<std::shared_ptr<TweenState>> running;

void Advance() {
    // What is started meanwhile shows its first moment in the same frame, unless that never comes to an end.
    const std::size_t most = running.size() + 1000;
    for (std::size_t i = 0; i < running.size() && i < most; ++i) {
        const std::shared_ptr<TweenState> tween = running[i];
        if (tween->ended || tween->inSequence) continue;
        if (tween->TargetGone()) {
            tween->ended = true;
            continue;
        }
        if (tween->startFrame != Time::frame) tween->elapsed += tween->realTime ? Time::STEP : static_cast<double>(Time::delta);
        const bool well = World::Try("tween", [&] {
            if (tween->GoTo(tween->elapsed) && !tween->ended) tween->End();
        });
        if (!well) tween->ended = true;
    }
    std::erase_if(running, [](const std::shared_ptr<TweenState>& tween) {
        if (!tween->ended && !tween->inSequence) return false;
        tween->listed = false;
        return true;
    });
}

const FrameHook advance(Stage::Animation, 0, &Advance);
const FrameHook forget(Stage::Shutdown, 0, [] { running.clear(); });
}  // namespace

// --- The state ---

std::shared_ptr<TweenState> TweenState::New(const Ref<Entity>& target, float seconds) {
    auto state = std::make_shared<TweenState>();
    state->target = target;
    state->seconds = std::max(0.f, seconds);
    state->startFrame = Time::frame;
    state->ended = state->TargetGone();
    state->List();
    return state;
}

void TweenState::List() {
    if (!std::exchange(listed, true)) running.push_back(shared_from_this());
}

bool TweenState::GoTo(double moment) {
    if (!begun) {
        begun = true;
        if (begin) begin(relative);
    }
    const bool over = loops >= 0 || seconds <= 0 ? moment >= static_cast<double>(seconds) * std::max(loops, 1) - TOLERANCE : false;
    const int last = std::max(loops, 1) - 1;
    const int now = over || seconds <= 0 ? last : static_cast<int>(std::max(0., moment + TOLERANCE) / seconds);
    const double share = over ? 1 : std::clamp((moment - static_cast<double>(now) * seconds) / seconds, 0., 1.);
    Show(now, static_cast<float>(share));
    return over;
}

void TweenState::Show(int now, float share) {
    if (thereAndBack && now % 2 == 1) share = 1 - share;
    const float eased = Eased(ease, share);
    if (isSequence) ShowSequence(now, static_cast<double>(eased) * seconds);
    else if (set) set(eased);
}

void TweenState::End() {
    ended = true;
    for (const auto& call : std::vector(then)) {
        if (TargetGone()) return;
        World::Try(target.As<Object>(), call);
    }
}

void TweenState::Add(double at, std::shared_ptr<TweenState> tween, std::function<void()> call) {
    double end = at;
    if (tween) {
        tween->inSequence = true;
        end += tween->Total();
    }
    const auto after = std::upper_bound(parts.begin(), parts.end(), at, [](double value, const Part& part) { return value < part.at; });
    parts.insert(after, {at, std::move(tween), std::move(call)});
    seconds = std::max(seconds, static_cast<float>(end));
}

void TweenState::ShowSequence(int now, double at) {
    if (now != run) {
        const bool wasBack = thereAndBack && run % 2 == 1;
        if (wasBack) PlayBack(0);
        else PlayOn(seconds);
        if (!thereAndBack) PlayBack(0);
        run = now;
    }
    if (at >= position) PlayOn(at);
    else PlayBack(at);
}

void TweenState::PlayOn(double to) {
    position = to;
    for (std::size_t i = 0; i < parts.size() && !ended; ++i) {
        if (parts[i].done || parts[i].at > to + TOLERANCE) continue;
        const std::shared_ptr<TweenState> tween = parts[i].tween;
        if (!tween) {
            parts[i].done = true;
            World::Try(target.As<Object>(), std::function(parts[i].call));
        } else if (tween->ended && !tween->begun) {
            parts[i].done = true;  // killed before its turn
        } else if (tween->TargetGone()) {
            tween->ended = parts[i].done = true;
        } else if (tween->GoTo(to - parts[i].at)) {
            parts[i].done = true;
            tween->End();
        }
    }
}

void TweenState::PlayBack(double to) {
    position = to;
    for (std::size_t i = parts.size(); i-- > 0 && !ended;) {
        Part& part = parts[i];
        if (part.tween && part.tween->begun && !part.tween->TargetGone() && to < part.at + part.tween->Total()) {
            part.tween->ended = false;
            part.tween->GoTo(std::max(to - part.at, 0.0));
        }
        if (to < part.at + (part.tween ? part.tween->Total() : TOLERANCE)) part.done = false;
    }
}

// --- The handle ---

Tween::operator bool() const { return state && !state->ended && !state->TargetGone(); }

Tween Tween::Start(const Ref<Entity>& target, float seconds, std::function<void(bool)> begin, std::function<void(float)> set) {
    auto state = TweenState::New(target, seconds);
    state->begin = std::move(begin);
    state->set = std::move(set);
    return Tween(std::move(state));
}

Tween& Tween::Ease(engine::Ease ease) {
    if (state) state->ease = ease;
    return *this;
}

Tween& Tween::Loop(int times, bool thereAndBack) {
    if (state) {
        state->loops = times;
        state->thereAndBack = thereAndBack;
    }
    return *this;
}

Tween& Tween::Relative() {
    if (state) state->relative = true;
    return *this;
}

Tween& Tween::RealTime() {
    if (state) state->realTime = true;
    return *this;
}

Tween& Tween::Then(std::function<void()> call) {
    if (state) state->then.push_back(std::move(call));
    return *this;
}

Tween& Tween::EndWith(const Ref<Entity>& owner) {
    if (state) state->owner = owner;
    return *this;
}

void Tween::Kill() {
    if (state) state->ended = true;
}

void Tween::Finish() {
    if (!*this) return;
    const std::shared_ptr<TweenState> kept = state;  // a callback may clear the handle
    if (kept->loops >= 0) kept->GoTo(kept->Total());
    if (kept->loops >= 0 && !kept->ended) kept->End();
    kept->ended = true;
}

void Tween::Restart() {
    if (!state || state->TargetGone()) return;
    state->ended = false;
    state->elapsed = 0;
    state->startFrame = Time::frame;
    if (state->isSequence) {
        state->PlayBack(0);
        state->run = 0;
    } else if (state->begun) {
        state->Show(0, 0);
    }
    state->List();
}

namespace {
bool On(const TweenState& tween, const Ref<Entity>& target) {
    if (tween.ended || tween.inSequence || !tween.target) return false;
    if (tween.target == target) return true;
    const Ref<Component> component = tween.target.As<Component>();
    return component && component->object == target;
}
}  // namespace

void Tween::KillAll(const Ref<Entity>& target) {
    for (const auto& tween : running)
        if (On(*tween, target)) tween->ended = true;
}

// --- Places ---

Tween Tween::Move(const Ref<Object>& object, const glm::vec3& to, float seconds) {
    return Between<glm::vec3>(
        object, [object] { return object->Position(); }, to, seconds, [object](glm::vec3 now) { object->SetPosition(now); });
}

Tween Tween::MoveLocal(const Ref<Object>& object, const glm::vec3& to, float seconds) {
    return Between<glm::vec3>(
        object, [object] { return object->LocalPosition(); }, to, seconds, [object](glm::vec3 now) { object->SetLocalPosition(now); });
}

Tween Tween::Scale(const Ref<Object>& object, const glm::vec3& to, float seconds) {
    return Between<glm::vec3>(
        object, [object] { return object->LocalScale(); }, to, seconds, [object](glm::vec3 now) { object->SetLocalScale(now); });
}

Tween Tween::SpinLocal(const Ref<Object>& object, const glm::vec3& to, float seconds) {
    return Between<glm::vec3>(
        object, [object] { return object->LocalEulerAngles(); }, to, seconds,
        [object](glm::vec3 now) { object->SetLocalEulerAngles(now); });
}

namespace {
struct Turning {
    glm::quat from{1, 0, 0, 0}, to{1, 0, 0, 0};
    glm::quat At(float share) const { return share == 1 ? to : glm::slerp(from, to, share); }  // the shortest way
};
}  // namespace

Tween Tween::Turn(const Ref<Object>& object, const glm::vec3& to, float seconds) {
    auto turning = std::make_shared<Turning>();
    return Start(
        object, seconds,
        [=](bool relative) {
            turning->from = object->Rotation();
            turning->to = relative ? RotationOf(to) * turning->from : RotationOf(to);
        },
        [=](float share) { object->SetRotation(turning->At(share)); });
}

Tween Tween::TurnLocal(const Ref<Object>& object, const glm::vec3& to, float seconds) {
    auto turning = std::make_shared<Turning>();
    return Start(
        object, seconds,
        [=](bool relative) {
            turning->from = object->LocalRotation();
            turning->to = relative ? turning->from * RotationOf(to) : RotationOf(to);
        },
        [=](float share) { object->SetLocalRotation(turning->At(share)); });
}

// --- Looks ---

Tween Tween::Named(const Ref<Entity>& target, std::string_view name, const glm::vec4& to, float seconds) {
    const std::optional<MotionValue::Access> value = MotionValue::Find(target, name);
    if (!value) {
        if (target) Log::Fault("a tween found nothing with the value " + std::string(name));
        return Start(target, seconds, {}, {});
    }
    return Between<glm::vec4>(
        target, [value] { return value->Get(); }, to, seconds,
        [value](glm::vec4 now) {
            if (value->component) value->Set(now);
        });
}

Tween Tween::Fade(const Ref<Entity>& target, float alpha, float seconds) {
    if (MotionValue::Find(target, "alpha")) return Named(target, "alpha", {alpha, 0, 0, 0}, seconds);
    const std::optional<MotionValue::Access> color = MotionValue::Find(target, "color");
    if (!color) return Named(target, "alpha", {alpha, 0, 0, 0}, seconds);  // tells so
    return Between<float>(
        target, [color] { return color->Get().a; }, alpha, seconds,
        [color](float now) {
            if (color->component) color->Set({glm::vec3(color->Get()), now});
        });
}

Tween Tween::Color(const Ref<Entity>& target, const glm::vec4& to, float seconds) { return Named(target, "color", to, seconds); }
Tween Tween::Fill(const Ref<Entity>& target, float to, float seconds) { return Named(target, "fill", {to, 0, 0, 0}, seconds); }
Tween Tween::Size(const Ref<Entity>& target, const glm::vec2& to, float seconds) { return Named(target, "size", {to, 0, 0}, seconds); }
Tween Tween::MoveAnchored(const Ref<Entity>& target, const glm::vec2& to, float seconds) {
    return Named(target, "anchored", {to, 0, 0}, seconds);
}

// --- Shakes and punches ---

namespace {
// Offsets from a place, the last one zero, passed through one after the other.
struct Swings {
    std::vector<glm::vec3> points;
    glm::vec3 operator()(float share) const {
        if (share >= 1 || points.empty()) return glm::vec3(0);
        const float at = share * static_cast<float>(points.size());
        const auto index = std::min(static_cast<std::size_t>(at), points.size() - 1);
        const glm::vec3 from = index == 0 ? glm::vec3(0) : points[index - 1];
        return glm::mix(from, points[index], Eased(engine::Ease::InOutSine, at - static_cast<float>(index)));
    }
};

int SwingCount(int vibrato, float seconds) {
    return std::clamp(static_cast<int>(std::lround(static_cast<float>(vibrato) * seconds)), 2, 1000);
}

// Each swing goes to the other side of the last one, off its line by up to `randomness` degrees.
Swings Shake(float seconds, const glm::vec3& strength, int vibrato, float randomness, bool fades) {
    Swings swings;
    const int count = SwingCount(vibrato, seconds);
    Random& chance = Random::drawing;
    float angle = 360 * chance.NextReal();
    for (int i = 0; i < count - 1; ++i) {
        const float left = fades ? 1 - static_cast<float>(i) / static_cast<float>(count) : 1;
        const glm::quat tilt = RotationOf({0, randomness * (2 * chance.NextReal() - 1), 0});
        const glm::vec3 way = tilt * glm::vec3(std::cos(glm::radians(angle)), std::sin(glm::radians(angle)), 0);
        swings.points.push_back(way * strength * left);
        angle += 180 + randomness * (2 * chance.NextReal() - 1);
    }
    swings.points.emplace_back(0);
    return swings;
}

Swings Punch(float seconds, const glm::vec3& by, int vibrato, float elasticity) {
    Swings swings;
    const int count = SwingCount(vibrato, seconds);
    for (int i = 0; i < count - 1; ++i) {
        const float left = 1 - static_cast<float>(i) / static_cast<float>(count);
        swings.points.push_back(by * left * (i % 2 == 0 ? 1 : -elasticity));
    }
    swings.points.emplace_back(0);
    return swings;
}
}  // namespace

Tween Tween::Swing(const Ref<Object>& object, Moved what, float seconds, std::function<glm::vec3(float)> offset) {
    struct From {
        glm::vec3 place, scale;
        glm::quat rotation;
    };
    auto from = std::make_shared<From>();
    return Start(
               object, seconds, [=](bool) { *from = {object->LocalPosition(), object->LocalScale(), object->LocalRotation()}; },
               [=](float share) {
                   const glm::vec3 now = offset(share);
                   if (what == Moved::Position) object->SetLocalPosition(from->place + now);
                   else if (what == Moved::Scale) object->SetLocalScale(from->scale + now);
                   else object->SetLocalRotation(now == glm::vec3(0) ? from->rotation : from->rotation * RotationOf(now));
               })
        .Ease(engine::Ease::Linear);
}

Tween Tween::ShakePosition(const Ref<Object>& object, float seconds, const glm::vec3& strength, int vibrato, float randomness, bool fades) {
    return Swing(object, Moved::Position, seconds, Shake(seconds, strength, vibrato, randomness, fades));
}

Tween Tween::ShakeRotation(const Ref<Object>& object, float seconds, const glm::vec3& strength, int vibrato, float randomness, bool fades) {
    return Swing(object, Moved::Rotation, seconds, Shake(seconds, strength, vibrato, randomness, fades));
}

Tween Tween::ShakeScale(const Ref<Object>& object, float seconds, const glm::vec3& strength, int vibrato, float randomness, bool fades) {
    return Swing(object, Moved::Scale, seconds, Shake(seconds, strength, vibrato, randomness, fades));
}

Tween Tween::PunchRotation(const Ref<Object>& object, const glm::vec3& by, float seconds, int vibrato, float elasticity) {
    return Swing(object, Moved::Rotation, seconds, Punch(seconds, by, vibrato, elasticity));
}

Tween Tween::PunchScale(const Ref<Object>& object, const glm::vec3& by, float seconds, int vibrato, float elasticity) {
    return Swing(object, Moved::Scale, seconds, Punch(seconds, by, vibrato, elasticity));
}

// --- Sequences ---

Sequence::Sequence(const Ref<Entity>& owner) : Tween(TweenState::New(owner, 0)) {
    state->isSequence = true;
    state->ease = engine::Ease::Linear;
}

Sequence& Sequence::Insert(float seconds, const Tween& tween) {
    const std::shared_ptr<TweenState> part = StateOf(tween);
    if (state && part) state->Add(seconds, part, {});
    return *this;
}

Sequence& Sequence::Append(const Tween& tween) {
    if (!state) return *this;
    state->lastAppended = state->seconds;
    return Insert(state->seconds, tween);
}

Sequence& Sequence::Join(const Tween& tween) { return state ? Insert(static_cast<float>(state->lastAppended), tween) : *this; }

Sequence& Sequence::Interval(float seconds) {
    if (!state) return *this;
    state->lastAppended = state->seconds;
    state->seconds += std::max(0.f, seconds);
    return *this;
}

Sequence& Sequence::CallAt(float seconds, std::function<void()> call) {
    if (state) state->Add(seconds, nullptr, std::move(call));
    return *this;
}

Sequence& Sequence::Call(std::function<void()> call) { return state ? CallAt(state->seconds, std::move(call)) : *this; }

}  // namespace engine
