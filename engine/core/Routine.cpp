/*
 * Lists every coroutine from the construction of its promise on and resumes those whose wait is
 * over. A co_await only notes in the promise what it waits for, and steps::Routines compares that
 * with the clock. Stopping merely marks an entry; the sweep that closes the Frame step destroys
 * what is marked or done.
 */
#include "engine/core/Routine.h"

#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/Steps.h"

using namespace routines;

namespace {

struct Entry {
    uint64_t id;
    Promise* promise;
    bool stopped = false;  // to be cleared away
};
std::vector<Entry> entries;  // in the order in which they began
uint64_t lastId = 0;

Entry* Find(uint64_t id) {
    // Ids only grow and new entries go to the end, so the list stays sorted for this search. Id 0,
    // that of an empty Routine, is never found.
    auto at =
        std::lower_bound(entries.begin(), entries.end(), id, [](const Entry& e, uint64_t id) { return e.id < id; });
    return at != entries.end() && at->id == id ? &*at : nullptr;
}

void Stop(uint64_t id) {
    if (Entry* entry = Find(id)) entry->stopped = true;
}

bool Running(uint64_t id) {
    Entry* entry = Find(id);
    return entry && !entry->stopped && entry->promise && !entry->promise->handle.done();
}

}  // namespace

Promise::Promise() : id(++lastId) { entries.push_back({id, this}); }

Promise::~Promise() {
    // The entry stays until the sweep erases it, so indices hold while steps::Routines walks the
    // list.
    if (Entry* entry = Find(id)) entry->promise = nullptr;
}

void Promise::unhandled_exception() {
    try {
        throw;
    } catch (const std::exception& error) {
        Log::Error("routine", owner ? " of " + owner->object().name : "", ": ", error.what());
    }
}

Promise::Wait Promise::await_transform(Seconds wait) {
    // At scale 1.5, a wait of 3 seconds becomes 2 real seconds. A scale of 0 counts as 1, which
    // avoids dividing by zero.
    if (Loop::IsHeld()) return await_transform(RealSeconds{wait.length / (Clock::scale > 0 ? Clock::scale : 1)});
    return {*this, Until::GameTime, Clock::now + wait.length};
}
Promise::Wait Promise::await_transform(RealSeconds wait) {
    return {*this, Until::RealTime, Clock::realNow + wait.length};
}

void Promise::Wait::await_suspend(std::coroutine_handle<>) const {
    promise.until = until;
    promise.time = time;
    promise.sleptIn = Clock::frame;
}

void steps::Routines(Until now) {
    // Routines that begin during this loop lie beyond count and are left for a later call. It goes
    // by index, since a resumed routine may begin others and so move the vector.
    size_t count = entries.size();
    for (size_t i = 0; i < count; i++) {
        Entry entry = entries[i];
        Promise* promise = entry.promise;
        if (!promise || entry.stopped || promise->handle.done()) continue;
        if (promise->bound && (!promise->owner || !promise->owner->IsShown())) {
            entries[i].stopped = true;
            continue;
        }
        bool due = promise->until == now;
        if (now == Until::Frame) {
            // Without the test of sleptIn, a wait of zero seconds could end in the frame in which
            // it began.
            due =
                promise->sleptIn < Clock::frame &&
                (promise->until == Until::Frame || (promise->until == Until::GameTime && promise->time <= Clock::now) ||
                 (promise->until == Until::RealTime && promise->time <= Clock::realNow));
        }
        if (due) promise->handle.resume();
    }
    if (now != Until::Frame) return;
    // Destroying a routine may end others, since everything that it holds is destroyed with it.
    for (size_t i = 0; i < entries.size(); i++) {
        Promise* promise = entries[i].promise;
        if (promise && (entries[i].stopped || promise->handle.done())) promise->handle.destroy();
    }
    std::erase_if(entries, [](const Entry& entry) { return !entry.promise; });
}

void steps::EndRoutines() {
    for (size_t i = 0; i < entries.size(); i++)
        if (Promise* promise = entries[i].promise) promise->handle.destroy();
    entries.clear();
}

void Routine::EndAllOf(const Component& owner) {
    // Only marks them, so a routine that gets here through its own code still runs on to its next
    // wait.
    for (Entry& entry : entries)
        if (entry.promise && entry.promise->bound && entry.promise->owner == &owner) entry.stopped = true;
}

Routine Routine::promise_type::get_return_object() {
    handle = std::coroutine_handle<promise_type>::from_promise(*this);
    Routine routine;
    routine.id = id;
    return routine;
}

/// A routine that begins while its component is hidden ends for good, even if the component is shown later in this
/// frame.
Routine::promise_type::Begin Routine::promise_type::initial_suspend() {
    const bool begins = owner->Enabled() && owner->object().Active();
    // It stays suspended and never runs; the next sweep destroys it with its arguments.
    if (!begins) ::Stop(id);
    return {begins};
}

FreeRoutine FreeRoutine::promise_type::get_return_object() {
    handle = std::coroutine_handle<promise_type>::from_promise(*this);
    FreeRoutine routine;
    routine.id = id;
    return routine;
}

void Routine::Stop() { ::Stop(id); }
bool Routine::Running() const { return ::Running(id); }
void FreeRoutine::Stop() { ::Stop(id); }
