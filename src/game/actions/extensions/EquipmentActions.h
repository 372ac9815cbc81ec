#pragma once

#include <string>
#include <vector>

#include "game/Prelude.h"
#include "game/actions/core/ActionSituation.h"

namespace game {

class Character;
class CharactorAction;

// On something worn: adds its actions to the wearer's, and casts them when an event asks for it.
class EquipCastAction : public Component {
public:
    Ref<Character> character;  // none: the nearest above
    std::vector<Ref<CharactorAction>> actions;
    ActionSituation::Condition addSkillsSituation = ActionSituation::Condition::None;
    std::string animationName;
    float actionCdTime = 0;  // seconds
    float delayTime = 0;     // seconds from a request to the casts

    void CastActions();  // nothing while a request is waiting

    void OnStart() override;
    void Describe(Fields& f) override;

private:
    bool HasWearer() const;
    Routine CastLater();

    Routine casting;
};

// A piece of equipment that walks after its owner by itself, and ends with that one.
class AgentEquipment : public Component {
public:
    Ref<Agent> agent;             // none: the one on its object
    Ref<CharactorAction> action;  // whose unit it follows; none: the one on its object
    float updateTime = 1;         // seconds between two looks for the way

    void OnStart() override;
    void Describe(Fields& f) override;

private:
    Routine Follow();
};

}  // namespace game
