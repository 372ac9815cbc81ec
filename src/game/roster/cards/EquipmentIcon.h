#pragma once

#include <memory>

#include "game/Prelude.h"

namespace game {

class Equipment;

// The icon of an equipment item or kind.
class EquipmentIcon : public Component {
public:
    Ref<Object> TimeLimitObj;

    virtual void Init(int dataTreeID, int rareInt);
    virtual void Init(const std::shared_ptr<Equipment>& eq, bool equiping, bool isFusing, bool applyEffect);
    virtual void TapEvent();

    void Describe(Fields& f) override;
};

}  // namespace game
