/*
 * Times the reading of all tables, as the median of nine loads, once the built assets are
 * registered.
 */
#include "game/onboarding/Tables.h"
#include "engine/services/Files.h"
#include "tests/bench/Bench.h"

static Budget tables{"all tables, and the texts of 13 languages, read", 60, "ms", [] {
                         Resources::AddFolder(BUILT_ASSETS);
                         return Milliseconds(9, LoadTables);
                     }};
