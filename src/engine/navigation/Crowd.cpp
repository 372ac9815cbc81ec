#include <algorithm>
#include <cmath>

#include "engine/navigation/Walk.h"

namespace engine {

namespace {
constexpr auto STEP = static_cast<float>(Time::STEP);
constexpr float STAND_RADIUS = 1;  // metres from which an agent gets onto the ground

std::vector<Agent*> agents;

glm::vec3 Flat(const glm::vec3& v) { return {v.x, 0, v.z}; }

const FrameHook hook(Stage::Physics, 0, &Crowd::Step);

// Agents whose radii meet or soon will, found by sweeping along x.
struct Neighbour {
    Agent* agent;
    glm::vec3 away;  // from it to this one, flat
    float distance;
};

class Neighbours {
public:
    explicit Neighbours(const std::vector<Agent*>& walking) : sorted(walking) {
        std::sort(sorted.begin(), sorted.end(), [](Agent* a, Agent* b) {
            const float xa = a->walk->Place().x, xb = b->walk->Place().x;
            return xa != xb ? xa < xb : a->identity->number < b->identity->number;
        });
        for (Agent* agent : sorted) widest = std::max(widest, agent->radius);
    }
    // `index` in the sorted order.
    void Of(std::size_t index, float range, std::vector<Neighbour>& found) const {
        found.clear();
        Agent* agent = sorted[index];
        const glm::vec3 place = agent->walk->Place();
        const float reach = agent->radius + widest + range;
        const auto look = [&](Agent* other) {
            const glm::vec3 from = other->walk->Place();
            if (std::abs(from.x - place.x) > reach) return false;
            if (other->priority < agent->priority) return true;
            const glm::vec3 away = Flat(place - from);
            const float distance = glm::length(away);
            if (distance < agent->radius + other->radius + range && std::abs(place.y - from.y) < 2)
                found.push_back({other, away, distance});
            return true;
        };
        for (std::size_t i = index; i-- > 0 && look(sorted[i]);) {
        }
        for (std::size_t i = index + 1; i < sorted.size() && look(sorted[i]); ++i) {
        }
    }
    std::vector<Agent*> sorted;

private:
    float widest = 0;
};

// Seconds until two that keep their ways would touch; a large number when they don't.
float TimeToTouch(const Neighbour& other, const glm::vec3& velocity, float radius) {
    const glm::vec3 way = Flat(velocity - other.agent->velocity);
    const float speed = glm::dot(way, way), closing = glm::dot(other.away, way);
    const float reach = radius + other.agent->radius;
    const float gap = other.distance * other.distance - reach * reach;
    if (gap <= 0 || closing >= 0 || speed < 1e-6f) return 1e9f;
    const float root = closing * closing - speed * gap;
    return root < 0 ? 1e9f : (-closing - std::sqrt(root)) / speed;
}

// The velocity nearest to the wish that doesn't run into anyone soon.
glm::vec3 Steer(const Agent& agent, const glm::vec3& wish, const std::vector<Neighbour>& others) {
    const float horizon = std::max(Navigation::avoidanceSeconds, STEP);
    const auto soonest = [&](const glm::vec3& velocity) {
        float soon = horizon;
        for (const Neighbour& other : others) soon = std::min(soon, TimeToTouch(other, velocity, agent.radius));
        return soon;
    };
    if (soonest(wish) >= horizon) return wish;
    constexpr float ANGLES[] = {0, 25, -25, 50, -50, 80, -80};  // the right side first: two who meet both turn right
    glm::vec3 best = wish;
    float bestCost = 1e9f;
    for (const float angle : ANGLES) {
        for (const float share : {1.f, 0.4f}) {
            const glm::vec3 velocity = glm::angleAxis(glm::radians(angle), glm::vec3(0, 1, 0)) * wish * share;
            const float cost = glm::distance(velocity, wish) / std::max(agent.speed, 0.1f) + 1.5f * (1 - soonest(velocity) / horizon);
            if (cost >= bestCost - 1e-4f) continue;
            bestCost = cost;
            best = velocity;
        }
    }
    return best;
}
}  // namespace

void Crowd::Add(Agent& agent) { agents.push_back(&agent); }
void Crowd::Remove(Agent& agent) { std::erase(agents, &agent); }

bool Crowd::Stand(Agent& agent) {
    if (!agent.walk || !agent.IsAlive()) return false;
    Agent::Walk& walk = *agent.walk;
    Ground::Refresh();
    const std::uint32_t pose = agent.object->PoseVersion();
    // A way that crosses nothing new stays good.
    const bool wayStands = walk.groundVersion != 0 && walk.groundVersion != Ground::Version() && (!agent.hasDestination || walk.complete) &&
                           walk.corridor.isValid(walk.corridor.getPathCount(), &Ground::Query(), &Ground::Filter());
    if (wayStands) walk.groundVersion = Ground::Version();
    const bool groundChanged = walk.groundVersion != Ground::Version();
    if (walk.groundVersion != 0 && walk.poseVersion == pose && !groundChanged) return true;

    const glm::vec3 feet = agent.object->Position() - glm::vec3(0, agent.baseOffset, 0);
    if (walk.groundVersion != 0 && !groundChanged) {
        walk.poseVersion = pose;
        if (glm::distance(feet, walk.Place()) < 1e-3f) return true;  // only turned, or moved by rounding
        walk.settled = false;
        walk.corridor.movePosition(&feet.x, &Ground::Query(), &Ground::Filter());
        if (glm::distance(Flat(feet), Flat(walk.Place())) < 0.1f) return true;
    }
    const std::optional<GroundPoint> ground = Ground::Nearest(feet, STAND_RADIUS + std::abs(agent.baseOffset));
    walk.groundVersion = ground ? Ground::Version() : 0;
    if (!ground) return false;
    const bool walking = agent.hasDestination;
    walk.corridor.reset(ground->polygon, &ground->point.x);
    walk.poseVersion = pose;
    walk.settled = false;
    if (!walking) return true;
    const std::optional<GroundPoint> target = Ground::Nearest(agent.destination, Navigation::END_RADIUS);
    if (!target || !Search(agent, *target)) agent.hasDestination = false;
    return true;
}

bool Crowd::Search(Agent& agent, const GroundPoint& target) {
    Agent::Walk& walk = *agent.walk;
    const std::vector<dtPolyRef> polygons = Ground::Polygons({walk.corridor.getFirstPoly(), walk.Place()}, target, walk.complete);
    if (polygons.empty()) return false;
    glm::vec3 end = target.point;
    if (!walk.complete) Ground::Query().closestPointOnPoly(polygons.back(), &target.point.x, &end.x, nullptr);
    walk.corridor.setCorridor(&end.x, polygons.data(), static_cast<int>(polygons.size()));
    walk.searched = Time::now;
    return true;
}

void Crowd::PlaceObject(Agent& agent) {
    agent.object->SetPosition(agent.walk->Place() + glm::vec3(0, agent.baseOffset, 0));
    agent.walk->poseVersion = agent.object->PoseVersion();
    agent.walk->settled = true;
}

// Towards the next corner, slower when the end is near.
void Crowd::Wish(Agent& agent) {
    Agent::Walk& walk = *agent.walk;
    walk.wish = glm::vec3(0);
    if (!agent.hasDestination || agent.stopped) return;
    constexpr int CORNERS = 3;
    glm::vec3 corners[CORNERS];
    unsigned char flags[CORNERS];
    dtPolyRef polygons[CORNERS];
    const int count = walk.corridor.findCorners(&corners[0].x, flags, polygons, CORNERS, &Ground::Query(), &Ground::Filter());
    if (count == 0) return;
    const glm::vec3 place = walk.Place(), way = Flat(corners[0] - place);
    const float first = glm::length(way);
    if (first < 1e-4f) return;
    float speed = agent.speed;
    if (flags[count - 1] & DT_STRAIGHTPATH_END) {
        float left = first - agent.stoppingDistance;
        for (int i = 1; i < count; ++i) left += glm::distance(Flat(corners[i]), Flat(corners[i - 1]));
        if (left <= 0) return;
        speed = std::min({speed, std::sqrt(2 * agent.acceleration * left), left / STEP});
    }
    walk.wish = way / first * speed;
}

void Crowd::Move(Agent& agent, const glm::vec3& push) {
    Agent::Walk& walk = *agent.walk;
    const glm::vec3 before = walk.Place();
    const glm::vec3 next = before + Flat(agent.velocity) * STEP + push;
    if (next == before && walk.settled) return;
    walk.corridor.movePosition(&next.x, &Ground::Query(), &Ground::Filter());
    PlaceObject(agent);
}

void Crowd::Face(Agent& agent) {
    if (!agent.turns) return;
    const glm::vec3 way = Flat(agent.velocity);
    if (glm::dot(way, way) < 0.01f) return;
    const glm::vec3 forward = agent.object->Forward();
    const float now = std::atan2(forward.x, forward.z), wanted = std::atan2(way.x, way.z);
    const float turn = std::remainder(wanted - now, 2 * glm::pi<float>());
    if (std::abs(turn) < 1e-3f) return;
    const float most = glm::radians(agent.turnSpeed) * STEP;
    agent.object->SetRotation(glm::angleAxis(now + std::clamp(turn, -most, most), glm::vec3(0, 1, 0)));
    agent.walk->poseVersion = agent.object->PoseVersion();
}

void Crowd::Step() {
    std::vector<Agent*> walking;
    for (Agent* agent : agents)
        if (agent->IsAlive() && Stand(*agent)) walking.push_back(agent);
    const Neighbours neighbours(walking);
    std::vector<Neighbour> near;
    std::vector<glm::vec3> pushes(walking.size());
    for (Agent* agent : walking) Wish(*agent);
    for (std::size_t i = 0; i < walking.size(); ++i) {
        Agent& agent = *neighbours.sorted[i];
        glm::vec3 wish = agent.walk->wish;
        if (agent.avoids) {
            neighbours.Of(i, std::min(agent.speed * Navigation::avoidanceSeconds, 3.f), near);
            if (!near.empty() && wish != glm::vec3(0)) wish = Steer(agent, wish, near);
            for (const Neighbour& other : near) {
                const float overlap = agent.radius + other.agent->radius - other.distance;
                if (overlap <= 0) continue;
                // Those at the very same place part along x, the newer one to the right.
                const glm::vec3 side = other.distance > 1e-3f
                                           ? other.away / other.distance
                                           : glm::vec3(agent.identity->number > other.agent->identity->number ? 1 : -1, 0, 0);
                pushes[i] += side * std::min(overlap * 0.35f, agent.speed * STEP);
            }
        }
        const glm::vec3 change = wish - agent.velocity;
        const float most = agent.acceleration * STEP, size = glm::length(change);
        agent.velocity = size <= most ? wish : agent.velocity + change * (most / size);
    }
    for (std::size_t i = 0; i < walking.size(); ++i) {
        Move(*neighbours.sorted[i], pushes[i]);
        Face(*neighbours.sorted[i]);
    }
}

}  // namespace engine
