#pragma once

#include <memory>

#include "game/shell/screens/BackEntry.h"

namespace game {

class Equipment;
class EquipmentIcon;

// The card of an equipment item.
class EquipmentBriefView : public Component {
public:
    Ref<Object> NewLabelObject;

    virtual void Init(const std::shared_ptr<Equipment>& eq, bool equiping, const Ref<EquipmentIcon>& _selectedCell, bool isMyEquipment);
    virtual void Init(int dataTreeID, int rareInt);

    void Close();

    void Describe(Fields& f) override;

private:
    BackEntry back;
};

}  // namespace game
