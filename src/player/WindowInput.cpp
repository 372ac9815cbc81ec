// What the player does in the window.
#include <algorithm>

#include <SDL2/SDL.h>

#include "Window.h"
#include "engine/Engine.h"
#include "engine/drawing/Screen.h"
#include "engine/views/input/Input.h"

using namespace engine;

namespace {
constexpr int MOUSE = 0;

// Letters by their place, as on an English keyboard: on others W, A, S and D don't lie together, or aren't there.
const char* NameOf(const SDL_Keysym& key) {
    const bool isLetter = key.scancode >= SDL_SCANCODE_A && key.scancode <= SDL_SCANCODE_Z;
    return isLetter ? SDL_GetScancodeName(key.scancode) : SDL_GetKeyName(key.sym);
}

// Into a text field. Ctrl goes with the letter on the key; only keyboards without Latin ones have it by place.
void TellTypingKey(const SDL_Keysym& key) {
    const std::string name = key.sym < 128 ? SDL_GetKeyName(key.sym) : SDL_GetScancodeName(key.scancode);
    SDL_Event next;
    const bool types = SDL_PeepEvents(&next, 1, SDL_PEEKEVENT, SDL_FIRSTEVENT, SDL_LASTEVENT) > 0 && next.type == SDL_TEXTINPUT;
    // With Ctrl a Latin key types nothing. When its letter comes, Ctrl was let go, and an input method has kept that to itself.
    const bool hasLetGo = types && SDL_tolower(next.text.text[0]) == key.sym;
    const bool ctrl = !hasLetGo && key.mod & KMOD_CTRL, shift = key.mod & KMOD_SHIFT;
    if ((ctrl && name == "V") || (shift && name == "Insert")) {
        char* const copied = SDL_GetClipboardText();
        Input::TellText(copied);
        SDL_free(copied);
    } else {
        Input::TellKey(ctrl && name == "A" ? "Ctrl+A" : NameOf(key), true);
    }
    if (ctrl && types && key.sym >= 128) SDL_PollEvent(&next);  // X11 types a Cyrillic letter all the same
}

// A gamepad's buttons as keys.
const char* KeyOf(int button) {
    switch (button) {
        case SDL_CONTROLLER_BUTTON_A: return "Space";
        case SDL_CONTROLLER_BUTTON_B: return "Escape";
        case SDL_CONTROLLER_BUTTON_DPAD_UP: return "Up";
        case SDL_CONTROLLER_BUTTON_DPAD_DOWN: return "Down";
        case SDL_CONTROLLER_BUTTON_DPAD_LEFT: return "Left";
        case SDL_CONTROLLER_BUTTON_DPAD_RIGHT: return "Right";
        default: return nullptr;
    }
}

glm::vec2 StickOf(SDL_GameController* pad) {
    const auto axis = [pad](SDL_GameControllerAxis which) { return static_cast<float>(SDL_GameControllerGetAxis(pad, which)) / 32767.f; };
    return {axis(SDL_CONTROLLER_AXIS_LEFTX), -axis(SDL_CONTROLLER_AXIS_LEFTY)};
}
}  // namespace

bool Window::IsPress(const SDL_Event& event) {
    return event.type == SDL_MOUSEBUTTONDOWN || event.type == SDL_FINGERDOWN || event.type == SDL_KEYDOWN ||
           event.type == SDL_CONTROLLERBUTTONDOWN;
}

glm::vec2 Window::PlaceOf(float x, float y) const { return Screen::FromWindow(glm::vec2(x, y) * pixelsPerPoint); }

int Window::FingerOf(long long touch, bool ends) {
    const auto known = fingers.find(touch);
    if (known != fingers.end()) {
        const int finger = known->second;
        if (ends) fingers.erase(known);
        return finger;
    }
    int finger = 0;
    while (std::any_of(fingers.begin(), fingers.end(), [&](const auto& entry) { return entry.second == finger; })) ++finger;
    if (!ends) fingers[touch] = finger;
    return finger;
}

void Window::Read(const SDL_Event& event) {
    stillPictures = 0;
    switch (event.type) {
        case SDL_QUIT:
            if (!asleep) World::Pause(true);  // so that the save is written
            closed = true;
            break;
        case SDL_APP_WILLENTERBACKGROUND: Sleep(true); break;
        case SDL_APP_DIDENTERFOREGROUND: Sleep(false); break;
        case SDL_WINDOWEVENT: ReadWindowEvent(event); break;
        case SDL_KEYDOWN:
            if (typing) TellTypingKey(event.key.keysym);
            else if (!event.key.repeat) Input::TellKey(NameOf(event.key.keysym), true);
            break;
        case SDL_KEYUP: Input::TellKey(NameOf(event.key.keysym), false); break;
        case SDL_TEXTINPUT: Input::TellText(event.text.text); break;
        default: ReadPointer(event); ReadPad(event);
    }
}

void Window::ReadWindowEvent(const SDL_Event& event) {
    mustDraw = true;  // whatever it is, the picture may be gone
    switch (event.window.event) {
        case SDL_WINDOWEVENT_MINIMIZED:
        case SDL_WINDOWEVENT_HIDDEN: Sleep(true); break;
        case SDL_WINDOWEVENT_RESTORED:
        case SDL_WINDOWEVENT_SHOWN:
        case SDL_WINDOWEVENT_MAXIMIZED: Sleep(false); break;
        case SDL_WINDOWEVENT_FOCUS_GAINED: World::Focus(true); break;
        case SDL_WINDOWEVENT_FOCUS_LOST:
            Input::ReleaseAll();
            fingers.clear();
            World::Focus(false);
            break;
        default: break;
    }
}

void Window::ReadPointer(const SDL_Event& event) {
    const auto touched = [&] {
        int width = 1, height = 1;
        SDL_GetWindowSize(window, &width, &height);
        return PlaceOf(event.tfinger.x * static_cast<float>(width), event.tfinger.y * static_cast<float>(height));
    };
    const auto at = [&](int x, int y) { return PlaceOf(static_cast<float>(x), static_cast<float>(y)); };
    switch (event.type) {
        case SDL_MOUSEBUTTONDOWN:
            if (event.button.button == SDL_BUTTON_LEFT) Input::TellPointerDown(MOUSE, at(event.button.x, event.button.y));
            SDL_CaptureMouse(SDL_TRUE);  // a drag may leave the window
            break;
        case SDL_MOUSEBUTTONUP:
            if (event.button.button == SDL_BUTTON_LEFT) Input::TellPointerUp(MOUSE, at(event.button.x, event.button.y));
            SDL_CaptureMouse(SDL_FALSE);
            break;
        case SDL_MOUSEMOTION: Input::TellPointerMove(MOUSE, at(event.motion.x, event.motion.y)); break;
        case SDL_MOUSEWHEEL:
            Input::TellWheel(at(event.wheel.mouseX, event.wheel.mouseY), {event.wheel.preciseX, event.wheel.preciseY});
            break;
        case SDL_FINGERDOWN: Input::TellPointerDown(FingerOf(event.tfinger.fingerId, false), touched()); break;
        case SDL_FINGERMOTION: Input::TellPointerMove(FingerOf(event.tfinger.fingerId, false), touched()); break;
        case SDL_FINGERUP: Input::TellPointerUp(FingerOf(event.tfinger.fingerId, true), touched()); break;
        default: break;
    }
}

void Window::ReadPad(const SDL_Event& event) {
    constexpr float REST = 0.2f;        // of the stick's way that counts as its middle
    constexpr float TAKES_OVER = 0.5f;  // from where another gamepad's stick doesn't just tremble, but is pushed
    switch (event.type) {
        case SDL_CONTROLLERDEVICEADDED: {
            SDL_GameController* const added = SDL_GameControllerOpen(event.cdevice.which);
            if (!pad) pad = added;
            break;
        }
        case SDL_CONTROLLERDEVICEREMOVED: {
            SDL_GameController* const gone = SDL_GameControllerFromInstanceID(event.cdevice.which);
            if (gone == pad) {
                pad = nullptr;
                Input::TellStick({0, 0});
            }
            SDL_GameControllerClose(gone);
            break;
        }
        case SDL_CONTROLLERAXISMOTION: {
            SDL_GameController* const moved = SDL_GameControllerFromInstanceID(event.caxis.which);
            if (glm::length(StickOf(moved)) >= TAKES_OVER) pad = moved;
            const glm::vec2 stick = StickOf(pad);  // also when another's is let go, whose last push would stay
            const float far = glm::length(stick);
            if (far >= REST) padUsed = std::chrono::steady_clock::now();
            Input::TellStick(far < REST ? glm::vec2(0) : stick / far * std::min((far - REST) / (1 - REST), 1.f));
            break;
        }
        case SDL_CONTROLLERBUTTONDOWN:
        case SDL_CONTROLLERBUTTONUP: {
            SDL_GameController* const used = SDL_GameControllerFromInstanceID(event.cbutton.which);
            // A gamepad and its virtual copy tell of one press.
            if (used != pad && SDL_GameControllerGetButton(pad, static_cast<SDL_GameControllerButton>(event.cbutton.button))) break;
            pad = used;
            padUsed = std::chrono::steady_clock::now();
            if (const char* key = KeyOf(event.cbutton.button)) Input::TellKey(key, event.type == SDL_CONTROLLERBUTTONDOWN);
            break;
        }
        default: break;
    }
}
