#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include <glm/mat4x4.hpp>
#include <glm/vec4.hpp>

#include "engine/core/Component.h"
#include "engine/drawing/Smoothing.h"

namespace engine {

class Picture;
struct Eye;

// Looks along its object's z axis.
class Camera : public Component {
public:
    enum class Clear { Sky, Colour, Depth, Nothing };  // Depth keeps the picture below it

    int cullingMask = -1;  // bit 1 << layer for each layer that it sees
    float depth = 0;       // lower ones are drawn earlier
    Clear clear = Clear::Sky;
    glm::vec4 background{0, 0, 0, 0};  // of Clear::Colour
    float fieldOfView = 40;            // degrees from lower to upper edge
    bool keepsWidth = false;           // on a screen taller than 9 by 16 it sees more above and below, instead of less to the sides
    bool orthographic = false;
    float orthographicSize = 5;  // metres from the centre to the upper edge
    float nearest = 0.3f;        // metres
    float farthest = 120;
    std::shared_ptr<Picture> target;  // none: the screen

    // The active one with the highest depth that shows on the screen.
    static Ref<Camera> Main();
    static std::vector<Ref<Camera>> InOrder();  // all active ones, as they are drawn

    // x and y in units of the screen (or pixels of the target), z in metres before the camera, negative behind it.
    // Behind the camera x and y are mirrored through the centre.
    glm::vec3 WorldToScreen(const glm::vec3& world) const;

    glm::mat4 View() const;  // of the world as seen from here: x right, y up, z forward
    glm::mat4 Projection() const;
    glm::vec2 Size() const;  // of what it draws into: units of the screen, or pixels of the target

    Eye From();  // as this picture is taken
    // Into its target now, whatever its activity; with every picture while it is active.
    void Draw();

    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;
    void Describe(Fields& f) override;

private:
    float HalfHeight() const;  // metres that it sees above its middle, a metre before it

    Smoothing smoothing;
};

}  // namespace engine
