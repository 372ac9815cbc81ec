#pragma once

#include <memory>
#include <optional>
#include <string>

#include "game/data/rewards/RewardKinds.h"

namespace game {

struct BundleContent;

// How a reward looks and reads, in whatever cell it stands. What its kind doesn't have is none or empty.
struct RewardLook {
    enum class Shape { Plain, Item, Unit };

    Shape shape = Shape::Plain;
    std::shared_ptr<Picture> picture;
    std::shared_ptr<Picture> heap;    // for large cells: as many as there are, or the chest of a draw
    std::shared_ptr<Picture> ground;  // behind a unit; none for any one of a rarity
    glm::vec4 groundColour{1};
    std::optional<glm::vec4> frame;       // its rarity's
    glm::vec4 colour{1};                  // of the amount
    std::optional<glm::vec4> nameColour;  // where a list has to name it
    std::string term;                     // of its name
    std::string amount;                   // "250", "100k"
    std::string caption;                  // the same on a small icon: "100k", "x3"; empty for a single thing, but a pose has its name
};

RewardLook LookOf(const BundleContent& content);
RewardLook LookOf(RedeemKind kind, int amount);  // of what has only an amount

}  // namespace game
