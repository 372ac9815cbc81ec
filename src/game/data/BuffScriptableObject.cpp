/*
 * Gives a configured buff to a character group, picking the receivers by the team, hero and minion
 * flags. ApplyBuff prepares the buff, then sets it on the whole group or on single members. When
 * only minions should have it, the whole group gets it and the leader also gets a negated copy
 * from Reverse. Clone yields an object whose buff can be changed apart from the original's.
 */
#include "game/data/BuffScriptableObject.h"

#include "engine/drawing/Picture.h"
#include "game/actions/CharactorAction.h"
#include "game/combat/Buff.h"
#include "game/combat/Character.h"
#include "game/control/CharacterGroup.h"

namespace game {

// Is it an amount on a stat, and nothing that acts from time to time? Only such an amount has an opposite.
static bool AddsUp(BuffType type) {
    // A buff type that isn't listed here counts as a stat amount, so a new type that acts over
    // time needs its own case.
    switch (type) {
    case BuffType::PassiveSkill:
    case BuffType::PeriodHeal:
    case BuffType::KeepGainingSP:
    case BuffType::Immune:
    case BuffType::PeriodApplyBuffCooldownDuration:
    case BuffType::NonAttackApplyBuffDuration:
    case BuffType::KeepAttackApplyBuffDuration: return false;
    default: return true;
    }
}

// Undoes a minions' buff on the leader, who also belongs to the group.
static std::shared_ptr<Buff> Reverse(const Buff& buff) {
    auto reverse = std::make_shared<Buff>();
    reverse->buffName = buff.buffName + "-Reverse";
    reverse->buffMultiplier = BuffMultiplier::Independent;
    // An amount of 0.2 goes in as -0.2, so the two sum to zero. Types that act over time get no
    // counterpart.
    for (const std::shared_ptr<BuffProperty>& entry : buff.properties)
        if (AddsUp(entry->buffType)) reverse->SetTypeValue(entry->buffType, -entry->amount);
    return reverse;
}

void BuffScriptableObject::ApplyBuff(const Ref<CharacterGroup>& group, float time, const Ref<CharactorAction>& from, bool skipRecalculate) {
    if (!buff || !group) return;
    buff->Init();
    if (isTeamBuff) return group->AddGroupBuff(buff, time, from, skipRecalculate);      // later members get it, too
    // The paths below need a leader, while the team buff above is handed over even when the group
    // is empty.
    if (group->characters.empty()) return;
    const Ref<Character> leader = group->characters.front();
    if (isTeamBuffExcludeSelf) {
        const Ref<Character> giver = from ? from->character : nullptr;
        // Loops over a copy of the member list, so a change to the group during SetUpBuff can't
        // break the iteration. Without a known giver nobody is left out.
        for (const Ref<Character>& member : std::vector(group->characters))
            if (!giver || member != giver) member->SetUpBuff(buff, from, time, false, skipRecalculate);
    } else if (toHeroBuff || !toMinionBuff) {
        // Also taken when neither flag is set; with both set, the hero flag wins.
        leader->SetUpBuff(buff, from, time, false, skipRecalculate);
    } else {
        group->AddGroupBuff(buff, time, from, skipRecalculate);
        leader->SetUpBuff(Reverse(*buff), from, time, false, skipRecalculate);
    }
}

std::shared_ptr<BuffScriptableObject> BuffScriptableObject::Clone() const {
    auto copy = std::make_shared<BuffScriptableObject>(*this);
    // The member-wise copy still points to the same buff, so it gets a deep copy of its own.
    if (buff) copy->buff = Buff::DeepCopyBuff(*buff);
    return copy;
}

void BuffScriptableObject::Describe(Fields& f) {
    f("isTeamBuff", isTeamBuff);
    f("isTeamBuffExcludeSelf", isTeamBuffExcludeSelf);
    f("toHeroBuff", toHeroBuff);
    f("toMinionBuff", toMinionBuff);
    f("buff", buff);
    f("dropItemKey", dropItemKey);
    f("dropItemRate", dropItemRate);
    f("inGameExpBonusRate", inGameExpBonusRate);
    f("ReviveSpeedRate", ReviveSpeedRate);
    f("skillName", skillName);
    f("description", description);
    f("skillIcon", skillIcon);
}

} // namespace game
