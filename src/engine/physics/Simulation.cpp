/*
 * Moves the bodies one physics step at a time. Step first applies gravity and drag to each living
 * body that isn't kinematic; one without solid colliders is then moved directly, the others go
 * through Bullet together. For those, Fit keeps a rigid body that matches their colliders,
 * PlaceSolids puts the remaining solid colliders into Bullet's world as static obstacles, and
 * Enter and Leave copy pose and velocities in and out around a single Bullet step. The objects and
 * Body fields hold the truth between steps, so changes made there count in the next one.
 */
#include "engine/physics/Simulation.h"

#include <algorithm>

#include <btBulletDynamicsCommon.h>

#include "engine/core/Routines.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Space.h"

namespace engine {

namespace {
using engine::Bt;
glm::vec3 Glm(const btVector3& v) { return {v.x(), v.y(), v.z()}; }
// Bullet's quaternion takes w last, glm's constructor takes it first.
btTransform Bt(const glm::vec3& place, const glm::quat& rotation) {
    return btTransform(btQuaternion(rotation.x, rotation.y, rotation.z, rotation.w), Bt(place));
}

// Bullet's box takes half sizes; its capsule takes the distance between the ball centres, which is
// twice halfSize.y without the radius. Both have y as the long axis of a capsule.
std::unique_ptr<btCollisionShape> BulletShape(const Shape& shape) {
    if (shape.IsBox()) return std::make_unique<btBoxShape>(Bt(shape.halfSize));
    if (shape.halfSize.y > 0) return std::make_unique<btCapsuleShape>(shape.radius, 2 * shape.halfSize.y);
    return std::make_unique<btSphereShape>(shape.radius);
}

// Layers decide who bumps into whom; what never moves doesn't bump at all.
struct LayerFilter : btOverlapFilterCallback {
    // The user index carries the layer, so it must be set before an object enters the world, where
    // pairs are formed.
    bool needBroadphaseCollision(btBroadphaseProxy* a, btBroadphaseProxy* b) const override {
        const auto& first = *static_cast<btCollisionObject*>(a->m_clientObject);
        const auto& second = *static_cast<btCollisionObject*>(b->m_clientObject);
        return !(first.isStaticObject() && second.isStaticObject()) && Space::Meet(first.getUserIndex(), second.getUserIndex());
    }
};

// The order of the members counts: the dispatcher needs the configuration and the world needs all
// four parts before it, and members are built in the order of declaration.
struct Dynamics {
    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher{&configuration};
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;
    LayerFilter filter;
    btDiscreteDynamicsWorld world{&dispatcher, &broadphase, &solver, &configuration};
    Dynamics() { broadphase.getOverlappingPairCache()->setOverlapFilterCallback(&filter); }
};
btDiscreteDynamicsWorld& BulletWorld() {
    static Dynamics& dynamics = *new Dynamics;  // outlives all colliders
    return dynamics.world;
}

// Not owned: a body has to be taken out with Remove before it goes away.
std::vector<Body*> bodies;
}  // namespace

// A collider that bodies bump into, but that they don't move.
struct SolidPart {
    // Bullet's world and the object hold plain pointers to these members. The destructor takes the
    // object out of the world first; then the object goes, and the shape last.
    std::unique_ptr<btCollisionShape> shape;
    btCollisionObject object;
    // Version and layer at the time of building; PlaceSolids builds a new part when the proxy's
    // differ.
    std::uint32_t version;
    int layer;

    explicit SolidPart(const Space::Proxy& proxy)
        : shape(BulletShape(proxy.shape)), version(proxy.version), layer(proxy.collider->object->layer) {
        object.setCollisionShape(shape.get());
        object.setWorldTransform(Bt(proxy.shape.center, proxy.shape.rotation));
        object.setUserIndex(layer);
        object.setFriction(0.5f);
        BulletWorld().addCollisionObject(&object);
    }
    ~SolidPart() { BulletWorld().removeCollisionObject(&object); }
};

// A body's presence in Bullet: its colliders joined into one compound shape with one rigid body.
struct Body::Simulated {
    struct Part {
        Shape local;  // in the body's own frame
        std::unique_ptr<btCollisionShape> shape;
    };
    std::vector<Part> parts;
    btCompoundShape whole;
    std::unique_ptr<btRigidBody> rigid;
    float mass = 0;
    int layer = 0;

    ~Simulated() { Drop(); }
    // From the user to the used: the world lets go of the rigid body, that of the compound, and
    // the compound of the part shapes, which are freed last. Children go from the back, so none
    // changes its index.
    void Drop() {
        if (rigid) BulletWorld().removeRigidBody(rigid.get());
        rigid.reset();
        while (whole.getNumChildShapes() > 0) whole.removeChildShapeByIndex(whole.getNumChildShapes() - 1);
        parts.clear();
    }
    // Built anew when a collider was added, removed or reshaped.
    void Fit(const Body& body, const std::vector<Shape>& shapes) {
        // The local shapes are worked out anew from world poses in each step and differ by
        // rounding, so an exact comparison would rebuild standing bodies. A quaternion and its
        // negative are the same turn, hence the absolute value.
        const auto same = [](const Part& part, const Shape& shape) {
            return glm::distance(part.local.center, shape.center) < 1e-3f && glm::distance(part.local.halfSize, shape.halfSize) < 1e-3f &&
                   std::abs(part.local.radius - shape.radius) < 1e-3f &&
                   std::abs(glm::dot(part.local.rotation, shape.rotation)) > 0.99999f;  // half a degree
        };
        // With both ends given, std::equal also fails when the number of colliders differs.
        if (rigid && mass == body.mass && layer == body.object->layer &&
            std::equal(parts.begin(), parts.end(), shapes.begin(), shapes.end(), same))
            return;
        Drop();
        mass = body.mass;
        layer = body.object->layer;
        for (const Shape& shape : shapes) {
            // The compound keeps a plain pointer to the shape. A growing vector moves the owner,
            // not the shape itself, so the pointer stays good.
            parts.push_back({shape, BulletShape(shape)});
            whole.addChildShape(Bt(shape.center, shape.rotation), parts.back().shape.get());
        }
        btVector3 inertia(0, 0, 0);
        whole.calculateLocalInertia(mass, inertia);
        // The compound's origin is the object's position, and Bullet takes that as the centre of
        // mass, wherever the colliders sit.
        rigid = std::make_unique<btRigidBody>(mass, nullptr, &whole, inertia);
        // Velocities are written from outside in each step; a body that Bullet had put to sleep
        // would not follow them.
        rigid->setActivationState(DISABLE_DEACTIVATION);
        rigid->setUserIndex(layer);
        // Needs at least one shape, which Step ensures. The first one sets the measure: a box with
        // half sizes 0.5, 0.1 and 0.5 is swept once it moves more than 0.1 m in a step, with a
        // ball of 0.05 m.
        const Shape& first = shapes.front();
        const float thickness = first.radius > 0 ? first.radius : std::min({first.halfSize.x, first.halfSize.y, first.halfSize.z});
        rigid->setCcdMotionThreshold(thickness);  // fast ones don't fly through the ground
        rigid->setCcdSweptSphereRadius(thickness / 2);
        BulletWorld().addRigidBody(rigid.get());
        // Accelerate has already added gravity. This must come after addRigidBody, which gives the
        // body the world's own gravity.
        rigid->setGravity(btVector3(0, 0, 0));
    }
};

namespace {
constexpr auto STEP = static_cast<float>(Time::STEP);

// The solid colliders that move with a body, in its frame.
std::vector<Shape> SolidsOf(const Body& body, std::int64_t step) {
    std::vector<Shape> shapes;
    const glm::quat back = glm::inverse(body.object->Rotation());
    for (const Ref<Collider>& collider : body.object->GetComponentsInChildren<Collider>(false)) {
        // Skips colliders that are switched off, and those attached to another body further down,
        // so that none counts for two.
        if (!collider->proxy || collider->AttachedBody() != &body) continue;
        // Tells PlaceSolids to leave this collider out in this step; otherwise the body would
        // collide with a static copy of itself.
        collider->proxy->bodyStep = step;
        if (collider->IsTrigger()) continue;
        Shape shape = collider->WorldShape();
        shape.center = back * (shape.center - body.object->Position());
        shape.rotation = back * shape.rotation;
        shapes.push_back(shape);
    }
    return shapes;
}

// Freezing comes last, so that gravity can't bring a frozen body's speed back. The drag factor
// stops at 0: a strong drag halts the body but never turns it around.
void Accelerate(Body& body) {
    if (body.useGravity) body.velocity += Physics::gravity * STEP;
    body.velocity *= std::max(0.f, 1 - body.drag * STEP);
    if (body.freezePosition) body.velocity = glm::vec3(0);
    if (body.freezeRotation) body.angularVelocity = glm::vec3(0);
}

void Fly(Body& body) {  // touches nothing solid
    if (body.velocity != glm::vec3(0)) body.object->Translate(body.velocity * STEP);
    // Angular velocity is in degrees a second around the vector's direction: (0, 90, 0) makes a
    // quarter turn around y in one second. Without a turn there is no direction to normalize.
    const float turn = glm::length(body.angularVelocity) * STEP;
    if (turn > 0)
        body.object->SetRotation(glm::angleAxis(glm::radians(turn), glm::normalize(body.angularVelocity)) * body.object->Rotation());
}

// Copies the body's state into Bullet, with degrees turned into radians. Zero factors keep
// contacts from pushing or turning a frozen body during the step.
void Enter(const Body& body, btRigidBody& rigid) {
    rigid.setWorldTransform(Bt(body.object->Position(), body.object->Rotation()));
    // Setting the world transform leaves Bullet's interpolation pose where it was, so both are
    // set.
    rigid.setInterpolationWorldTransform(rigid.getWorldTransform());
    rigid.setLinearVelocity(Bt(body.velocity));
    rigid.setAngularVelocity(Bt(glm::radians(body.angularVelocity)));
    rigid.setLinearFactor(body.freezePosition ? btVector3(0, 0, 0) : btVector3(1, 1, 1));
    rigid.setAngularFactor(body.freezeRotation ? 0.f : 1.f);
}

void Leave(Body& body, const btRigidBody& rigid) {
    const btTransform& pose = rigid.getWorldTransform();
    const btQuaternion turn = pose.getRotation();
    body.object->SetPosition(Glm(pose.getOrigin()));
    // A frozen rotation is left alone, so that it doesn't creep by rounding on its way through
    // Bullet.
    if (!body.freezeRotation) body.object->SetRotation({turn.w(), turn.x(), turn.y(), turn.z()});
    body.velocity = Glm(rigid.getLinearVelocity());
    body.angularVelocity = glm::degrees(Glm(rigid.getAngularVelocity()));
}

// Needs fresh shapes and this step's stamps, so it runs after Space::Refresh and SolidsOf. A wall
// that stands still keeps its part; one that moved has a higher version and gets a new one.
// Colliders of kinematic bodies carry no stamp for this step and thus become obstacles too.
void PlaceSolids(std::int64_t step) {
    for (Space::Proxy* proxy : Space::All()) {
        const bool wanted = !proxy->collider->IsTrigger() && proxy->collider->IsAlive() && proxy->bodyStep != step;
        const bool good = proxy->solid && proxy->solid->version == proxy->version && proxy->solid->layer == proxy->collider->object->layer;
        if (wanted && good) continue;
        proxy->solid.reset();
        if (wanted) proxy->solid = std::make_shared<SolidPart>(*proxy);
    }
}

const FrameHook hook(Stage::Physics, 10, &Simulation::Step);
}  // namespace

void Simulation::Add(Body& body) { bodies.push_back(&body); }

void Simulation::Remove(Body& body) {
    // Removes all entries of this body, then drops its hold on the rigid body, which leaves
    // Bullet's world with it.
    std::erase(bodies, &body);
    body.simulated.reset();
}

bool Simulation::AnyMoving() {
    return std::any_of(bodies.begin(), bodies.end(), [](const Body* body) { return !body->kinematic; });
}

void Simulation::Step() {
    if (bodies.empty()) return;
    const std::int64_t step = Routines::physicsSteps;
    std::vector<Body*> bumping;
    for (Body* body : bodies) {
        if (!body->IsAlive()) continue;
        // Other code moves these. They lose their rigid body, and their speed is held at 0.
        if (body->kinematic) {
            body->velocity = body->angularVelocity = glm::vec3(0);
            body->simulated.reset();
            continue;
        }
        Accelerate(*body);
        const std::vector<Shape> shapes = SolidsOf(*body, step);
        if (shapes.empty()) {
            body->simulated.reset();
            Fly(*body);
            continue;
        }
        if (!body->simulated) body->simulated = std::make_shared<Body::Simulated>();
        body->simulated->Fit(*body, shapes);
        bumping.push_back(body);
    }
    // Obstacles are left as they are while nothing can bump into them; their versions tell later
    // what to rebuild.
    if (bumping.empty()) return;
    // After the loop, as Fly may have moved colliders that the others can hit.
    Space::Refresh();
    PlaceSolids(step);
    for (Body* body : bumping) Enter(*body, *body->simulated->rigid);
    // With 0 substeps Bullet takes exactly one step of this length, instead of saving up time for
    // steps of its own.
    BulletWorld().stepSimulation(STEP, 0);
    for (Body* body : bumping) Leave(*body, *body->simulated->rigid);
}

}  // namespace engine
