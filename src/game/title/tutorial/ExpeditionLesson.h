#pragma once

#include "game/title/special/Countdown.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace game {

// The made-up expedition that the tutorial sends off, over the real screen.
class ExpeditionLesson : public Component {
public:
    Ref<Object> Row;
    std::vector<Ref<Text>> Requirements;  // two
    std::vector<Ref<Image>> Members;      // four
    std::vector<Ref<Object>> States;      // the row waits, runs, is done
    Ref<Text> TimeLeftText;

    // By the number of the tutorial's panel.
    void Enter(int panel);
    void Leave(int panel);
    void End();

    void OnUpdate() override;
    void Describe(Fields& f) override;

private:
    void ChooseTeam();
    void ShowRequirement(int index, int met);
    void ShowMembers(int count);
    void ShowFreeTeams(int count);
    void AskToFinishEarly();
    void ShowReward();
    Ref<Object> CopyOntoPanel(const Ref<Object>& notice);

    std::vector<int> team;  // the player's minions with the lowest IDs
    std::array<int, 2> tags{};
    Countdown timeLeft;
};

}  // namespace game
