#pragma once

#include <string>

#include "game/Prelude.h"

namespace game {

// Opens their tab. False, and the player is told why: it is still locked.
bool ShowSpecialLevels();

// An event's button that opens a panel of further buttons: the view of its own key and "_Panel".
class OpenPanelButton : public Component {
public:
    Ref<Text> CountDownText;  // may be none
    std::string selfKey;      // set by the shop

    void OpenPanel();

    void Describe(Fields& f) override;
};

// An event's button that leads to its row of bosses.
class BossLoopButton : public Component {
public:
    std::string cachedEventKey;  // set by the shop

    static void ShowBossLoop(const std::string& key);  // or only the special levels, when they hold no such one
    void BossLoopDungeonButtonOnClick() { ShowBossLoop(cachedEventKey); }

    void Describe(Fields& f) override;
};

}  // namespace game
