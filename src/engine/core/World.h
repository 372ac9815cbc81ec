#pragma once

#include <functional>
#include <string_view>

#include "engine/core/Ref.h"

namespace engine {

class Component;
class Object;

// Where in a frame a part of the engine does its work; within a stage by order, then by registration.
enum class Stage { Answers, Input, Physics, Animation, AfterLateUpdate, FrameEnd, Shutdown };

// Work for a stage:
//     static const FrameHook clips(Stage::Animation, 10, &Motions::AdvancePlayers);
// Physics runs once for each step of game time, Shutdown when the world ends, the others once a frame.
struct FrameHook {
    FrameHook(Stage stage, int order, std::function<void()> work);
};

// The running game.
class World {
public:
    // Advances by one frame of 0.02 s of real time.
    static void Frame();
    static void Run(double realSeconds);                                               // whole frames
    static bool RunUntil(const std::function<bool()>& condition, double realSeconds);  // false: the time went by

    static void Pause(bool paused);  // the application's, not the game's
    static void Focus(bool focused);
    static void Quit();  // OnQuit comes now, the host ends after this frame
    static bool quitting;

    // Ends everything: all scenes, kept objects and routines. Tests end with it; so does the player.
    static void Shutdown();

    // Calls; an exception is logged with the object's path and ends only this call. True when all went well.
    template <class F> static bool Try(const Ref<Object>& object, F&& call) {
        try {
            call();
            return true;
        } catch (...) {
            Report(object);
            return false;
        }
    }
    template <class F> static bool Try(std::string_view what, F&& call) {
        try {
            call();
            return true;
        } catch (...) {
            Report(what);
            return false;
        }
    }

private:
    // Logs the exception that is being handled.
    static void Report(const Ref<Object>& object);
    static void Report(std::string_view what);
};

}  // namespace engine
