#include "engine/navigation/Agent.h"

#include "engine/navigation/Walk.h"

namespace engine {

namespace {
REGISTER(Agent);
}

bool Agent::SetDestination(const glm::vec3& to) {
    if (!Crowd::Stand(*this)) return false;
    // Sent to where it is, it comes to a halt, and doesn't turn back for the step that this takes.
    if (glm::distance(to, object->Position()) < 0.01f) {
        hasDestination = false;
        return true;
    }
    if (hasDestination && walk->complete && glm::distance(to, destination) < 0.01f) return true;
    const std::optional<GroundPoint> target = Ground::Nearest(to, Navigation::END_RADIUS);
    if (!target) return false;
    // A target that only moves on a little takes the end of the way along; now and then the whole way is found anew.
    constexpr double SEARCH_EVERY = 0.3;  // seconds
    bool found = false;
    if (hasDestination && walk->complete && Time::now - walk->searched < SEARCH_EVERY && glm::distance(target->point, walk->Target()) < 1) {
        found = walk->corridor.moveTargetPosition(&target->point.x, &Ground::Query(), &Ground::Filter()) &&
                glm::distance(walk->Target(), target->point) < 0.05f;
    }
    if (!found && !Crowd::Search(*this, *target)) return false;
    destination = to;
    hasDestination = true;
    return true;
}

void Agent::SetOut(const glm::vec3& to) {
    stopped = false;
    SetDestination(to);
}

void Agent::Stop() {
    velocity = glm::vec3(0);
    hasDestination = false;
    if (walk && walk->groundVersion != 0) {
        const glm::vec3 place = walk->Place();
        walk->corridor.reset(walk->corridor.getFirstPoly(), &place.x);
    }
}

bool Agent::Warp(const glm::vec3& to) {
    const std::optional<GroundPoint> ground = Ground::Nearest(to, Navigation::END_RADIUS);
    if (!ground) return false;
    hasDestination = false;
    velocity = glm::vec3(0);
    if (!walk) {
        object->SetPosition(ground->point + glm::vec3(0, baseOffset, 0));
        return true;
    }
    walk->corridor.reset(ground->polygon, &ground->point.x);
    walk->groundVersion = Ground::Version();
    Crowd::PlaceObject(*this);
    return true;
}

bool Agent::OnMesh() const { return Crowd::Stand(const_cast<Agent&>(*this)); }

bool Agent::Arrived() const { return !hasDestination || RemainingDistance() <= stoppingDistance + 0.05f; }

float Agent::RemainingDistance() const { return Path().Length(); }

NavPath Agent::Path() const {
    if (!hasDestination || !OnMesh()) return {};
    return {walk->complete ? NavPath::Status::Complete : NavPath::Status::Partial,
            Ground::Corners(walk->Place(), walk->Target(), walk->Polygons())};
}

NavPath Agent::PathTo(const glm::vec3& to) const { return Navigation::FindPath(object->Position() - glm::vec3(0, baseOffset, 0), to); }

void Agent::OnEnable() {
    walk = std::make_shared<Walk>();
    Crowd::Add(*this);
}

void Agent::OnDisable() {
    Crowd::Remove(*this);
    walk.reset();
    velocity = glm::vec3(0);
    hasDestination = false;
}

void Agent::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(speed, acceleration, turnSpeed, stoppingDistance, baseOffset, radius, turns, avoids, priority);
}

}  // namespace engine
