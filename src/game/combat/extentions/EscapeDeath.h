#pragma once

#include <memory>

#include "game/combat/extentions/DamageExtention.h"

namespace game {

class SkillSystem;

// Survives a deadly hit with a heal, SP and a buff. How often it did is kept when the run is resumed.
class EscapeDeath : public DamageExtention {
public:
    float immuneTime = 0;           // seconds in which no further hit kills
    float buffTime = 0;             // seconds
    float cdTime = 10;              // seconds
    int triggerLimit = 0;           // for one life; 0: none
    float hpHealPercentage = 0;     // share of MaxHP
    float spRecoverPercentage = 0;  // share of the most SP
    Ref<Particles> particle;
    std::shared_ptr<BuffScriptableObject> buffScriptObject;
    Ref<SkillSystem> skillSystem;
    float cdTimer = 0;  // seconds left
    int triggeredCount = 0;

    void AddBuff();
    // The damage that leaves the least HP that can still be written.
    static float NearlyMaxHP(float HP);

    void Init() override;
    float DamageCalulate(const Ref<Character>& unit, float damage, DamageKind damageType, bool isBlocked) override;
    int GetPriority() const override { return 30; }
    void OnUpdate() override;
    void Describe(Fields& f) override;

private:
    void RecoverSP();
    std::string Key() const { return "EscapeDeath-" + object->name; }
    BuffHandOut handOut;
};

}  // namespace game
