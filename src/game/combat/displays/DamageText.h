#pragma once

#include <string>
#include <vector>

#include "game/Prelude.h"

namespace game {

class DamageText;

// The parent of all numbers and words over units. They part as they rise, so that each can be read, and leave the faces of a boss and of
// the leader free.
class DamageTextManager : public Component {
public:
    static inline Ref<DamageTextManager> instance;

    // A text from the pool over a place in the world, for the caller to fill.
    Ref<DamageText> Show(const glm::vec3& position);

    // Whether something there would cover the boss's face, or the leader. In units, from the middle of the screen.
    bool CoversFace(const glm::vec2& centre, const glm::vec2& half, bool leaderToo) const;

    void OnCreate() override;
    void OnLateUpdate() override;

private:
    struct Area {
        glm::vec2 centre, half;  // units, from the middle of the screen
    };
    glm::vec2 OnScreen(const glm::vec3& place) const;
    void FindFaces();
    Area FindRoom(Area area, DamageText& text) const;

    std::vector<Area> faces;  // the leader's comes first
    std::vector<Area> taken;  // by older texts
    Ref<Object> bossEye;
    bool goesRight = false;  // the last one
};

// A number or word that floats up from a unit, fades, and goes back to the pool.
class DamageText : public Component {
public:
    static constexpr int MAX_DISPLAY_COUNT = 80;

    Ref<Text> TextUI;
    Ref<ClipPlayer> anim;     // of words; it ends with HideSelf
    glm::vec3 place{0};       // in the world
    glm::vec3 from{0};        // where it began
    glm::vec3 stepVector{0};  // metres a step
    glm::vec2 parting{0};     // units from its place to where it is shown
    float way = 1;            // to the right; -1: to the left
    int column = 0;           // from what it leaves free

    // `canBeOne`: a damage of 1 is shown as 1. All others are shown twice as large.
    void Init(float damage, const glm::vec4& color, bool isCrit, bool canBeOne, bool reduceDamage);
    void Init(const std::string& msg);
    void HideSelf();

    void Describe(Fields& f) override;

private:
    Routine FloatingText();
    Routine FloatingTextSlow();
    void Step(float fall);
};

}  // namespace game
