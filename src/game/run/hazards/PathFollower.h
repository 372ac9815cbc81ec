#pragma once

#include <vector>

#include "game/Prelude.h"

namespace game {

// A way through points, straight from each to the next.
class Track : public Component {
public:
    std::vector<Ref<Object>> points;  // two at least
    bool closed = false;              // the last one leads back to the first
    Ref<Object> piece;                // template that is laid along it, looking along its z axis; may be none
    float pieceLength = 1;            // metres

    float Length() const;  // metres
    // Puts an object so many metres along it, looking ahead. A closed one goes round; an open one ends.
    void Place(Object& traveller, float metres) const;
    void Rebuild();  // lays the pieces anew

    void OnStart() override;
    void Describe(Fields& f) override;

private:
    std::vector<glm::vec3> Corners() const;

    Ref<Object> laid;
};

// Moves its object along a track.
class PathFollower : public Component {
public:
    Ref<Track> track;
    float speed = 5;      // metres a second
    float travelled = 0;  // metres

    void OnUpdate() override;
    void Describe(Fields& f) override;
};

}  // namespace game
