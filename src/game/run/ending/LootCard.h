#pragma once

#include "game/Prelude.h"
#include "game/run/ending/LootData.h"

namespace game {

// A reward card.
class LootCard : public Component {
public:
    LootData lootData;

    void Init(const LootData& data);
};

}  // namespace game
