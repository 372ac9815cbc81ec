#pragma once

#include "game/shell/screens/PopUpViewBase.h"
#include "game/shop/cells/ShopItemCell.h"

namespace game {

struct PeriodPass;

// A pass, with the days that it still runs.
class PeriodPassCell : public ShopItemCell {
public:
    Ref<Text> RemainDayText;
    Ref<Object> BoughtDisplayObject;

    void Init() override {}                  // it waits for the passes,
    void Init(const std::string&) override;  // which are there when its container asks
    bool InitAfterLoading();                 // false: the server has no such pass
    void SetRemainDay();

    void Describe(Fields& f) override;

private:
    void AfterPurchase() override { SetRemainDay(); }
    void Remind();

    std::shared_ptr<PeriodPass> pass;
};

// Says once that a pass is about to end.
class PeriodPassReminderView : public PopUpViewBase {
public:
    void Renew();

    void Describe(Fields& f) override;
};

}  // namespace game
