#pragma once

#include <memory>
#include <vector>

#include "game/Prelude.h"

namespace game {

// One of a draw's pick-ups.
struct PickUpContent {
    int ID = 0;            // a minion, an equipment definition or an equipment set, by the pool's kind
    float percentage = 0;  // its share of all draws: 0.075 is 7.5 %
    int rareInt = 0;

    void Describe(Fields& f);
};

// An authored draw pool.
class LuckyDrawPool : public Asset {
public:
    enum class Type { Minion, Equipment, EquipmentSet };
    static constexpr float ROUNDING = 0.00001f;  // by which the sum of the shares may miss 1

    Type type = Type::Minion;
    std::vector<float> rarityProbabilities;  // from normal to legendary; with the pick-ups they make 1
    int chestModelIndex = 0;
    std::shared_ptr<Picture> previewImage;
    std::vector<PickUpContent> pickUps;

    void Describe(Fields& f);
};

}  // namespace game
