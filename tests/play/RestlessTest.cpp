#include "tests/play/PlayTest.h"
#include "tests/play/Restless.h"

namespace {

int Asked(const char* name, int otherwise) {
    const char* value = std::getenv(name);
    return value ? std::atoi(value) : otherwise;
}

/// `./check --soak` lets them live longer. A fault names its seed, with which it happens again:
///
///     RESTLESS_SEED=7 RESTLESS_DAYS=60 build/test_play --gtest_filter='RestlessTest.*'
///
/// All steps are kept in the folder for temporary files, in restless-7.txt and restless-7-trouble.txt.
class RestlessTest : public PlayTest {
protected:
    void Live(bool trouble) {
        Restless player(folder, {.seed = uint64_t(Asked("RESTLESS_SEED", trouble ? 2 : 1)),
                                 .days = Asked("RESTLESS_DAYS", 3),
                                 .trouble = trouble});
        player.Play();
        for (const std::string& fault : player.faults) ADD_FAILURE() << fault;
        if (std::getenv("RESTLESS_DAYS")) std::printf("%s", player.Report().c_str());
    }
};

TEST_F(RestlessTest, WhateverHePressesHoldsTogether) { Live(false); }
TEST_F(RestlessTest, TroubleCostsNothing) { Live(true); }

}  // namespace
