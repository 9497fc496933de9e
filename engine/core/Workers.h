/// Work beside the loop: a few threads read and decode files that the loop will soon need. They know nothing of the
/// game; the loop fetches the results.
///
///     Errand<Bitmap> hall([path] { return Bitmap::Load(path); });
///     ...
///     Show(hall.Take());
#pragma once

#include <atomic>
#include <future>

#include "engine/Common.h"

namespace Workers {

/// Gives work to the first thread that is free, in the order of the calls.
void Do(std::function<void()> work);

}  // namespace Workers

/// A piece of work with a result.
template <class Result>
class Errand {
public:
    Errand() = default;
    /// Begins at once.
    explicit Errand(std::function<Result()> work) : job(std::make_shared<Job>(std::move(work))) {
        Workers::Do([job = job] { job->Do(); });
    }
    /// Drops the work if no thread has begun it, and otherwise waits for its end.
    ~Errand() { CallOff(); }
    Errand(Errand&&) noexcept = default;
    Errand& operator=(Errand&& other) noexcept {
        CallOff();
        job = std::move(other.job);
        return *this;
    }

    /// There is work whose result hasn't been taken yet.
    explicit operator bool() const { return job != nullptr; }
    /// Waits for the result. If no thread has begun the work, it is done here. Throws what the work has thrown.
    Result Take() {
        const std::shared_ptr<Job> taken = std::move(job);
        taken->Do();
        return taken->result.get();
    }

private:
    struct Job {
        explicit Job(std::function<Result()> work) : work(std::move(work)), result(this->work.get_future()) {}
        void Do() {
            if (!begun.exchange(true)) work();
        }
        std::atomic<bool> begun = false;
        std::packaged_task<Result()> work;
        std::future<Result> result;
    };
    void CallOff() {
        if (job && job->begun.exchange(true)) job->result.wait();
        job = nullptr;
    }

    std::shared_ptr<Job> job;
};
