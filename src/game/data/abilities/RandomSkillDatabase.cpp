#include "game/data/abilities/RandomSkillDatabase.h"

#include "game/data/abilities/AbilityScriptableObject.h"

namespace game {

std::shared_ptr<AbilityScriptableObject> RandomSkillDatabase::Find(int listID, int id) const {
    if (listID < 0 || listID >= static_cast<int>(abilitiesData.size())) return nullptr;
    const auto& list = abilitiesData[static_cast<std::size_t>(listID)].ability;
    return id >= 0 && id < static_cast<int>(list.size()) ? list[static_cast<std::size_t>(id)] : nullptr;
}

void HeroAbilitiesData::Describe(Fields& f) { FIELDS(ability); }

void RandomSkillDatabase::Describe(Fields& f) { FIELDS(abilitiesData, idleInRaids, idleInTrials, idleAlone); }

}  // namespace game
