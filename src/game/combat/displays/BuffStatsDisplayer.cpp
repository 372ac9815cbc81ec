#include "game/combat/displays/BuffStatsDisplayer.h"

#include "engine/drawing/pictures/Picture.h"
#include "engine/text/Numbers.h"
#include "engine/views/widgets/Image.h"
#include "engine/views/widgets/Text.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/displays/IconPop.h"
#include "game/combat/displays/PooledEffect.h"

namespace game {

REGISTER(BuffStatsDisplayer);

void BuffStatsDisplayer::Init(const std::shared_ptr<Buff>& buff, float time) {
    buffIcon->SetPicture(buff->buffIcon);
    maxTime = remainTime = time;
    cdTimerRing->fill = 1;
    countText->text.clear();
    PopIcon(buffIconForEffect, buffIcon->picture, 3);
}

void BuffStatsDisplayer::UpdateState(const std::shared_ptr<Buff>&, float time, int count) {
    if (time != 0) maxTime = time;
    remainTime = maxTime;
    cdTimerRing->fill = 1;
    countText->text = ToText(count);
    PopIcon(buffIconForEffect, buffIcon->picture, 1.4f);
}

void BuffStatsDisplayer::OnUpdate() {
    if (maxTime <= 0 || cdTimerRing->fill <= 0) return;
    remainTime -= Time::delta;
    cdTimerRing->fill = std::max(remainTime / maxTime, 0.f);
}

void BuffStatsDisplayer::RemoveBuff() { ReturnToPool(object); }

void BuffStatsDisplayer::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(cdTimerRing, buffIcon, buffIconForEffect, countText);
}

}  // namespace game
