#pragma once

#include "game/shell/screens/BackEntry.h"
#include "game/shell/screens/Holds.h"
#include "game/shop/wheels/LuckyDrawBag.h"

namespace game {

// A prize wheel. The prize is granted before it turns; all its motions are in real time.
class LuckyBagDrawWheelView : public Component {
public:
    std::shared_ptr<LuckyDrawBag> bag;
    Ref<Object> WheelTrans;
    Ref<Object> DrawWheelItemsContainer;       // a child for each segment; its child "cell" holds the picture and the amount
    std::vector<Ref<Text>> AmountTexts;        // the balances; this and the next by RewardType
    std::vector<Ref<Object>> RewardIconTrans;  // where what is won flies to
    Ref<Object> BackButtonObj;
    Ref<Object> DrawButtonObj;

    virtual void Init();
    virtual void DrawButtonOnClick() { StartDrawing(); }
    virtual void CloseView();

    void Describe(Fields& f) override;

protected:
    void FillSegments();
    void ShowBalance(LuckyDrawBagContent::RewardType type);
    virtual bool StartDrawing();  // false: nothing was drawn
    virtual void OnRotateAnimationComplete() { SetSpinning(false); }
    void SetSpinning(bool isSpinning);

private:
    Routine Spin(int segment);
    void FlyRewards(const LuckyDrawBagContent& prize, const glm::vec3& from);
    Ref<Object> CellOf(int segment) const { return DrawWheelItemsContainer->Child(segment)->Child("cell"); }

    int lastResultInt = 0;
    BackEntry back;
    BackKeyLock backKey;
};

}  // namespace game
