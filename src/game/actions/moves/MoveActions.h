#pragma once

#include <optional>
#include <vector>

#include "game/actions/core/CharactorAction.h"

namespace game {

class SummonController;

// Sends its unit walking to the target, unless the unit is busy or steered.
class MoveTowards : public CharactorAction {
public:
    void Cast(const Ref<Character>& target) override;
    void Cast(const glm::vec3& position) override;

private:
    bool Begin();
};

// Sends its unit a metre away from the target.
class EscapeFromTarget : public CharactorAction {
public:
    void Cast(const Ref<Character>& target) override;
};

// Puts its unit somewhere else at once.
class TeleportAction : public CharactorAction {
public:
    enum class TeleportType { p1p2, SummonSon, targetPoint };
    static constexpr int NO_ACTION = 99;

    TeleportType teleportType = TeleportType::p1p2;
    Ref<Object> p1;  // corners of the area
    Ref<Object> p2;
    std::vector<Ref<Object>> targetPos;
    Ref<SummonController> summonController;  // none: the one beside the unit's ActionManager
    int forceSonCast = 0;                    // number of the action that the summon then casts, or NO_ACTION
    bool ignoreNavMesh = false;              // also while the unit stands on no ground

    void TeleportTo(const glm::vec3& place);

    void Cast(const Ref<Character>& target) override;
    void Describe(Fields& f) override;

private:
    std::optional<glm::vec3> PlaceInArea() const;
    std::optional<glm::vec3> PlaceAtPoint() const;
    void TeleportToSon();
};

// Puts objects back at the world's origin.
class ResetPositionAction : public CharactorAction {
public:
    std::vector<Ref<Object>> ObjectToReset;

    void Cast(const Ref<Character>& target) override;
    void Describe(Fields& f) override;
};

}  // namespace game
