#include "game/control/groups/EnemyGroup.h"

#include "game/combat/units/Character.h"
#include "game/control/enemies/EnemyGenerateManager.h"

namespace game {

REGISTER(EnemyGroup);

void EnemyGroup::BasicUpdate() { UpdateMembers(); }

void EnemyGroup::AddNewMember(const Ref<Character>& character) {
    CharacterGroup::AddNewMember(character);
    character->isLeader = true;
    characters.push_back(character);
}

void EnemyGroup::RemoveMember(const Ref<Character>& character) {
    CharacterGroup::RemoveMember(character);
    if (characters.empty()) Destroy();
}

void EnemyGroup::Destroy() {
    CharacterGroup::Destroy();
    if (EnemyGenerateManager::instance) std::erase(EnemyGenerateManager::instance->enemyGroups, Ref<EnemyGroup>(this));
    engine::Destroy(object);
}

}  // namespace game
