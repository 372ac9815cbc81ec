#include "game/run/items/MapItem.h"

#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/sound/Haptics.h"
#include "game/combat/units/Minion.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/HeroScriptData.h"
#include "game/run/camera/CameraController.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/flow/RestartGameData.h"
#include "game/run/flow/RunState.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/scenes/PoolingManager.h"

namespace game {

REGISTER(MapItem);
REGISTER(CoinItem);
REGISTER(Loot);
REGISTER(MinionCardItem);
REGISTER(SpeedUpItem);
REGISTER(FreezeEnemyItem);

void MapItem::OnCreate() {
    if (colliders.empty()) colliders = object->GetComponents<Collider>();
}

void MapItem::Init() {
    isReady = isEaten = false;  // one that was left on a map comes back as it lay there
    StopRoutine(forceReadyCoroutine);
    forceReadyCoroutine = StartRoutine(BecomeReady());
    SetCollidersEnabled(true);
}

void MapItem::SetCollidersEnabled(bool on) {
    for (const Ref<Collider>& collider : colliders) collider->SetEnabled(on);
}

Routine MapItem::BecomeReady() {
    co_await Seconds(1);
    SetReady();
}

void MapItem::OnCollisionEnter(Collider& other) {
    if (other.object->layer != Layers::Named("Ground")) return;
    StopRoutine(forceReadyCoroutine);
    SetReady();
}

void MapItem::SetReady() {
    isReady = true;
    const float reach = GetComponent<SphereCollider>()->Radius();
    for (const Ref<Collider>& there : Physics::OverlapSphere(object->Position(), reach, Layers::Mask({"Party"})))
        if (OfferTo(there->GetComponent<Hero>())) return;
}

void MapItem::OnTriggerEnter(Collider& other) {
    if (isReady && other.object->layer == Layers::Named("Party")) OfferTo(other.GetComponentInParent<Hero>());
}

bool MapItem::OfferTo(const Ref<Hero>& hero) {
    if (!CheckEat(hero)) return false;
    isEaten = true;
    EatenByHero();
    // Minions gather on after their leader's fall, which has stored what the lost run gives.
    if (QuestManager::instance && RunState::Is(RunState::State::GameOver)) QuestManager::instance->SetUpLoseRestartData();
    return true;
}

bool MapItem::CheckEat(const Ref<Hero>& hero) {
    return hero && !hero->isDying && hero->isReady && !isEaten && !(ignoreMinion && hero.As<Minion>());
}

void MapItem::EatenByHero() {
    SetCollidersEnabled(false);
    PoolingManager::instance->HideGameObject(object);
    isEaten = isReady = false;
}

void MapItem::LetFall() {
    if (const Ref<Body> body = GetComponent<Body>()) body->kinematic = false;
}

Routine MapItem::FlyTo(Ref<Object> panel, int steps) {
    object->SetParent(nullptr);  // out of the reach of the next pull of coins, and of the map's end
    if (const Ref<Body> body = GetComponent<Body>()) body->kinematic = true;
    const glm::vec3 start = object->Position();
    for (int step = 1; step <= steps; ++step) {
        object->SetPosition(glm::mix(start, panel->Position(), static_cast<float>(step) / static_cast<float>(steps)));
        co_await Seconds(0.02);
    }
}

void MapItem::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(ignoreMinion, colliders);
}

// --- Coins ---

void CoinItem::Init(std::int64_t amount) {
    coinAmount = amount;
    Init();
}

void CoinItem::Init() {
    MapItem::Init();
    ignoreMinion = false;
    tail->SetActive(false);
    LetFall();
    ++AvailableCoinCount;
}

void CoinItem::InitAsDropped() {
    object->SetParent(QuestManager::instance->coinContainer);
    Init(QuestManager::instance->valuePerCoin);
}

void CoinItem::EatenByHero() {
    if (hideCoroutine) return;
    SetCollidersEnabled(false);
    isEaten = true;
    AudioManager::Play("CoinCollect");
    hideCoroutine = StartRoutine(Collect());
}

Routine CoinItem::Collect() {
    Haptics::Play(Haptics::Preset::Selection);
    tail->SetActive(true);
    co_await FlyTo(CameraController::instance->CollectCoinTrans, 10);
    QuestManager::instance->AddInGameCoin(coinAmount);
    --AvailableCoinCount;
    MapItem::EatenByHero();
}

void CoinItem::Describe(Fields& f) {
    MapItem::Describe(f);
    FIELDS(coinAmount, tail, m_rigidbody);
}

// --- Cards ---

void Loot::Init(const LootData& lootData) {
    MapItem::Init();
    LetFall();
    data = lootData;
}

void Loot::EatenByHero() {
    isEaten = true;
    if (!hideCoroutine) hideCoroutine = StartRoutine(Collect());
}

Routine Loot::Collect() {
    Haptics::Play(Haptics::Preset::MediumImpact);
    AudioManager::Play("AllCoin");
    co_await FlyTo(CameraController::instance->CollectCardTrans, 25);
    QuestManager::instance->AddDroppedLoot(data);
    MapItem::EatenByHero();
}

void MinionCardItem::Init() {
    MapItem::Init();
    LetFall();
    minionID = PartyManager::TUTORIAL_MINION_ID;
    if (Save().t_tutorialPhase == 0) return;
    const std::vector<int>& ids = PartyManager::instance->minionRarityDict.at(rarity);
    minionID = ids.at(static_cast<std::size_t>(Random::Range(0, static_cast<int>(ids.size()))));
}

void MinionCardItem::EatenByHero() {
    isEaten = true;
    if (!hideCoroutine) hideCoroutine = StartRoutine(Collect());
}

Routine MinionCardItem::Collect() {
    Haptics::Play(Haptics::Preset::MediumImpact);
    AudioManager::Play("CollectCard");
    co_await FlyTo(CameraController::instance->CollectCardTrans, 20);
    MapItem::EatenByHero();
}

void MinionCardItem::Describe(Fields& f) {
    MapItem::Describe(f);
    FIELDS(rarity);
}

void SpeedUpItem::Describe(Fields& f) {
    MapItem::Describe(f);
    FIELDS(time);
}

}  // namespace game
