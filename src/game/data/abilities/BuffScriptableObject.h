#pragma once

#include <memory>
#include <string>

#include "game/Prelude.h"

namespace game {

class Buff;
class CharacterGroup;
class CharactorAction;

// A buff with the rule of who in a group gets it. One record is shared by all that name it.
class BuffScriptableObject : public Asset {
public:
    bool isTeamBuff = false;             // the whole group, as a group buff
    bool isTeamBuffExcludeSelf = false;  // all but the one whose action gives it
    bool toHeroBuff = false;             // the leader
    bool toMinionBuff = false;           // the group, but not the leader
    std::shared_ptr<Buff> buff;
    std::string dropItemKey;  // loot whose drop rate the group changes
    float dropItemRate = 0;
    float inGameExpBonusRate = 0;
    float ReviveSpeedRate = 0;
    std::string skillName;  // this and two below: shown for a minion's passive
    std::string description;
    std::shared_ptr<Picture> skillIcon;

    // Gives the buff to members of the group. `time` above 0 ends it after these seconds.
    void ApplyBuff(const Ref<CharacterGroup>& group, float time, const Ref<CharactorAction>& from, bool skipRecalculate);
    std::shared_ptr<BuffScriptableObject> Clone() const;  // with a buff of its own

    void Describe(Fields& f);
};

}  // namespace game
