#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/motion/Ease.h"

namespace engine {

// One tween or sequence, as it runs. Used by Tween alone.
struct TweenState : std::enable_shared_from_this<TweenState> {
    Ref<Entity> target;
    Ref<Entity> owner;  // that it ends with, too
    float seconds = 0;  // of one run
    std::function<void(bool relative)> begin;
    std::function<void(float share)> set;

    engine::Ease ease = Ease::OutQuad;
    int loops = 1;  // -1: for ever
    bool thereAndBack = false;
    bool relative = false;
    bool realTime = false;
    std::vector<std::function<void()>> then;

    double elapsed = 0;  // seconds since it was started
    std::int64_t startFrame = 0;
    bool begun = false;  // has its first value
    bool ended = false;
    bool inSequence = false;
    bool listed = false;  // among those that run by themselves

    // --- Of a sequence ---
    struct Part {
        double at = 0;                      // seconds from its start
        std::shared_ptr<TweenState> tween;  // or
        std::function<void()> call;
        bool done = false;  // in this run
    };
    std::vector<Part> parts;  // earliest first
    bool isSequence = false;
    double lastAppended = 0;  // when the newest appended part starts
    int run = 0;
    double position = 0;  // seconds into the run

    static std::shared_ptr<TweenState> New(const Ref<Entity>& target, float seconds);
    void List();
    void Add(double at, std::shared_ptr<TweenState> tween, std::function<void()> call);

    bool TargetGone() const { return (target.IsSet() && !target) || (owner.IsSet() && !owner); }
    double Total() const { return static_cast<double>(seconds) * (loops < 0 ? 1 : loops); }
    // Shows this moment; true when it is the end.
    bool GoTo(double moment);
    void Show(int run, float share);
    void ShowSequence(int run, double at);
    void PlayOn(double to);
    void PlayBack(double to);
    void End();  // and tells so
};

}  // namespace engine
