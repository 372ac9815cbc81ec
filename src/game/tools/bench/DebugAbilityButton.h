#pragma once

#include "game/Prelude.h"

namespace game {

class AbilityScriptableObject;

// One line of the developers' list of all abilities that a run may offer: a tap takes it.
class DebugAbilityButton : public Component {
public:
    Ref<Text> AbilityNameText;
    std::shared_ptr<AbilityScriptableObject> data;

    void Init(const std::shared_ptr<AbilityScriptableObject>& ability);
    void OnClick();
    void Describe(Fields& f) override;
};

}  // namespace game
