#pragma once

#include "game/shell/screens/PopUpViewBase.h"

namespace game {

class LoginEvent;
class LoginEventCell;
class ProductIcon;
struct RewardSet;

// The calendar of a login event.
class LoginEventPopUpView : public PopUpViewBase {
public:
    Ref<Text> DateText;
    Ref<ScrollView> CellContainer;
    Ref<LoginEventCell> cellTemplate;

    void Init(const std::shared_ptr<LoginEvent>& event, bool isAuto);

    void Describe(Fields& f) override;

private:
    using PopUpViewBase::Init;
    void SetUpScrollPosition(int record, int days);
    Routine ShowRewardsLater(std::shared_ptr<LoginEvent> event);
};

// One of its days.
class LoginEventCell : public Component {
public:
    Ref<Text> DayCountText;
    Ref<Object> ItemContainer;
    Ref<ProductIcon> iconTemplate;
    Ref<Object> FinishedBlock;
    Ref<ClipPlayer> JustFinishAnim;

    void Init(int dayCount, const RewardSet& rewards, bool isFinished, bool playFinishAnim);

    void Describe(Fields& f) override;
};

}  // namespace game
