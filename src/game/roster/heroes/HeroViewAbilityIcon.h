#pragma once

#include "game/Prelude.h"

namespace game {

class AbilityScriptableObject;

// An ability in the hero tab's bar, locked until the shown hero has its level.
class HeroViewAbilityIcon : public Component {
public:
    Ref<Image> abilityImage;
    Ref<Object> lockGameObject;
    Ref<Text> abilityUnlockLevel;
    Ref<ClipPlayer> unlockAnim;  // from locked to open

    bool Init(const std::shared_ptr<AbilityScriptableObject>& ability);  // true: it is unlocked
    void Refresh();                                                      // after a level-up
    void OnClickHandle();

    void Describe(Fields& f) override;

private:
    bool IsReached() const;

    std::shared_ptr<AbilityScriptableObject> data;
    bool isLocked = false;
};

}  // namespace game
