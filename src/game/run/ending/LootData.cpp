#include "game/run/ending/LootData.h"

namespace game {

void LootData::Describe(Fields& f) { FIELDS(type, value, secondValue); }

}  // namespace game
