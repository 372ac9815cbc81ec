#pragma once

#include <string>

#include "game/actions/core/ActionSituation.h"
#include "game/data/equipment/EquipPos.h"

namespace game {

// On an action that equipment brings: hands it to the hero above it, then goes.
class EquipmentSkillAutoAdder : public Component {
public:
    std::string animatorBool;                         // animation of the action
    float addSkillsCDTime = 0;                        // seconds
    ActionSituation::Condition addSkillsSituation{};  // when it fires
    EquipPos equipPos = EquipPos::Head;

    void OnStart() override;
    void Describe(Fields& f) override;
};

}  // namespace game
