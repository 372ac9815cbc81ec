#include "game/control/input/ComboPanel.h"

#include "engine/motion/ClipPlayer.h"
#include "engine/text/Numbers.h"
#include "engine/views/layout/Rect.h"
#include "engine/views/widgets/Text.h"

namespace game {

REGISTER(ComboPanel);

namespace {

struct ComboStage {
    int count;    // of hits with which it begins
    float bonus;  // on the SP of attacks
    glm::vec4 outline;
    float outlineSeconds, shakeSeconds;
};
constexpr std::array<ComboStage, 4> COMBO_STAGES = {{
    {11, 0.2f, {0.4886021f, 0.4575472f, 1, 1}, 1, 0},
    {100, 0.5f, {0, 0, 0, 1}, 0.1f, 0.1f},
    {200, 1, {1, 1, 1, 1}, 0.1f, 0.2f},
    {500, 2, {1, 1, 1, 1}, 0.1f, 0.2f},
}};

}  // namespace

void ComboPanel::OnCreate() {
    instance = this;
    addAnim = GetComponent<ClipPlayer>();
    ClearCombo();
}

void ComboPanel::AddCombo() {
    if (++combo < COMBO_STAGES.front().count) return;
    AddComboBuff();
    if (ComboText) ShowCount();
}

void ComboPanel::AddComboBuff() {
    for (std::size_t i = 0; i < COMBO_STAGES.size(); ++i) {
        if (combo != COMBO_STAGES[i].count) continue;
        CurrBuffSPRate = COMBO_STAGES[i].bonus;
        if (ComboText) ShowStage(i);
    }
}

void ComboPanel::ShowStage(std::size_t index) {
    const ComboStage& stage = COMBO_STAGES[index];
    ComboText->color = gradients.at(index).upper;
    ComboText->lowerColor = gradients.at(index).lower;
    Tween::Value(ComboText, &Text::outlineColor, stage.outline, stage.outlineSeconds);
    if (stage.shakeSeconds > 0) Tween::ShakePosition(object->Child(0), stage.shakeSeconds, 0.1f);
}

void ComboPanel::ShowCount() {
    slide.Kill();
    addAnim->Play();
    ComboText->text = std::to_string(combo);
    DamageShowText->text = "Mana x" + ToText(CurrBuffSPRate + 1, "0.0");
}

void ComboPanel::StopCombo() {
    constexpr float AWAY = 300;  // units
    if (combo <= 0) return;
    ClearCombo();
    if (!ComboText) return;
    addAnim->Stop();
    const Ref<Rect> block = object->Child(0)->GetComponent<Rect>();
    slide.Kill();
    slide = Tween::MoveAnchored(block, {AWAY, block->Position().y}, 0.2f);
}

void ComboPanel::ClearCombo() {
    combo = 0;
    CurrBuffSPRate = 0;
}

void ComboPanel::Gradient::Describe(Fields& f) { FIELDS(upper, lower); }

void ComboPanel::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(ComboText, DamageShowText, gradients);
}

}  // namespace game
