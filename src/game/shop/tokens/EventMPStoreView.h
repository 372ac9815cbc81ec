#pragma once

#include "game/shell/screens/PopUpViewBase.h"

namespace game {

class LimitEvent;
class MessageProductPopUpView;
class MPStoreCell;
class SubBox;

// An event's store, for its own tokens or for coins. It exists only while it is open.
class EventMPStoreView : public PopUpViewBase {
public:
    static inline Ref<EventMPStoreView> instance;

    Ref<Image> BannerImage;
    std::vector<std::shared_ptr<Picture>> BannerSprites;  // plain, Chinese, Japanese, Korean; fewer: it stays as laid out
    Ref<Object> EventEndCover;
    Ref<Text> TimerText;
    Ref<Image> MPIconImage;
    Ref<Text> RemainMPText;
    std::vector<Ref<Object>> MPCellContainers;  // rows, by a product's EventRare
    Ref<MPStoreCell> cell;                      // a template
    Ref<SubBox> InfoViewPopUp;
    Ref<Object> MessageButtonObject;  // may be none
    Ref<MessageProductPopUpView> messaageProductPopUpView;
    std::shared_ptr<LimitEvent> eventData;

    using PopUpViewBase::Init;
    void Init(const std::shared_ptr<LimitEvent>& ev);
    void SetEventEnded(const LimitEvent& event, bool hasEnded);  // shows its end cover, when it is that event's store
    void UpdateMPCountText();
    void CloseSelf() { ClosePopUp(); }
    void InfoButtonOnClick();
    void MessageDisplayButtonOnClick() { MessageDisplayAutoPopUp(0); }
    void MessageDisplayAutoPopUp(int index);  // of the page

    void Describe(Fields& f) override;

private:
    void ChooseBanner();

    std::vector<Ref<MPStoreCell>> cells;
    Ref<MPStoreCell> messageCell;  // none: it sells no message
};

}  // namespace game
