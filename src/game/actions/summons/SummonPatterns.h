#pragma once

#include <vector>

#include "game/actions/summons/SummonSpell.h"

// Spells that lay out what they summon in a shape.
namespace game {

// Summons at given points; its caster may take one of them itself.
class FormationSummonSpell : public SummonSpell {
public:
    std::vector<Ref<Object>> targetPoss;  // authored, or the markers of a MarkLocationAction
    bool moveSelf = false;
    bool clearList = false;  // the points go back to the pool after the cast

    void ClearList();

    using SummonSpell::Cast;
    void Cast(const Ref<Character>& target) override;
    void Describe(Fields& f) override;
};

// Summons one after the other, each beside the place where a plain spell would.
class OffsetSummonSpell : public SummonSpell {
public:
    float startDelay = 0;        // seconds
    float delayPerShoot = 0.2f;  // seconds after each wave of a pattern, or each summon of a grid

    glm::vec3 GetSummonPosition(const Ref<Character>& target) override;
    void Describe(Fields& f) override;

protected:
    glm::vec3 additionalVector{0};  // metres, for the next one
};

// A fan, a ring or a spiral, in waves.
class PatternSummonAttack : public OffsetSummonSpell {
public:
    int shootPerOnce = 3;             // in all
    float waitEvery = 1;              // in a wave
    bool randomAngle = true;          // to start with; otherwise the fan lies around its forward
    float angleBetween = 0;           // degrees
    bool RandomPattern = false;       // that angle is drawn for each cast
    bool FullyRandomPattern = false;  // for each summon
    bool resetAnglePerWait = false;   // each wave starts at the first angle
    float DistanceBetween = 1;        // metres of the first one
    float DistanceBetweenChange = 0;  // more for each next one

    using SummonSpell::Cast;
    void Cast(const Ref<Character>& target) override;
    void Describe(Fields& f) override;

private:
    Routine Pattern(Ref<Character> target);
    void DrawAngleBetween();
};

// Rows of a grid, in the direction that its caster faced.
class SquardSummonAttack : public OffsetSummonSpell {
public:
    float delayPerWave = 0.2f;  // seconds after each row
    int XNumber = 5;            // in the first row
    int ChangingXNumber = 0;    // more in each next one
    int YNumber = 2;            // rows
    int XDistance = 1;          // metres within a row
    int YDistance = 2;          // and between rows

    using SummonSpell::Cast;
    void Cast(const Ref<Character>& target) override;
    void Describe(Fields& f) override;

private:
    Routine Grid(Ref<Character> target);
    void SummonFacing(const Ref<Character>& target, const glm::quat& facing);
};

// Sets a LauraMark at its caster's feet, in place of the earlier ones. It needs its `summonController`.
class SummonLauraMark : public SummonSpell {
public:
    Ref<Object> RopeStartPoint;

    using SummonSpell::Cast;
    void Cast(const Ref<Character>& target) override;
    void Describe(Fields& f) override;
};

}  // namespace game
