#include "game/data/equipment/EquipPos.h"

namespace game {}  // namespace game
