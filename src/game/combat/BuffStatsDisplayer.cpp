#include "game/combat/BuffStatsDisplayer.h"

#include "engine/drawing/Picture.h"
#include "engine/text/Numbers.h"
#include "engine/views/Image.h"
#include "engine/views/Text.h"
#include "game/combat/Buff.h"
#include "game/combat/IconPop.h"
#include "game/shell/PoolingManager.h"

namespace game {

static const ComponentType& type = ComponentType::Register<BuffStatsDisplayer>("BuffStatsDisplayer");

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

void BuffStatsDisplayer::RemoveBuff() {
    if (PoolingManager::instance) PoolingManager::instance->HideGameObject(object);
}

void BuffStatsDisplayer::Describe(Fields& f) {
    Component::Describe(f);
    f("cdTimerRing", cdTimerRing);
    f("buffIcon", buffIcon);
    f("buffIconForEffect", buffIconForEffect);
    f("countText", countText);
}

} // namespace game
