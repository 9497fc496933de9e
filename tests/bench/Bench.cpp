#include "tests/bench/Bench.h"

#include <chrono>
#include <new>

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
size_t MemoryTaken() { return taken; }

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

int main() {
    std::filesystem::current_path(SOURCE_DIR);
    std::sort(Budgets().begin(), Budgets().end(), [](Budget* a, Budget* b) { return a->what < b->what; });
    bool kept = true;
    std::printf("%-66s %10s %10s\n", "", "budget", "measured");
    for (Budget* budget : Budgets()) {
        double cost = budget->measure();
        bool over = cost > budget->most;
        kept &= !over;
        std::printf("%-66s %10g %10.3g %s%s\n", budget->what.c_str(), budget->most, cost, budget->unit.c_str(), over ? "   OVER" : "");
        std::fflush(stdout);
    }
    return kept ? 0 : 1;
}
