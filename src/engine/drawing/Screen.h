#pragma once

#include <functional>

#include <glm/vec2.hpp>
#include <glm/vec4.hpp>

#include "engine/drawing/Pixels.h"

namespace engine {

// What the player looks at: the pictures of all cameras, then what others paint over them.
//
// The game measures it in units: 1080 across, whatever the window, from the lower left corner.
class Screen {
public:
    static constexpr float WIDTH = 1080;                // units

    static inline glm::ivec2 pixels{540, 960};          // of the window, or of the picture being taken
    static inline int frameRate = 60;                   // pictures a second that the game wants
    static inline bool staysAwake = false;              // the device must not fall asleep
    static inline glm::vec4 insets{0};                  // units: left, top, right, bottom, what the device covers

    static float Height() { return WIDTH * static_cast<float>(pixels.y) / static_cast<float>(pixels.x); }   // units
    static float PixelsPerUnit() { return static_cast<float>(pixels.x) / WIDTH; }

    // Paints over the cameras' pictures, lower orders first. The frame and the viewport are bound, depth
    // tests are off, and blending expects colours that are already multiplied by their alpha:
    //     static const Screen::Painter painter(0, [] { canvases.Paint(); });
    struct Painter {
        Painter(int order, std::function<void()> work);
    };

    // Draws the present moment into the frame that is bound. Wants an open context.
    static void Draw();
    // Draws the present moment at this size, without a window if need be; 0: the size that the screen has.
    // Empty when this machine can't draw at all.
    static Pixels Capture(int width = 0, int height = 0);
    // One picture follows: layouts that depend on the size can react before it is painted.
    static void OnResize(std::function<void()> listener);
    static void Resize(int width, int height);
};

} // namespace engine
