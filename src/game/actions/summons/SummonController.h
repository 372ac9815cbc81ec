#pragma once

#include <vector>

#include "game/Prelude.h"

namespace game {

class ActionManager;
class Character;
class LauraMark;
class Projectile;
class RemoteBomb;
class RemoteBombArrow;
class RemoteBombController;

// Lists what a unit has summoned. It sits beside the unit's ActionManager.
class SummonController : public Component {
public:
    std::vector<Ref<ActionManager>> sons;      // in the order they came; some may be gone
    std::vector<Ref<Projectile>> projectiles;  // the same; some may be in the pool, or another's by now

    void Add(const Ref<Character>& son);  // whose actions then take their value from the summoner
    void Add(const Ref<Projectile>& projectile);

    Ref<ActionManager> GetRandomSon();  // none when all are gone
    Ref<ActionManager> FirstSon() const { return sons.empty() || !sons.front() ? nullptr : sons.front(); }
    void ForceTargetCast();         // the sons take the summoner's target
    void ForceSonCast(int action);  // and cast at it; without sons, the party's puppets do
    void KillSons();

    void HideProjectiles();
    std::vector<Ref<LauraMark>> Marks() const;  // that stand for this unit, oldest first
    void HideMarks();                           // and forgets them

    void Describe(Fields& f) override;

protected:
    Ref<Character> Owner() const;

private:
    void ShareTarget(ActionManager& son) const;
};

// Also lists the remote bombs of its unit in their three forms.
class SummonControllerWithRemoteBomb : public SummonController {
public:
    std::vector<Ref<RemoteBombController>> bombControllers;
    std::vector<Ref<RemoteBombArrow>> bombArrows;
    std::vector<Ref<RemoteBomb>> bombs;

    using SummonController::Add;
    void Add(const Ref<RemoteBombController>& marker);
    void Add(const Ref<RemoteBombArrow>& arrow);
    void Add(const Ref<RemoteBomb>& bomb);

    void ForceRemoteBombExplode();  // what sticks on units
    // Takes away all bombs, and the marks; given an object, the marks move there instead.
    void onDeathRemoveAll(const Ref<Object>& markRepositionPoint = nullptr);

    void Describe(Fields& f) override;

private:
    Routine RemoveControllersLater();
    void RemoveControllers();

    Routine RemoveControllerDelay;
};

}  // namespace game
