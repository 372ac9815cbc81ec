#include "game/actions/summons/SummonPatterns.h"

#include "game/actions/summons/SummonController.h"
#include "game/combat/displays/PooledEffect.h"
#include "game/combat/units/Character.h"

namespace game {

REGISTER(FormationSummonSpell);
REGISTER(PatternSummonAttack);
REGISTER(SquardSummonAttack);
REGISTER(SummonLauraMark);

// --- FormationSummonSpell ---

void FormationSummonSpell::Cast(const Ref<Character>&) {
    SetUpWhenCast();
    std::vector<Ref<Object>> points = targetPoss;
    std::erase(points, nullptr);
    if (points.empty()) return;
    const Ref<Object> own = moveSelf ? points[static_cast<std::size_t>(Random::Range(0, static_cast<int>(points.size())))] : nullptr;
    const Ref<Object>& caster = character->object;
    const glm::quat facing = own ? own->Rotation() : caster->Rotation();
    for (const Ref<Object>& point : points) {
        if (point == own) continue;
        caster->SetRotation(point->Rotation());
        Cast(point->Position());
    }
    if (own) character->TeleportToPosition(own->Position());
    caster->SetRotation(facing);
    if (clearList) ClearList();
}

void FormationSummonSpell::ClearList() {
    for (const Ref<Object>& point : std::exchange(targetPoss, {})) ReturnToPool(point);
}

void FormationSummonSpell::Describe(Fields& f) {
    SummonSpell::Describe(f);
    FIELDS(targetPoss, moveSelf, clearList);
    CALLS(ClearList);
}

glm::vec3 OffsetSummonSpell::GetSummonPosition(const Ref<Character>& target) {
    return SummonSpell::GetSummonPosition(target) + additionalVector;
}

void OffsetSummonSpell::Describe(Fields& f) {
    SummonSpell::Describe(f);
    FIELDS(startDelay, delayPerShoot);
}

// --- PatternSummonAttack ---

void PatternSummonAttack::Cast(const Ref<Character>& target) {
    SetUpWhenCast();
    StartRoutine(Pattern(target));
}

void PatternSummonAttack::DrawAngleBetween() {
    const float degrees = Random::Range(6.f, 60.f);
    angleBetween = Random::Value() > 0.5f ? degrees : -degrees;
}

Routine PatternSummonAttack::Pattern(Ref<Character> target) {
    co_await Seconds(startDelay);
    if (RandomPattern || FullyRandomPattern) DrawAngleBetween();
    const float firstAngle = randomAngle ? static_cast<float>(Random::Range(0, 360))
                                         : object->EulerAngles().y - angleBetween * static_cast<float>(shootPerOnce - 1) / 2;
    const int wave = static_cast<int>(waitEvery);
    float angle = firstAngle, distance = DistanceBetween;
    for (int made = 1; wave >= 1 && made <= shootPerOnce && !character->isDying; ++made) {
        if (FullyRandomPattern) DrawAngleBetween();
        additionalVector = {distance * std::sin(glm::radians(angle)), 1, distance * std::cos(glm::radians(angle))};
        SummonCore(target, summonCount);
        distance += DistanceBetweenChange;
        angle += angleBetween;
        if (SummonPerFrame) co_await NextFrame();
        if (made % wave != 0) continue;
        co_await Seconds(delayPerShoot);
        if (resetAnglePerWait) angle = firstAngle;
    }
}

void PatternSummonAttack::Describe(Fields& f) {
    OffsetSummonSpell::Describe(f);
    FIELDS(shootPerOnce, waitEvery, randomAngle, angleBetween, RandomPattern, FullyRandomPattern, resetAnglePerWait);
    FIELDS(DistanceBetween, DistanceBetweenChange);
}

// --- SquardSummonAttack ---

void SquardSummonAttack::Cast(const Ref<Character>& target) {
    if (!target) return;
    CheckTriggeredPassive();
    ForgetBossDamage();
    UpdateActionValue(/*isSkill=*/false);  // its damage must keep up with its caster's
    StartRoutine(Grid(target));
}

Routine SquardSummonAttack::Grid(Ref<Character> target) {
    co_await Seconds(startDelay);
    const glm::quat facing = object->Rotation();
    for (int row = 0, inRow = XNumber; row < YNumber; ++row, inRow += ChangingXNumber) {
        for (int i = 0; i < inRow; ++i) {
            if (character->isDying) co_return;
            additionalVector = facing * glm::vec3(static_cast<float>((2 * i - inRow) * XDistance) / 2, 0, row * YDistance);
            SummonFacing(target, facing);
            if (delayPerShoot > 0 || SummonPerFrame) co_await Seconds(delayPerShoot);
        }
        if (delayPerWave > 0 || SummonPerFrame) co_await Seconds(delayPerWave);
    }
}

// What follows its rotation lies as the grid does, however the caster has turned since.
void SquardSummonAttack::SummonFacing(const Ref<Character>& target, const glm::quat& facing) {
    const glm::quat own = object->LocalRotation();
    object->SetRotation(facing);
    SummonCore(target, summonCount);
    object->SetLocalRotation(own);
}

void SquardSummonAttack::Describe(Fields& f) {
    OffsetSummonSpell::Describe(f);
    FIELDS(delayPerWave, XNumber, ChangingXNumber, YNumber, XDistance, YDistance);
}

// --- SummonLauraMark ---

void SummonLauraMark::Cast(const Ref<Character>&) {
    summonController->HideMarks();
    const glm::vec3 here = object->Position();
    Cast(glm::vec3(here.x, 0, here.z));
}

void SummonLauraMark::Describe(Fields& f) {
    SummonSpell::Describe(f);
    FIELDS(RopeStartPoint);
}

}  // namespace game
