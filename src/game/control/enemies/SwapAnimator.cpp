#include "engine/motion/Animator.h"
#include "game/control/enemies/BasicAI.h"

namespace game {

// Gives an enemy other moves on harder levels.
class SwapAnimator : public Component {
public:
    Ref<Animator> animator;
    std::vector<std::shared_ptr<AnimatorController>> animatorControllers;  // by BasicAI::GetLevelDifficulty; none: as it is

    void OnStart() override {
        if (!animator) animator = GetComponent<Animator>();
        const auto difficulty = static_cast<std::size_t>(BasicAI::GetLevelDifficulty());
        if (difficulty < animatorControllers.size() && animatorControllers[difficulty])
            animator->SetController(animatorControllers[difficulty]);
    }

    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(animatorControllers, animator);
    }
};
REGISTER(SwapAnimator);

}  // namespace game
