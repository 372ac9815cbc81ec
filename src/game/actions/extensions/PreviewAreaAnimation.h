#pragma once

#include "game/Prelude.h"

namespace game {

class CharactorAction;

// A warning on the ground that runs up to the moment of impact whenever it is switched on.
class PreviewAreaAnimation : public Component {
public:
    enum class AnimationType { Fill, Scale, Enable };  // Enable: the area appears at the end

    Ref<Object> area;  // what moves
    AnimationType animationType = AnimationType::Fill;
    float duration = 0;             // seconds
    float lane = 0;                 // metres; above 0 it is the way of a shot, and ends at the first wall
    Ref<Object> OnFinishAnimation;  // shown at the end
    bool AutoSwitchOffSelf = true;  // 0.3 s after the end
    bool IgnoreFirstStart = false;  // its first run begins at the end
    Ref<Object> master;             // its parent follows this one

    void Active();                                       // shows it from the start
    void SetMaster(const Ref<CharactorAction>& action);  // its parent leaves the tree and follows that action's unit
    void AnimationUpdate(float rate);                    // 0 to 1

    void OnEnable() override;
    void OnUpdate() override;
    void Describe(Fields& f) override;

private:
    void Begin();
    void EndAtWall();
    Routine Animate();

    Routine animation;
};

}  // namespace game
