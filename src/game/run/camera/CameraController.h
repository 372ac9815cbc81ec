#pragma once

#include "game/Prelude.h"

namespace game {

// The camera of a run.
class CameraController : public Component {
public:
    static inline Ref<CameraController> instance;

    Ref<Object> target;            // what it follows
    Ref<Object> CollectCoinTrans;  // where coins and cards fly to
    Ref<Object> CollectCardTrans;

    void ResetPosition();  // jumps to the target
    void Shake(float time, float strength);
    void LongShake(float time, float strength);
    void SetZoomOutEffect(bool isZoomOut, float speed);
    void SetZoomOutEffect(float target, float speed);
    void Fade();

    void OnCreate() override;
    void OnLateUpdate() override;
    void Describe(Fields& f) override;
};

}  // namespace game
