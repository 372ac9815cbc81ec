#pragma once

#include "game/roster/cards/EquipmentIcon.h"

namespace game {

// An item of a recorded line-up.
class EquipmentDisplayRecordCell : public EquipmentIcon {
public:
    Ref<Text> LevelText;
    Ref<Image> PotentialIconImage;  // this and the next may be none
    Ref<Object> PotentialLockObj;

    using EquipmentIcon::Init;
    void Init(const std::shared_ptr<Equipment>& eq, bool equiping, bool isFusing, bool applyEffect) override;
    void TapEvent() override;
    void ApplyVisual(const Ref<Hero>& hero);

    void Describe(Fields& f) override;

private:
    std::shared_ptr<Equipment> equipment;
};

}  // namespace game
