#include "engine/services/Random.h"

#include <random>

namespace {

std::mt19937& Source() {
    static std::mt19937 source{std::random_device()()};
    return source;
}

}  // namespace

void Random::Seed(uint64_t seed) {
    std::seed_seq words{static_cast<uint32_t>(seed), static_cast<uint32_t>(seed >> 32)};
    Source().seed(words);
}

/// The standard library's distributions differ from one to the next, these two lines don't.
int Random::Int(int from, int end) {
    const uint64_t count = end > from ? static_cast<uint64_t>(int64_t{end} - from) : 1;
    return static_cast<int>(from + static_cast<int64_t>(Source()() * count >> 32));
}

float Random::Float() { return static_cast<float>(Source()() >> 8) * 0x1p-24f; }
