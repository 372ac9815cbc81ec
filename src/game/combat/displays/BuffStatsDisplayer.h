#pragma once

#include <memory>

#include "game/Prelude.h"

namespace game {

class Buff;

// The icon of a boss's buff, with a ring for its time and the number of its stacks.
class BuffStatsDisplayer : public Component {
public:
    Ref<Image> cdTimerRing;
    Ref<Image> buffIcon;
    Ref<Image> buffIconForEffect;
    Ref<Text> countText;
    float maxTime = 0;  // seconds; 0: without an end
    float remainTime = 0;

    void Init(const std::shared_ptr<Buff>& buff, float time);
    void UpdateState(const std::shared_ptr<Buff>& buff, float time, int count);
    void RemoveBuff();

    void OnUpdate() override;
    void Describe(Fields& f) override;
};

}  // namespace game
