#pragma once

#include "engine/core/Ref.h"

namespace engine {

// An object or a component: has an identity that references share.
class Entity {
public:
    Entity();
    Entity(const Entity&) = delete;
    Entity& operator=(const Entity&) = delete;
    virtual ~Entity();

    bool IsAlive() const { return identity->alive; }

    Identity* const identity;
};

}  // namespace engine
