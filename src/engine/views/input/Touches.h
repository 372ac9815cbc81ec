#pragma once

#include <vector>

#include "engine/core/Object.h"
#include "engine/views/input/Pointer.h"

namespace engine {

class Rect;

// Brings fingers to the widgets under them. Used by the views alone.
class Touches {
public:
    static void Down(int finger, const glm::vec2& position);
    static void Move(int finger, const glm::vec2& position);
    static void Up(int finger, const glm::vec2& position, bool isCancelled);  // cancelled, it clicks nothing
    static void Frame();                                                      // long presses
    static void Forget();                                                     // all fingers, without telling anyone

    static Ref<Object> Hit(const glm::vec2& position);  // the topmost solid widget's object; none
    // From this object upwards, the nearest with components that take pointer events.
    static Ref<Object> HandlerAt(const Ref<Object>& object);
    // Do the groups and masks above let a finger through there?
    static bool IsReachable(const Object& object, const glm::vec2& position);

private:
    struct Finger {
        Pointer pointer;
        Ref<Object> owner;  // of the press
        Ref<Object> dragOwner;
        bool inside = false;  // the owner, and told so
        bool held = false;    // a long press was told
    };
    static Object* HitIn(Rect& rect, const glm::vec2& position);
    static bool IsInside(const Finger& finger);
    static void SetInside(Finger& finger, bool inside);
    static void BeginDrag(Finger& finger);

    static inline std::vector<Finger> fingers;
};

}  // namespace engine
