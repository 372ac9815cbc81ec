#pragma once

#include <cstdint>

namespace engine {

// The one source of chance for the rules of the game. Drawing has its own: Random::drawing.
class Random {
public:
    explicit Random(std::uint64_t seed = 1) { Reseed(seed); }

    static void Seed(std::uint64_t seed) { rules.Reseed(seed); }
    static float Value() { return rules.NextReal(); }                                   // 0 to 1, both included
    static float Range(float low, float high) { return low + (high - low) * Value(); }  // both included
    static int Range(int low, int high) { return rules.NextWhole(low, high); }          // `high` excluded; equal ends give it

    void Reseed(std::uint64_t seed);
    std::uint64_t Next();
    float NextReal();
    int NextWhole(int low, int high);

    static Random drawing;

private:
    static Random rules;
    std::uint64_t state[2] = {};
};

}  // namespace engine
