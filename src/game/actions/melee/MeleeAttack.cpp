#include "game/actions/melee/MeleeAttack.h"

#include "engine/physics/Body.h"
#include "game/combat/units/Minion.h"
#include "game/data/party/PartyManager.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/items/MapItem.h"
#include "game/run/levels/LevelManager.h"
#include "game/shell/scenes/PoolingManager.h"

namespace game {

REGISTER(MeleeAttack);
REGISTER(MeleeStunAttack);
REGISTER(MeleeSplashAttack);

void MeleeAttack::Cast(const Ref<Character>& target) {
    SetUpWhenCast();
    if (!target) return;
    ApplyPassives(target, passives);
    if (!Execute(target, DamageKind::Melee, DamageSpread())) {
        Hurt(target, PushOn(target, character->object), /*rate=*/1, DamageKind::Melee);
        OnHitEffect(target);
    }
    if (!character->skillSystem) return;
    GainSP(1);
    CountCombo(/*withPulse=*/true);
}

glm::vec3 MeleeSplashAttack::SplashVector(float range) {
    const auto sideways = [range] {
        const float speed = Random::Range(0.2f, range);
        return Random::Value() < 0.5f ? -speed : speed;
    };
    return {sideways(), Random::Range(6.f, 10.f), sideways()};
}

int MeleeSplashAttack::Level() const {
    if (character.As<Hero>()) return PartyManager::instance->GetUnitLevel(character->ID, bool(character.As<Minion>()));
    return LevelManager::instance ? LevelManager::instance->calculatedLevel : character->level;
}

void MeleeSplashAttack::OnHitEffect(const Ref<Character>& target) {
    if (!splashPrefab) return;
    const int count = splashBaseCount + static_cast<int>(splashCountIncreaseRate * static_cast<float>(Level()));
    for (int i = 0; i < count; ++i) {
        const Ref<Object> splash = PoolingManager::instance->GetGameObject(splashPrefab);
        splash->SetPosition(target->object->Position() + glm::vec3(0, 1, 0));
        splash->SetActive(true);
        if (const Ref<CoinItem> coin = splash->GetComponent<CoinItem>()) coin->InitAsDropped();
        if (const Ref<Body> body = splash->GetComponent<Body>()) body->velocity = SplashVector(splashMaxRange);
    }
}

void MeleeSplashAttack::Describe(Fields& f) {
    MeleeAttack::Describe(f);
    FIELDS(splashPrefab, splashMaxRange, splashBaseCount, splashCountIncreaseRate);
}

}  // namespace game
