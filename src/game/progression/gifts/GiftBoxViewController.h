#pragma once

#include "game/shell/screens/PopUpViewBase.h"

namespace game {

class GiftBoxItemCell;
class SubBox;

// The gifts that wait for the player, and those that were taken, until they are cleared.
class GiftBoxViewController : public PopUpViewBase {
public:
    static inline Ref<GiftBoxViewController> instance;

    Ref<GiftBoxItemCell> cellTemplate;
    Ref<Object> cellContainer;
    Ref<Object> EmptyBoxObject;
    Ref<Text> EmptyBoxText;
    std::vector<std::shared_ptr<Picture>> GiftReasonImages;  // by RedeemCodeData::RedeemReasonType
    Ref<Button> ClearRecordButton;
    Ref<SubBox> ClearQuestion;
    Ref<Text> ShowLockedButtonText;

    void Init() override;
    void Refresh();  // as the gifts are known now
    void RedeemGift(GiftBoxItemCell& cell);
    void ClearRedeemRecord();
    void FilterLockedOnlyButtonOnClick();
    void UpdateClearAllButton();

    void OnCreate() override;
    void Describe(Fields& f) override;

private:
    void SortCell();
    void ApplyFilter();

    std::vector<Ref<GiftBoxItemCell>> cells;
    bool isDisplayingAll = true;
};

}  // namespace game
