#include "game/roster/lists/EquipItemView.h"

#include "engine/text/Numbers.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/roster/cards/EquipmentCell.h"
#include "game/roster/rules/Items.h"

namespace game {

REGISTER(EquipItemView);

// No effect is applied: the model that stands there may be another hero's than the leader's.
void EquipItemView::SetData(const std::shared_ptr<Equipment>& item, Mode mode) {
    const Ref<EquipmentCell> cell = GetComponent<EquipmentCell>();
    cell->Init(item, Items::IsWornBy(*item, Save().h_leader), /*isFusing=*/mode == Mode::Fuse, /*applyEffect=*/false);
    cell->ConvertCell(/*skinCell=*/mode == Mode::Skin);
    object->name = "EquipItem_" + ToText(item->ID);
}

}  // namespace game
