#include "game/run/hud/InGameExpBar.h"

#include "engine/motion/ClipPlayer.h"
#include "engine/text/Numbers.h"
#include "engine/views/Views.h"

namespace game {

REGISTER(InGameExpBar);

bool InGameExpBar::IsShown() const { return InGameExppBarCanvasGroup->object->Active(); }

void InGameExpBar::Show(int level, float fill) {
    filling.Kill();
    InGameLevelText->text = "Lv" + ToText(level + 1);
    InGameExpBarImage->fill = std::min(fill, 1.f);
}

Tween InGameExpBar::FillTo(float fill, float seconds) {
    filling.Kill();
    return filling = Tween::Fill(InGameExpBarImage, std::min(fill, 1.f), seconds);
}

void InGameExpBar::FadeOut() {
    fading.Kill();
    fading = Tween::Fade(InGameExppBarCanvasGroup, 0, FADE_SECONDS).EndWith(this).Then([this] { object->SetActive(false); });
}

void InGameExpBar::FadeIn() {
    fading.Kill();
    object->SetActive(true);
    fading = Tween::Fade(InGameExppBarCanvasGroup, 1, FADE_SECONDS);
}

void InGameExpBar::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(InGameExpBarAnim, InGameExppBarCanvasGroup, InGameLevelText, InGameExpBarImage);
}

}  // namespace game
