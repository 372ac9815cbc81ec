#pragma once

#include <string>
#include <vector>

#include "game/roster/rules/ItemOrder.h"
#include "game/shell/screens/BackEntry.h"

namespace game {

// The panel on which the lists of items are sorted and filtered. The order is stored on the device, the filter lasts until
// the game is closed or the player logs out.
class EquipmentSelectOrderView : public Component {
public:
    static inline EquipmentSortOrder EquipmentSortOption = EquipmentSortOrder::Level;
    static inline std::vector<int> FilterPart;  // of Equipment::Part; empty: all

    std::string img_btnSelected, img_btnDeselected;  // styles
    std::vector<Ref<Button>> btns_sort;              // by option
    std::vector<Ref<Button>> btns_filter;            // by part

    static void LoadSortOption();
    static bool Passes(const Equipment& item);  // the filter

    void Init();
    void ChangeSortOption(int _opt);
    void ChangeFilterOption(int _opt);
    void Apply();
    void Cancel();
    void CloseView();

    void Describe(Fields& f) override;

private:
    void ShowButtons();

    EquipmentSortOrder sortOptBeforeChange = EquipmentSortOrder::Level;
    std::vector<int> filterOptBeforeChange;
    BackEntry back;
};

}  // namespace game
