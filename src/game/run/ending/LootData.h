#pragma once

#include "game/data/rewards/RewardKinds.h"

namespace game {

// One loot drop or reward card.
struct LootData {
    using Type = LootKind;

    Type type = Type::Minion;
    int value = 0;        // an ID, or the amount
    int secondValue = 0;  // of equipment: its Equipment::Rare

    static ProductKind ToMPStoreProductType(Type type) { return SameKind<ProductKind>(type); }
    void Describe(Fields& f);
};

}  // namespace game
