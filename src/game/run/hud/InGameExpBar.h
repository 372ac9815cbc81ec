#pragma once

#include "engine/motion/Tween.h"
#include "game/Prelude.h"

namespace game {

// The party's level within a run, and how far it is to the next. While it is hidden the party gains no level.
class InGameExpBar : public Component {
public:
    static constexpr float FADE_SECONDS = 0.5f;

    Ref<ClipPlayer> InGameExpBarAnim;
    Ref<Group> InGameExppBarCanvasGroup;
    Ref<Text> InGameLevelText;
    Ref<Image> InGameExpBarImage;

    bool IsShown() const;
    void Show(int level, float fill);  // at once; levels count from 0
    Tween FillTo(float fill, float seconds);
    void FadeOut();  // makes room for a boss's bar
    void FadeIn();

    void Describe(Fields& f) override;

private:
    Tween filling, fading;
};

}  // namespace game
