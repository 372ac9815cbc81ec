#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "game/Prelude.h"
#include "game/combat/buffs/BuffType.h"
#include "game/combat/extentions/DamageExtention.h"

namespace game {

// Takes a share off one hit, then it is gone. A source shield may stand for copies on others instead of itself.
class DamageReductionShield : public Component {
public:
    enum class AddExtentionTarget { Self, Party, Hero };
    enum class ReductionLimitDependsOnCharacter { Giver, Receiver, Hero };

    Ref<Character> character;  // that it protects; none: the one it sits on
    std::string ShieldName;    // copies share it
    Ref<Particles> shieldParticle;
    float ReductionPercentage = 0;  // 0 to 1
    AddExtentionTarget addExtentionTarget = AddExtentionTarget::Self;
    float ActivateWhenDamageGreaterThan = 0;  // share of MaxHP; 0: any hit, below: none
    bool haveRedeuctionLimit = false;
    ReductionLimitDependsOnCharacter LimitDependsOnCharacter = ReductionLimitDependsOnCharacter::Giver;
    BuffType LimitDependsOnProperty = BuffType::None;
    float LimitPercentage = 0;                        // of that stat
    std::shared_ptr<BuffScriptableObject> ExistBuff;  // held while it stands
    float RecoverValue = 0;                           // heal after its use, in the giver's attacks
    Event<> OnSetUp;
    Event<> OnBreak;
    Ref<Character> skillFrom;                                                // the giver
    OrderedMap<Ref<Character>, Ref<DamageReductionShield>> addedCharacters;  // copies that it placed

    void Init();
    void SetUpShield();
    Ref<DamageReductionShield> AddExtension(const Ref<Character>& target);
    void CopyDataTo(DamageReductionShield& copy) const;
    void AddExistBuff();
    float DamageCalulate(const Ref<Character>& unit, float damage, DamageKind damageType, bool isBlocked);
    void RemoveShield();
    void RemoveExtention();  // takes its copies back
    bool IsStanding() const;

    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;
    void Describe(Fields& f) override;

private:
    Routine HealAfterDamage();

    BuffHandOut existBuff;
};

}  // namespace game
