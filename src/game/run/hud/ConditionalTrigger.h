#pragma once

#include <string>
#include <vector>

#include "game/Prelude.h"
#include "game/run/hud/MessageShowLocation.h"

namespace game {

class Character;

// A message that is shown only to some parties, or when somebody particular comes by.
struct ConditionalAction {
    enum class Condition { MinionExist, HeroExist, EnemyExist, HeroNotEqual };
    enum class ActionTaken { DisplayMessage };

    Condition condition = Condition::MinionExist;
    int conditionTargetID = 0;  // of a minion, hero or enemy
    ActionTaken action = ActionTaken::DisplayMessage;
    MessageShowLocation showLocation = MessageShowLocation::MessageCanvas;
    bool MessageOnTriggerTarget = true;  // who comes by says it, not the trigger's own character
    std::string MessageKey;              // a term

    bool IsConditionNecessary() const;                           // can it hold in this run at all?
    Ref<Character> Match(const Ref<Character>& entering) const;  // whom it is about; none: it doesn't hold
    void Describe(Fields& f);
};

// A place of a map that shows the first of its messages that holds, once.
class ConditionalTrigger : public Component {
public:
    std::vector<ConditionalAction> actions;
    Ref<Character> ActionCharacter;
    float displayTime = 0;   // seconds; 0: as long as it takes to read
    float popUpYOffset = 8;  // metres above the speaker
    bool onlyInActs = false;

    void TriggerMessageDisplay(const Ref<Character>& triggerCharacter);

    void OnCreate() override;
    void OnTriggerEnter(Collider& other) override;
    void Describe(Fields& f) override;
};

}  // namespace game
