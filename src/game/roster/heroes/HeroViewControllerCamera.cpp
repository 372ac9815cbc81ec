// How the tab comes and goes: the camera, the light and the panels.
#include "game/roster/heroes/HeroViewController.h"

#include "engine/drawing/Screen.h"
#include "engine/drawing/renderers/WorldPicture.h"
#include "engine/motion/Animator.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/views/Views.h"
#include "game/combat/units/Hero.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/events/raid/RaidBossViewController.h"
#include "game/roster/equipment/EquipmentViewController.h"

namespace game {

static constexpr float CAMERA_SECONDS = 0.7f;

void HeroViewController::ZoomToHero(bool isZoom) {
    MoveCamera(cameraTransPos.at(!isZoom ? 0 : RaidBossViewController::instance ? 2 : 1));
    FadeHalo(isZoom);
    FadeHighlight(isZoom);
    HeroRotateObject->SetActive(isZoom);
    if (isZoom) return;
    EquipmentViewController::instance->isZoomFace = false;
    ShowDetailView(Save().h_leader, /*isUnlocked=*/false, /*forceReload=*/false);
}

void HeroViewController::ZoomToFace() { MoveCamera(BoothPoints().at(0)); }

// A point's child "short", if it has one, is its place on the shortest screen, where the panels leave less room for the hero. The booth
// has no panels.
void HeroViewController::MoveCamera(const Ref<Object>& point) {
    constexpr float USUAL_HEIGHT = 1920;  // units
    cameraPoint = point;
    framedHeight = Screen::Height();
    const Ref<Object> onShortest = isCamMode ? nullptr : point->Child("short"), far = onShortest ? onShortest : point;
    const float shortness = std::clamp((USUAL_HEIGHT - framedHeight) / (USUAL_HEIGHT - Screen::LEAST_HEIGHT), 0.f, 1.f);
    const glm::vec3 place = glm::mix(point->Position(), far->Position(), shortness);
    const glm::vec3 angles = glm::mix(point->EulerAngles(), far->EulerAngles(), shortness);
    cameraMovingSequence.Kill();
    cameraMovingSequence = Sequence(this)
                               .Append(Tween::Move(worldCameraTrans, place, CAMERA_SECONDS))
                               .Join(Tween::Turn(worldCameraTrans, angles, CAMERA_SECONDS));
}

void HeroViewController::OnUpdate() {
    if (isCamMode) FollowZoom();
    else if (cameraPoint && cameraPoint->Child("short") && Screen::Height() != framedHeight) MoveCamera(cameraPoint);
}

void HeroViewController::FadeHalo(bool shown) {
    constexpr float ALPHA = 0.22f;
    halolightTweener.Kill();
    if (!halolightSR) return;  // the backdrop has failed to load
    const Ref<WorldPicture> halo = halolightSR;
    halolightTweener = Tween::Value(halo, shown ? 0 : halo->colour.a, shown ? ALPHA : 0, CAMERA_SECONDS, [halo](float alpha) {
        halo->colour.a = alpha;
        halo->object->SetActive(alpha > 0);
    });
}

void HeroViewController::FadeHighlight(bool shown) {
    constexpr float ALPHA = 0.5f, SECONDS = 0.5f;
    highlightImageTweener.Kill();
    if (shown) {
        highlightImage->object->SetActive(true);
        highlightImage->color = {1, 1, 1, 0};
    }
    highlightImageTweener = Tween::Color(highlightImage, {1, 1, 1, shown ? ALPHA : 0}, SECONDS).Then([this, shown] {
        highlightImage->object->SetActive(shown);
    });
}

void HeroViewController::HeroViewMoveOut(bool isMoveOut) {
    const Ref<ClipPlayer> anim = GetComponent<ClipPlayer>();
    anim->Play(EquipmentViewController::instance->GetAnimationName(-1).first, isMoveOut ? -1 : 1);
    if (!isMoveOut) return;
    EquipmentViewController::instance->HeroViewMoveOut();
    if (!isCamMode) CloseCameraBooth();
}

// Called by the clips that bring the panels in.
void HeroViewController::Greet() {
    const Ref<Hero> model = PartyManager::instance->SpawnedHero;
    if (model && HeroRotateObject->ActiveSelf() && !isCamMode) StartRoutine(SetAnimationTrigger(model->charAnim));
}

Routine HeroViewController::SetAnimationTrigger(Ref<Animator> animator) {
    co_await Seconds(1.5);
    if (animator && !isCamMode) animator->SetTrigger("Action");
}

}  // namespace game
