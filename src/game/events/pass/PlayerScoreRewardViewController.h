#pragma once

#include "game/NotBuilt.h"
#include "game/shell/screens/PopUpViewBase.h"

namespace game {

class RankingEvent;

class PlayerScoreRewardViewController : public PopUpViewBase {
public:
    using PopUpViewBase::Init;
    void Init(const std::shared_ptr<RankingEvent>&, bool) { NotBuilt("PlayerScoreRewardViewController.Init"); }
};

}  // namespace game
