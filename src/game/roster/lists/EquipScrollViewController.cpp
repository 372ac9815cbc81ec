#include "game/roster/lists/EquipScrollViewController.h"

#include "engine/views/Views.h"
#include "game/roster/cards/EquipmentCell.h"

namespace game {

REGISTER(EquipScrollViewController);

void EquipScrollViewController::SetData(ItemList entries, EquipItemView::Mode mode) {
    items = std::move(entries);
    list->Fill(static_cast<int>(items.size()),
               [this, mode](Object& view, int index) { view.GetComponent<EquipItemView>()->SetData(items.at(index), mode); });
}

void EquipScrollViewController::ScrollToTop() {
    list->Stop();
    list->SetNormalizedPosition({0, 1});
}

Ref<EquipmentCell> EquipScrollViewController::BringIntoView(int dataTreeID) {
    const auto found = std::ranges::find(items, dataTreeID, &Equipment::dataTreeID);
    if (found == items.end()) return nullptr;
    const int index = static_cast<int>(found - items.begin());
    list->ScrollTo(index);
    return list->ItemAt(index)->GetComponent<EquipmentCell>();
}

void EquipScrollViewController::OnCreate() { list = GetComponent<List>(); }

}  // namespace game
