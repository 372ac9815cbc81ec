#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "game/Prelude.h"
#include "game/run/ending/LootData.h"

namespace engine {
class Body;
class Collider;
}  // namespace engine

namespace game {

class AdditionalPassiveSkill;
class Character;
class Hero;

// A thing on the map that the party picks up.
class MapItem : public Component {
public:
    bool isEaten = false;
    bool ignoreMinion = false;  // only the leading hero takes it
    bool isReady = false;
    std::vector<Ref<Collider>> colliders;

    virtual void Init();  // as it comes from the pool
    virtual bool CheckEat(const Ref<Hero>& hero);
    virtual void EatenByHero();
    void SetReady() { isReady = true; }

    void OnTriggerEnter(Collider& other) override;
    void OnTriggerStay(Collider& other) override;
    void Describe(Fields& f) override;

protected:
    void Leave();  // back to the pool
};

class CoinItem : public MapItem {
public:
    static inline int AvailableCoinCount = 0;  // lying on the map
    std::int64_t coinAmount = 10;
    Ref<Body> m_rigidbody;  // takes the throw

    using MapItem::Init;
    void Init(std::int64_t amount);
    void EatenByHero() override;
    void Describe(Fields& f) override;
};

class Loot : public MapItem {
public:
    LootData data;

    using MapItem::Init;
    void Init(const LootData& lootData);
    void EatenByHero() override;
};

class PotionItem : public MapItem {
public:
    float healPercentage = 0.2f;  // of the most HP, for each member

    virtual void ApplyEffectToCharacter(const Ref<Character>& target);
    void EatenByHero() override;
    void Describe(Fields& f) override;
};

class PassivePotionItem : public PotionItem {
public:
    float SPHealPercentage = 0;
    std::shared_ptr<AdditionalPassiveSkill> passiveSkill;
    std::vector<std::shared_ptr<AdditionalPassiveSkill>> passives;  // rolled for this drop

    void ApplyEffectToCharacter(const Ref<Character>& target) override;
    void Describe(Fields& f) override;
};

}  // namespace game
