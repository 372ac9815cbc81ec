#pragma once

#include "game/Prelude.h"

namespace game {

// Fades a cover away within a second, whenever it is switched on.
class UIMenuFadeIn : public Component {
public:
    Ref<Group> canvasGroup;

    void OnEnable() override;
    void Describe(Fields& f) override;
};

}  // namespace game
