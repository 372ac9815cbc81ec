#include "engine/core/World.h"

#include <algorithm>
#include <array>
#include <exception>

#include "engine/core/Component.h"
#include "engine/core/Lives.h"
#include "engine/core/Log.h"
#include "engine/core/Object.h"
#include "engine/core/Routines.h"
#include "engine/core/SceneWork.h"
#include "engine/core/Time.h"

namespace engine {

bool World::quitting = false;

namespace {
struct Hook {
    int order;
    std::function<void()> work;
};
std::vector<Hook>& HooksOf(Stage stage) {
    static std::array<std::vector<Hook>, 7> hooks;
    return hooks.at(static_cast<std::size_t>(stage));
}

void Work(Stage stage) {
    for (const Hook& hook : HooksOf(stage)) World::Try("engine", hook.work);
}

double physicsDebt = 0;  // game seconds not yet simulated

void TellAll(const std::function<void(Component&)>& call) {
    for (const Ref<Component>& component : FindAll<Component>())
        if (component) World::Try(component->object, [&] { call(*component); });
}
}  // namespace

FrameHook::FrameHook(Stage stage, int order, std::function<void()> work) {
    auto& hooks = HooksOf(stage);
    const auto after = std::upper_bound(hooks.begin(), hooks.end(), order, [](int value, const Hook& hook) { return value < hook.order; });
    hooks.insert(after, {order, std::move(work)});
}

void World::Frame() {
    ++Time::frame;
    Time::real += Time::STEP;
    const double gained = Time::STEP * std::max(Time::scale, 0.f);  // whoever writes the scale changes the next frame
    Time::delta = static_cast<float>(gained);
    Time::now += gained;

    SceneWork::Advance();
    Work(Stage::Answers);
    Work(Stage::Input);
    Lives::Start();

    constexpr double TOLERANCE = 1e-6;  // seconds that rounding may leave out
    physicsDebt += gained;
    while (physicsDebt > Time::STEP - TOLERANCE) {
        physicsDebt -= Time::STEP;
        ++Routines::physicsSteps;
        Lives::PhysicsStep();
        Work(Stage::Physics);
        Routines::ResumeDue(Routines::Moment::PhysicsStep);
    }

    Lives::Update();
    Routines::ResumeDue(Routines::Moment::Frame);
    Routines::CallDue();
    Work(Stage::Animation);
    Lives::LateUpdate();
    Work(Stage::AfterLateUpdate);
    Lives::TakeOut();
    Work(Stage::FrameEnd);
    // Dead ones that refer to each other in a circle stay for long: a scene may have thousands.
    constexpr std::size_t MOST = 200;
    Lives::FreeMemory(nullptr, MOST);
}

void World::Run(double realSeconds) {
    const auto frames = static_cast<std::int64_t>(std::ceil(realSeconds / Time::STEP - 1e-6));
    for (std::int64_t i = 0; i < frames; ++i) Frame();
}

bool World::RunUntil(const std::function<bool()>& condition, double realSeconds) {
    const double end = Time::real + realSeconds;
    while (!condition()) {
        if (Time::real >= end) return false;
        Frame();
    }
    return true;
}

void World::Pause(bool paused) {
    TellAll([paused](Component& component) { component.OnPause(paused); });
}

void World::Focus(bool focused) {
    TellAll([focused](Component& component) { component.OnFocus(focused); });
}

void World::Quit() {
    if (std::exchange(quitting, true)) return;
    TellAll([](Component& component) { component.OnQuit(); });
}

void World::Shutdown() {
    SceneWork::EndAll();
    Routines::Clear();
    Work(Stage::Shutdown);
    Lives::TakeOut();
    Lives::FreeMemory(nullptr);
    Time::scale = 1;
    physicsDebt = 0;
    quitting = false;
}

void World::Report(const Ref<Object>& object) { Report(object.IsSet() ? object->Path() : std::string()); }

void World::Report(std::string_view what) {
    std::string message;
    try {
        throw;
    } catch (const std::exception& error) {
        message = error.what();
    } catch (...) {
        message = "an unknown error";
    }
    Log::Write(Log::Kind::Exception, what.empty() ? message : std::string(what) + ": " + message, what);
}

}  // namespace engine
