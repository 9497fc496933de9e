/*
 * Drives a frame: Step first sets all clocks, then goes through the phases, where modules' work
 * alternates with what World and steps do for objects, routines and tweens. Modules enter work
 * with At and withdraw it by owner; within a phase it runs in the order it was entered. Pause and
 * Hold set flags that the next Step reads, and Hold also stops the running frame's delta at once.
 */
#include "engine/core/Loop.h"

#include "engine/core/Log.h"
#include "engine/core/Steps.h"

float Clock::scale = 1;
float Clock::slowMotion = 1;
float Clock::delta = 0;
float Clock::passing = 0;
float Clock::realDelta = 0;
double Clock::now = 0;
double Clock::realNow = 0;
uint64_t Clock::frame = 0;

namespace {

struct Work {
    std::function<void()> work;
    const void* owner;
};
std::array<std::vector<Work>, size_t(Phase::Destruction) + 1> work;
float physicsTime = 0;
bool inBackground = false, held = false;

void Do(Phase phase) {
    for (auto& one : work[size_t(phase)]) Guarded(one.work, "phase ", int(phase));
}

}  // namespace

void Loop::At(Phase phase, std::function<void()> one, const void* owner) {
    work[size_t(phase)].push_back({std::move(one), owner});
}

void Loop::Forget(const void* owner) {
    for (auto& phase : work) std::erase_if(phase, [owner](const Work& one) { return one.owner == owner; });
}

void Loop::Step(float realSeconds) {
    Clock::frame++;
    Clock::realDelta = std::min(realSeconds, Clock::longest);
    Clock::passing = inBackground ? 0 : Clock::realDelta * Clock::scale;
    Clock::delta = held ? 0 : Clock::passing * Clock::slowMotion;
    // Used up by this frame, so whoever wants slow motion has to set it again before each Step.
    Clock::slowMotion = 1;
    Clock::realNow += Clock::realDelta;
    Clock::now += Clock::delta;

    Do(Phase::Input);
    Do(Phase::Requests);
    steps::SceneChanges();
    Do(Phase::SceneChanges);
    World::Starts();
    Do(Phase::Starts);
    // What is left over waits for the next frame: 0.01 kept plus a delta of 0.035 makes 0.045, so
    // two steps run and 0.005 stays.
    for (physicsTime += Clock::delta; physicsTime >= Clock::fixedStep; physicsTime -= Clock::fixedStep) {
        Do(Phase::Physics);
        World::Run(Component::Fixed);
    }
    World::Run(Component::EachFrame);
    Do(Phase::Frames);
    steps::Routines(routines::Until::Frame);
    Do(Phase::Routines);
    Do(Phase::Animation);
    steps::Tweens();
    Do(Phase::Tweens);
    World::Run(Component::Late);
    Do(Phase::Late);
    Do(Phase::Drawing);
    steps::Routines(routines::Until::Drawn);
    World::Destruction();
    Do(Phase::Destruction);
}

void Loop::Pause(bool paused) {
    inBackground = paused;
    World::Tell([paused](Component& component) { component.Paused(paused); });
}
void Loop::Hold(bool on) {
    // Asking for the present state again changes nothing; otherwise a second Hold could take the
    // frame's time back twice.
    if (std::exchange(held, on) == on) return;
    if (on) Clock::now -= Clock::delta;  // this frame's time passes only once the game goes on
    Clock::delta = 0;
}
bool Loop::IsHeld() { return held; }
void Loop::Quit() {
    World::Tell([](Component& component) { component.Quit(); });
}
