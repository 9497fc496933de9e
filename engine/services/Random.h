/// Chance: one source for the whole game, which gives the same numbers on every machine once it is seeded.
#pragma once

#include "engine/Common.h"

namespace Random {

void Seed(uint64_t seed);
/// At least `from` and below `end`.
int Int(int from, int end);
/// From 0 to just below 1, so that `Float() < chance` always holds for 1 and never for 0.
float Float();

}  // namespace Random
