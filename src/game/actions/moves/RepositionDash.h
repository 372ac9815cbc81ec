#pragma once

#include <vector>

#include "game/actions/moves/DashAttack.h"

namespace game {

class ActionManager;
class SummonController;

// A dash to a point that is chosen at the trigger: one of `targetPoss`, or else one around the target.
class RepositionDash : public DashAttack {
public:
    float MinRandomDistance = 0;  // metres from the target
    float MaxRandomDistance = 0;
    std::vector<Ref<Object>> targetPoss;
    bool LauraReturnDash = false;  // back to the unit's last mark instead; all its marks go afterwards

    glm::vec3 EndPos{0};  // stays when no new one is found
    int pickedTargetPos = 0;

    void DebugTargetPoss();

    void ActionBeforeCast() override;
    void BackToIdleState(const Ref<Character>& unit) override;
    void Describe(Fields& f) override;

protected:
    virtual void ChooseEnd();
    glm::vec3 EndPoint(const Object& body) const override { return hasEnd ? EndPos : body.Position(); }
    void EndAt(const glm::vec3& place);

private:
    Ref<SummonController> MarkKeeper() const;
    void ChooseEndAtMark();
    void ChooseEndAround(const glm::vec3& target);

    bool hasEnd = false;
};

// To the party's leader.
class DashMasterAttack : public RepositionDash {
    void ChooseEnd() override;
};

// To the first thing that the unit has summoned.
class DashSummonAttack : public RepositionDash {
public:
    Ref<SummonController> summonController;

    void Describe(Fields& f) override;

private:
    void ChooseEnd() override;
};

// Pulls a summoned unit to the action's place. The volumes travel with that unit.
class ForceDashAttack : public RepositionDash {
public:
    Ref<SummonController> summonController;

    void ActionBeforeCast() override;
    void Cast(const Ref<Character>& target) override;
    void DaulDamageInRange(const DamageRange& range) override;
    void BackToIdleState(const Ref<Character>& unit) override;
    void Describe(Fields& f) override;

private:
    Routine LetGoUnlessThrown(Ref<ActionManager> son);

    Ref<Character> mcharacter;  // that is pulled
    Routine waitingForThrow;
};

// The unit's summons dash with it, each to another one of its points.
class RepositionDashWithSons : public RepositionDash {
public:
    Ref<SummonController> sc;
    int sonsDashActionNo = 0;  // among their own actions

    void ActionBeforeCast() override;
    void Cast(const Ref<Character>& target) override;
    void Cast(const glm::vec3& position) override;
    void Describe(Fields& f) override;
};

}  // namespace game
