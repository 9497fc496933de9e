/*
 * Passes lines to the listener or the error stream under one lock, which also covers the set of
 * lines already written.
 */
#include "engine/core/Log.h"

#include <mutex>

namespace {
std::mutex guard;  // analytics and sound write from threads of their own
std::function<void(std::string_view)> listener;
std::set<std::string> written;
}  // namespace

void Log::Listen(std::function<void(std::string_view)> to) {
    std::lock_guard lock(guard);
    listener = std::move(to);
    written.clear();
}

void Log::Write(const std::string& line) {
    std::lock_guard lock(guard);
    if (listener)
        listener(line);
    else
        std::fprintf(stderr, "%s\n", line.c_str());
}

void Log::WriteOnce(const std::string& line) {
    {
        std::lock_guard lock(guard);
        if (!written.insert(line).second) return;
    }
    // Called after the lock has ended, because Write takes the same mutex and it can't be taken
    // twice.
    Write(line);
}
