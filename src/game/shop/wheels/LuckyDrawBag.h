#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "game/Prelude.h"

namespace game {

// A segment of a prize wheel.
struct LuckyDrawBagContent {
    enum class RewardType { Gem, Coin, EnhancementStone, Ruby, Amethyst };

    RewardType type = RewardType::Gem;
    int amount = 0;
    float percentage = 0;  // its chance, 0 to 1
    std::shared_ptr<Picture> itemImage;
    int rareFX = 0;  // how many icons fly when it is won

    void Grant() const;
    void Describe(Fields& f);
};

// The prizes of a wheel, in content/wheels.
class LuckyDrawBag : public Asset {
public:
    std::vector<LuckyDrawBagContent> Contents;  // up to eight, whose chances make 1

    std::optional<int> SegmentAt(float roll) const;  // 0 to 1; none: the chances don't reach that far

    void Describe(Fields& f);
};

}  // namespace game
