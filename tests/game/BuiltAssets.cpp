// What the build makes of texts and plays is there for every test of the game.
#include <gtest/gtest.h>

#include "engine/services/Files.h"

namespace {

struct BuiltAssets : testing::Environment {
    void SetUp() override { Resources::AddFolder(BUILT_ASSETS); }
};
const auto* added = testing::AddGlobalTestEnvironment(new BuiltAssets);

}  // namespace
