/*
 * Checks that work handed to other threads gives its result or its exception through Take, that
 * the taking thread does it itself if no worker is free, and that work dropped before it began is
 * left undone. For the last two, a Jam keeps the workers busy with errands that wait for one
 * shared signal.
 */
#include "engine/core/Workers.h"

#include <gtest/gtest.h>

#include <thread>

namespace {

/// Holds up all workers until it ends.
class Jam {
public:
    Jam() {
        constexpr int more = 16;  // than there are workers
        for (int i = 0; i < more; i++) held.emplace_back([until = until] { return until.wait(), 0; });
    }
    ~Jam() { open.set_value(); }

private:
    std::promise<void> open;
    // Made from the promise above and so declared after it. Each waiting errand gets a copy of its
    // own.
    const std::shared_future<void> until = open.get_future().share();
    std::vector<Errand<int>> held;
};

}  // namespace

TEST(Workers, ResultsCanBeTakenAtAnyTime) {
    std::vector<Errand<int>> errands;
    for (int i = 0; i < 100; i++) errands.emplace_back([i] { return i * i; });
    for (int i = 99; i >= 0; i--) EXPECT_EQ(errands[size_t(i)].Take(), i * i);
    EXPECT_FALSE(errands[0]);

    Errand<int> wrong([]() -> int { throw std::runtime_error("torn"); });
    EXPECT_THROW(wrong.Take(), std::runtime_error);
}

TEST(Workers, WhatIsNeededAtOnceIsDoneHere) {
    const Jam jam;
    Errand<std::thread::id> urgent(std::this_thread::get_id);
    // With the workers jammed, the answer can come only from this thread, so Take must run the
    // errand itself instead of waiting.
    EXPECT_EQ(urgent.Take(), std::this_thread::get_id());
}

TEST(Workers, WhatNobodyWantsIsNotDone) {
    auto done = std::make_shared<std::atomic<int>>(0);
    {
        const Jam jam;
        const Errand<int> unwanted([=] { return ++*done; });
        Errand<int> replaced([=] { return ++*done; });
        // Assigning drops the errand held before, which no worker could have begun yet because of
        // the jam.
        replaced = Errand<int>([] { return 5; });
        EXPECT_EQ(replaced.Take(), 5);
    }
    EXPECT_EQ(Errand<int>([] { return 1; }).Take(), 1);
    EXPECT_EQ(*done, 0);
}
