#include "game/actions/core/ActionManager.h"
#include "game/control/behaviours/UnitBehaviour.h"
#include "game/run/camera/CameraController.h"
#include "game/run/flow/QuestManager.h"

namespace game {

// Zooms the camera as its state begins.
class ZoomBehaviour : public UnitBehaviour {
public:
    float targetZoom = 1;  // factor on the camera's distance
    bool restore = false;  // zooms back as the state ends

    void Describe(Fields& f) override { FIELDS(targetZoom, restore); }

private:
    void Enter(Animator&) override {
        const bool isBossFight = QuestManager::instance && QuestManager::instance->isBossState;  // whose view is wider still
        if (!CameraController::instance || isBossFight || IsZoomed()) return;
        oZoom = CameraController::instance->zoomAim;
        actionManager->ZoomSkill(targetZoom);
    }
    void Exit(Animator&) override {
        const float before = std::exchange(oZoom, 0);
        if (restore && before > 0 && IsZoomed()) actionManager->ZoomSkill(before);  // else a boss has come, and zoomed further
    }
    bool IsZoomed() const { return CameraController::instance && CameraController::instance->zoomAim == targetZoom; }

    float oZoom = 0;  // before this zoom; 0: there is none
};

REGISTER(ZoomBehaviour);

}  // namespace game
