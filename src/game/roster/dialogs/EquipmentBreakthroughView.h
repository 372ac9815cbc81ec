#pragma once

#include "game/shell/screens/PopUpViewBase.h"

namespace game {

class Equipment;

// Presents the potential that a breakthrough has brought.
class EquipmentBreakthroughView : public PopUpViewBase {
public:
    Ref<Image> itemCardBG, itemCardSprite;
    Ref<Text> EqTitle, SkillDesc;
    Ref<ClipPlayer> animation;

    using PopUpViewBase::Init;
    void Init(const Equipment& eq);
    void SkipAnimation();  // a tap: to the end of the show, and from there away

    void Describe(Fields& f) override;
};

}  // namespace game
