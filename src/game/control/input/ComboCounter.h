#pragma once

#include "engine/motion/Tween.h"
#include "game/Prelude.h"

namespace game {

// Counts hits in a row. From its first stage on it shows them, with the bonus that they bring.
//
// The block that is seen slides out at the combo's end, and the panel's clip brings it back.
class ComboCounter : public Component {
public:
    struct Gradient {
        glm::vec4 upper{1}, lower{1};
        void Describe(Fields& f);
    };

    Ref<Rect> block;
    Ref<Text> ComboText;  // none: it only counts
    Ref<Text> DamageShowText;
    std::vector<Gradient> gradients;  // of the count, one for each of the four stages
    int combo = 0;

    void AddCombo();
    void StopCombo();
    int GetCombo() const { return combo; }

    void Describe(Fields& f) override;

    virtual void ClearCombo() = 0;  // with its bonus; what is shown stays

protected:
    using StageCounts = std::array<int, 4>;
    virtual StageCounts Stages() const = 0;  // the count with which each begins
    virtual void AddComboBuff(std::size_t stage) = 0;
    virtual std::string BonusText() const = 0;

private:
    void ShowStage(std::size_t stage);

    Tween slide;
};

}  // namespace game
