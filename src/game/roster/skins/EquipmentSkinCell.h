#pragma once

#include "game/roster/cards/EquipmentIcon.h"

namespace game {

// A look: that of one slot on the Skin page, or one to choose in that slot's pop-up.
class EquipmentSkinCell : public EquipmentIcon {
public:
    Ref<Group> CellViewCanvasGroup;
    std::shared_ptr<Picture> DefaultSprite;  // of no look
    Ref<Object> SelectedObj;
    std::shared_ptr<EquipmentDataTree> dataTree;  // may be none
    int partIndex = 0;                            // the slot

    void InitFromEquipmentView(int _partIndex, int dataTreeID);  // as the hero's setting has it
    void InitFromPopUp(const std::shared_ptr<EquipmentDataTree>& _dataTree, bool isSelected, int _partIndex);
    void CellOnClickHandle();

    void Describe(Fields& f) override;

private:
    void EquipmentSkinInit(const std::shared_ptr<EquipmentDataTree>& data);
};

}  // namespace game
