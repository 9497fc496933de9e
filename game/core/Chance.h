/// Chance as the game uses it: one shared source, and lists to draw from. Drawing from an empty list throws.
#pragma once

#include <random>

#include "engine/core/Object.h"
#include "engine/services/Random.h"

namespace kuUtil {

/// Returns any number from `min` to `max`, both included.
inline int Random(int min, int max) { return ::Random::Int(min, max + 1); }
inline float Random(float min, float max) { return min + (max - min) * ::Random::Float(); }
/// Is always true for 1, and never for 0.
inline bool RandomResult_0_1(float chance) { return ::Random::Float() < chance; }
template <class T>
T RandomAlternative(T one, T two) {
    return RandomResult_0_1(0.5f) ? one : two;
}

}  // namespace kuUtil

/// Returns any element.
template <class List>
auto& RandomPick(List&& list) {
    return list.at(size_t(std::size(list) ? ::Random::Int(0, int(std::size(list))) : 0));
}

/// Takes any element out of the list and returns it.
template <class T>
T RandomSlice(std::vector<T>& list) {
    T& picked = RandomPick(list);
    T taken = std::move(picked);
    list.erase(list.begin() + (&picked - list.data()));
    return taken;
}

/// Every order is equally likely.
template <class List>
void Shuffle(List& list) {
    for (size_t left = std::size(list); left > 1; left--)
        std::swap(list[size_t(::Random::Int(0, int(left)))], list[left - 1]);
}

/// Repeatable sequences of random numbers: generators by name, as long as this object lives.
class kuRandom : public Component {
public:
    using Generator = std::mt19937;

    static Generator MakeGenerator(uint32_t seed = Generator::default_seed) { return Generator(seed); }
    /// With `returnOnExist`, a generator that exists already is returned as it is.
    Generator& InitGenerator(const std::string& name, uint32_t seed, bool returnOnExist);
    Generator* GetGenerator(const std::string& name);
    bool Contains(const std::string& name) const { return generators.contains(name); }
    static float Range(Generator& generator, float min, float max);

private:
    std::map<std::string, Generator> generators;

    NAMES(kuRandom)
};
