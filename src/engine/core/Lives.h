#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

#include "engine/core/Ref.h"

namespace engine {

class Component;
class Object;
class Scene;

// The lives of components: who is created, started, updated and taken out. Used by the core alone, but for onTreeChanged.
class Lives {
public:
    // OnCreate and OnEnable, in this order; the trees around them are complete.
    static void Begin(const std::vector<Ref<Component>>& components);
    // Spreads a change of activity, then tells all whom it concerns.
    static void Activate(Object& object, bool parentActive);
    static void Announce(const Ref<Component>& component);

    static void Start();
    static void Update();
    static void LateUpdate();
    static void PhysicsStep();

    static void Kill(Object& object);
    static void Kill(Component& component);
    static void TakeOut();  // OnDisable and OnDestroy of what was destroyed
    // What nothing refers to or has been gone for long, and all of an ended scene's. `most`: how many of the dead are looked at.
    static void FreeMemory(const Scene* endedScene, std::size_t most = SIZE_MAX);

    // Some tree changed its shape or activity at this object.
    static void TreeChanged(const Object& object) {
        if (onTreeChanged) onTreeChanged(object);
    }
    static inline void (*onTreeChanged)(const Object& object) = nullptr;
};

}  // namespace engine
