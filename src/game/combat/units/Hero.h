#pragma once

#include "game/combat/units/Character.h"

namespace game {

class MuiltBar;
class SummonController;

// A unit of the player's party. Minions are heroes, too.
//
// Its stats and buffs also go to the units it has summoned.
class Hero : public Character {
public:
    int defaultHairID = 0;
    int SPMax = 0;
    int SkillCount = 1;  // charges; above 1 the bar shows as many parts
    bool canCastWithoutTarget = false;
    bool isReadyForAttack = false;  // for CheckCondition, which nothing calls
    Ref<Text> HPBarText;            // twice the HP; none for minions
    Ref<MuiltBar> muiltBar;
    Ref<SummonController> summonController;
    Ref<Object> skillSE;  // sound of a skill in progress
    float damage = 0;

    Hero() { damagedImmuneTime = 0.3f; }
    void SetUpIdleModel();  // only to be looked at

    void Init() override;
    void DataUpdate() override;
    void ExternalForceApply() override;
    void InitHpBar() override;
    void SetHPBarPosition(bool forceSet) override;
    void FaceTarget(const glm::vec3& position) override;
    void FaceTarget(const Ref<Object>& target) override;
    void Heal(float amount, bool byPotion, bool displayText, bool healLink, bool triggerOnHealAction) override;
    void CheckStateAfterDamaged(float damage, bool blocked) override;
    void Death(bool isFall) override;
    Routine DeathIEnumerator(float time) override;
    void TryToSetAgent(bool isEnable, bool activeTrigger) override;
    void CheckBuffVisualEffect(const BuffRef& buff, bool isAdd, bool subVisualEffect) override;
    void AddBuffProperties(const BuffRef& buff, const Ref<CharactorAction>& from, bool skipBasicRecalculate, bool isPuppet) override;
    void TakeOff(const BuffRef& buff, int stacks) override;
    void BuffMultipliersCalculateApply(const std::vector<BuffType>& types) override;
    void InitProperty(BuffType type, float value) override;
    void Describe(Fields& f) override;

    void ShowHP();  // the number, and red and beating when it is about to fall

protected:
    void CheckCondition();
    bool RefusesHit(float damage, bool ignoreImmune, bool showWord) override;
    void RefreshStat(BuffType type) override;
    float DefenceWeight() const override { return 2; }
    float CameraShakeRate() const override { return 4; }

private:
    Tween dangerBeat;       // of its bar
    double warnedAt = -60;  // game time
    double barStaysUpUntil = 0;
    glm::vec4 barColour{1};
    std::vector<Ref<Character>> Sons() const;  // that are alive
    void UpdateWalkSpeed();
    void TurnByAction();
    void SetUpHudBar();
    void SetUpSkillBar();
    void LeaveRelivePoint();
    void MoveGroupHere();
};

}  // namespace game
