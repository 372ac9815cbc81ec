#include "game/run/choice/RadialSelectSkill.h"

#include "engine/views/Views.h"
#include "engine/views/input/Input.h"
#include "game/control/input/InputController.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/run/choice/SelectAbilityCell.h"
#include "game/run/levels/LevelManager.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shop/adverts/AdsCell.h"

namespace game {

REGISTER(RadialSelectSkill);

// -1: downwards, where no card lies.
static int CardTowards(float angle) {
    constexpr float MIDDLE = 30, OUTER = 105;  // degrees to each side
    if (std::abs(angle) > OUTER) return -1;
    return angle < -MIDDLE ? 2 : angle > MIDDLE ? 0 : 1;
}

void RadialSelectSkill::Init() {
    constexpr const char* TAUGHT = "AbilityTutorial";
    Log::Info("Reset Ability Select Interface");
    InputController::instance->blockUsingSkill = true;
    const bool teaches = !NewPlayerPrefs::HasKey(TAUGHT);
    if (teaches) NewPlayerPrefs::SetInt(TAUGHT, 1);
    if (teaches || isTutorialed) ShowTutorial(teaches);
    isTutorialed = isTutorialed || teaches;
}

// The first choice of all can only be made by pointing, so that the player learns it.
void RadialSelectSkill::ShowTutorial(bool isShown) {
    tutorialObject->SetActive(isShown);
    const Ref<Group> reroll = LevelManager::instance->rerollAdsCell->GetComponent<Group>();
    reroll->alpha = isShown ? 0 : 1;
    reroll->input = !isShown;
    for (const Ref<SelectAbilityCell>& cell : abilityCells) {
        const Ref<Button> button = cell->GetComponentInChildren<Button>();
        button->interactable = button->solid = !isShown;
    }
}

void RadialSelectSkill::WaitForReveal() {
    pointer = NOBODY;
    DeselectAll();
    delayTimer = Time::real + SelectAbilityCell::REVEAL_SECONDS;
    cardInput->input = false;
}

void RadialSelectSkill::DeselectAll() {
    arrowPivot->SetLocalScale(0);
    selectingIndex = -1;
    for (const Ref<SelectAbilityCell>& cell : abilityCells) cell->RadialDeselecting(disableTextColor);
    LevelManager::instance->HideAbilityDescriptionBlock();
    InstructionTextObject->SetActive(true);
}

// --- The finger. A drag that begins on a card comes here only when it is one. ---

// An advert plays, something loads, or the game asks to connect again.
static bool IsCovered() { return ReferenceAssets::instance->UIBlockCount() > 0 || GameManager::instance->IsAskingToConnect(); }

void RadialSelectSkill::OnPointerDown(const Pointer& finger) { Begin(finger.finger, finger.position); }

void RadialSelectSkill::OnPointerDragBegin(const Pointer& finger) {
    if (finger.pressedSince >= delayTimer) Begin(finger.finger, finger.pressedAt);
}

void RadialSelectSkill::OnPointerDrag(const Pointer& finger) {
    if (pointer == finger.finger) PointAt(finger.position - prevMousePosition);
}

void RadialSelectSkill::OnPointerUp(const Pointer& finger) {
    if (pointer != finger.finger) return;
    if (finger.cancelled || IsCovered()) return Drop();
    PointAt(finger.position - prevMousePosition);  // a flick may be over within one frame
    Release();
}

void RadialSelectSkill::OnPointerDragEnd(const Pointer& finger) { OnPointerUp(finger); }

void RadialSelectSkill::OnUpdate() {
    cardInput->input = Time::real >= delayTimer;
    // Who still steers the party while the cards spin would take one unread.
    constexpr double READING = 1;  // seconds
    if (!cardInput->input && (Input::PointerHeld() || Input::Stick() != glm::vec2(0))) readingTimer = Time::real + READING;
    if (IsCovered()) return Drop();
    if (pointer == NOBODY && Input::StickDown()) Begin(STICK, glm::vec2(0));
    if (pointer != STICK) return;
    // The card stays chosen while the stick springs back.
    constexpr float PUSHED = 0.5f;
    const glm::vec2 stick = Input::Stick();
    if (Input::StickUp()) Release();
    else if (stick == glm::vec2(0)) Drop();  // the window lost the focus
    else if (glm::length(stick) > PUSHED) PointAt(stick * (mouseTreshold / PUSHED));
}

void RadialSelectSkill::Begin(int by, const glm::vec2& position) {
    if (pointer != NOBODY || Time::real < std::max(delayTimer, readingTimer) || IsCovered()) return;
    pointer = by;
    prevMousePosition = position;
    selectingIndex = -1;
    arrowPivotTweener.Kill();
    arrow->SetActive(true);
    arrowPivot->SetLocalScale(0);
    arrowPivot->SetLocalEulerAngles(glm::vec3(0));
}

void RadialSelectSkill::PointAt(const glm::vec2& drag) {
    const float reach = glm::length(drag) / mouseTreshold;
    angle = glm::degrees(std::atan2(-drag.x, drag.y));
    Select(reach > 1 ? CardTowards(angle) : -1);
    arrowPivot->SetLocalEulerAngles({0, 0, angle});
    arrowPivot->SetLocalScale(std::min(reach, 1.f));
}

void RadialSelectSkill::Select(int index) {
    if (index == selectingIndex) return;
    DeselectAll();
    if (index < 0) return;
    selectingIndex = index;
    const Ref<SelectAbilityCell> cell = abilityCells.at(static_cast<std::size_t>(index));
    cell->RadialSelecting();
    cell->HighLightAnim();
    InstructionTextObject->SetActive(false);
}

void RadialSelectSkill::Drop() {
    if (std::exchange(pointer, NOBODY) != NOBODY || selectingIndex >= 0) DeselectAll();
}

void RadialSelectSkill::Release() {
    pointer = NOBODY;
    if (selectingIndex >= 0) abilityCells.at(static_cast<std::size_t>(selectingIndex))->SelectHandle();
    else arrowPivotTweener = Tween::Scale(arrowPivot, 0, 0.3f).RealTime();
}

void RadialSelectSkill::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(abilityCells, cardInput, InstructionTextObject, SelectingAbilityCountText, arrow, arrowPivot, tutorialObject);
    FIELDS(mouseTreshold, disableTextColor);
}

}  // namespace game
