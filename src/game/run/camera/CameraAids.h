#pragma once

#include <memory>

#include "game/Prelude.h"

namespace game {

// Shakes the run's camera whenever its object is switched on.
class CameraShaker : public Component {
public:
    float value = 0;  // metres; a strong one is a long shake

    void OnEnable() override;
    void Describe(Fields& f) override;
};

// A finger drags the world under its object.
class CameraMoveControl : public Component {
public:
    float speed = 0.05f;  // metres for each unit of the screen

    void OnUpdate() override;
    void Describe(Fields& f) override;

private:
    bool isMouseDown = false;
    glm::vec2 oriMousePos{0};  // in the frame before
    glm::vec2 inputDiff{0};
};

// Turns its object about the vertical.
class CameraRotator : public Component {
public:
    float speed = 0;  // degrees a second

    void OnUpdate() override;
    void Describe(Fields& f) override;
};

// Stands to its portal as the player's camera stands to the other one.
class PortalCamera : public Component {
public:
    Ref<Object> playerCamera, portal, otherPortal;

    void OnUpdate() override;
    void Describe(Fields& f) override;
};

// Shows on a material what a camera sees.
class PortalTextureSetup : public Component {
public:
    Ref<Camera> cameraB;
    std::shared_ptr<Material> cameraMatB;

    void OnStart() override;
    void Describe(Fields& f) override;
};

}  // namespace game
