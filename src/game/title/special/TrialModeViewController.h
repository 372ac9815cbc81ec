#pragma once

#include "game/shell/screens/PopUpViewBase.h"

namespace game {

// Offers a run with the hero that the hero tab shows, owned or not. It costs no stamina.
class TrialModeViewController : public PopUpViewBase {
public:
    static constexpr int HERO_LEVEL = 30;

    Ref<Text> StatementText;

    void StartTrialMode();
    void ShowHeroDetail();

    void OnStart() override;
    void Describe(Fields& f) override;
};

}  // namespace game
