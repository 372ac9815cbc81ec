#include "game/combat/buffs/PeriodicImmunity.h"

#include "game/combat/buffs/Buff.h"
#include "game/combat/buffs/BuffHolder.h"

namespace game {

std::optional<float> SwitchImmunity(Buff& buff, BuffEffect& due) {
    if (due.next >= Time::now) {
        due.ends = NEVER;
        return {};
    }
    const float seconds = buff.GetTypeValue(BuffType::Immune);
    due.next = Time::now + buff.immuneCoolDown;
    due.ends = Time::now + seconds;
    return seconds;
}

}  // namespace game
