#pragma once

#include "game/Prelude.h"

namespace game {

class ExpeditionCell;

// The made-up expedition that the tutorial sends off: a real row, which is on no board, over the real screen.
class ExpeditionLesson : public Component {
public:
    Ref<ExpeditionCell> Row;

    // By the number of the tutorial's panel.
    void Enter(int panel);
    void Leave(int panel);
    void End();

    void OnUpdate() override;
    void Describe(Fields& f) override;

private:
    void MakeUpExpedition();
    void Seat(int count);
    void SetEnd(std::int64_t endTime);
    void AskToFinishEarly();
    void ShowReward();
    template <class T> Ref<T> CopyOntoPanel(const Ref<T>& notice);

    std::vector<int> team;  // the player's minions with the lowest IDs
};

}  // namespace game
