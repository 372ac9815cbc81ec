#pragma once

#include "game/Prelude.h"

namespace game {

// The companion beside a hero's model on the title. The booth has a button that hides it.
class HeroMinionDisplay : public Component {
public:
    Ref<Object> minionDisplay;  // template that is shown
    Ref<Object> origMinion;     // its own

    void ChangePuppeteer();
    void MinionDisplay();  // hides it, or shows it again

    void OnStart() override;
    void OnDestroy() override;
    void Describe(Fields& f) override;

private:
    void ShowState();

    Ref<Object> spawnedMinion;
    Ref<Button> btn_display;
    int listener = 0;
};

}  // namespace game
