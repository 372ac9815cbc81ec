#pragma once

#include <string_view>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/views/input/Pointer.h"

namespace engine {

class TextField;

// What the player does, for the frame that runs. A press on a widget counts here, too. A tap shorter than a frame went
// down, was held and went up in it.
struct Input {
    // --- The first finger, or the mouse; units of the screen. Keys or a gamepad that move an on-screen joystick
    //     count as a finger on it. ---
    static glm::vec2 PointerPosition();  // where it was last
    static bool PointerDown();           // went down in this frame
    static bool PointerHeld();

    struct Touch {
        int finger;
        glm::vec2 position, movement;  // movement since the frame before
        bool began, ended;             // in this frame
    };
    static const std::vector<Touch>& Touches();  // all fingers, in the order in which they went down

    // --- Keys and sticks ---
    static bool Back();                          // Escape, Backspace or the device's back key, unless a text field took it
    static bool KeyDown(std::string_view name);  // "Space", "F1", "A", …: pressed in this frame; never while typing
    static bool KeyHeld(std::string_view name);
    static glm::vec2 Stick();  // arrows, WASD or a gamepad; length up to 1
    static bool StickDown();   // left its middle in this frame
    static bool StickUp();

    static Ref<TextField> Focused();  // the text field that is typed into; none

    // --- From the host, at any time; they take effect in the next frame. Places are in units. ---
    static void TellPointerDown(int finger, const glm::vec2& position);
    static void TellPointerMove(int finger, const glm::vec2& position);
    static void TellPointerUp(int finger, const glm::vec2& position);
    static void TellWheel(const glm::vec2& position, const glm::vec2& steps);  // steps up and to the right are positive
    static void TellKey(std::string_view name, bool down);                     // as SDL names it; "Ctrl+A" while typing
    static void TellText(std::string_view typed);
    static void TellStick(const glm::vec2& direction);  // of a gamepad
    static void ReleaseAll();                           // the window lost the focus
};

}  // namespace engine
