#pragma once

#include <cstdint>
#include <vector>

namespace engine {

class Appear;
class Canvas;
class Container;
class Group;
class Mask;
class PointerHandler;
class ScrollView;
class Widget;

// What layout, drawing and fingers look for on an object, found once. For the length of a call.
struct ViewParts {
    std::vector<Widget*> widgets;
    std::vector<PointerHandler*> handlers;
    Canvas* canvas = nullptr;
    Container* container = nullptr;
    Appear* appear = nullptr;
    Group* group = nullptr;
    Mask* mask = nullptr;
    ScrollView* scroll = nullptr;

    std::size_t count = 0;   // of the components when they were looked through
    std::uint64_t last = 0;  // the number of the last one
};

}  // namespace engine
