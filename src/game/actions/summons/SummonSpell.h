#pragma once

#include <memory>

#include "game/actions/core/CharactorAction.h"

namespace game {

class Buff;
class Totem;

// Summons a unit, a totem or a shield.
class SummonSpell : public SingleActionRateAction {
public:
    Ref<Object> summonPrefab;       // template
    float additionalTotemTime = 0;  // seconds
    std::shared_ptr<Buff> overrideTotemBuff;

    void Cast(const Ref<Character>& target) override;
    void ChangeSummonPrefab();
    void Describe(Fields& f) override;
};

// Switches on a totem that the unit carries.
class ActivateTotem : public CharactorAction {
public:
    Ref<Totem> totem;
    std::shared_ptr<Buff> overrideTotemBuff;

    void Cast(const Ref<Character>& target) override;
    void Describe(Fields& f) override;
};

}  // namespace game
