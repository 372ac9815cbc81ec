#include "game/data/abilities/BuffScriptableObject.h"

#include "engine/drawing/pictures/Picture.h"
#include "game/actions/core/CharactorAction.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/units/Character.h"
#include "game/control/groups/CharacterGroup.h"

namespace game {

// Is it an amount on a stat, and nothing that acts from time to time? Only such an amount has an opposite.
static bool AddsUp(BuffType type) {
    const BuffKind kind = KindOf(type);
    return kind != BuffKind::Passive && kind != BuffKind::Effect;
}

// Undoes a minions' buff on the leader, who also belongs to the group.
static std::shared_ptr<Buff> Reverse(const Buff& buff) {
    auto reverse = std::make_shared<Buff>();
    reverse->buffName = buff.buffName + "-Reverse";
    reverse->buffMultiplier = BuffMultiplier::Independent;
    for (const std::shared_ptr<BuffProperty>& entry : buff.properties)
        if (AddsUp(entry->buffType)) reverse->SetTypeValue(entry->buffType, -entry->amount);
    return reverse;
}

void BuffScriptableObject::ApplyBuff(const Ref<CharacterGroup>& group, float time, const Ref<CharactorAction>& from, bool skipRecalculate) {
    if (!buff || !group) return;
    buff->Init();
    if (isTeamBuff) return group->AddGroupBuff(buff, time, from, skipRecalculate);  // later members get it, too
    if (group->characters.empty()) return;
    const Ref<Character> leader = group->characters.front();
    if (isTeamBuffExcludeSelf) {
        const Ref<Character> giver = from ? from->character : nullptr;
        for (const Ref<Character>& member : std::vector(group->characters))
            if (!giver || member != giver) member->SetUpBuff(buff, from, time, /*forceStack=*/false, skipRecalculate);
    } else if (toHeroBuff || !toMinionBuff) {
        leader->SetUpBuff(buff, from, time, /*forceStack=*/false, skipRecalculate);
    } else {
        group->AddGroupBuff(buff, time, from, skipRecalculate);
        leader->SetUpBuff(Reverse(*buff), from, time, /*forceStack=*/false, skipRecalculate);
    }
}

std::shared_ptr<BuffScriptableObject> BuffScriptableObject::Clone() const {
    auto copy = std::make_shared<BuffScriptableObject>(*this);
    if (buff) copy->buff = Buff::DeepCopyBuff(*buff);
    return copy;
}

void BuffScriptableObject::Describe(Fields& f) {
    FIELDS(isTeamBuff, isTeamBuffExcludeSelf, toHeroBuff, toMinionBuff, buff, dropItemKey, dropItemRate, inGameExpBonusRate,
           ReviveSpeedRate, skillName, description, skillIcon);
}

}  // namespace game
