#include "game/actions/core/ActionManager.h"
#include "game/control/behaviours/UnitBehaviour.h"
#include "game/run/camera/CameraController.h"

namespace game {

// Zooms the camera as its state begins.
class ZoomBehaviour : public UnitBehaviour {
public:
    float targetZoom = 1;  // factor on the camera's distance
    bool restore = false;  // zooms back as the state ends

    void Describe(Fields& f) override { FIELDS(targetZoom, restore); }

private:
    void Enter(Animator&) override {
        if (!CameraController::instance || CameraController::instance->offsetFloat == oZoom) return;
        oZoom = CameraController::instance->offsetFloat;
        actionManager->ZoomSkill(targetZoom);
    }
    void Exit(Animator&) override {
        if (restore && oZoom > 0) actionManager->ZoomSkill(oZoom);
    }

    float oZoom = 0;  // before the last zoom
};

REGISTER(ZoomBehaviour);

}  // namespace game
