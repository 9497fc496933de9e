/// A player's folder of its own for each test, so that no test sees what another one has kept.
#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include "engine/services/Files.h"
#include "engine/services/Preferences.h"

class PlayerFolder : public testing::Test {
protected:
    PlayerFolder() {
        PlayerFiles::SetFolder(folder);
        Preferences::Load();
    }
    ~PlayerFolder() override { std::filesystem::remove_all(folder); }

    /// In memory, where a killed process leaves the same behind, but hundreds of syncs take no time.
    const std::filesystem::path folder = "/dev/shm/rimward-test-" + std::to_string(getpid());
};
