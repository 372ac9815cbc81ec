#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/Prelude.h"
#include "game/actions/core/ActionSituation.h"
#include "game/combat/buffs/AdditionalPassiveSkill.h"
#include "game/combat/buffs/BuffLedger.h"
#include "game/combat/buffs/PropertyContainer.h"

namespace game {

class Buff;
class BuffScriptableObject;
class Character;
class CharactorAction;

// Units that are updated, moved and buffed together. The first one leads.
class CharacterGroup : public Component {
public:
    using BuffRef = std::shared_ptr<Buff>;
    using PassiveRef = std::shared_ptr<AdditionalPassiveSkill>;

    std::vector<Ref<Character>> characters;
    float actionRange = 4;  // metres
    glm::vec3 currMovingDir{0};
    Ref<Object> FollowerPrefab;  // template of a following point

    virtual void Init();  // forgets all buffs; members stay
    virtual void BasicUpdate();
    virtual void AddNewMember(const Ref<Character>& character);
    virtual void RemoveMember(const Ref<Character>& character);
    virtual void MoveToDirection(const glm::vec3& dir);
    virtual void MoveAllMemeber() {}
    virtual void Destroy();
    Ref<Character> Leader() const;  // none without members
    std::vector<Ref<Character>> Followers() const;

    // --- Moving ---
    glm::vec3 NewLocalPosition(const Ref<Character>& character) const;  // of its following point, from the group
    void GameEndMovingAll(const glm::vec3& position);                   // the followers gather there
    void Pause(bool isPause);
    // Puts a unit at a place to which no whole way leads.
    static void TeleportIfPathBroken(const Ref<Character>& character, const glm::vec3& position);

    // --- Group buffs: every member adds these sheets into its own stats ---
    PropertyContainer buffProperties;
    PropertyContainer buffIndependentProperties;
    std::vector<BuffRef> buffs;
    std::vector<BuffRef> independentBuffs;
    std::vector<BuffRef> buffsMultipliers;
    std::vector<PassiveRef> passiveSkills;  // of every member, later ones too
    float groupAttackRestoreBuff = 0;
    float groupAttackRestorePercentageBuff = 0;
    float groupInGameExpBuff = 1;
    float groupReviveBuff = 1;
    // `time` of 0 or less: until it is removed. A running timer of the same name makes it do nothing.
    void AddGroupBuff(const BuffRef& buff, float time, const Ref<CharactorAction>& from, bool skipRecalculate);
    void ApplyGroupBuff(const BuffRef& buff, const Ref<CharactorAction>& from, bool skipBasicRecalculate);  // amounts alone
    void RemoveGroupBuff(const BuffRef& buff);
    void RemoveGroupBuff(const std::string& buffName, bool clearAll);  // without `clearAll` the first of that name
    void RemoveAllGroupBuff();
    // Of a passive that comes and goes with a status: without timer and looks. Does nothing when it is so already.
    void HoldBuff(const BuffRef& buff, bool isOn);
    void MinionAddGroupBuff(const std::shared_ptr<BuffScriptableObject>& script, float time, const Ref<CharactorAction>& from);
    void MinionRemoveGroupBuff(const std::shared_ptr<BuffScriptableObject>& script);
    void CharactersReCalculateBuff(BuffType type);

    // --- Passives that follow the leader's HP or SP. Without a target their buff is the group's. ---
    void AddLeaderStatusBuff(const BuffRef& buff, const Ref<Character>& target);
    void RemoveLeaderStatusBuff(const BuffRef& buff);
    void CheckLeaderStatusBuff(AdditionalPassiveSkill::Type passiveType);
    void CheckLeaderStatusTriggerAction(ActionSituation::ConditionStatusTarget paramType, BuffType buffType);

    // --- Drops ---
    OrderedMap<std::string, float> dropRateDict;  // chance by item key
    void AddDropRate(const std::shared_ptr<BuffScriptableObject>& script);
    void ReduceDropRate(const std::shared_ptr<BuffScriptableObject>& script);
    static bool IsCommonDropItem(const std::string& itemKey);

    void OnCreate() override;
    void Describe(Fields& f) override;

protected:
    static constexpr std::size_t LARGE_PARTY = 6;  // members from which it spreads wider

    void PlaceAheadOfLeader(const glm::vec3& dir, float metres);
    void UpdateMembers();
    void CheckBuffTimers();
    void CheckPeriodicEffects();

private:
    template <class F> void Each(F&& call);  // of the members there are now
    std::vector<BuffRef>& ListFor(const Buff& buff);
    bool Holds(const BuffRef& buff);
    void PutAmount(const BuffRef& buff, const BuffProperty& property, const Ref<CharactorAction>& from);
    void PutPassive(const BuffRef& buff);
    void TakePassive(const BuffRef& buff);
    void Unregister(const BuffRef& buff, BuffType type);
    void RemoveGroupBuffProperties(const BuffRef& buff);
    void GroupBuffMultiplierHandle(const BuffRef& buff, const std::vector<BuffType>& types);
    void ShowRestore();
    void HealPeriodically();
    void BecomeImmunePeriodically();
    void ShowImmunity(bool isOn);
    void RecalculateFor(Character& character);
    void ForgetLeaderStatusOf(const Ref<Character>& character);

    struct PeriodHeal {
        Ref<CharactorAction> action;  // that applied it; may be none
        float value = 0;              // of a heal by value
    };
    OrderedMap<BuffRef, double> buffTimes;  // when each timed one ends; one of a name at a time
    OrderedMap<BuffRef, PeriodHeal> healBuffs;
    OrderedMap<BuffRef, double> groupPeriodHealBuffs;
    std::vector<BuffRef> keepGainingSPBuffs;
    OrderedMap<BuffRef, double> groupPeriodGainSPBuffs;
    OrderedMap<BuffRef, std::pair<double, double>> periodImmuneBuffs;
    OrderedMap<BuffRef, double> periodApplyBuffs;
    OrderedMap<PassiveRef, Ref<Character>> leaderStatusReferenceBuffs;
    std::vector<BuffRef> changing;  // that are being held or dropped right now
    BuffLedger ledger;
    PropertyContainer restoreByDamage, restoreByHP;  // AttackRestore of its buffs
};

}  // namespace game
