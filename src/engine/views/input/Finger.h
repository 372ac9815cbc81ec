#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Object.h"

namespace engine {

// Acts on widgets as a player's finger does, for scripts and tests. A widget has a name or a path, which may leave out levels
// and the "(Clone)" of a copy. What a player couldn't do throws a std::runtime_error that says why: no such widget, hidden,
// outside the screen, disabled, or covered, and by what. Frames are run where the action needs them.
struct Finger {
    static Ref<Object> Find(std::string_view name);        // the first active object of that name, a widget or not
    static std::string WhyMissing(std::string_view name);  // when Find has none

    static void Press(std::string_view name);
    static void Hold(std::string_view name, double seconds);
    static void Type(std::string_view name, const std::string& text);  // replaces the text, then leaves the field
    static void Drag(std::string_view name, const glm::vec2& by, double seconds = 0.3);
    static std::string Read(std::string_view name);  // a widget's text or value; the first text in it
    static std::string Read(const Ref<Object>& object);

    static bool CanPress(std::string_view name);
    static std::vector<Ref<Object>> Pressable();  // all that would answer a finger now

    // Why the widget can't be pressed; empty: it can. `at`: where.
    static std::string Obstacle(const Ref<Object>& object, glm::vec2* at = nullptr);
    static bool IsSeen(const Ref<Object>& object);  // active, on a shown canvas, on the screen

    static void Stick(const glm::vec2& direction);                      // stays until changed
    static void Pointer(std::string_view action, const glm::vec2& at);  // "down", "move" or "up"; units
    static void Key(std::string_view name);                             // down and up; "Back", "Return", …
};

}  // namespace engine
