#include "game/control/input/ComboCounter.h"

#include "engine/motion/ClipPlayer.h"
#include "engine/views/layout/Rect.h"
#include "engine/views/widgets/Text.h"

namespace game {

void ComboCounter::AddCombo() {
    const StageCounts stages = Stages();
    if (++combo < stages.front()) return;
    if (const auto begun = std::ranges::find(stages, combo); begun != stages.end()) {
        AddComboBuff(begun - stages.begin());
        if (ComboText) ShowStage(begun - stages.begin());
    }
    if (!ComboText) return;
    slide.Kill();
    GetComponent<ClipPlayer>()->Play();
    ComboText->text = std::to_string(combo);
    DamageShowText->text = BonusText();
}

void ComboCounter::ShowStage(std::size_t stage) {
    struct Look {
        glm::vec4 outline;
        float outlineSeconds, shakeSeconds;
    };
    constexpr std::array<Look, 4> LOOKS = {{
        {{0.4886021f, 0.4575472f, 1, 1}, 1, 0},
        {{0, 0, 0, 1}, 0.1f, 0.1f},
        {{1, 1, 1, 1}, 0.1f, 0.2f},
        {{1, 1, 1, 1}, 0.1f, 0.2f},
    }};
    const Look& look = LOOKS.at(stage);
    ComboText->color = gradients.at(stage).upper;
    ComboText->lowerColor = gradients.at(stage).lower;
    Tween::Value(ComboText, &Text::outlineColor, look.outline, look.outlineSeconds);
    if (look.shakeSeconds > 0) Tween::ShakePosition(block->object, look.shakeSeconds, 0.1f);
}

void ComboCounter::StopCombo() {
    constexpr float AWAY = 300;  // units
    if (combo <= 0) return;
    ClearCombo();
    if (!ComboText) return;
    GetComponent<ClipPlayer>()->Stop();
    slide.Kill();
    slide = Tween::MoveAnchored(block, {AWAY, block->Position().y}, 0.2f);
}

void ComboCounter::Gradient::Describe(Fields& f) { FIELDS(upper, lower); }

void ComboCounter::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(block, ComboText, DamageShowText, gradients);
}

}  // namespace game
