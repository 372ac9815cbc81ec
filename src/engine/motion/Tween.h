#pragma once

#include <cmath>
#include <functional>
#include <memory>
#include <string_view>
#include <type_traits>

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

#include "engine/core/Object.h"
#include "engine/motion/Ease.h"

namespace engine {

struct TweenState;

// Moves a value to another one over time, and the handle to stop it by. A short line is enough:
//
//     Tween::Move(object, to, 0.5f).Ease(Ease::OutBack).Then([this] { Land(); });
//
// It starts by itself, from the value that it finds in its first frame. It goes on while its target is switched off
// and ends, without its callback, when that is destroyed. 0 seconds or less end it in its first frame.
class Tween {
public:
    Tween() = default;
    // Has it been started, and neither ended nor been killed?
    explicit operator bool() const;

    // --- Places: metres, degrees ---
    static Tween Move(const Ref<Object>& object, const glm::vec3& to, float seconds);  // in the world
    static Tween MoveLocal(const Ref<Object>& object, const glm::vec3& to, float seconds);
    static Tween Turn(const Ref<Object>& object, const glm::vec3& to, float seconds);  // the shortest way
    static Tween TurnLocal(const Ref<Object>& object, const glm::vec3& to, float seconds);
    static Tween SpinLocal(const Ref<Object>& object, const glm::vec3& to, float seconds);  // by the bare angles: 720 is two turns
    static Tween Scale(const Ref<Object>& object, const glm::vec3& to, float seconds);
    static Tween Scale(const Ref<Object>& object, float to, float seconds) { return Scale(object, glm::vec3(to), seconds); }

    // --- Looks, of a component or of whatever an object has: see MotionValue ---
    static Tween Fade(const Ref<Entity>& target, float alpha, float seconds);
    static Tween Color(const Ref<Entity>& target, const glm::vec4& to, float seconds);
    static Tween Fill(const Ref<Entity>& target, float to, float seconds);  // 0 to 1
    static Tween Size(const Ref<Entity>& target, const glm::vec2& to, float seconds);
    static Tween MoveAnchored(const Ref<Entity>& target, const glm::vec2& to, float seconds);
    static Tween Named(const Ref<Entity>& target, std::string_view name, const glm::vec4& to, float seconds);

    // --- Anything: numbers and vectors. Whole numbers are rounded on the way. ---
    // A field: Tween::Value(hero, &Hero::glow, 1.f, 0.3f).
    template <class C, class B, class T>
    static Tween Value(const Ref<C>& component, T B::* field, std::type_identity_t<T> to, float seconds) {
        return Between<T>(
            component, [component, field] { return (*component).*field; }, to, seconds,
            [component, field](T now) { (*component).*field = now; });
    }
    // From one value to another, handed to a function. It ends with its owner, so the function may use `this`.
    template <class T>
    static Tween Value(const Ref<Entity>& owner, T from, std::type_identity_t<T> to, float seconds,
                       std::type_identity_t<std::function<void(T)>> set) {
        return Between<T>(owner, [from] { return from; }, to, seconds, std::move(set));
    }

    // --- Shakes and punches. They end where they began. ---
    // `vibrato` swings a second; `randomness` in degrees, 0 to 180, that each swing leaves its line.
    static Tween ShakePosition(const Ref<Object>& object, float seconds, const glm::vec3& strength, int vibrato = 10, float randomness = 90,
                               bool fades = true);
    static Tween ShakeRotation(const Ref<Object>& object, float seconds, const glm::vec3& strength, int vibrato = 10, float randomness = 90,
                               bool fades = true);
    static Tween ShakeScale(const Ref<Object>& object, float seconds, const glm::vec3& strength, int vibrato = 10, float randomness = 90,
                            bool fades = true);
    static Tween ShakePosition(const Ref<Object>& object, float seconds, float strength = 1, int vibrato = 10, float randomness = 90,
                               bool fades = true) {
        return ShakePosition(object, seconds, glm::vec3(strength), vibrato, randomness, fades);
    }
    static Tween ShakeRotation(const Ref<Object>& object, float seconds, float strength = 90, int vibrato = 10, float randomness = 90,
                               bool fades = true) {
        return ShakeRotation(object, seconds, glm::vec3(strength), vibrato, randomness, fades);
    }
    static Tween ShakeScale(const Ref<Object>& object, float seconds, float strength = 1, int vibrato = 10, float randomness = 90,
                            bool fades = true) {
        return ShakeScale(object, seconds, glm::vec3(strength), vibrato, randomness, fades);
    }
    // Out by `by` and back like a spring; `elasticity` 0 to 1: how far it swings beyond where it began.
    static Tween PunchRotation(const Ref<Object>& object, const glm::vec3& by, float seconds, int vibrato = 10, float elasticity = 1);
    static Tween PunchScale(const Ref<Object>& object, const glm::vec3& by, float seconds, int vibrato = 10, float elasticity = 1);

    // --- How it runs. Say so in the statement that makes it. ---
    Tween& Ease(engine::Ease ease);                     // OutQuad if never set; Linear for sequences
    Tween& Loop(int times, bool thereAndBack = false);  // -1: for ever
    Tween& Relative();                                  // the goal is added to what it starts from
    Tween& RealTime();                                  // whatever the time scale is
    Tween& Then(std::function<void()> call);            // when it has ended; several are called in their order
    Tween& EndWith(const Ref<Entity>& owner);           // as with its target: for callbacks that use `this` of something else

    // --- While it runs. All do nothing on an empty handle. ---
    void Kill();     // stays where it is; no callback
    void Finish();   // jumps to its end and calls back; one without end is killed
    void Restart();  // from its first value, also after its end

    // All that run on a component, or on an object and its components. Sequences count as their owner's.
    static void KillAll(const Ref<Entity>& target);

protected:
    friend struct TweenState;
    explicit Tween(std::shared_ptr<TweenState> started) : state(std::move(started)) {}
    // `begin` reads the first value, `set` takes the share of the way.
    static Tween Start(const Ref<Entity>& target, float seconds, std::function<void(bool relative)> begin, std::function<void(float)> set);

    enum class Moved { Position, Rotation, Scale };
    static Tween Swing(const Ref<Object>& object, Moved what, float seconds, std::function<glm::vec3(float share)> offset);
    static const std::shared_ptr<TweenState>& StateOf(const Tween& tween) { return tween.state; }

    template <class T>
    static Tween Between(const Ref<Entity>& target, std::function<T()> get, T to, float seconds, std::function<void(T)> set) {
        struct Ends {
            T from, by;
        };
        auto ends = std::make_shared<Ends>();
        return Start(
            target, seconds,
            [ends, get, to](bool relative) {
                ends->from = get();
                ends->by = relative ? to : static_cast<T>(to - ends->from);
            },
            [ends, set](float share) { set(Mix(ends->from, ends->by, share)); });
    }
    template <class T> static T Mix(const T& from, const T& by, float share) {
        if (share == 1) return static_cast<T>(from + by);
        if constexpr (std::is_integral_v<T>) return static_cast<T>(from + std::llround(static_cast<double>(by) * share));
        else return from + by * share;
    }

    std::shared_ptr<TweenState> state;
};

// Several tweens as one, which ends with its owner:
//
//     Sequence(this).Append(Tween::Scale(star, 1.2f, 0.1f)).Append(Tween::Scale(star, 1, 0.2f)).Call([this] { Shine(); });
//
// Those whose target is destroyed are left out. Put parts in first, then say how the whole runs.
class Sequence : public Tween {
public:
    Sequence() = default;  // empty, for a field
    explicit Sequence(const Ref<Entity>& owner);

    Sequence& Append(const Tween& tween);  // after all that is there
    Sequence& Join(const Tween& tween);    // together with the last one that was appended
    Sequence& Insert(float seconds, const Tween& tween);
    Sequence& Interval(float seconds);
    Sequence& Call(std::function<void()> call);  // appended
    Sequence& CallAt(float seconds, std::function<void()> call);
};

}  // namespace engine
