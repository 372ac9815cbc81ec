// What an enemy leaves behind.
#include "engine/navigation/Navigation.h"
#include "engine/physics/Body.h"
#include "game/actions/melee/MeleeAttack.h"
#include "game/combat/enemies/Boss.h"
#include "game/control/groups/HeroGroup.h"
#include "game/control/input/InputController.h"
#include "game/data/tables/EnemyDropScriptableObject.h"
#include "game/data/tables/LevelDropRateScriptableObject.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/flow/RunState.h"
#include "game/run/items/MapItem.h"
#include "game/run/levels/LevelManager.h"
#include "game/run/maps/MapData.h"
#include "game/run/maps/MapManager.h"
#include "game/shell/device/SettingMenuManager.h"
#include "game/shell/scenes/PoolingManager.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

namespace {

constexpr const char* LOOT_CARD = "Item_Loot";

int RunLevel() { return LevelManager::instance->calculatedLevel; }

// Before the party's rate multiplies it.
int BaseCoinCount(int enemyType, float rate) {
    const float level = static_cast<float>(RunLevel());
    switch (enemyType) {
        case Enemy::NormalCoins: return rate < Random::Value() ? 0 : static_cast<int>(Random::Range(1.f, 1.5f) + level / 15);
        case Enemy::EliteCoins: return static_cast<int>(Random::Range(2.5f, 4.f) + level / 6);
        case Enemy::BossCoins: return static_cast<int>(Random::Range(10.f, 15.f) + level * 0.5f);
        default: return 0;
    }
}

// A rate of 2.3 gives three times the coins, or four with a chance of 0.3; one of 1.5 half the time two or three times.
int Multiplied(int count, float rate) {
    if (rate <= 1 || Random::Value() > rate - 1) return count;
    const float whole = std::floor(rate);
    const int extra = rate - whole >= Random::Value() ? 1 : 0;
    return count * (static_cast<int>(whole) + 1 + extra);
}

int MostCoins() { return std::clamp(100 / (CoinItem::AvailableCoinCount + 1), 1, SettingMenuManager::isHighQuality ? 4 : 2); }

void SpawnCoin(const glm::vec3& position, std::int64_t value) {
    PoolingManager::instance->GetGameObject(
        ReferenceAssets::AddCoinItemKey,
        [position, value](const Ref<Object>& item) {
            item->SetPosition(position + glm::vec3(0, 1, 0));
            item->SetActive(true);
            if (const Ref<CoinItem> coin = item->GetComponent<CoinItem>()) coin->Init(value);
            if (const Ref<Body> body = item->GetComponent<Body>()) body->velocity = MeleeSplashAttack::SplashVector(1.5f);
        },
        QuestManager::instance->coinContainer, [value] { QuestManager::instance->AddInGameCoin(value); });
}

// Where a dropped item lands, and how fast it leaves.
void Throw(const Ref<Object>& item, const glm::vec3& position, int jumpType) {
    const Ref<Body> body = item->GetComponent<Body>();
    glm::vec3 velocity(0);
    if (jumpType == -1) {
        item->SetPosition(position);
    } else if (jumpType == 0) {
        item->SetPosition(position + glm::vec3(0, 1, 0));
        velocity = MeleeSplashAttack::SplashVector(1.5f);
    } else if (jumpType == 1) {
        if (const std::optional<glm::vec3> ground = Navigation::NearestPoint(position, 10)) item->SetPosition(*ground + glm::vec3(0, 1, 0));
        velocity = {0, 9, 0};
    }
    if (body) body->velocity = velocity;
}

}  // namespace

void Enemy::DropCoin(int enemyType, const glm::vec3& position, int coinCount, int coinAmount) {
    const Ref<HeroGroup> party = InputController::instance->players;
    if (!party->dropRateDict.contains(ReferenceAssets::AddCoinItemKey)) return;
    std::int64_t value = coinAmount;
    int count = coinCount;
    if (enemyType != GivenCoins) {
        const float rate = party->dropRateDict.at(ReferenceAssets::AddCoinItemKey);
        value = QuestManager::instance->valuePerCoin;
        count = Multiplied(BaseCoinCount(enemyType, rate), rate);
        const int most = MostCoins();
        if (enemyType != BossCoins && count > most) {
            const auto total = static_cast<std::int64_t>(static_cast<float>(value * count));
            count = most;
            value = total / count;
        }
    }
    for (int i = 0; i < count; ++i) SpawnCoin(position, value);
}

int Enemy::DropStoneAmount(int amountIndex) {
    const int level = RunLevel();
    return amountIndex * (Random::Range(level / 30, level / 5) + 3);
}

void Enemy::NormalEnemyDropItem(bool levelFixedDrop) {
    std::optional<LootData> loot;
    if (mustDropItems) loot = mustDropItems->RandomDropLoot();
    if (!loot && !mustDropItemsCompletelyOverride && LevelManager::instance->currDropRateData) {
        const auto [chance, amountIndex] = LootChance();
        loot = LevelManager::instance->currDropRateData->RandomDropLoot(chance, amountIndex, levelFixedDrop);
    }
    droppedLoot = loot ? std::make_shared<LootData>(*loot) : nullptr;
    if (loot) {
        ++QuestManager::instance->droppedCardCount;
        GenerateItem(LOOT_CARD, object->Position(), 1, /*destroyWithLevel=*/false);
    }
    DropPartyItems();
}

// The roll for the level's loot gets harder with every card.
float Enemy::LootRoll() { return Random::Value() * (1 + 0.5f * static_cast<float>(QuestManager::instance->droppedCardCount)); }

std::pair<float, int> Enemy::LootChance() const { return isElite ? std::pair(LootRoll() * 0.125f, 2) : std::pair(LootRoll(), 1); }

std::pair<float, int> Boss::LootChance() const {
    const float roll = LootRoll();
    switch (RunState::Mode()) {
        case GameMode::NightmareLevel: return {roll / 300, 3};
        case GameMode::HellLevel: return {roll / 400, 3};
        case GameMode::WorldEndLevel: return {roll / 500, 3};
        default: return {roll / 200, 3};
    }
}

void Enemy::DropPartyItems() {
    const Ref<HeroGroup> party = InputController::instance->players;
    const OrderedMap<std::string, float> rates = party->dropRateDict;
    for (const auto& [key, rate] : rates) {
        if (key == ReferenceAssets::AddCoinItemKey) continue;
        if (Random::Value() < party->extraDropRate * rate) {
            GenerateItem(key, object->Position(), 1, /*destroyWithLevel=*/true);
            party->extraDropRate = 1;
        } else {
            party->extraDropRate += 0.02f;
        }
    }
}

void Enemy::GenerateItem(const std::string& itemKey, const glm::vec3& position, int jumpType, bool destroyWithLevel) {
    const Ref<MapData> map = destroyWithLevel && MapManager::instance ? MapManager::instance->mapData : nullptr;
    const Ref<Object> parent = map ? map->object : QuestManager::instance->coinContainer;
    PoolingManager::instance->GetGameObject(
        itemKey,
        [position, jumpType, loot = droppedLoot](const Ref<Object>& item) {
            item->SetActive(true);
            const Ref<MapItem> mapItem = item->GetComponent<MapItem>();
            const Ref<Loot> card = mapItem.As<Loot>();
            if (card && loot) card->Init(*loot);
            else if (mapItem) mapItem->InitAsDropped();
            Throw(item, position, jumpType);
        },
        parent,
        [isCard = itemKey == LOOT_CARD, loot = droppedLoot] {
            if (isCard && loot) QuestManager::instance->AddDroppedLoot(*loot);  // what can't be shown isn't lost
        });
}

}  // namespace game
