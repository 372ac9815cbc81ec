#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/Prelude.h"
#include "game/actions/core/ActionSituation.h"
#include "game/combat/buffs/AdditionalPassiveSkill.h"
#include "game/combat/buffs/BuffHolder.h"

namespace game {

class Character;

// Units that are updated, moved and buffed together. The first one leads.
class CharacterGroup : public Component, public BuffHolder {
public:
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
    virtual float Sight() const { return actionRange; }  // metres from the group within which it engages
    Ref<Character> Leader() const;                       // none without members
    std::vector<Ref<Character>> Followers() const;

    // --- Moving ---
    void Pause(bool isPause);
    // Puts a unit at a place to which no whole way leads.
    static void TeleportIfPathBroken(const Ref<Character>& character, const glm::vec3& position);

    // --- Group buffs: every member adds these sheets into its own stats, and has their passives ---
    PropertyContainer buffProperties;
    PropertyContainer buffIndependentProperties;
    // `time` of 0 or less: until it is removed. Otherwise a running timer of the same name makes it do nothing.
    void AddGroupBuff(const BuffRef& buff, float time, const Ref<CharactorAction>& from, bool skipRecalculate);
    void ApplyGroupBuff(const BuffRef& buff, const Ref<CharactorAction>& from, bool skipBasicRecalculate);  // amounts alone
    void RemoveGroupBuff(const BuffRef& buff);
    void RemoveGroupBuff(const std::string& buffName, bool clearAll);  // without `clearAll` the first of that name
    void RemoveAllGroupBuff();
    // Of a passive that comes and goes with a status: without timer and looks. Does nothing when it is so already.
    void HoldBuff(const BuffRef& buff, bool isOn);
    void CharactersReCalculateBuff(BuffType type);

    // --- Passives that follow the leader's HP or SP. Without a target their buff is the group's. ---
    void AddLeaderStatusBuff(const BuffRef& buff, const Ref<Character>& target);
    void RemoveLeaderStatusBuff(const BuffRef& buff);
    void CheckLeaderStatusBuff(AdditionalPassiveSkill::Type passiveType);
    void CheckLeaderStatusTriggerAction(ActionSituation::ConditionStatusTarget paramType, BuffType buffType);

    void OnCreate() override;
    void Describe(Fields& f) override;

protected:
    void PlaceAheadOfLeader(const glm::vec3& dir, float metres);
    void UpdateMembers();
    void CheckBuffTimers();
    void CheckPeriodicEffects();

private:
    template <class F> void Each(F&& call);  // of the members there are now
    const std::string& HolderName() const override { return object->name; }
    PropertyContainer& Sheet(bool isIndependent) override { return isIndependent ? buffIndependentProperties : buffProperties; }
    void SwitchOn(BuffType type, float amount) override;
    void SwitchOff(const BuffRef& buff, BuffType type) override;
    void ApplyPassiveSkillEffect(const PassiveRef& skill, bool isAdd) override;
    void FollowLeader(const BuffRef& buff, bool isOn) override;
    void PutProperty(const BuffRef& buff, const BuffProperty& property, const Ref<CharactorAction>& from);
    void RemoveGroupBuffProperties(const BuffRef& buff);
    void GroupBuffMultiplierHandle(const BuffRef& buff, const std::vector<BuffType>& types);
    void HealMembers(const Buff& buff, float share, const BuffEffect& heal);
    void ShowImmunity(bool isOn);
    void RecalculateFor(Character& character);
    void ForgetLeaderStatusOf(const Ref<Character>& character);

    OrderedMap<PassiveRef, Ref<Character>> leaderStatusReferenceBuffs;
    std::vector<BuffRef> changing;  // that are being held or dropped right now
};

}  // namespace game
