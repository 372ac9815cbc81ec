#pragma once

#include "game/shell/screens/PopUpViewBase.h"

namespace game {

class ExpeditionItemIcon;
struct RankingRewardData;

// A range of ranks and what it wins.
class RankingEventRewardCell : public Component {
public:
    Ref<Text> RankingText;
    Ref<ExpeditionItemIcon> iconTemplate;
    Ref<Object> RewardIconContainer;

    void Init(const RankingRewardData& data);

    void Describe(Fields& f) override;
};

// What the ranks of the current event win.
class RankingEventRewardPopUpView : public PopUpViewBase {
public:
    Ref<Object> RankCellContainer;
    Ref<RankingEventRewardCell> cellTemplate;

    void Init() override;

    void Describe(Fields& f) override;
};

}  // namespace game
