#pragma once

#include <glm/vec4.hpp>

#include "engine/core/Component.h"
#include "engine/views/layout/Rect.h"

namespace engine {

class Brush;

// Something that a view shows. It sits on an object with a Rect, and adds one where it is missing.
class Widget : public Component {
public:
    Ref<Rect> rect;
    glm::vec4 color{1};  // multiplies what is drawn; read back exactly
    bool solid = true;   // a finger doesn't reach what lies behind

    // The size that it would like, for a given width (Rect::AUTO: any).
    virtual glm::vec2 NaturalSize(float) { return {0, 0}; }
    virtual void Paint(Brush&) {}

    virtual glm::vec2 ChildShift() const { return {0, 0}; }  // drawn only: children go down with a pressed button
    virtual bool IsGreyed() const { return false; }          // as all below it

    // What `read` and `expect` of a script tell: a text or a value.
    virtual std::string ReadOut() { return {}; }

    void OnCreate() override;
    void Describe(Fields& f) override;
};

}  // namespace engine
