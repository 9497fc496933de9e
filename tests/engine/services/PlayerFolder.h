/// A player's folder of its own for each test, so that no test sees what another one has kept.
#pragma once

#include <gtest/gtest.h>

#include "engine/services/Files.h"
#include "engine/services/Preferences.h"
#include "tests/TemporaryFolder.h"

class PlayerFolder : public testing::Test {
protected:
    PlayerFolder() {
        PlayerFiles::SetFolder(folder);
        Preferences::Load();
    }

    const TemporaryFolder folder{"/dev/shm"};  // in memory, where hundreds of syncs take no time
};
