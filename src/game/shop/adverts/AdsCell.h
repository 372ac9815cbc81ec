#pragma once

#include "game/Prelude.h"

namespace game {

// A button that offers something for watching an advert.
class AdsCell : public Component {
public:
    void OnClickHandle(int index);  // the kind of reward
    void SceneAllowToClick(bool resetForcePlay);
    void AbilityCellInit();
    void UpdateStaminaText();

    void Describe(Fields& f) override;
};

}  // namespace game
