#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/run/items/MapItem.h"

namespace game {

class AdditionalPassiveSkill;
class Character;

// Heals every member of the party, whoever takes it.
class PotionItem : public MapItem {
public:
    float healPercentage = 0.2f;                  // of the most HP
    std::vector<Ref<Character>> healedCharacter;  // by this one

    virtual void ApplyEffectToCharacter(const Ref<Character>& target);

    void EatenByHero() override;
    void Describe(Fields& f) override;

protected:
    static bool LeaderUsesSkill();  // SP would be refused
    static void GiveSP(Character& target, float share);
    void ShowUnlessHealed(const std::string& effectKey, const Ref<Character>& target) const;
};

// Fills the skill bars, too.
class SPPotionItem : public PotionItem {
public:
    float SPHealPercentage = 0.5f;  // of the most SP

    bool CheckEat(const Ref<Hero>& hero) override;
    void ApplyEffectToCharacter(const Ref<Character>& target) override;
    void Describe(Fields& f) override;
};

// May carry a passive, and may stand on a map from its start.
class PassivePotionItem : public PotionItem {
public:
    float SPHealPercentage = 0;
    std::shared_ptr<AdditionalPassiveSkill> passiveSkill;
    std::vector<std::shared_ptr<AdditionalPassiveSkill>> passives;  // rolled for this one
    std::string overrideHealFX;                                     // key of its effect; empty: the usual one

    void Init() override;
    bool CheckEat(const Ref<Hero>& hero) override;
    void ApplyEffectToCharacter(const Ref<Character>& target) override;
    void OnStart() override { Init(); }
    void Describe(Fields& f) override;
};

// Bursts among the enemies when it is taken, and doesn't wait for long.
class LifebuoyItem : public SPPotionItem {
public:
    Ref<Object> explodeParticlePrefab;
    int layerMask = 1 << 12;  // the enemies
    float actionValue = 6;    // times the leader's attack
    double dropTime = 0;      // game time
    std::vector<Ref<Character>> damagedCharacters;

    virtual void ExplosionDamage();

    void Init() override;
    void EatenByHero() override;
    void OnUpdate() override;
    void Describe(Fields& f) override;
};

}  // namespace game
