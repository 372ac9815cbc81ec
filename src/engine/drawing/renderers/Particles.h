#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

#include "engine/drawing/renderers/Renderer.h"

namespace engine {

// Many small things that fly and fade. Where they are follows from the time alone, so that an effect
// costs nothing while nobody looks.
class Particles : public Renderer {
public:
    enum class Kind { Dot, Spark, Puff, Ring, Star, Leaf, Drop, Flame, Slash, Shard, Heart, Plus, Note };
    enum class Source { Point, Sphere, Circle, Cone, Box };

    float duration = 1;  // seconds of a round
    bool loop = false;
    bool playOnStart = true;  // at every time that its object is switched on
    float delay = 0;
    float rate = 0;                  // a second
    int burst = 0;                   // at the start of each round
    glm::vec2 lifetime{0.5f, 0.8f};  // seconds, least and most; so for all pairs
    glm::vec2 speed{1, 2};           // metres a second
    glm::vec2 size{0.2f, 0.3f};      // metres
    glm::vec2 turn{0, 0};            // degrees at the start
    glm::vec2 spin{0, 0};            // degrees a second
    Kind kind = Kind::Dot;
    Source source = Source::Sphere;
    glm::vec3 extent{0.2f};                                      // metres from the centre
    float angle = 25;                                            // degrees, of Source::Cone around the object's y axis
    float gravity = 0;                                           // metres a second, each second
    float drag = 0;                                              // 0: keeps its speed
    std::vector<glm::vec4> colours{{1, 1, 1, 1}, {1, 1, 1, 0}};  // from birth to death, evenly spaced
    std::vector<float> sizes{1};                                 // the same for the size
    float glow = 1;                                              // 1 adds to what is behind it, 0 covers it
    float stretch = 0;                                           // length for each m/s of speed
    bool stays = false;                                          // in the world, when its object moves on
    bool flat = false;                                           // lies level with its object instead of facing the camera

    // With all that lie below its object.
    void Play();
    void Stop();  // those that fly fly on
    void StopAndClear();
    void Clear();
    bool IsPlaying() const;  // some still fly, or will
    bool IsEmitting() const;
    // Shows exactly these, in the object's space, until Clear: a row for a beam.
    void SetPlaces(std::vector<glm::vec3> places, const glm::vec3& sizeOfEach);

    void OnEnable() override;
    void OnDisable() override;
    void OnLateUpdate() override;
    void Collect(DrawList& list) override;
    void Describe(Fields& f) override;

private:
    struct Run {       // from a Play to its Stop
        double start;  // game time
        double end;    // nothing is born after it
        std::uint32_t seed;
    };
    struct Track {
        double time;
        glm::vec3 position;
    };

    template <class F> void WithChildren(F&& call);
    void Begin();
    void End();
    double LastDeath(const Run& run) const;
    void CollectRun(DrawList& list, const Run& run);
    void AddOne(DrawList& list, std::uint32_t seed, double birth);
    glm::vec3 PlaceAt(double when) const;

    std::vector<Run> runs;     // the newest last
    std::vector<Track> track;  // where it was, for those that stay
    std::vector<glm::vec3> places;
    glm::vec3 placeSize{1};
};

}  // namespace engine
