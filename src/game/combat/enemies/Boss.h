#pragma once

#include "game/combat/enemies/Enemy.h"

namespace game {

class EnemySpawnRoom;

// The boss of a level or a raid. The run shows its HP in several bars.
class Boss : public Enemy {
public:
    bool SendRecordToServer = false;  // the fight's time goes to the ranking
    bool HideCursor = false;
    float startImmuneTime = 0;  // seconds, from when its bar is set up
    bool isFinalForm = false;
    float nextWaveDelay = 0;  // real seconds from the end of its death's motion to the clearing of the room
    float zooming = 1.3f;     // of the camera

    // --- The same action hurts less and less: in bands of damage, each weaker than the one before ---
    float damageReduceTriggerPercentage = 0;  // band as a share of MaxHP
    int damageReduceTriggerLevelDivide = 0;   // levels for each division of the band; 0: no reduction
    float damageReductInitPercentage = 0;     // less for each band, between 0 and 1
    OrderedMap<Ref<CharactorAction>, float> ReceivedDamages;
    float damageReduceTriggerHPLine = 0;    // band in HP; 0: no reduction
    int maxReduceCount = 0;                 // number of the last band
    Ref<CharactorAction> currCachedAction;  // whose hit is being taken
    bool cachedReduceDamage = false;        // the hit was reduced
    float receivedDamage = 0;               // in all

    // --- A hit ends at the edge of the current bar, and a broken bar gives immunity ---
    bool HPLock = false;
    float HPBarBreakImmuneTime = 0;  // seconds
    float HPBarBreakImmuneTimer = 0;
    bool DisplayHPBarImmuneText = false;
    bool HPBarImmuning = false;

    static inline Sequence deathTweens;  // slow motion

    Side OwnSide() const override { return Side::Boss; }
    void Init() override;
    void CheckSpecialState() override;
    void InitHpBar() override;
    void Heal(float amount, bool byPotion, bool displayText, bool healLink, bool triggerOnHealAction) override;
    float TakeHit(const Hit& hit) override;
    bool readyToHit() const override;
    void DisplayDamageText(Side side, float damage, const glm::vec3& position, bool isHeal, bool isCrit, bool reduceDamage) override;
    float DamageCalculate(float damage, Side side, DamageKind type, float floatingRate, bool isCrit, bool defSuccess,
                          bool linkDamage) override;
    void ReduceHPByDamage(float damage) override;
    void CheckStateAfterDamagedCore() override;
    void Death(bool isFall) override;
    Routine DeathIEnumerator(float time) override;
    bool IsExecutedBy(const Ref<Character>& executer) override;
    void SetUpBuff(const BuffRef& buff, const Ref<CharactorAction>& from, float time, bool forceStack, bool skipBasicRecalculate) override;
    void RemoveBuff(const BuffRef& buff, bool skipVisualRemove) override;
    using Character::RemoveBuff;
    void RandomLevel() override;
    void ReplaceUpper();  // takes over another enemy component of its object
    void Describe(Fields& f) override;

protected:
    bool RefusesHit(float damage, bool ignoreImmune, bool showWord) override;
    CoinKind Coins() const override { return BossCoins; }
    std::pair<float, int> LootChance() const override;
    void ReportDeath(const Ref<EnemyGroup>&) override {}  // its room waits until it is gone

private:
    Ref<EnemySpawnRoom> ItsRoom() const;  // none for one that was summoned
    float DamageReduceHandle(float damage, const Ref<CharactorAction>& action);
    void SlowMotion();
    void LeaveBossState();
};

}  // namespace game
