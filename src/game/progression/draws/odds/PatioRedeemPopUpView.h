#pragma once

#include "game/progression/draws/LuckyDrawPool.h"
#include "game/shell/screens/PopUpViewBase.h"

namespace game {

class LootCard;
class LuckyDrawData;
class PatioCell;

// Trades the draws that were made in a pool for one of its pick-ups. It lies within the pop-up that sells the draws.
class PatioRedeemPopUpView : public PopUpViewBase {
public:
    Ref<PatioCell> cellTemplate;
    Ref<Object> cells;
    Ref<Text> hint;

    void Init(const std::shared_ptr<LuckyDrawData>& data);
    void CloseConfirmPopUp();  // and so itself

    void Describe(Fields& f) override;

private:
    using PopUpViewBase::Init;
};

// One pick-up, and how far its draws are.
class PatioCell : public Component {
public:
    Ref<Text> NameText;
    Ref<LootCard> Icon;
    Ref<Text> CountText;
    Ref<Button> RedeemButton;

    void Init(const PickUpContent& pickUpContent, const std::shared_ptr<LuckyDrawData>& drawData, const Ref<PatioRedeemPopUpView>& _parent);
    void RedeemButtonOnClick();
    void IconOnClick();

    void Describe(Fields& f) override;

private:
    bool IsMinion() const;

    PickUpContent content;
    std::shared_ptr<LuckyDrawData> data;
    Ref<PatioRedeemPopUpView> parent;
};

}  // namespace game
