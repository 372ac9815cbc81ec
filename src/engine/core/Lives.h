#pragma once

#include <cstdint>
#include <vector>

#include "engine/core/Ref.h"

namespace engine {

class Component;
class Object;
class Scene;

// The lives of components: who is created, started, updated and taken out. Used by the core alone.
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
    static void TakeOut();                              // OnDisable and OnDestroy of what was destroyed
    static void FreeMemory(const Scene* endedScene);    // what nothing refers to; all of an ended scene's

    static inline std::int64_t treeVersion = 0;         // rises when any tree changes its shape or activity
};

} // namespace engine
