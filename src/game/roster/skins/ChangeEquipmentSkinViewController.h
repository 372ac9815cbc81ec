#pragma once

#include "game/data/equipment/Equipment.h"
#include "game/shell/screens/PopUpViewBase.h"

namespace game {

// The pop-up with all looks that the shown hero can have in one slot.
class ChangeEquipmentSkinViewController : public PopUpViewBase {
public:
    Ref<Object> CellContainer;  // its first child is the cell of no look, and the others are copies of that
    Ref<Object> NoLooksText;

    // The slot of a part for the leading hero; of two accessories or rings the free one.
    static int getPartIndex(Equipment::Part part);

    using PopUpViewBase::Init;
    void Init(int _partIndex);
    void SetSkinID(int id);

    void Describe(Fields& f) override;

private:
    int partIndex = 0;
};

}  // namespace game
