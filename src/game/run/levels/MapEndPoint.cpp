#include "game/run/levels/MapEndPoint.h"

#include "engine/physics/Collider.h"
#include "engine/sound/Haptics.h"
#include "game/actions/core/ActionManager.h"
#include "game/combat/displays/HpBar.h"
#include "game/combat/displays/PooledEffect.h"
#include "game/combat/units/Minion.h"
#include "game/control/groups/HeroGroup.h"
#include "game/run/flow/RunState.h"
#include "game/run/levels/LevelManager.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

REGISTER(MapEndPoint);

void MapEndPoint::DisplayTeleportFX() { ShowEffect(ReferenceAssets::TeleportEffectKey, object->Position()); }

void MapEndPoint::OnTriggerEnter(Collider& other) {
    const Ref<Character> unit = other.GetComponent<Hero>();
    if (!unit || unit->isDying) return;
    if (isActivated) return Teleport(unit);
    if (!GameManager::IsPlaying()) return;
    if (unit != RunState::LivingLeader()) {
        if (!std::ranges::count(waitingActivateMinions, unit)) waitingActivateMinions.push_back(unit);
        return;
    }
    isActivated = true;
    RunState::Party()->GameEndMovingAll(object->Position());
    LevelManager::instance->StartRoutine(LevelManager::instance->MoveNextLevel());
    Teleport(unit);
    for (const Ref<Character>& minion : waitingActivateMinions)
        if (minion && !minion->isDying) Teleport(minion);
}

// The leader may stand here already when play goes on, as after a revive.
void MapEndPoint::OnTriggerStay(Collider& other) {
    if (!isActivated) OnTriggerEnter(other);
}

void MapEndPoint::Teleport(const Ref<Character>& unit) {
    ShowEffect(ReferenceAssets::TeleportEffectKey, (spawnFXOnHeroPosition ? unit->object : object)->Position());
    if (unit->actionManager) unit->actionManager->ForceStopDashing();
    unit->object->SetLocalScale(0);
    if (const Ref<Collider> body = unit->GetComponent<Collider>()) body->SetEnabled(false);
    if (unit->HPBar) unit->HPBar->object->SetActive(false);
    Haptics::Play(Haptics::Preset::LightImpact);
    AudioManager::Play("Teleport");
}

void MapEndPoint::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(spawnFXOnHeroPosition);
    CALLS(DisplayTeleportFX);
}

}  // namespace game
