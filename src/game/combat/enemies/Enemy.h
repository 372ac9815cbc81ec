#pragma once

#include <memory>

#include "game/combat/units/Character.h"

namespace game {

class EnemyDropScriptableObject;
class EnemyGroup;
struct LootData;

// An opponent of the party.
class Enemy : public Character {
public:
    enum CoinKind { NormalCoins, EliteCoins, BossCoins, GivenCoins };  // GivenCoins: count and value are the caller's

    bool willDropItemWhenDeath = true;
    bool isElite = false;  // twice the size, half as many levels again, better drops
    bool cannotElite = false;
    bool enlarged = false;
    std::shared_ptr<EnemyDropScriptableObject> mustDropItems;
    bool mustDropItemsCompletelyOverride = false;  // nothing else when that gives nothing
    float randomSize = 0.4f;                       // spread, 0 to 1; 0: no size and elite roll
    int extraLevel = 0;
    bool defaultNoHP = false;
    std::shared_ptr<LootData> droppedLoot;  // for the card that it drops

    virtual void RandomLevel();  // level, size, elite

    static void DropCoin(int enemyType, const glm::vec3& position, int coinCount, int coinAmount);
    static int DropStoneAmount(int amountIndex);
    void NormalEnemyDropItem(bool levelFixedDrop);
    // `jumpType`: -1 lies there, 0 is thrown, 1 jumps up from the ground.
    void GenerateItem(const std::string& itemKey, const glm::vec3& position, int jumpType, bool destroyWithLevel);

    Side OwnSide() const override { return Side::Enemy; }
    void Init() override;
    void BasicUpdate() override;
    void DataUpdate() override;
    void InitHpBar() override;
    void CheckStateAfterDamagedCore() override;
    void Death(bool isFall) override;
    Routine DeathIEnumerator(float time) override;
    void Describe(Fields& f) override;

protected:
    void RefreshStat(BuffType type) override;
    bool HidesFullHpBar() const override { return true; }
    virtual CoinKind Coins() const { return isElite ? EliteCoins : NormalCoins; }
    static float LootRoll();
    virtual std::pair<float, int> LootChance() const;           // the roll, and the size of what it gives
    virtual void ReportDeath(const Ref<EnemyGroup>& itsGroup);  // to the room or spawner that sent it

private:
    void RewardKill();
    void DropPartyItems();
    void BlackenModel();
};

}  // namespace game
