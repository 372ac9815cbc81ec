#pragma once

#include <cstdint>
#include <vector>

#include "game/data/rewards/RewardKinds.h"

namespace game {

struct BundleContent;

// One loot drop or reward card.
struct LootData {
    using Type = LootKind;

    Type type = Type::Minion;
    int value = 0;        // an ID, or the amount
    int secondValue = 0;  // of equipment: its Equipment::Rare

    BundleContent ToReward() const;
    void Describe(Fields& f);
};

// What a run has earned, apart from an event's tokens. Its end gives that, and adverts give it again.
struct RunTakings {
    std::int64_t coins = 0;
    int exp = 0;
    std::vector<LootData> loots;
    int factor = 1;  // how often each of them is given

    void Give() const;
};

}  // namespace game
