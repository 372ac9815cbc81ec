#pragma once

#include <string>

#include "game/Prelude.h"

namespace game {

class DamageText;

// The parent of all numbers and words over units.
class DamageTextManager : public Component {
public:
    static inline Ref<DamageTextManager> instance;

    // A text from the pool over a place in the world, for the caller to fill.
    Ref<DamageText> Show(const glm::vec3& position);

    void OnCreate() override;
};

// A number or word that floats up from a unit, fades, and goes back to the pool.
class DamageText : public Component {
public:
    static constexpr int MAX_DISPLAY_COUNT = 80;

    Ref<Text> TextUI;
    Ref<ClipPlayer> anim;     // of words; it ends with HideSelf
    glm::vec3 place{0};       // in the world
    glm::vec3 stepVector{0};  // metres a step

    // `canBeOne`: a damage of 1 is shown as 1. All others are shown twice as large.
    void Init(float damage, const glm::vec4& color, bool isCrit, bool canBeOne, bool reduceDamage);
    void Init(const std::string& msg);
    void HideSelf();

    void OnLateUpdate() override;  // stays over its place on the screen
    void Describe(Fields& f) override;

private:
    Routine FloatingText();
    Routine FloatingTextSlow();
    void Step(float fall);
};

}  // namespace game
