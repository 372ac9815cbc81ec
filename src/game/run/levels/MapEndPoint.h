#pragma once

#include <vector>

#include "game/Prelude.h"

namespace game {

class Character;

// The portal at the end of a map. It takes the party on when the leading hero steps in.
class MapEndPoint : public Component {
public:
    bool spawnFXOnHeroPosition = false;  // each unit vanishes where it stands, not in the portal's middle
    bool isActivated = false;

    void DisplayTeleportFX();

    void OnTriggerEnter(Collider& other) override;
    void OnTriggerStay(Collider& other) override;
    void Describe(Fields& f) override;

private:
    void Teleport(const Ref<Character>& unit);

    std::vector<Ref<Character>> waitingActivateMinions;  // that were here before the leader
};

}  // namespace game
