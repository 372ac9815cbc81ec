#pragma once

#include <glm/vec2.hpp>

namespace engine {

// A finger, or the mouse with its button down, in units of the screen.
struct Pointer {
    int finger = 0;  // 0 is the first one, or the mouse
    glm::vec2 position{0};
    glm::vec2 movement{0};  // since the event before
    glm::vec2 pressedAt{0};
    double pressedSince = 0;  // Time::real
    bool dragging = false;    // moved further than a tap does
    bool cancelled = false;   // it didn't go up: the window lost the focus
};

// Any component that implements this is told of the fingers on its object's rectangle.
//
// The topmost solid widget under a finger covers all behind it; the events go to the components of the nearest object,
// from the widget's own upwards, that has some of this kind. A finger that went down there stays theirs until it goes up.
class PointerHandler {
public:
    virtual ~PointerHandler() = default;

    virtual void OnPointerDown(const Pointer&) {}
    virtual void OnPointerUp(const Pointer&) {}     // also when it goes up elsewhere
    virtual void OnPointerEnter(const Pointer&) {}  // at the press, and when it comes back
    virtual void OnPointerLeave(const Pointer&) {}  // slid off, went up, or a scroll view took it over
    virtual void OnPointerClick(const Pointer&) {}  // down and up here, without a drag
    virtual void OnPointerHold(const Pointer&) {}   // once, half a second after the press, still and here
    virtual void OnPointerDragBegin(const Pointer&) {}
    virtual void OnPointerDrag(const Pointer&) {}
    virtual void OnPointerDragEnd(const Pointer&) {}

    // Keeps drags to itself; else they go to the nearest above that does, as a scroll view, and the press ends.
    virtual bool TakesDrag(const Pointer&) const { return false; }
};

}  // namespace engine
