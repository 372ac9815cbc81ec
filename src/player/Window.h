#pragma once

#include <chrono>
#include <map>
#include <stdexcept>
#include <string>

#include <glm/vec2.hpp>

#include "Options.h"
#include "engine/drawing/Pace.h"

struct SDL_Window;
union SDL_Event;
struct _SDL_GameController;

// Shows the game in a window, and passes on what the player does.
class Window {
public:
    struct NoDisplay : std::runtime_error {
        using std::runtime_error::runtime_error;
    };
    // Runs the game until it ends. Throws NoDisplay when there is none that can show it.
    static void Run(const Options& options);

private:
    explicit Window(const Options& options);
    ~Window();
    Window(const Window&) = delete;

    void Loop();
    void Read(const SDL_Event& event);
    void ReadWindowEvent(const SDL_Event& event);
    static bool IsPress(const SDL_Event& event);
    void ReadPointer(const SDL_Event& event);
    void ReadPad(const SDL_Event& event);
    void Advance(bool butLast);  // by the frames that are owed
    void TellDesktop();          // whether the player types, and where, and whether the screen stays on
    bool Draw();
    std::chrono::steady_clock::duration PictureTime() const;
    static void DrawIntoTheMiddle(const glm::ivec2& size);
    void Sleep(bool on);  // minimised: the game pauses, and nothing runs
    int FingerOf(long long touch, bool ends);
    glm::vec2 PlaceOf(float x, float y) const;  // point of the window, to units

    SDL_Window* window = nullptr;
    _SDL_GameController* pad = nullptr;  // of those that are plugged in, the one in use
    std::chrono::steady_clock::time_point padUsed;
    std::map<long long, int> fingers;  // of the touch screen; the mouse is finger 0
    glm::vec2 pixelsPerPoint{1};
    engine::Pace pace;
    bool asleep = false;
    bool closed = false;
    bool typing = false;
    int stillPictures = 0;  // one after the other that were the same as the last
    bool mustDraw = true;   // the window lost what it showed, or has another size
};
