#pragma once

#include "game/Prelude.h"

namespace game {

class ExpeditionCell;
class TutorialPanel;

// The made-up expedition that the tutorial sends off: a real row, which is on no board, over the real screen.
class ExpeditionLesson : public Component {
public:
    Ref<ExpeditionCell> Row;

    // --- What the tutorial's panels do ---
    void MakeUpExpedition();
    void OpenBoard();
    void ShowRow(bool shown);
    void OpenRow();
    void ListMinions(bool shown);
    void PointAtFirstCard();
    void Seat(int count);
    void SetOff();
    void AskToFinishEarly();
    void ComeHome();
    void ShowReward();

    void End();

    void OnUpdate() override;
    void Describe(Fields& f) override;

private:
    Ref<TutorialPanel> Panel() const;
    void SetEnd(std::int64_t endTime);
    template <class T> Ref<T> CopyOntoPanel(const Ref<T>& notice);

    std::vector<int> team;  // the player's minions with the lowest IDs
};

}  // namespace game
