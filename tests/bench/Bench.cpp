#include "tests/bench/Bench.h"

#include <epoxy/gl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <new>

#include "engine/core/Loop.h"

namespace {
std::vector<Budget*>& Budgets() {
    static std::vector<Budget*> all;
    return all;
}
size_t taken = 0;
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
    using Clock = std::chrono::steady_clock;
    std::vector<double> runs;
    for (int i = 0; i < times; i++) {
        auto begin = Clock::now();
        work();
        runs.push_back(std::chrono::duration<double, std::milli>(Clock::now() - begin).count());
    }
    std::nth_element(runs.begin(), runs.begin() + times / 2, runs.end());
    return runs[size_t(times) / 2];
}

void DrawFrame() {
    Loop::Step(1 / 60.f);
    glFinish();
}

double MemoryOfFrame() {
    size_t least = std::numeric_limits<size_t>::max();
    for (int i = 0; i < 100; i++) {
        const size_t before = taken;
        DrawFrame();
        least = std::min(least, taken - before);
    }
    return double(least);
}

double MemoryInUse() {
    size_t all = 0, here = 0, ofFiles = 0;
    std::ifstream("/proc/self/statm") >> all >> here >> ofFiles;
    return double(here - ofFiles) * double(sysconf(_SC_PAGESIZE)) / (1 << 20);
}

/// In a process of its own, so that none inherits the memory and the objects of another.
static double MeasureAlone(const Budget& budget) {
    int pipe[2];
    double cost = NAN;
    if (::pipe(pipe) != 0) return cost;
    if (fork() == 0) {
        cost = budget.measure();
        _exit(write(pipe[1], &cost, sizeof cost) == sizeof cost ? 0 : 1);
    }
    close(pipe[1]);
    if (read(pipe[0], &cost, sizeof cost) != sizeof cost) cost = NAN;
    close(pipe[0]);
    wait(nullptr);
    return cost;
}

/// All budgets, or those with these words in their name.
int main(int count, char** words) {
    std::filesystem::current_path(SOURCE_DIR);
    std::sort(Budgets().begin(), Budgets().end(), [](Budget* a, Budget* b) { return a->what < b->what; });
    bool kept = true;
    std::printf("%-72s %10s %10s\n", "", "budget", "measured");
    for (const Budget* budget : Budgets()) {
        if (count > 1 && budget->what.find(words[1]) == std::string::npos) continue;
        std::printf("%-72s %10g ", budget->what.c_str(), budget->most);
        std::fflush(stdout);
        const double cost = MeasureAlone(*budget);
        const bool within = cost <= budget->most;
        kept &= within;
        std::printf("%10.3g %s%s\n", cost, budget->unit.c_str(), within ? "" : "   OVER");
    }
    return kept ? 0 : 1;
}
