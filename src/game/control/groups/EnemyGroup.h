#pragma once

#include "game/control/groups/CharacterGroup.h"

namespace game {

// One enemy, with whoever sent it.
class EnemyGroup : public CharacterGroup {
public:
    Ref<Component> spawnedRoom;  // the room or spawner; none for summoned ones

    void BasicUpdate() override;
    void AddNewMember(const Ref<Character>& character) override;
    void RemoveMember(const Ref<Character>& character) override;  // the last one's ends the group
    void Destroy() override;
};

}  // namespace game
