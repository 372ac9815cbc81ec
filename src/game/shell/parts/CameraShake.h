#pragma once

#include "game/Prelude.h"

namespace game {

// Shakes the object it sits on, the scene's camera, as soon as the two values are set.
class CameraShake : public Component {
public:
    static inline float shakeDuration = 0;   // seconds that are left
    static inline float shakeAmount = 0.7f;  // metres, the farthest it goes astray

    float decreaseFactor = 1;  // how many of those seconds pass in one of the game
    float reach = 1;           // share of those metres that this camera goes

    void OnLateUpdate() override;
    void Describe(Fields& f) override;

private:
    static glm::vec3 Astray();

    glm::vec3 originalPos{0};
    bool isShaking = false;
};

}  // namespace game
