#pragma once

#include <map>
#include <memory>
#include <string>

#include "engine/motion/Tween.h"
#include "game/Prelude.h"

namespace game {

// On the camera of a run. Its stand follows the target at a fixed angle; the camera shakes under the stand.
class CameraController : public Component {
public:
    struct Rumble {
        float amplitude = 1, frequency = 0.3f, seconds = 0.5f;

        void Describe(Fields& f);
    };

    static inline Ref<CameraController> instance;

    Ref<Object> cameraStand;
    glm::vec3 offset{0};           // metres from the target to the stand, without zoom
    Ref<Object> CollectCoinTrans;  // where coins fly to
    Ref<Object> CollectCardTrans;
    Ref<ClipPlayer> fadeGameobject;  // darkens the screen while the map changes
    Rumble hapticClip;               // of a long shake

    Ref<Object> target;     // none: it stays where it is
    float offsetFloat = 1;  // the zoom: a factor on `offset`
    float zoomAim = 1;      // that it is on its way to, and stops a little short of
    glm::vec3 desiredPosition{0};
    bool shaking = false;
    float currentStrength = 0;  // of the running shake

    void Init();                                           // from now on, scenery fades while it hides the target
    void ResetPosition();                                  // follows at once, in any state of the game
    void GlanceAt(const glm::vec3& place, float seconds);  // leans there and back, with the target still in sight
    void Fade();

    // `speed`: share of the remaining way in each frame.
    void SetZoomOutEffect(bool isZoomOut, float speed);
    void SetZoomOutEffect(float factor, float speed);

    // Seconds and metres. A weaker one than that which runs is only felt in the hand.
    void Shake(float time, float strength);
    void ShakeBy(float strength);                // as long as it is strong
    void LongShake(float time, float strength);  // tilts the camera, too, and no other interrupts it

    void OnCreate() override { instance = this; }
    void OnLateUpdate() override;
    void Describe(Fields& f) override;

private:
    static constexpr float LONG_SHAKE = 99;  // its `currentStrength`

    void Follow();
    Routine Zoom(float aim, float speed, bool endsExactly);
    void StartShake(float time, float strength, float rank);
    void CentreOnStand();
    Routine WatchView();
    void FadeWhatHides();

    std::map<std::string, std::shared_ptr<Material>> transformMaterialMap;  // that are faded, by object and material
    Routine transparentUpdate, zoomCoroutine;
    Tween currentTween, tiltTween, glance;
    glm::vec3 glancedAt{0};
    float glanceShare = 0;  // of the way there
};

}  // namespace game
