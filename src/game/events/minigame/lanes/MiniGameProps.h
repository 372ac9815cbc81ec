#pragma once

#include "engine/motion/Tween.h"
#include "game/Prelude.h"

namespace game {

// Takes back into the pool whoever has run into its trigger volume.
class MiniGameEscapeExit : public Component {
public:
    void OnTriggerEnter(Collider& other) override;
};

// The floor that rushes by in a fever.
class MiniGameFeverGround : public Component {
public:
    float ScrollSpeed = 1;  // pictures a second

    void Fade(float duration, bool fadeIn);  // shows it first; hides it when it has faded out

    void OnCreate() override;
    void OnUpdate() override;
    void Describe(Fields& f) override;

private:
    std::shared_ptr<Material> material;
    Tween fading;
};

// Lets a model's clips play the effects that stand beside it.
class MiniGameAnimationEvents : public Component {
public:
    void PlayEffect(std::string sibling);

    void Describe(Fields& f) override;
};

}  // namespace game
