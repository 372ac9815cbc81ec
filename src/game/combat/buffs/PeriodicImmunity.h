#pragma once

#include <optional>

namespace game {

class Buff;
struct BuffEffect;

// Begins or ends an immunity that is due, and sets when it is due again. Answers for how many seconds it begins; none: it ends.
std::optional<float> SwitchImmunity(Buff& buff, BuffEffect& due);

}  // namespace game
