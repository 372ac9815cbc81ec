#pragma once

#include <memory>

#include <glm/vec3.hpp>

#include "engine/core/Component.h"
#include "engine/core/Object.h"

namespace engine {

class Body;
struct Shape;

// A volume that queries find and that touches others. It follows its object's place and scale.
//
// While it touches another one and their layers meet (see Physics), the components of its object hear
// OnTriggerEnter, OnTriggerStay once a physics step, and OnTriggerExit when either is a trigger volume; otherwise
// OnCollisionEnter, … when either belongs to a moving Body. So do the components of the Body it belongs to. Each enter has
// exactly one exit, which comes at once when one of the two is switched off; who is destroyed hears nothing more.
// One of the two must belong to a Body or an Agent, on its object or above, and both not to the same one: a trap
// doesn't hear of the ground that it lies on, nor a unit of its own weapon.
class Collider : public Component {
public:
    bool IsTrigger() const { return isTrigger; }  // touches, but stops neither bodies nor rays
    void SetTrigger(bool trigger);
    const glm::vec3& Center() const { return center; }  // metres, in the object's space
    void SetCenter(const glm::vec3& local);

    Ref<Body> AttachedBody() const;  // on its object or the nearest one above; often none
    glm::vec3 WorldCenter() const { return object->TransformPoint(center); }
    glm::vec3 ClosestPoint(const glm::vec3& world) const;  // of its volume; the point itself when inside

    // Where it stands now, in the world.
    virtual Shape WorldShape() const = 0;

    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override;
    void Describe(Fields& f) override;

    struct Proxy;            // what Physics keeps of it
    Proxy* proxy = nullptr;  // while it is switched on

protected:
    void Changed();

private:
    bool isTrigger = false;
    bool begun = false;  // OnStart has come: it may touch others
    glm::vec3 center{0};
};

class SphereCollider : public Collider {
public:
    float Radius() const { return radius; }  // metres, times the largest scale of the object
    void SetRadius(float metres);

    Shape WorldShape() const override;
    void Describe(Fields& f) override;

private:
    float radius = 0.5f;
};

class BoxCollider : public Collider {
public:
    const glm::vec3& Size() const { return size; }  // metres from side to side
    void SetSize(const glm::vec3& metres);

    Shape WorldShape() const override;
    void Describe(Fields& f) override;

private:
    glm::vec3 size{1};
};

// Stands upright in its object's space.
class CapsuleCollider : public Collider {
public:
    float Radius() const { return radius; }
    void SetRadius(float metres);
    float Height() const { return height; }  // from tip to tip

    Shape WorldShape() const override;
    void Describe(Fields& f) override;

private:
    float radius = 0.5f;
    float height = 2;
};

}  // namespace engine
