#pragma once

#include <vector>

#include "game/actions/core/CharactorAction.h"

namespace game {

class FormationSummonSpell;

// From its first cast on, adds up what the volumes of its owner's actions deal to each unit.
class AttackMarkAction : public CharactorAction {
public:
    OrderedMap<Ref<IDamagable>, float> damaged;

    virtual void RegisterMark();
    virtual void MarkTarget(const Ref<IDamagable>& target, float damage);
    virtual void UnmarkTargets();

    using CharactorAction::Cast;
    void Cast(const Ref<Character>& target) override;
    bool CheckIsAttack() const override { return isAttack != IsAttack::NonAttack; }

private:
    bool m_registered = false;
};

// Adds up for a while after each cast, then deals a share of it again, all at once.
class ZedMarkAction : public AttackMarkAction {
public:
    float timer = 0;  // seconds from the first mark to the burst
    float damageMultiplier = 0;

    using CharactorAction::Cast;
    void Cast(const Ref<Character>& target) override;
    void MarkTarget(const Ref<IDamagable>& target, float damage) override;
    void Describe(Fields& f) override;

private:
    Routine Burst();

    bool m_activating = false;
    Routine burst;
};

// Leaves a marker where its owner stands; the latest ones are the points of a formation.
class MarkLocationAction : public CharactorAction {
public:
    Ref<FormationSummonSpell> formationSummonSpell;
    int maxCount = 4;                     // it keeps one more than this
    Ref<Object> marker;                   // template
    std::vector<Ref<Object>> transforms;  // oldest first

    void ClearList();

    using CharactorAction::Cast;
    void Cast(const Ref<Character>& target) override;
    void OnDestroy() override { ClearList(); }
    void Describe(Fields& f) override;

private:
    void ForgetLost();
    void AddMarker();
};

}  // namespace game
