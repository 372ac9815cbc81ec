#pragma once

#include "game/Prelude.h"

namespace game {

// The results screen of a run.
class GameEndViewController : public Component {
public:
    enum class ButtonType { Coin, Double };

    bool CheckCanOpenNextCard() const;
    void OpenNextCard();
    void AddEventToken(int multiplier, bool extraReward);  // of the event that drops them now
    void SwitchButton(ButtonType type, int index);
};

// The offer to revive the party.
class PlayerReliveCountDownView : public Component {
public:
    void StopPlayerReliveCountDown(bool gameOver);
    void RestartReliveCountDown();
    void CloseGemPopup();
};

}  // namespace game
