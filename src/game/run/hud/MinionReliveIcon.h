#pragma once

#include "game/Prelude.h"

namespace game {

// A minion that fell, with the seconds until it is back.
class MinionReliveIcon : public Component {
public:
    Ref<Image> minionIcon;
    Ref<Image> border;
    Ref<Text> countDownText;

    void Init(int id);
    void ShowSeconds(float left);
    void MoveOut();     // its clip ends with HideObject
    void HideObject();  // back to the pool

    void Describe(Fields& f) override;
};

}  // namespace game
