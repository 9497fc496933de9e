/*
 * Queues functions under a lock and runs them in the order in which they came.
 */
#include "engine/services/Handover.h"

#include <mutex>

#include "engine/core/Log.h"

namespace {

std::mutex guard;
std::vector<std::function<void()>> waiting;

}  // namespace

void Handover::Give(std::function<void()> work) {
    const std::lock_guard lock(guard);
    waiting.push_back(std::move(work));
}

void Handover::Drain() {
    std::vector<std::function<void()>> due;
    {
        const std::lock_guard lock(guard);
        due.swap(waiting);
    }
    // The lock is free again here, so work may call Give; what it adds waits for the next Drain.
    for (const auto& work : due) Guarded(work, "work of another thread");
}
