#pragma once

#include <memory>
#include <vector>

#include "game/Prelude.h"

namespace game {

class AbilityScriptableObject;

struct HeroAbilitiesData {
    std::vector<std::shared_ptr<AbilityScriptableObject>> ability;

    void Describe(Fields& f);
};

// What level-ups in a run offer: a hero draws from the list of its ID and from list 0.
class RandomSkillDatabase : public Asset {
public:
    std::vector<HeroAbilitiesData> abilitiesData;
    // These would do nothing there, so nobody is offered them. Alone: without minions.
    std::vector<std::shared_ptr<AbilityScriptableObject>> idleInRaids, idleInTrials, idleAlone;

    // None when there is no such ability.
    std::shared_ptr<AbilityScriptableObject> Find(int listID, int id) const;
    void Describe(Fields& f);
};

}  // namespace game
