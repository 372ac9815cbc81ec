#pragma once

#include <vector>

#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>

#include "engine/core/Ref.h"

namespace engine {

class Collider;

struct RayHit {
    Ref<Collider> collider;  // none: nothing was hit
    glm::vec3 point{0};
    glm::vec3 normal{0};  // of the surface
    float distance = 0;   // metres from the start

    explicit operator bool() const { return bool(collider); }
};

// What is where. All answers take the colliders where they stand now, also in pause and between two physics steps.
//
// A mask has the bit 1 << layer for each layer that counts: see Layers::Mask.
class Physics {
public:
    static constexpr int EVERYTHING = -1;
    static inline glm::vec3 gravity{0, -9.81f, 0};  // metres a second, each second

    // --- Who touches this volume, in the order of creation; trigger volumes too ---
    static std::vector<Ref<Collider>> OverlapSphere(const glm::vec3& center, float radius, int mask = EVERYTHING);
    static std::vector<Ref<Collider>> OverlapBox(const glm::vec3& center, const glm::vec3& halfSize,
                                                 const glm::quat& rotation = {1, 0, 0, 0}, int mask = EVERYTHING);
    // Around the line between two points.
    static std::vector<Ref<Collider>> OverlapCapsule(const glm::vec3& from, const glm::vec3& to, float radius, int mask = EVERYTHING);
    // Who touches a collider, which may itself be switched off and is not among them.
    static std::vector<Ref<Collider>> Overlapping(const Ref<Collider>& collider, int mask = EVERYTHING);

    // --- Rays. They pass through trigger volumes and out of what they start in. ---
    // The nearest hit. The direction need not have the length 1.
    static RayHit Ray(const glm::vec3& from, const glm::vec3& direction, float metres, int mask = EVERYTHING);
    static std::vector<RayHit> RayAll(const glm::vec3& from, const glm::vec3& direction, float metres,
                                      int mask = EVERYTHING);  // nearest first
    static bool LineBlocked(const glm::vec3& from, const glm::vec3& to, int mask = EVERYTHING);

    // --- Which layers touch each other. At first all do. Queries ask by mask alone. ---
    static void SetLayersMeet(int a, int b, bool meet);
};

}  // namespace engine
