#include "Window.h"

#include <chrono>
#include <thread>

#include <SDL2/SDL.h>
#ifdef __GLIBC__
#include <malloc.h>
#endif

#include "engine/Engine.h"
#include "engine/content/Content.h"
#include "engine/drawing/Gl.h"
#include "engine/drawing/Painter.h"
#include "engine/drawing/Quality.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/Smoothing.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/drawing/pictures/PictureFile.h"
#include "engine/sound/Haptics.h"
#include "engine/sound/SoundOutput.h"
#include "engine/views/input/Input.h"
#include "engine/views/layout/Rect.h"
#include "engine/views/widgets/TextField.h"

using namespace engine;

namespace {
using Clock = std::chrono::steady_clock;

constexpr const char* TITLE = "A World Full of Trouble";

double SecondsSince(Clock::time_point then) { return std::chrono::duration<double>(Clock::now() - then).count(); }

// A window of a phone's shape that leaves room for the desktop's own bars.
glm::ivec2 FirstSize(const Options& options) {
    if (options.isSizeNamed) return {options.width, options.height};
    SDL_Rect desktop{0, 0, 1280, 1100};
    SDL_GetDisplayUsableBounds(0, &desktop);
    const int height = std::clamp(desktop.h * 9 / 10, 320, 1600);
    return {height * 9 / 16, height};
}
}  // namespace

// Without a desktop the library would fall back to drawing where nobody looks.
static void FindDesktop() {
#ifdef __linux__
    if (SDL_getenv("SDL_VIDEODRIVER") || SDL_getenv("WAYLAND_DISPLAY")) return;
    if (!SDL_getenv("DISPLAY")) throw Window::NoDisplay("neither DISPLAY nor WAYLAND_DISPLAY is set");
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "x11");
#endif
}

// What one very full picture has taken is not kept for good.
static void ReturnFreedMemoryNowAndThen() {
#ifdef __GLIBC__
    constexpr double EVERY = 5;  // seconds
    static Clock::time_point last = Clock::now();
    if (SecondsSince(last) < EVERY) return;
    last = Clock::now();
    malloc_trim(0);
#endif
}

static void ShowIcon(SDL_Window* window) {
    Pixels icon = PictureFile::Load(Content::Folder() + "/pictures/Icon.png");
    SDL_Surface* surface =
        SDL_CreateRGBSurfaceWithFormatFrom(icon.rgba.data(), icon.width, icon.height, 32, icon.width * 4, SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(window, surface);
    SDL_FreeSurface(surface);
}

// Beside it an input method shows what is being typed.
static void PointOut(const Box& field, const glm::vec2& pixelsPerPoint) {
    static SDL_Rect last{};
    const glm::vec2 corner = Screen::FromWindow({0, 0}), unit = Screen::PixelsPerUnit() / pixelsPerPoint;
    const glm::ivec2 at(glm::vec2(field.min.x - corner.x, corner.y - field.max.y) * unit), size(field.Size() * unit);
    const SDL_Rect place{at.x, at.y, size.x, size.y};
    if (!SDL_RectEquals(&place, &last)) SDL_SetTextInputRect(&place);
    last = place;
}

void Window::Run(const Options& options) {
    Window window(options);
    window.Loop();
}

Window::Window(const Options& options) {
    FindDesktop();
    // Desktops name the game by these: below its icon, and where they list what keeps the screen on.
    SDL_setenv("SDL_VIDEO_X11_WMCLASS", TITLE, /*overwrite=*/0);  // Wayland's, too
    SDL_SetHint(SDL_HINT_APP_NAME, TITLE);
    SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");  // or KDE switches the whole desktop's effects off
    SDL_SetHint(SDL_HINT_IME_INTERNAL_EDITING, "1");                // an input method itself shows unfinished text; no field does
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    // OpenAL's own driver for PipeWire waits for ever after that was restarted. PulseAudio's reaches it, too, and notices.
    SDL_setenv("ALSOFT_DRIVERS", "pulse,", /*overwrite=*/0);
    const auto open = [&] {
        if (SDL_Init(SDL_INIT_VIDEO | SDL_INIT_GAMECONTROLLER) != 0) return false;
        if (!SDL_getenv("SDL_VIDEODRIVER") && SDL_GetCurrentVideoDriver() == std::string_view("offscreen")) {  // nobody looks there
            SDL_SetError("neither DISPLAY nor WAYLAND_DISPLAY answers");
            return false;
        }
        gl::Context::PrepareWindow();
        const glm::ivec2 size = FirstSize(options);
        window = SDL_CreateWindow(TITLE, SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x, size.y,
                                  SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
        return window && gl::Context::Open(window);
    };
    // The processor draws where the graphics card is from before 2011. EGL comes last, since the processor's pictures take longer by it,
    // but some remote desktops know nothing else.
    for (const char* remedy : {"LIBGL_ALWAYS_SOFTWARE", "SDL_VIDEO_X11_FORCE_EGL", ""}) {
        if (open()) break;
        const std::string problem = SDL_GetError();
        SDL_QuitSubSystem(SDL_INIT_VIDEO | SDL_INIT_GAMECONTROLLER);  // closes the window, and keeps the hints
        if (!*remedy) throw NoDisplay(problem);
        SDL_setenv(remedy, "1", /*overwrite=*/1);
    }
    ShowIcon(window);
    if (gl::Context::IsSoftware()) Quality::relief = Quality::leastRelief = Quality::PLAIN_RELIEF;
    Painter::Rehearse();
    SDL_SetWindowMinimumSize(window, 180, 240);
    SDL_StopTextInput();
    Smoothing::on = true;
    SoundOutput::Open();
    Haptics::device = [this](float low, float high, float seconds) {
        if (pad)
            SDL_GameControllerRumble(pad, static_cast<Uint16>(low * 65535), static_cast<Uint16>(high * 65535),
                                     static_cast<Uint32>(seconds * 1000));
    };
}

Window::~Window() {
    Haptics::device = {};
    SoundOutput::Close();
    gl::Context::Close();
    SDL_DestroyWindow(window);
    SDL_Quit();
}

void Window::Loop() {
    constexpr int SETTLED = 10;  // pictures
    auto last = Clock::now(), nextPicture = last;
    while (!World::quitting) {
        SDL_Event event;
        if (asleep && SDL_WaitEventTimeout(&event, 500)) Read(event);
        const auto now = Clock::now();
        const double passed = std::chrono::duration<double>(now - last).count();
        last = now;
        if (!asleep) {
            if (stillPictures < SETTLED) Time::pictureDelta = static_cast<float>(passed);
            pace.Pass(passed);
        }
        // A tap must not be held for the frames that a stall owes: what ended during it belongs to its start, what began to its end.
        for (bool waits = !asleep; SDL_PollEvent(&event); Read(event))
            if (waits && IsPress(event)) {
                Advance(/*butLast=*/true);
                waits = false;
            }
        if (closed) World::Quit();
        if (asleep || closed) continue;

        Advance(/*butLast=*/false);
        const auto began = Clock::now();
        ++stillPictures;
        if (Draw()) {
            stillPictures = 0;
            // A desktop lets the swap wait while nobody sees the window. So what was slow once is measured without it.
            if (pace.IsSlow()) glFinish();
            const double drawn = SecondsSince(began);
            SDL_GL_SwapWindow(window);
            pace.Drawn(pace.IsSlow() ? drawn : SecondsSince(began));
            ReturnFreedMemoryNowAndThen();
        }
        nextPicture = std::max(nextPicture + PictureTime(), now);  // counted from the last one, so that oversleeping doesn't add up
        if (stillPictures < SETTLED) std::this_thread::sleep_until(nextPicture);
        else SDL_WaitEventTimeout(nullptr, std::min(50 + 5 * stillPictures, 200));  // ever longer, until it changes or a finger comes
    }
}

void Window::Advance(bool butLast) {
    constexpr double LONGEST = 0.1;  // seconds after which a picture comes, also when frames are too slow ever to catch up
    const auto began = Clock::now();
    while (!World::quitting && SecondsSince(began) < LONGEST && pace.TakeFrame(butLast)) World::Frame();
    Smoothing::share = pace.Share();
    TellDesktop();
}

void Window::TellDesktop() {
    const Ref<TextField> field = Input::Focused();
    if (field) PointOut(field->object->GetComponent<Rect>()->ScreenBox(), pixelsPerPoint);
    const bool types = static_cast<bool>(field);
    if (types != typing) types ? SDL_StartTextInput() : SDL_StopTextInput();
    typing = types;
    constexpr double LEFT_ALONE = 60;  // seconds after which a gamepad no longer keeps the screen on; to the desktop it is no input
    const bool staysAwake = Screen::staysAwake || SecondsSince(padUsed) < LEFT_ALONE;
    if (staysAwake == (SDL_IsScreenSaverEnabled() == SDL_TRUE)) staysAwake ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
}

// Each picture stands for a whole number of the monitor's own, or what moves would judder at 75 or 144 Hz.
Clock::duration Window::PictureTime() const {
    constexpr int FULL = 60;  // pictures a second; who has chosen fewer wants to save power
    SDL_DisplayMode monitor{};
    SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(window), &monitor);
    const int rate = Screen::frameRate < FULL ? Screen::frameRate : std::max(monitor.refresh_rate, FULL);
    const int interval = std::max(rate / FULL, 1);
    if (SDL_GL_GetSwapInterval() != interval) SDL_GL_SetSwapInterval(interval);
    return Clock::duration(std::chrono::seconds(interval)) / rate;
}

// False: the window shows this picture already.
bool Window::Draw() {
    glm::ivec2 size(1), points(1);
    SDL_GL_GetDrawableSize(window, &size.x, &size.y);
    SDL_GetWindowSize(window, &points.x, &points.y);
    if (size.x < 1 || size.y < 1) return false;
    pixelsPerPoint = glm::vec2(size) / glm::vec2(glm::max(points, glm::ivec2(1)));
    Screen::FitWindow(size.x, size.y);
    Picture::sittingsLeft = Quality::IsPlain() ? 1 : 2;
    const bool isNew = Screen::HasChanged() || std::exchange(mustDraw, false);
    if (isNew) DrawIntoTheMiddle(size);
    Picture::sittingsLeft = -1;  // photos have all of theirs
    return isNew;
}

// In a window of another shape the game is drawn in a frame of its own, which stands in the middle.
void Window::DrawIntoTheMiddle(const glm::ivec2& size) {
    if (Screen::pixels == size) {
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
        return Screen::Draw();
    }
    static gl::Target frame;
    if (!frame || glm::ivec2(frame.width, frame.height) != Screen::pixels) frame = gl::Target(Screen::pixels.x, Screen::pixels.y);
    frame.Bind();
    Screen::Draw();
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glDisable(GL_SCISSOR_TEST);
    glClearColor(0.07f, 0.06f, 0.10f, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    const glm::ivec2 corner = Screen::Corner(), end = corner + Screen::pixels;
    glBindFramebuffer(GL_READ_FRAMEBUFFER, frame.Frame());
    glBlitFramebuffer(0, 0, frame.width, frame.height, corner.x, corner.y, end.x, end.y, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
}

void Window::Sleep(bool on) {
    if (asleep == on) return;
    asleep = on;
    if (on) SDL_EnableScreenSaver();
    pace.ForgetOwed();
    World::Pause(on);
    SoundOutput::Pause(on);
}
