/*
 * Adds to the yard what a test of projectiles needs. Bullet writes a template, Bow makes an attack
 * that fires it, and Shoot launches one projectile and returns it, so a test can go on to change
 * or watch the live one. IsPooled then tells whether it has been handed back.
 */
#pragma once

#include "TestTemplate.h"
#include "engine/physics/Body.h"
#include "game/actions/kinds/Yard.h"
#include "game/actions/projectiles/Projectile.h"
#include "game/actions/range/RangeAttack.h"

namespace game {

// The yard, with ways to make projectiles and send them along z from the hero.
struct Range : Yard {
    static inline int count = 0;  // the pool knows templates by their names

    template <class T> static Ref<Object> Bullet(const std::function<void(T&)>& author = {}, float radius = 0.2f) {
        // With a name used twice, the pool could hand out a projectile made from another test's
        // template.
        const Ref<Object> original = TestTemplate("bullet" + std::to_string(++count));
        original->AddComponent<Body>()->useGravity = false;
        const Ref<SphereCollider> zone = original->AddComponent<SphereCollider>();
        zone->SetRadius(radius);
        zone->SetTrigger(true);
        const Ref<T> written = original->AddComponent<T>();
        written->speed = 10;
        // The author comes last and so can override the speed and whatever else was set above.
        if (author) author(*written);
        return original;
    }

    static Ref<RangeAttack> Bow(const Ref<Character>& unit, const Ref<Object>& bullet) {
        return Action<RangeAttack>(unit, [&](RangeAttack& bow) {
            bow.bulletPrefab = bullet;
            bow.repelRate = 1;
            bow.actionRange = 0;
        });
    }

    template <class T = Projectile> static Ref<T> Shoot(const Ref<RangeAttack>& bow) {
        bow->SetUpWhenCast();
        return bow->SpawnProjectile().template As<T>();
    }
    template <class T = Projectile> Ref<T> Shoot(const Ref<Object>& bullet) { return Shoot<T>(Bow(hero, bullet)); }

    // An item counts as pooled when it hangs directly under the pool's hidden container.
    static bool IsPooled(const Ref<Object>& item) { return item->Parent() == PoolingManager::instance->hideContainer; }
    static bool IsPooled(const Ref<Component>& item) { return IsPooled(item->object); }
    // With 1000 HP it survives hits that are repeated or multiplied.
    static Ref<Enemy> Sturdy(const glm::vec3& at) { return Foe(at, {{BuffType::MaxHP, 1000}}); }
};

}  // namespace game
