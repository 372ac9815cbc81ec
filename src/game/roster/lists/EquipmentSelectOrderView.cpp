#include "game/roster/lists/EquipmentSelectOrderView.h"

#include "engine/views/Views.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/roster/equipment/EquipmentViewController.h"

namespace game {

REGISTER(EquipmentSelectOrderView);

static constexpr const char* SORT_OPTION_KEY = "SortingEquipmentOption";

static bool IsPartChosen(int part) {
    return std::ranges::find(EquipmentSelectOrderView::FilterPart, part) != EquipmentSelectOrderView::FilterPart.end();
}

void EquipmentSelectOrderView::LoadSortOption() {
    const int stored = NewPlayerPrefs::GetInt(SORT_OPTION_KEY, static_cast<int>(EquipmentSortOption));
    EquipmentSortOption = stored == static_cast<int>(EquipmentSortOrder::Rarity) ? EquipmentSortOrder::Rarity : EquipmentSortOrder::Level;
}

bool EquipmentSelectOrderView::Passes(const Equipment& item) {
    return FilterPart.empty() || IsPartChosen(static_cast<int>(item.DataTree()->Part));
}

void EquipmentSelectOrderView::Init() {
    LoadSortOption();
    sortOptBeforeChange = EquipmentSortOption;
    filterOptBeforeChange = FilterPart;
    ShowButtons();
    object->SetActive(true);
    back.Push(this, [this] { CloseView(); });
}

void EquipmentSelectOrderView::ShowButtons() {
    const bool canSort = EquipmentViewController::instance->currPageIndex == EquipmentViewController::EQUIP_PAGE;
    for (int option = 0; const Ref<Button>& button : btns_sort) {
        button->interactable = canSort;
        button->style = canSort && option == static_cast<int>(EquipmentSortOption) ? img_btnSelected : img_btnDeselected;
        ++option;
    }
    for (int part = 0; const Ref<Button>& button : btns_filter) button->style = IsPartChosen(part++) ? img_btnSelected : img_btnDeselected;
}

void EquipmentSelectOrderView::ChangeSortOption(int _opt) {
    EquipmentSortOption = static_cast<EquipmentSortOrder>(_opt);
    ShowButtons();
}

void EquipmentSelectOrderView::ChangeFilterOption(int _opt) {
    if (std::erase(FilterPart, _opt) == 0) FilterPart.push_back(_opt);
    ShowButtons();
}

void EquipmentSelectOrderView::Apply() {
    NewPlayerPrefs::SetInt(SORT_OPTION_KEY, static_cast<int>(EquipmentSortOption));
    NewPlayerPrefs::Flush();
    CloseView();
}

void EquipmentSelectOrderView::Cancel() {
    EquipmentSortOption = sortOptBeforeChange;
    FilterPart = filterOptBeforeChange;
    CloseView();
}

// The back key keeps what was chosen, without storing it.
void EquipmentSelectOrderView::CloseView() {
    back.Pop();
    object->SetActive(false);
    EquipmentViewController::instance->Refresh();
}

void EquipmentSelectOrderView::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(img_btnSelected, img_btnDeselected, btns_sort, btns_filter);
    CALLS(Init, ChangeSortOption, ChangeFilterOption, Apply, Cancel);
}

}  // namespace game
