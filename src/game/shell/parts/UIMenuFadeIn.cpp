#include "game/shell/parts/UIMenuFadeIn.h"

#include "engine/motion/Tween.h"
#include "engine/views/widgets/Group.h"

namespace game {

REGISTER(UIMenuFadeIn);

void UIMenuFadeIn::OnEnable() { Tween::Fade(canvasGroup, 0, 1); }

void UIMenuFadeIn::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(canvasGroup);
}

}  // namespace game
