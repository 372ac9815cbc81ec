#pragma once

#include "game/roster/lists/EquipItemView.h"
#include "game/roster/rules/Items.h"

namespace game {

class EquipmentCell;

// A list of items, beside its List. Only the cells that are seen exist.
class EquipScrollViewController : public Component {
public:
    Ref<List> list;
    ItemList items;

    void SetData(ItemList entries, EquipItemView::Mode mode);
    void ScrollToTop();
    Ref<EquipmentCell> BringIntoView(int dataTreeID);  // the first item of that kind; none when it lists none

    void OnCreate() override;
};

}  // namespace game
