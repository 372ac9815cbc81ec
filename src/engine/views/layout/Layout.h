#pragma once

#include <set>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/views/layout/Rect.h"

namespace engine {

class Canvas;
class Container;

// Lays out the canvases once a frame, of the trees in which anything has changed. Used by the views alone.
class Layout {
public:
    static void Frame();
    static void Changed(const Object& object) { changedTrees.insert(object.Root().Get()); }
    static void ScreenChanged();  // places everything anew

    // The rectangle and all below it. `all`: also children that moved out of the place their container gave them.
    static void Run(Rect& rect, bool all);
    // The size that a rectangle wants, with its automatic sides as large as what it shows. `width`: what it would get.
    static glm::vec2 Wanted(Rect& rect, float width);
    // Those that a container arranges: active, not free.
    static std::vector<Ref<Rect>> Arranged(Rect& rect);

    // The shown canvases that have an order of their own, from the lowest to the topmost.
    static std::vector<Canvas*> Sorted();
    static bool IsShown(const Canvas& canvas);  // active, and no canvas above it is disabled
    static bool HasOwnOrder(const Canvas& canvas);

    static inline std::vector<Canvas*> canvases;  // all that are alive

private:
    static void Drive(Rect& parent, Container& container, bool all);
    static void LookAtTexts();

    struct Pass;  // while it lives, nothing is measured twice
    static glm::vec2 Measure(Rect& rect, float width);

    static inline std::set<const Object*> changedTrees;  // their roots; some may be gone
    static inline std::int64_t pass = 0;
    static inline int depth = 0;
};

}  // namespace engine
