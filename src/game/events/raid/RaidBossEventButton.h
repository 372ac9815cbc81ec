#pragma once

#include "game/Prelude.h"

namespace game {

class RaidBossEvent;

// Among the world page's event buttons: leads to the raid, and from there back to the acts.
class RaidBossEventButton : public Component {
public:
    std::vector<Ref<Object>> ButtonImages;  // the way back, the raid
    Ref<Text> ButtonText;
    bool inTitleView = true;                     // the world page shows the acts
    std::shared_ptr<RaidBossEvent> cachedEvent;  // set by the shop

    void SetUp(bool inTitleView);
    void UpdateLanguage();
    void OnClickHandle();

    void Describe(Fields& f) override;
};

}  // namespace game
