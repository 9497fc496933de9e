/// Whole matches on the court, as fast as the machine can play them: `./play --soak 200`.
#pragma once

#include "engine/Common.h"

/// Prints what went wrong in which match. Returns false when anything did: one that never ended, an error in the log,
/// or a box score that doesn't come to the score.
bool Soak(int matches, uint64_t seed);
