#pragma once

#include <memory>

#include "engine/views/input/Pointer.h"
#include "game/data/equipment/Equipment.h"

namespace game {

// The icon of an equipment item or kind. It tells a tap, which is a click of the Button beside it, from a long press.
class EquipmentIcon : public Component, public PointerHandler {
public:
    static constexpr float LONG_PRESS_TIME = 0.6f;  // seconds

    Ref<Image> EquipmentIconImage, EquipmentRarityImage;
    Ref<Image> EquipmentTypeImage, EquipmentTypeBGImage;  // the badge of its part
    Ref<Object> TimeLimitObj;
    Ref<Object> LockObj;  // may be none

    void Init(int dataTreeID, int rareInt);  // empty for a definition that doesn't exist
    virtual void Init(const std::shared_ptr<Equipment>& eq, bool equiping, bool isFusing, bool applyEffect);

    void Tap();  // by a click; what ends a long press or a drag is none
    virtual void TapEvent() {}
    virtual void LongPressEvent() {}

    void OnPointerDown(const Pointer& pointer) override;
    void OnPointerUp(const Pointer& pointer) override;
    void OnDisable() override;
    void Describe(Fields& f) override;

protected:
    void ShowPart(Equipment::Part part);
    void ForgetPress();  // the finger that is down neither taps nor holds

private:
    Routine PointerDownCounter();

    Routine pressTimer;
    bool isPressed = false;
};

}  // namespace game
