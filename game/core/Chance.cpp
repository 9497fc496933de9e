/*
 * Looks seeded generators up by name in a map, whose entries stay where they are when others join.
 */
#include "game/core/Chance.h"

kuRandom::Generator& kuRandom::InitGenerator(const std::string& name, uint32_t seed, bool returnOnExist) {
    const auto [place, fresh] = generators.try_emplace(name, seed);
    if (!fresh && !returnOnExist) place->second.seed(seed);
    return place->second;
}

kuRandom::Generator* kuRandom::GetGenerator(const std::string& name) {
    const auto place = generators.find(name);
    return place == generators.end() ? nullptr : &place->second;
}

float kuRandom::Range(Generator& generator, float min, float max) {
    // Both ends can come out: 0 gives `min`, the generator's highest number `max`.
    return min + (max - min) * float(generator()) / float(Generator::max());
}
