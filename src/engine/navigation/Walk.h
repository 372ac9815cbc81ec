#pragma once

#include <cstdint>

#include <recastnavigation/DetourPathCorridor.h>
#include <glm/vec3.hpp>

#include "engine/navigation/Agent.h"
#include "engine/navigation/Ground.h"

namespace engine {

// What the navigation keeps of an agent that is switched on.
struct Agent::Walk {
    dtPathCorridor corridor;          // from where it stands to where it goes
    std::uint32_t groundVersion = 0;  // of the mesh that the corridor was found on; 0: it stands nowhere
    std::uint32_t poseVersion = 0;    // of the object, as the agent left it
    bool settled = false;             // the object stands where the agent does
    bool complete = false;            // the corridor leads to the destination
    glm::vec3 wish{0};                // desired velocity
    double searched = -1;             // game time of the last search for a path

    Walk() { corridor.init(256); }
    glm::vec3 Place() const { return {corridor.getPos()[0], corridor.getPos()[1], corridor.getPos()[2]}; }
    glm::vec3 Target() const { return {corridor.getTarget()[0], corridor.getTarget()[1], corridor.getTarget()[2]}; }
    std::vector<dtPolyRef> Polygons() const { return {corridor.getPath(), corridor.getPath() + corridor.getPathCount()}; }
};

// Moves all agents, once for each physics step.
class Crowd {
public:
    static void Add(Agent& agent);
    static void Remove(Agent& agent);
    static void Step();

    // Puts it on the ground under its object, where that was moved by others or the ground has changed. False: there is none.
    static bool Stand(Agent& agent);
    static bool Search(Agent& agent, const GroundPoint& target);
    static void PlaceObject(Agent& agent);

private:
    static void Wish(Agent& agent);
    static void Move(Agent& agent, const glm::vec3& push);
    static void Face(Agent& agent);
};

}  // namespace engine
