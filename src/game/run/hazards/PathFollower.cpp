#include "game/run/hazards/PathFollower.h"

namespace game {

REGISTER(Track);
REGISTER(PathFollower);

std::vector<glm::vec3> Track::Corners() const {
    std::vector<glm::vec3> corners;
    for (const Ref<Object>& point : points) corners.push_back(point->Position());
    if (closed) corners.push_back(points.at(0)->Position());
    return corners;
}

float Track::Length() const {
    const std::vector<glm::vec3> corners = Corners();
    float length = 0;
    for (std::size_t i = 1; i < corners.size(); ++i) length += glm::distance(corners[i - 1], corners[i]);
    return length;
}

void Track::Place(Object& traveller, float metres) const {
    const std::vector<glm::vec3> corners = Corners();
    if (closed) metres = std::fmod(metres, Length());
    for (std::size_t i = 1; i < corners.size(); ++i) {
        const glm::vec3 way = corners[i] - corners[i - 1];
        const float length = glm::length(way);
        if (length > 0 && (metres <= length || i + 1 == corners.size())) {
            traveller.SetPosition(corners[i - 1] + way * std::min(metres / length, 1.f));
            return traveller.LookAt(traveller.Position() + way);
        }
        metres -= length;
    }
}

void Track::Rebuild() {
    if (laid) Destroy(laid);
    if (!piece) return;
    laid = Object::Create("laid", object);
    const float length = Length();
    for (float metres = pieceLength / 2; metres < length; metres += pieceLength) Place(*Instantiate(piece, laid), metres);
}

void Track::OnStart() {
    if (!laid) Rebuild();
}

void Track::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(points, closed, piece, pieceLength);
}

void PathFollower::OnUpdate() {
    travelled += speed * Time::delta;
    track->Place(*object, travelled);
}

void PathFollower::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(track, speed, travelled);
}

}  // namespace game
