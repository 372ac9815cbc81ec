#pragma once

#include "game/events/raid/RaidBossEventButton.h"
#include "game/shell/screens/PopUpViewBase.h"

namespace game {

// The raid's rules: before the first visit, and on request.
class RaidBossModeIntroViewController : public PopUpViewBase {
public:
    Ref<Image> RaidBossBanner;
    Ref<Object> CloseButton;
    Ref<Text> EnterButtonText;

    using PopUpViewBase::Init;
    void Init(const std::string& eventKey);
    void Init(const Ref<RaidBossEventButton>& button);  // it leads on to the raid
    void EnterButtonOnClick();

    void Describe(Fields& f) override;

private:
    Ref<RaidBossEventButton> cachedEventButton;
};

}  // namespace game
