#pragma once

#include "game/shell/screens/BackEntry.h"

namespace game {

// The party tab's list of what the minions give to the whole party.
class TeamBonusView : public Component {
public:
    std::vector<Ref<Object>> BonusGOs;  // rows in the order of TeamBonus, each with a child "value"
    Ref<Object> view;
    Ref<Image> TeamEffectButton;
    std::array<glm::vec4, 2> TeamEffectButtonImageColor{};  // while hidden, while shown
    Ref<Text> TeamEffectButtonText;
    bool isUpdated = false;  // the rows show the party as it is

    void ButtonOnClick();
    void DisplayView();
    void HideView();
    void RefreshData();
    void PartyChanged();

    void OnCreate() override;
    void Describe(Fields& f) override;

private:
    void SetShown(bool shown);

    std::vector<Ref<Text>> BonusTexts;
    BackEntry back;
};

}  // namespace game
