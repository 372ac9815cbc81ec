#pragma once

#include <memory>

#include "game/Prelude.h"

namespace game {

class AbilityScriptableObject;
class RandomSkillDatabase;

// The hero screen of the title scene.
class HeroViewController : public Component {
public:
    static inline Ref<HeroViewController> instance;

    int currID = 0;  // the hero that it shows
    std::shared_ptr<RandomSkillDatabase> abilityDatabase;

    void Init();
    void Reload(bool currPage);
    void DisplayAbilityPopUp(const std::shared_ptr<AbilityScriptableObject>& ability);

    void OnCreate() override;
    void Describe(Fields& f) override;
};

// The companion beside the title's hero model.
class HeroMinionDisplay : public Component {
public:
    Ref<Object> minionDisplay;  // template that is shown
    Ref<Object> origMinion;     // its own

    void ChangePuppeteer();
    void Describe(Fields& f) override;
};

}  // namespace game
