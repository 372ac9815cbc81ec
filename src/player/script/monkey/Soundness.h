#pragma once

#include <string>

namespace game {
class PlayerSaveData;
}

namespace script {

// What is wrong with a save that no way of playing may bring about; empty: nothing.
std::string FlawOf(const game::PlayerSaveData& save);

}  // namespace script
