#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include <BulletCollision/BroadphaseCollision/btDbvt.h>

#include "engine/physics/Collider.h"
#include "engine/physics/Shape.h"

namespace engine {

struct Contact;
struct SolidPart;

inline btVector3 Bt(const glm::vec3& v) { return {v.x, v.y, v.z}; }

// What physics keeps of a collider that is switched on.
struct Collider::Proxy {
    Collider* collider = nullptr;
    std::uint64_t number = 0;  // orders answers by creation
    Shape shape;
    btDbvtNode* leaf = nullptr;
    int layer = 0;         // when its contacts were last looked for
    bool stale = false;    // moved or reshaped since `shape` was taken
    bool changed = true;   // since its contacts were last looked for
    bool started = false;  // contacts begin with OnStart
    std::vector<std::shared_ptr<Contact>> contacts;
    std::uint32_t version = 0;         // of the shape
    std::shared_ptr<SolidPart> solid;  // what bodies bump into
    std::int64_t bodyStep = -1;        // the last step in which it belonged to a moving body
};

// All colliders that are switched on, found by place. Used by the physics alone.
class Space {
public:
    using Proxy = Collider::Proxy;

    static void Add(Collider& collider);
    static void Remove(Collider& collider);
    static void Changed(Collider& collider);
    static void Refresh();  // takes the shapes of all that moved

    // Those whose surroundings meet this box, in no order; some may lie just outside of it.
    static void Near(const glm::vec3& center, const glm::vec3& reach, std::vector<Proxy*>& found);
    static void Along(const glm::vec3& from, const glm::vec3& to, std::vector<Proxy*>& found);

    static const std::vector<Proxy*>& All();
    static inline std::uint32_t strangers[32] = {};  // bits of the layers that each one passes through
    static bool Meet(int a, int b) { return !(strangers[a & 31] >> (b & 31) & 1u); }
};

}  // namespace engine
