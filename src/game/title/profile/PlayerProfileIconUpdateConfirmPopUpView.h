#pragma once

#include "game/shell/screens/PopUpViewBase.h"

namespace game {

class LeaderboardPlayerIcon;

// Asks whether a new photo shall take the place of the one that is uploaded.
class PlayerProfileIconUpdateConfirmPopUpView : public PopUpViewBase {
public:
    Ref<LeaderboardPlayerIcon> PrevIcon;
    Ref<LeaderboardPlayerIcon> NewIcon;

    void Init(const std::string& newIconBytes);
    void ConfirmButtonOnClick();

    void Describe(Fields& f) override;

private:
    using PopUpViewBase::Init;

    std::string cachedNewIconBytes;
};

}  // namespace game
