#include "engine/core/Random.h"

namespace engine {

Random Random::rules(1);
Random Random::drawing(2);

void Random::Reseed(std::uint64_t seed) {
    // splitmix64 spreads any seed, 0 included, over the whole state.
    for (std::uint64_t& word : state) {
        seed += 0x9E3779B97F4A7C15u;
        std::uint64_t mixed = (seed ^ (seed >> 30)) * 0xBF58476D1CE4E5B9u;
        mixed = (mixed ^ (mixed >> 27)) * 0x94D049BB133111EBu;
        word = mixed ^ (mixed >> 31);
    }
}

// xorshift128+
std::uint64_t Random::Next() {
    std::uint64_t a = state[0];
    const std::uint64_t b = state[1];
    state[0] = b;
    a ^= a << 23;
    state[1] = a ^ b ^ (a >> 17) ^ (b >> 26);
    return state[1] + b;
}

float Random::NextReal() {
    constexpr std::uint32_t HIGHEST = (1u << 24) - 1;
    return static_cast<float>(static_cast<std::uint32_t>(Next() >> 40)) / static_cast<float>(HIGHEST);
}

int Random::NextWhole(int low, int high) {
    if (high == low) return low;
    if (high < low) return NextWhole(high + 1, low + 1);
    const auto span = static_cast<std::uint64_t>(static_cast<std::int64_t>(high) - low);
    return static_cast<int>(low + static_cast<std::int64_t>(Next() % span));
}

}  // namespace engine
