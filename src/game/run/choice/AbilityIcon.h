#pragma once

#include <memory>

#include "game/Prelude.h"

namespace game {

class AbilityScriptableObject;

// An ability in a list. A tap tells what it does.
class AbilityIcon : public Component {
public:
    Ref<Image> abilityIconImage;
    Ref<Image> cellBGImage;  // in the colour of its rarity; may be none
    std::shared_ptr<AbilityScriptableObject> cachedAbility;

    virtual void Init(const std::shared_ptr<AbilityScriptableObject>& ability);
    virtual void IconOnClick();

    void Describe(Fields& f) override;
};

}  // namespace game
