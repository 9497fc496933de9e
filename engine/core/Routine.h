/// Operations that wait, written as coroutines. Both kinds run up to their first wait inside the call.
///
///     Routine Dots() {                                  // a component's member: ends for good when that is hidden
///         for (;; dots++) co_await Seconds(0.6f);
///     }
///     FreeRoutine Reveal(Ref<Text> text) {              // belongs to no object: tests its references after every wait
///         co_await RealSeconds(0.3f);
///         if (text) ...
///     }
#pragma once

#include <coroutine>

#include "engine/core/Object.h"

// What a routine can wait for. Even the shortest wait lasts until the next frame.
struct Seconds {
    float length;  // of game time
};
struct RealSeconds {
    float length;
};
struct NextFrame {};
/// Waits until the frame has been drawn; the next one hasn't begun then.
struct FrameDrawn {};

/// Ends all work that holds a copy of it, as soon as that work checks it again.
class Cancellation {
public:
    void Cancel() const { *cancelled = true; }
    bool Cancelled() const { return *cancelled; }
    /// Ends the work that holds it now, so that it can be given to new work.
    void Renew() {
        Cancel();
        *this = {};
    }

private:
    std::shared_ptr<bool> cancelled = std::make_shared<bool>(false);
};

namespace routines {

enum class Until { GameTime, RealTime, Frame, Drawn };

struct Promise {
    Promise();
    ~Promise();
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception();

    struct Wait {
        Promise& promise;
        Until until;
        double time;
        bool await_ready() const { return false; }
        void await_suspend(std::coroutine_handle<>) const;
        void await_resume() const {}
    };
    Wait await_transform(Seconds wait);
    Wait await_transform(RealSeconds wait);
    Wait await_transform(NextFrame) { return {*this, Until::Frame, 0}; }
    Wait await_transform(FrameDrawn) { return {*this, Until::Drawn, 0}; }

    std::coroutine_handle<> handle;
    Ref<Component> owner;
    bool bound = false;
    uint64_t id;
    Until until = Until::Frame;
    double time = 0;
    uint64_t sleptIn = 0;  // the frame in which the wait began
};

}  // namespace routines

/// Bound to the component whose member it is. A hidden component's routine doesn't even begin.
class Routine {
public:
    struct promise_type : routines::Promise {
        template <class Self, class... Arguments>  // g++ 12 doesn't find the base class of a class still being written
        promise_type(Self& self, const Arguments&...) {
            owner = &self;
            bound = true;
        }
        Routine get_return_object();
        struct Begin {
            bool now;
            bool await_ready() const { return now; }
            void await_suspend(std::coroutine_handle<>) const {}
            void await_resume() const {}
        };
        Begin initial_suspend();
    };

    Routine() = default;
    /// Harmless when it has ended already.
    void Stop();
    bool Running() const;
    static void EndAllOf(const Component& owner);

private:
    uint64_t id = 0;
};

class FreeRoutine {
public:
    struct promise_type : routines::Promise {
        FreeRoutine get_return_object();
        std::suspend_never initial_suspend() { return {}; }
    };
    void Stop();

private:
    uint64_t id = 0;
};
