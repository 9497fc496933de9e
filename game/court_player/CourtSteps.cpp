#include "game/court_player/CourtSteps.h"

#include "engine/core/Log.h"
#include "engine/core/Loop.h"

namespace {

struct Step {
    const CourtSteps* group;
    std::function<void()> take;
};
std::multimap<double, Step> waiting;  // those of one moment in the order in which they were asked for
std::optional<double> moment;         // of the step that is being taken

void TakeSteps() {
    while (!waiting.empty() && waiting.begin()->first <= Clock::now) {
        auto next = waiting.extract(waiting.begin());
        moment = next.key();
        Guarded(next.mapped().take, "step on the court");
    }
    moment.reset();
}

}  // namespace

void CourtSteps::After(double seconds, std::function<void()> step) {
    [[maybe_unused]] static const bool running = (Loop::At(Phase::Tweens, TakeSteps), true);
    waiting.emplace(moment.value_or(Clock::now) + seconds, Step{this, std::move(step)});
}

void CourtSteps::Clear() {
    std::erase_if(waiting, [this](auto& step) { return step.second.group == this; });
}
