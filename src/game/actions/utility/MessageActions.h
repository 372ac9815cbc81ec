#pragma once

#include <string>

#include "game/actions/core/CharactorAction.h"
#include "game/run/hud/MessageShowLocation.h"

namespace game {

class ConditionalTrigger;

// Its unit says something.
class DisplayInGameMessage : public CharactorAction {
public:
    std::string MsgKey;  // a term
    MessageShowLocation msgLocation = MessageShowLocation::MessageCanvas;
    glm::vec3 pos{0};
    float displayTime = 0;  // seconds

    void ForceEndMessage();

    void Cast(const Ref<Character>& target) override;
    void Describe(Fields& f) override;
};

// Sets off a trigger of the map, as if the target had walked into it.
class DisplayPopUpMessageAction : public CharactorAction {
public:
    Ref<ConditionalTrigger> displayMessageTrigger;

    void Cast(const Ref<Character>& target) override;
    void Describe(Fields& f) override;
};

}  // namespace game
