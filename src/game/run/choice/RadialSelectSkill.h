#pragma once

#include <vector>

#include "engine/motion/Tween.h"
#include "engine/views/input/Pointer.h"
#include "game/Prelude.h"

namespace game {

class SelectAbilityCell;

// Takes one of three cards as the party is steered: drag or push the stick left, up or right, and let go.
class RadialSelectSkill : public Component, public PointerHandler {
public:
    std::vector<Ref<SelectAbilityCell>> abilityCells;  // left, up, right
    Ref<Group> cardInput;                              // takes no taps while the cards still spin
    Ref<Object> InstructionTextObject;
    Ref<Text> SelectingAbilityCountText;
    Ref<Object> arrow;
    Ref<Object> arrowPivot;
    Ref<Object> tutorialObject;
    float mouseTreshold = 70;       // units of a drag that points at a card
    glm::vec4 disableTextColor{1};  // of the names that aren't pointed at
    int selectingIndex = -1;        // the card that is pointed at

    void Init();           // before each choice
    void WaitForReveal();  // at each roll: a finger that was busy with the fight takes nothing
    void DeselectAll();

    void OnPointerDown(const Pointer& pointer) override;
    void OnPointerUp(const Pointer& pointer) override;
    void OnPointerDragBegin(const Pointer& pointer) override;
    void OnPointerDrag(const Pointer& pointer) override;
    void OnPointerDragEnd(const Pointer& pointer) override;
    bool TakesDrag(const Pointer&) const override { return true; }
    void OnUpdate() override;
    void Describe(Fields& f) override;

private:
    void ShowTutorial(bool isShown);
    void Begin(int by, const glm::vec2& position);
    void PointAt(const glm::vec2& drag);
    void Select(int index);
    void Release();
    void Drop();  // nothing is taken

    glm::vec2 prevMousePosition{0};  // of the press
    float angle = 0;                 // degrees from straight up, to the left
    static constexpr int NOBODY = -1, STICK = -2;
    int pointer = NOBODY;       // the finger that is followed, or the stick
    bool isTutorialed = false;  // in this scene
    double delayTimer = 0;      // real time before which presses are ignored
    double readingTimer = 0;    // the same for who steered meanwhile; a card that is tapped doesn't wait
    Tween arrowPivotTweener;
};

}  // namespace game
