// How the tab comes and goes: the camera, the light and the panels.
#include "game/roster/heroes/HeroViewController.h"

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

void HeroViewController::MoveCamera(const Ref<Object>& point) {
    cameraMovingSequence.Kill();
    cameraMovingSequence = Sequence(this)
                               .Append(Tween::Move(worldCameraTrans, point->Position(), CAMERA_SECONDS))
                               .Join(Tween::Turn(worldCameraTrans, point->EulerAngles(), CAMERA_SECONDS));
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
