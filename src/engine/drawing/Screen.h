#pragma once

#include <functional>

#include <glm/vec2.hpp>
#include <glm/vec4.hpp>

#include "engine/drawing/pictures/Pixels.h"

namespace engine {

// What the player looks at: the pictures of all cameras, then what others paint over them.
//
// The game measures it in units: 1080 across, whatever the window, from the lower left corner.
class Screen {
public:
    static constexpr float WIDTH = 1080;  // units

    static inline glm::ivec2 pixels{540, 960};  // of the game's part of the window, or of the picture being taken
    static inline glm::vec4 insets{0};          // units that a notch covers: left, top, right, bottom
    static inline int frameRate = 60;           // pictures a second that the game wants
    static inline bool staysAwake = false;      // the device must not fall asleep

    static float Height() { return WIDTH * static_cast<float>(pixels.y) / static_cast<float>(pixels.x); }  // units
    static float PixelsPerUnit() { return static_cast<float>(pixels.x) / WIDTH; }

    // Paints over the cameras' pictures, lower orders first. The frame and the viewport are bound, depth
    // tests are off, and blending expects colours that are already multiplied by their alpha:
    //     static const Screen::Painter painter(0, [] { canvases.Paint(); });
    // `gather` comes first, works out what to paint, and answers whether that is anything else than the last time. Where `covers` then
    // says that nothing below it shows, the cameras' pictures are left out.
    struct Painter {
        Painter(int order, std::function<void()> paint, std::function<bool()> gather = {}, std::function<bool()> covers = {});
    };

    // Gathers the present moment. False: it looks like the last picture, so that a window can keep showing that one.
    static bool HasChanged();
    // Draws the present moment into the frame that is bound. Wants an open context.
    static void Draw();
    // Draws the present moment at this size, without a window if need be; 0: the size that the screen has.
    // Empty when this machine can't draw at all.
    static Pixels Capture(int width = 0, int height = 0);
    // Called before the first picture of another size, so that layouts can follow.
    static void OnResize(std::function<void()> listener);
    static void Resize(int width, int height);

    // The game takes the middle of a window that is wider or taller than a phone; the height stays between these.
    static constexpr float LEAST_HEIGHT = 1620, MOST_HEIGHT = 2400;  // units
    static void FitWindow(int width, int height);
    static glm::ivec2 Corner() { return corner; }         // of that part, in pixels from the window's lower left
    static glm::vec2 FromWindow(const glm::vec2& pixel);  // from the window's upper left, to units

private:
    static inline glm::ivec2 corner{0}, window{540, 960};
};

}  // namespace engine
