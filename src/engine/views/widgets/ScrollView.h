#pragma once

#include "engine/core/Event.h"
#include "engine/views/input/Pointer.h"
#include "engine/views/widgets/Widget.h"

namespace engine {

// Moves its content under the finger, with momentum, elastic past the ends, and cuts off what is outside. The content
// is the child named "content", else the first one; it is laid out as high (or wide) as it needs.
class ScrollView : public Widget, public PointerHandler {
public:
    Ref<Rect> content;
    bool horizontal = false, vertical = true;
    bool elastic = true;     // false: stops at the ends
    bool scrollable = true;  // false: stays where it is
    float cornerRadius = 0;  // of what is cut off
    Event<> moved;           // at each frame in which the content moved
    Event<> dragBegin;
    Event<> dragEnd;

    // 0 to 1: x from the left end to the right, y from the lower end (0) to the top (1); beyond while pulled past an
    // end. 0 and 1 when everything fits.
    glm::vec2 NormalizedPosition() const { return Normalized(Scroll()); }
    glm::vec2 NormalizedPull() const { return Normalized(pulled); }  // where the finger would have it, past an end, too
    void SetNormalizedPosition(const glm::vec2& position);
    void Stop();            // the movement
    glm::vec2 velocity{0};  // units a second
    // Moves at once, or glides there, so that the rectangle is seen.
    void Show(const Ref<Rect>& inside, bool glide = true);
    bool IsDragged() const { return dragged; }
    bool Rushes() const;  // since it was let go, too fast to aim at what is in it

    void OnPointerDragBegin(const Pointer& pointer) override;
    void OnPointerDrag(const Pointer& pointer) override;
    void OnPointerDragEnd(const Pointer& pointer) override;
    bool TakesDrag(const Pointer& pointer) const override;
    void Wheel(const glm::vec2& steps);

    glm::vec2 ChildShift() const override;  // between two frames
    void OnCreate() override;
    void OnDisable() override;
    void OnLateUpdate() override;
    void Describe(Fields& f) override;

protected:
    glm::vec2 Range() const;   // how far it can scroll
    glm::vec2 Scroll() const;  // units from the left and upper end
    void SetScroll(const glm::vec2& scroll);
    void GlideTo(const glm::vec2& scroll, bool glide);

private:
    glm::vec2 Normalized(const glm::vec2& scroll) const;

    glm::vec2 lastScroll{0};
    glm::vec2 step{0};    // of the last frame
    glm::vec2 pulled{0};  // where the finger would have it
    glm::vec2 glideTo{0};
    bool gliding = false;
    bool dragged = false;
};

}  // namespace engine
