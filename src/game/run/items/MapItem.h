#pragma once

#include <cstdint>
#include <vector>

#include "game/Prelude.h"
#include "game/run/ending/LootData.h"

namespace game {

class Hero;
enum class CharacterRarity;

// A thing on the map that a member of the party takes by touching it. It comes from the pool and goes back there.
class MapItem : public Component {
public:
    bool ignoreMinion = false;             // only the leading hero takes it
    std::vector<Ref<Collider>> colliders;  // its body and its reach, which is a sphere; left out: those of its object

    bool isReady = false;  // from its landing, after a second at the latest
    bool isEaten = false;

    virtual void Init();  // as it comes from the pool
    virtual void InitAsDropped() { Init(); }
    virtual bool CheckEat(const Ref<Hero>& hero);
    virtual void EatenByHero();
    void SetReady();  // and serves who stands on it already
    void SetCollidersEnabled(bool on);

    void OnCreate() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerStay(Collider& other) override { OnTriggerEnter(other); }  // who couldn't take it at first may now
    void OnCollisionEnter(Collider& other) override;
    void Describe(Fields& f) override;

protected:
    void LetFall();
    // To a place under the camera, where its panel is.
    Routine FlyTo(Ref<Object> panel, int steps);

    Routine hideCoroutine;  // its flight

private:
    Routine BecomeReady();
    bool OfferTo(const Ref<Hero>& hero);

    Routine forceReadyCoroutine;
};

class CoinItem : public MapItem {
public:
    static inline int AvailableCoinCount = 0;  // that were dropped and not yet credited

    std::int64_t coinAmount = 10;
    Ref<Object> tail;  // shown in its flight
    Ref<Body> m_rigidbody;

    void Init() override;  // with the amount that it had last
    void Init(std::int64_t amount);
    void InitAsDropped() override;  // lies with the others, and is worth as much
    void EatenByHero() override;
    void Describe(Fields& f) override;

private:
    Routine Collect();
};

// A card that the end of the run turns into a reward.
class Loot : public MapItem {
public:
    LootData data;

    using MapItem::Init;
    void Init(const LootData& lootData);
    void EatenByHero() override;

private:
    Routine Collect();
};

// Flies to the cards' panel, but grants nothing.
class MinionCardItem : public MapItem {
public:
    CharacterRarity rarity{};
    int minionID = 0;

    void Init() override;
    void EatenByHero() override;
    void Describe(Fields& f) override;

private:
    Routine Collect();
};

// Has no effect, and stays where it lies.
class SpeedUpItem : public MapItem {
public:
    static constexpr float SPEED_UP_RATE = 2;
    float time = 10;  // seconds

    void EatenByHero() override {}
    void Describe(Fields& f) override;
};

// Has no effect.
class FreezeEnemyItem : public MapItem {
public:
    static constexpr float FREEZE_TIME = 10;  // seconds
};

}  // namespace game
