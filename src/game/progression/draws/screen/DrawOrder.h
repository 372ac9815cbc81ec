#pragma once

#include <memory>
#include <vector>

#include "game/progression/draws/LuckyDrawData.h"

namespace game {

// So many draws from a pool, what they gave, and what the same costs once more.
struct DrawOrder {
    static constexpr std::array<int, 2> PRICES{50, 150};                    // gems a draw, by the pool's chest
    static constexpr std::array<int, 2> SINGLE_DRAW_DISCOUNT_MIN{45, 135};  // the lowest that a single redraw gets

    std::shared_ptr<LuckyDrawData> DrawPool;
    int drawCount = 1;
    bool isFreeDraw = true;
    int redrawPrice = 0;                   // gems; until LowerPrice it is what the latest draws have cost
    std::vector<LuckyDrawResult> results;  // of the latest draws

    DrawOrder(std::shared_ptr<LuckyDrawData> pool, int count, bool isFree);

    void DrawCards();  // grants and saves them; the gems of those that fail are given back
    void LowerPrice();
    int FullPrice() const { return PRICES[Chest()] * drawCount; }

private:
    std::size_t Chest() const { return DrawPool->chestModelIndex == 0 ? 0 : 1; }
    void Track() const;
};

}  // namespace game
