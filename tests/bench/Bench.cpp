/*
 * Measures each budget in a forked child and prints what it cost beside its limit. Budgets enter a
 * shared list as they are constructed before main, which sorts them by name. The child sends its
 * Cost back through a pipe: the value that its measure returned, and the processor's time that the
 * last call of Milliseconds left behind. The replaced operator new counts allocations for
 * MemoryOfFrame. The program returns 1 if a budget was exceeded or gave no number.
 */
#include "tests/bench/Bench.h"

#include <epoxy/gl.h>
#include <sys/wait.h>
#include <time.h>
#include <unistd.h>

#include <new>

#include "engine/core/Loop.h"
#include "engine/graphics/Device.h"

namespace {
// Static objects in other files call this before main, in no fixed order between files, so the
// list is made on first use.
std::vector<Budget*>& Budgets() {
    static std::vector<Budget*> all;
    return all;
}
size_t taken = 0;
double busy = NAN;  // of the last `Milliseconds`, the processor's time in all threads

double Now(clockid_t clock) {
    timespec time;
    clock_gettime(clock, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}
// Reorders the vector, which must not be empty. An even count gives the upper of the two middle
// values: of 100 runs, the 51st smallest.
double Median(std::vector<double>& all) {
    const auto middle = all.begin() + std::ssize(all) / 2;
    std::nth_element(all.begin(), middle, all.end());
    return *middle;
}
}  // namespace

void* operator new(std::size_t size) {
    taken++;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }

Budget::Budget(std::string what, double most, std::string unit, std::function<double()> measure)
    : what(std::move(what)), most(most), unit(std::move(unit)), measure(std::move(measure)) {
    Budgets().push_back(this);
}

double Milliseconds(int times, const std::function<void()>& work) {
    std::vector<double> runs, busyRuns;
    for (int i = 0; i < times; i++) {
        const double begin = Now(CLOCK_MONOTONIC), busyBefore = Now(CLOCK_PROCESS_CPUTIME_ID);
        work();
        runs.push_back(Now(CLOCK_MONOTONIC) - begin);
        busyRuns.push_back(Now(CLOCK_PROCESS_CPUTIME_ID) - busyBefore);
    }
    busy = Median(busyRuns);
    return Median(runs);
}

void DrawFrame() {
    Loop::Step(1 / 60.f);
    glFinish();
}

double MemoryOfFrame() {
    // The least of 100 frames counts, so an allocation that comes only now and then is ignored.
    // One frame without any is enough for 0.
    size_t least = std::numeric_limits<size_t>::max();
    for (int i = 0; i < 100; i++) {
        const size_t before = taken;
        DrawFrame();
        least = std::min(least, taken - before);
    }
    return double(least);
}

double MemoryInUse() { return double(Device::MemoryInUse()) / (1 << 20); }

struct Cost {
    double measured = NAN, busy = NAN;
};

/// Runs in a process of its own, so that none inherits the memory and the objects of another.
static Cost MeasureAlone(const Budget& budget) {
    int pipe[2];
    Cost cost;
    if (::pipe(pipe) != 0) return cost;
    if (fork() == 0) {
        cost.measured = budget.measure();
        cost.busy = busy;
        // Leaves without running static destructors or flushing the output buffers that were
        // inherited from the parent.
        _exit(write(pipe[1], &cost, sizeof cost) == sizeof cost ? 0 : 1);
    }
    // As long as the parent kept this end open, its read would wait forever for a child that
    // crashed before writing.
    close(pipe[1]);
    // A child that died has written nothing. Its cost stays NAN, which is never within a budget,
    // as comparisons with NAN are false.
    if (read(pipe[0], &cost, sizeof cost) != sizeof cost) cost = {};
    close(pipe[0]);
    wait(nullptr);
    return cost;
}

/// Measures all budgets, or those with these words in their name. Where others use the machine as well, the processor's
/// time tells more than the clock's.
int main(int count, char** words) {
    std::filesystem::current_path(SOURCE_DIR);
    std::sort(Budgets().begin(), Budgets().end(), [](Budget* a, Budget* b) { return a->what < b->what; });
    bool kept = true;
    std::printf("%-72s %10s %10s %13s\n", "", "budget", "measured", "all cores");
    for (const Budget* budget : Budgets()) {
        if (count > 1 && budget->what.find(words[1]) == std::string::npos) continue;
        std::printf("%-72s %10g ", budget->what.c_str(), budget->most);
        // Shows the name while the measuring goes on, and leaves no pending text for the child to
        // inherit.
        std::fflush(stdout);
        const Cost cost = MeasureAlone(*budget);
        const bool within = cost.measured <= budget->most;
        kept &= within;
        std::printf("%10.3g %-2s", cost.measured, budget->unit.c_str());
        if (!std::isnan(cost.busy)) std::printf(" %7.3g ms", cost.busy);
        std::printf("%s\n", within ? "" : "   OVER");
    }
    return kept ? 0 : 1;
}
