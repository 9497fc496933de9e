/*
 * A queue under one mutex feeds a few threads: Do appends work, an idle thread takes it from the
 * front, and the threads start with the first call.
 */
#include "engine/core/Workers.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

namespace {

/// The threads. They end with the program, and drop work that none of them has begun by then.
class Crew {
public:
    Crew() {
        const unsigned cores = std::thread::hardware_concurrency();
        // A count of 0, which means that the cores are unknown, still gives 1 thread; 8 cores give
        // 4.
        for (unsigned i = 0; i < std::clamp(cores, 2u, 5u) - 1; i++) threads.emplace_back([this] { Serve(); });
    }
    ~Crew() {
        {
            const std::lock_guard lock(guard);
            closing = true;
        }
        news.notify_all();
        for (std::thread& thread : threads) thread.join();
    }

    void Add(std::function<void()> work) {
        {
            const std::lock_guard lock(guard);
            waiting.push_back(std::move(work));
        }
        news.notify_one();
    }

private:
    void Serve() {
        for (std::unique_lock lock(guard);;) {
            news.wait(lock, [this] { return closing || !waiting.empty(); });
            // Comes before the look at the queue, which may still hold work.
            if (closing) return;
            const std::function<void()> work = std::move(waiting.front());
            waiting.pop_front();
            // Work runs without the lock, so that others can add and take work meanwhile.
            lock.unlock();
            work();
            lock.lock();
        }
    }

    std::mutex guard;
    std::condition_variable news;
    std::deque<std::function<void()>> waiting;
    bool closing = false;
    std::vector<std::thread> threads;
};

}  // namespace

void Workers::Do(std::function<void()> work) {
    static Crew crew;
    crew.Add(std::move(work));
}
