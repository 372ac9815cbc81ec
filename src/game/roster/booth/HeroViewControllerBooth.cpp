// The camera booth: the hero alone, to be turned, posed and looked at from near.
#include "engine/motion/Animator.h"
#include "engine/views/Views.h"
#include "game/combat/units/Hero.h"
#include "game/data/party/PartyManager.h"
#include "game/events/raid/RaidBossViewController.h"
#include "game/roster/equipment/EquipmentViewController.h"
#include "game/roster/heroes/HeroViewController.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shell/screens/SubBox.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

const std::vector<Ref<Object>>& HeroViewController::BoothPoints() const {
    return RaidBossViewController::instance ? cameraTransSkin_RaidBoss : cameraTransSkin;
}

void HeroViewController::ReadyCamMode() {
    if (isCamMode) LeaveBooth();
    else if (!PurchaseButton->ActiveSelf()) OpenBooth();
}

void HeroViewController::OpenBooth() {
    isCamMode = true;
    zoomOutRatio = 0;
    EquipmentViewController::instance->isZoomFace = false;
    HeroViewMoveOut(true);
    ZoomToFace();
    FadeHighlight(false);
    EquipmentViewController::instance->initSpecialSkinCells();
    CamModeLandmarkArrowContainer->SetActive(!RaidBossViewController::instance);
    CamBoothHolder->SetActive(true);
    CamButtonCover->SetActive(true);
    boothBack.Push(this, [this] { LeaveBooth(); });
}

void HeroViewController::LeaveBooth() {
    CloseCameraBooth();
    ZoomToHero(true);
    HeroViewMoveOut(false);
}

void HeroViewController::CloseCameraBooth() {
    if (!CamBoothHolder->ActiveSelf()) return;
    isCamMode = false;
    EquipmentViewController::instance->ChangeHeroPose(-1);
    HideFaceSelectPanel();
    CancelTakeIconPhoto();
    CamRenderBlocker->Close();
    boothBack.Pop();
    for (const Ref<Object>& part : {CamBoothHolder, CamButtonCover, CamModeLandmarkArrowContainer, TakeIconTutorialObject})
        part->SetActive(false);
}

void HeroViewController::ReadyCamModeFromPopUp() { StartRoutine(GoToBooth()); }

Routine HeroViewController::GoToBooth() {
    constexpr double STEP = 0.7;  // seconds
    const auto hold = ReferenceAssets::instance->HoldUI(this);
    TitleViewMenuManager::instance->DisplayMenuView(TitleViewMenuManager::HERO_TAB);
    co_await Seconds(STEP);
    EquipmentViewController::instance->SwitchSubPage(EquipmentViewController::SKIN_PAGE);
    co_await Seconds(STEP);
    if (!isCamMode) ReadyCamMode();
    TakeIconTutorialObject->SetActive(isCamMode);
}

// --- Zoom ---

// Units by which two fingers have spread in this frame; 0 unless they move against each other.
static float PinchChange(const Input::Touch& a, const Input::Touch& b) {
    constexpr float LEAST_ANGLE = 150;  // degrees
    const float lengths = glm::length(a.movement) * glm::length(b.movement);
    if (lengths < 1e-15f) return 0;
    if (glm::degrees(std::acos(std::clamp(glm::dot(a.movement, b.movement) / lengths, -1.f, 1.f))) <= LEAST_ANGLE) return 0;
    return glm::distance(a.position, b.position) - glm::distance(a.position - a.movement, b.position - b.movement);
}

static float WantedZoom(float now) {
    constexpr float WHOLE_WAY = 700, KEY_STEP = 0.1f;  // units that fingers spread; of the way
    if (const auto& touches = Input::Touches(); touches.size() >= 2) return now + PinchChange(touches[0], touches[1]) / WHOLE_WAY;
    if (Input::KeyDown("1") && now >= KEY_STEP / 2) return now - KEY_STEP;
    return Input::KeyDown("2") && now <= 1 - KEY_STEP / 2 ? now + KEY_STEP : now;
}

void HeroViewController::FollowZoom() {
    const float zoom = std::clamp(WantedZoom(zoomOutRatio), 0.f, 1.f);
    if (std::exchange(zoomOutRatio, zoom) == zoom) return;
    cameraMovingSequence.Finish();  // it would take the camera back
    worldCameraTrans->SetPosition(glm::mix(BoothPoints().at(0)->Position(), BoothPoints().at(1)->Position(), zoom));
}

// --- Motions and faces ---

void HeroViewController::SwapAnim() {
    enum Step { ATTACK, STAND, FALL, LIE, STEP_COUNT };
    const Ref<Hero> model = PartyManager::instance->SpawnedHero;
    if (!isCamMode || !model) return;
    if (currAnim != LIE) {
        model->charAnim->SetBool("Attack", currAnim == ATTACK);
        model->charAnim->Play(currAnim == FALL ? "Death" : "Idle");
    }
    currAnim = (currAnim + 1) % STEP_COUNT;
}

void HeroViewController::EndMotion() {
    currAnim = 0;
    if (const Ref<Hero> model = PartyManager::instance->SpawnedHero) model->charAnim->SetBool("Attack", false);
}

void HeroViewController::FaceToggleChanged(bool isOn) {
    if (isOn) FaceSelectButtonOnClick();
    else HideFaceSelectPanel();
}

void HeroViewController::FaceSelectButtonOnClick() {
    TakeIconTutorialObject->SetActive(false);
    FaceSelectPanel->Show();
}

void HeroViewController::HideFaceSelectPanel() {
    FaceToggle->SetOnQuietly(false);
    FaceSelectPanel->Close();
}

}  // namespace game
