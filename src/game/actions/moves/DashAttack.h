#pragma once

#include <optional>
#include <vector>

#include "game/actions/core/CharactorAction.h"

namespace game {

// Moves its unit fast along a line, and hits everybody whom its volumes touch on the way, each once. Walls and edges end it early,
// with the animator's trigger "EndJump".
//
// It leaves the unit's agent switched off: the animator's state lets the unit walk again.
class DashAttack : public CharactorAction {
public:
    DamageRange damageRange;
    std::vector<DamageRange> damageRanges;  // further ones
    float DashSpeed = 0;                    // metres a second; below 0 backwards
    float DashDuration = 0;                 // seconds
    float SideDashFactor = 0;               // metres to the right for each metre ahead
    bool lerpMotion = false;                // covers a fortieth of `DashSpeed` of what is left in each frame: fast, then slow
    bool targetDistanceRelated = false;     // lasts a quarter longer for each metre, beyond the first, to the target
    bool confirmPosition = false;           // ends within half a metre of its end point
    bool ignoreNavMesh = false;             // nothing stops it
    bool dashFinishWarpNavMesh = false;     // puts the unit back on the ground afterwards
    bool forceOpponentDirection = false;    // pushes ahead instead of aside
    bool UnchangeSetMove = false;           // leaves the agent alone

    bool isDashing = false;  // further casts are ignored

    void StopDashing();
    virtual void BackToIdleState(const Ref<Character>& unit);

    void Cast(const Ref<Character>& target) override;
    void DaulDamageInRange(const DamageRange& range) override;
    bool CheckIsAttack() const override { return isAttack != IsAttack::NonAttack; }
    void OnDisable() override;
    void Describe(Fields& f) override;

protected:
    void StartDash(const Ref<Character>& unit, const Ref<Character>& target);
    virtual glm::vec3 EndPoint(const Object& body) const;
    glm::vec3 PushOn(const Ref<Character>& victim, const Ref<Object>& origin) const override;

private:
    Routine Dash(Ref<Character> unit);
    // Where the unit stands after a step towards `next`; none: the way is barred.
    std::optional<glm::vec3> Step(const Character& unit, glm::vec3 next, const glm::vec3& heading) const;
    void LeavePreviewBehind();
    void TakePreviewBack();

    Ref<Character> dasher;  // from the cast until it is idle again
    Routine dashCoroutine;
    float tempDashDuration = 0;  // seconds of this dash
    bool spAdded = false;
    Ref<Object> actionAreaPreviewOriParent;  // set while the preview is away
    glm::vec3 actionAreaPreviewGOOriLocalPos{0};
    glm::quat actionAreaPreviewGOOriLocalRotate{1, 0, 0, 0};
};

// Hits the harder, the more its unit's speed lies above 5 metres a second.
class SpeedDashAttack : public DashAttack {
public:
    float scale = 0;  // share of the full damage for each metre a second

    void Cast(const Ref<Character>& target) override;
    void OnCreate() override;
    void Describe(Fields& f) override;

private:
    float damageRate = 0;  // of the volumes, as authored
    std::vector<float> damageRates;
};

}  // namespace game
