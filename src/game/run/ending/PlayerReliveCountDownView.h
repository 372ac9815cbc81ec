#pragma once

#include "engine/motion/Tween.h"
#include "game/Prelude.h"
#include "game/shell/screens/BackEntry.h"
#include "game/shell/screens/Holds.h"

namespace game {

class AdsCell;

// The offer to revive a defeated party, for gems or an advert. It runs out after some seconds.
class PlayerReliveCountDownView : public Component {
public:
    Ref<Text> PlayerReliveCountDownText;
    Ref<Image> PlayerReliveFill;
    Ref<AdsCell> ReliveAdsCell;  // its parent is shown only now and then
    Ref<Text> ReliveGemText;
    Ref<Object> InGameShopConfirmBox;  // sells gems to who has too few

    void Init(bool afterAdvert);  // one that failed or was left early is offered again
    void SpendGemButtonOnClick();
    void StopReliveCountDown(bool enoughGem);       // the time goes on; without enough gems the shop's box opens
    void StopPlayerReliveCountDown(bool gameOver);  // closes the offer, and with `gameOver` ends the run
    void RestartReliveCountDown();                  // after an advert that failed
    void CloseGemPopup();

    void OnFocus(bool focused) override { isAway = !focused; }
    void Describe(Fields& f) override;

private:
    Routine PlayerReviveCountDown();
    void OpenGemPopup();

    Routine playerReliveCoroutine;
    Tween reviveTweener;
    BackEntry back;
    TimeHold time;
    bool isAway = false;  // the window has no focus
};

}  // namespace game
