#pragma once

#include "game/data/equipment/Equipment.h"

namespace game {

// What `tables/rewards.json` says of a kind of reward.
class RewardRow : public Asset {
public:
    std::shared_ptr<Picture> picture;
    Equipment::Rare frame = Equipment::Rare::Rare;
    glm::vec4 colour{1};
    std::optional<glm::vec4> nameColour;
    std::string term;
    bool isShort = false;  // "100k" for 100000

    void Describe(Fields& f);
};

}  // namespace game
