#pragma once

#include "engine/views/layout/Rect.h"

namespace engine {

// A page of widgets. It fills the screen or what it is in, unless it lies in another one with a size of its own.
// Disabled, it is neither drawn nor touched, while the updates and routines in it go on.
class Canvas : public Component {
public:
    static constexpr int AS_PARENT = -1000000;
    int order = AS_PARENT;  // higher ones lie on top, equal ones in the order of the tree; AS_PARENT: within the one above it, else 0

    void OnCreate() override;
    void OnDestroy() override;
    void Describe(Fields& f) override;
};

// Keeps its rectangle within what no notch or rounded corner of the device covers.
class SafeArea : public Component {
public:
    void OnCreate() override;
};

}  // namespace engine
