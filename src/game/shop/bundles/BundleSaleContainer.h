#pragma once

#include <string>
#include <vector>

#include "game/Prelude.h"

namespace game {

class LimitEvent;
class ShopCellBase;

// Shows one cell of a group at a time; those that are sold out come last. Without any it hides.
class BundleSaleContainer : public Component {
public:
    std::vector<Ref<ShopCellBase>> cells;
    std::vector<Ref<Object>> ArrowObjs;  // back, on
    Ref<Text> TimerText;                 // of its event; may be none
    bool showOnlyOne = false;            // no arrows: the next one comes when this one is bought

    // An event's products take the place of its cells' own. Again, without an event, it keeps the one it has.
    void Init(const std::shared_ptr<LimitEvent>& event, bool periodPass);
    void Refill();  // asks every cell anew, and shows the first
    void ArrowOnClick(int step);
    void PurchasedCellPositionReset(const Ref<ShopCellBase>& cell);
    void RemoveCell(const Ref<ShopCellBase>& cell);
    void UpdateCellsVideoDisplay(bool isDisplay);
    bool TurnToHero(int id);  // to the cell that sells him; false: none does

    void Describe(Fields& f) override;

private:
    void TakeProducts(const LimitEvent& event);
    void InitCell(int index);
    void ShowCurrent();

    std::vector<Ref<ShopCellBase>> available;  // in the order of the pages
    int currBundleIndex = 0;
    std::string eventKey;
    bool holdsPasses = false;
    bool isInited = false;
};

}  // namespace game
