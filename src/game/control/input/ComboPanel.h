#pragma once

#include "engine/motion/Tween.h"
#include "game/Prelude.h"

namespace engine {
class ClipPlayer;
class Text;
}  // namespace engine

namespace game {

// Counts the party's hits until the leading hero is hurt. Long combos raise the SP of attacks.
//
// Its first child is the block that is seen: it slides out at the combo's end, and the panel's clip brings it back.
class ComboPanel : public Component {
public:
    static inline Ref<ComboPanel> instance;
    static inline float CurrBuffSPRate = 0;  // bonus that the whole party shares

    struct Gradient {
        glm::vec4 upper{1}, lower{1};
        void Describe(Fields& f);
    };
    Ref<Text> ComboText;
    Ref<Text> DamageShowText;
    std::vector<Gradient> gradients;  // of the count, one for each of the four stages
    int combo = 0;

    void AddCombo();
    void StopCombo();
    void ClearCombo();
    int GetCombo() const { return combo; }
    void ComboIncreaseSPRate(float rate) { CurrBuffSPRate = rate; }

    void OnCreate() override;
    void Describe(Fields& f) override;

private:
    void AddComboBuff();
    void ShowStage(std::size_t index);
    void ShowCount();

    Ref<ClipPlayer> addAnim;
    Tween slide;
};

}  // namespace game
