/*
 * Plays sequences of timed motions and callbacks. The building calls sort steps by time into a
 * TweenRun, and steps::Tweens() advances the running ones, which hands each motion its eased part
 * and calls the callbacks that are due. Handles hold just a place and a generation, which Alive()
 * checks before anything is touched. Killing only clears a flag, and places are given back at the
 * end of steps::Tweens(), so a callback may end its own sequence or begin others while the loop is
 * under way.
 */
#include "engine/core/Tween.h"

#include <numbers>

#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/Steps.h"

namespace {
struct Step {
    float at;
    bool begun = false, done = false;
    Motion motion;
    std::function<void()> call;  // instead of a motion
};
}  // namespace

// One place for a sequence, used again after its end. `time` counts within the present round, and
// `rounds` below 0 means without end. The defaults are evaluated anew when the Sequence
// constructor assigns a fresh TweenRun, so `covers` notes whether the game was held when the
// sequence was made.
struct TweenRun {
    uint32_t place, generation = 1;
    bool alive = false, real = false, backAndForth = false;
    bool covers = Loop::IsHeld();  // runs on while the game is held, see Loop::Hold
    bool again = false;            // values keep what they first started from
    std::vector<Step> steps;       // in the order of their times
    size_t first = 0;              // those before it are done
    float lastBegin = 0, length = 0, time = 0;
    int rounds = 1, round = 0;
    Ref<Living> owner;

    void Insert(float at, Motion motion, std::function<void()> call);
    void Advance(float seconds);
    void Forth(float until);
    void Back(float at);
    void Again();
    bool MovesNothing() const;
};

namespace {

// Held by pointer, so that a run keeps its address when a callback begins a sequence and the
// vector grows; `order` and the calls under way rely on that.
std::vector<std::unique_ptr<TweenRun>> runs;  // by place
std::vector<uint32_t> freePlaces;
std::vector<TweenRun*> order;  // of those that run, as they were made

/// The name of what a motion moves, for the log. It is only looked up when something has failed.
struct Whose {
    Ref<Living> target;
    friend std::ostream& operator<<(std::ostream& line, const Whose& motion) {
        const auto* object = dynamic_cast<const Object*>(motion.target.Get());
        return object ? line << " of " << object->name : line;
    }
};

template <class Call>
void Try(const Motion& motion, Call&& call) {
    Guarded(call, "motion", Whose{motion.target});
}

}  // namespace

float Eased(Ease ease, float x) {
    if (ease == Ease::Out) return x * (2 - x);  // nearly all use it, and a check costs less than the switch
    // Plays the half curve, then its mirror image: for InOut, 0.25 gives 0.5 * 0.5 / 2 = 0.125,
    // and 0.75 gives 1 - 0.125 = 0.875.
    auto inOut = [x](auto half) { return x < 0.5f ? half(2 * x) / 2 : 1 - half(2 - 2 * x) / 2; };
    auto spring = [x](float damping, float turns) {  // a damped spring that has come to rest at 1
        // The curve itself only comes near 1; Soft would stop at about 1.01. This lets the last
        // tick land exactly.
        if (x >= 1) return 1.f;
        float swing = std::sqrt(1 - damping * damping), t = x * turns;
        return 1 - std::exp(-damping * t) * (std::cos(swing * t) + damping / swing * std::sin(swing * t));
    };
    switch (ease) {
        case Ease::Out:  // see above
        case Ease::Linear:
            break;
        case Ease::In:
            return x * x;
        case Ease::InOut:
            return inOut([](float v) { return v * v; });
        case Ease::OutCubic:
            return 1 - (1 - x) * (1 - x) * (1 - x);
        case Ease::InCubic:
            return x * x * x;
        case Ease::InOutCubic:
            return inOut([](float v) { return v * v * v; });
        case Ease::InOutCircular:
            return inOut([](float v) { return 1 - std::sqrt(1 - v * v); });
        case Ease::Soft:
            return spring(0.634f, 6.35f);
        case Ease::Lively:
            return spring(0.529f, 7.67f);
    }
    return x;
}

// ---------------------------------------------------------------- Running

void TweenRun::Insert(float at, Motion motion, std::function<void()> call) {
    length = std::max(length, at + motion.seconds);
    // upper_bound finds the place behind all steps of the same time, so steps that begin together
    // run in the order in which they were added.
    auto after =
        std::upper_bound(steps.begin(), steps.end(), at, [](float at, const Step& step) { return at < step.at; });
    steps.insert(after, Step{at, false, false, std::move(motion), std::move(call)});
}

// Brings the round up to `until`. `first` moves only over an unbroken row of done steps, because a
// long motion may outlast short ones that began after it.
void TweenRun::Forth(float until) {
    for (size_t i = first; i < steps.size() && steps[i].at <= until; i++) {
        Step& step = steps[i];
        if (step.done) {
            if (i == first) first++;
            continue;
        }
        const Motion& motion = step.motion;
        // A motion without length is done at once, since 0 >= 0, and gets part 1; so 0 / 0 is
        // never computed below.
        const float gone = until - step.at;
        // This is the same sum as for the whole length. Otherwise a rounding error could stop a spring beside its end.
        step.done = gone >= motion.seconds || until >= step.at + motion.seconds;
        // If the target is gone, nothing is read or moved, but the motion's time still passes and
        // later steps keep theirs.
        if (motion.move && motion.target) {
            Try(motion, [&] {
                if (!step.begun) {
                    if (motion.begin) motion.begin(again);
                    step.begun = true;
                }
                motion.move(Eased(motion.ease, step.done ? 1 : gone / motion.seconds));
            });
        } else if (step.call) {
            // Adding a step can move the contents of the vector, so the copy is what runs, and
            // `step` must not be used after the call. That is why `done` is set before.
            auto call = step.call;  // it may add steps to this very sequence
            Guarded(call, "callback of a sequence");
        }
        if (!alive) return;  // killed by what was just called
    }
}

// Plays a round backwards. `begin` isn't called, because the start values from the round before
// still hold, and callbacks are left out. An additive motion gets a smaller part than last time
// and so takes its share back.
void TweenRun::Back(float at) {
    for (size_t i = steps.size(); i--;) {
        const Motion& motion = steps[i].motion;
        if (!motion.move || !motion.target) continue;
        // A motion that begins at 1 and takes 2 seconds has part 0.75 at 2.5, 0 before its begin
        // and 1 after its end.
        float part = motion.seconds > 0 ? std::clamp((at - steps[i].at) / motion.seconds, 0.f, 1.f) : 0.f;
        Try(motion, [&] { motion.move(Eased(motion.ease, part)); });
    }
}

// With `again` set, MoveTo from 0 to 10 starts each round from 0 rather than from where it
// arrived. Additive motions only reset their share, so MoveBy 10 over three forward rounds ends at
// 30.
void TweenRun::Again() {
    again = true;
    first = 0;
    for (Step& step : steps) step.begun = step.done = false;
}

/// True when every object that it moved has been destroyed.
bool TweenRun::MovesNothing() const {
    // At least one motion is required, so an endless sequence of mere callbacks doesn't count as
    // finished and runs until it is killed.
    auto moves = [](const Step& step) { return bool(step.motion.move); };
    return std::any_of(steps.begin(), steps.end(), moves) &&
           std::none_of(steps.begin(), steps.end(),
                        [&](const Step& step) { return moves(step) && step.motion.target; });
}

// Left-over time goes into the next round: with length 1, time 0.9 and a step of 0.3, the round is
// played to its end and the next one up to 0.2. The round is counted after it was played, so even
// Loops(0) plays once.
inline void TweenRun::Advance(float seconds) {
    time += seconds;
    for (;;) {
        bool back = backAndForth && round % 2;
        back ? Back(length - std::min(time, length)) : Forth(std::min(time, length));
        if (!alive || time < length) return;
        time -= length;
        round++;
        if (rounds >= 0 ? round >= rounds : MovesNothing()) {
            alive = false;
            return;
        }
        // A backward round needs what the forward one has read, so the steps are only reset before
        // a round that runs forward.
        if (!backAndForth || round % 2 == 0) Again();
        if (length <= 0) return;  // an endless sequence without length does one round a frame
    }
}

void steps::Tweens() {
    size_t count = order.size();  // sequences that callbacks begin wait for the next frame
    bool ended = false;
    for (size_t i = 0; i < count; i++) {
        TweenRun& run = *order[i];
        // Real() goes before `covers`; only a sequence with neither follows the game's ordinary
        // delta.
        if (run.alive) run.Advance(run.real ? Clock::realDelta : run.covers ? Clock::passing : Clock::delta);
        ended |= !run.alive;
    }
    if (!ended) return;
    std::erase_if(order, [](TweenRun* run) {
        if (run->alive) return false;
        // Handles to the old sequence must not fit the next one in this place. The steps are
        // cleared as well, which lets go of whatever their functions captured.
        run->generation++;
        run->steps.clear();
        freePlaces.push_back(run->place);
        return true;
    });
}

// ---------------------------------------------------------------- Handles

TweenRun* Tween::Alive() const {
    // A Tween that was never assigned has generation 0, while places start at 1, so it doesn't
    // pass for the sequence in place 0.
    if (place >= runs.size()) return nullptr;
    TweenRun* run = runs[place].get();
    return run->alive && run->generation == generation ? run : nullptr;
}

void Tween::Kill() {
    if (TweenRun* run = Alive()) run->alive = false;
}

void Tween::Complete() {
    TweenRun* run = Alive();
    if (!run) return;
    // Each pass has to finish exactly one round. If a callback has made the sequence longer, the
    // round doesn't end, the two counters differ and the loop stops. For an endless sequence the
    // loop isn't entered at all.
    for (int round = run->round; run->alive && run->round == round && round < run->rounds; round++) {
        run->time = run->length;
        run->Advance(0);
    }
    Kill();
}

bool Tween::Running() const { return Alive(); }

void Tween::KillOf(const Living* owner, bool complete) {
    // Completing runs callbacks, which may append to `order`. The count is taken beforehand, so
    // sequences begun by them are spared, and the index stays good when the vector grows.
    for (size_t i = 0, count = order.size(); i < count; i++) {
        TweenRun& run = *order[i];
        if (!run.alive || !owner || run.owner != owner) continue;
        Tween tween;
        tween.place = run.place, tween.generation = run.generation;
        complete ? tween.Complete() : tween.Kill();
    }
}

void Tween::KillAll(bool complete) {
    for (size_t i = 0, count = order.size(); i < count; i++) {
        Tween tween;
        tween.place = order[i]->place, tween.generation = order[i]->generation;
        complete ? tween.Complete() : tween.Kill();
    }
}

int Tween::Count() {
    // Killed sequences stay in `order` until the next tween step, hence the look at `alive`.
    return int(std::count_if(order.begin(), order.end(), [](const TweenRun* run) { return run->alive; }));
}

// ---------------------------------------------------------------- Building

Sequence::Sequence() {
    if (freePlaces.empty()) {
        freePlaces.push_back(uint32_t(runs.size()));
        runs.push_back(std::make_unique<TweenRun>());
    }
    place = freePlaces.back();
    freePlaces.pop_back();
    TweenRun& run = *runs[place];
    uint32_t next = run.generation;
    // The emptied vector is taken out and put back around the reset, so that a reused place keeps
    // its memory for steps.
    std::vector<Step> room = std::move(run.steps);
    run = TweenRun{};
    run.steps = std::move(room);
    run.place = place, run.generation = generation = next;
    run.alive = true;
    order.push_back(&run);
}

Sequence& Sequence::Then(Motion motion) {
    if (TweenRun* run = Alive()) At(run->length, std::move(motion));
    return *this;
}

// Only motions set `lastBegin`. After Then(a).Wait(1) or Then(a).Call(f), this still begins
// together with a.
Sequence& Sequence::With(Motion motion) {
    if (TweenRun* run = Alive()) At(run->lastBegin, std::move(motion));
    return *this;
}

// Nothing is inserted; the next Then() or Call() just finds a later end. A wait at the very end
// lengthens the round too.
Sequence& Sequence::Wait(float seconds) {
    if (TweenRun* run = Alive()) run->length += seconds;
    return *this;
}

Sequence& Sequence::Call(std::function<void()> callback) {
    if (TweenRun* run = Alive()) run->Insert(run->length, {}, std::move(callback));
    return *this;
}

Sequence& Sequence::At(float seconds, Motion motion) {
    if (TweenRun* run = Alive()) {
        run->lastBegin = seconds;
        run->Insert(seconds, std::move(motion), {});
    }
    return *this;
}

Sequence& Sequence::At(float seconds, std::function<void()> callback) {
    if (TweenRun* run = Alive()) run->Insert(seconds, {}, std::move(callback));
    return *this;
}

Sequence& Sequence::Real() {
    if (TweenRun* run = Alive()) run->real = true;
    return *this;
}

Sequence& Sequence::Loops(int times, bool backAndForth) {
    if (TweenRun* run = Alive()) run->rounds = times, run->backAndForth = backAndForth;
    return *this;
}

Sequence& Sequence::Owner(const Living* owner) {
    if (TweenRun* run = Alive()) run->owner = const_cast<Living*>(owner);
    return *this;
}

Tween Play(Motion motion) {
    // The target is copied first, because the motion has been moved away by the time Owner() needs
    // it.
    Ref<Living> target = motion.target;
    return Sequence().Then(std::move(motion)).Owner(target.Get());
}
Tween PlayReal(Motion motion) {
    Ref<Living> target = motion.target;
    return Sequence().Then(std::move(motion)).Owner(target.Get()).Real();
}
Tween After(float seconds, std::function<void()> callback) {
    return Sequence().Wait(seconds).Call(std::move(callback));
}
Tween AfterReal(float seconds, std::function<void()> callback) {
    return Sequence().Wait(seconds).Call(std::move(callback)).Real();
}

// ---------------------------------------------------------------- Motions

namespace {

using Getter = const glm::vec3& (Object::*)() const;
using Setter = void (Object::*)(const glm::vec3&);

template <Getter get, Setter set>
Motion To(Object* object, glm::vec3 to, float seconds) {
    // The functions keep the bare pointer. That works because Forth() and Back() check the
    // motion's target before they call them.
    return Animate(
        object, [=] { return (object->*get)(); }, [=](const glm::vec3& v) { (object->*set)(v); }, to, seconds);
}
template <Getter get, Setter set>
Motion By(Object* object, glm::vec3 by, float seconds) {
    return AnimateBy(
        object, [=] { return (object->*get)(); }, [=](const glm::vec3& v) { (object->*set)(v); }, by, seconds);
}

/// Swings out and back `vibrato` times, each time less; elasticity tells how far it goes to the other side.
template <Getter get, Setter set>
Motion Punch(Object* object, glm::vec3 by, float seconds, int vibrato, float elasticity) {
    Motion motion = By<get, set>(object, by, seconds).With(Ease::Linear);
    // `add` shares its count of what was added with the `begin` of the same motion. With vibrato
    // 10, part 0.05 gives a swing of about 0.9 of `by`, and part 0.15 about -0.72 times
    // elasticity. The final 0 takes back whatever is still added.
    motion.move = [=, add = motion.move](float part) {
        float swing =
            std::sin(part * float(std::max(1, vibrato)) * std::numbers::pi_v<float>) * (1 - part) * (1 - part);
        add(part >= 1 ? 0 : swing < 0 ? swing * elasticity : swing);
    };
    return motion;
}

}  // namespace

Motion MoveTo(Object* object, glm::vec3 to, float seconds) {
    return To<&Object::Position, &Object::SetPosition>(object, to, seconds);
}
Motion ScaleTo(Object* object, glm::vec3 to, float seconds) {
    return To<&Object::Scale, &Object::SetScale>(object, to, seconds);
}
Motion MoveBy(Object* object, glm::vec3 by, float seconds) {
    return By<&Object::Position, &Object::SetPosition>(object, by, seconds);
}
Motion ScaleBy(Object* object, glm::vec3 by, float seconds) {
    return By<&Object::Scale, &Object::SetScale>(object, by, seconds);
}

Motion MoveWorldTo(Object* object, glm::vec3 to, float seconds) {
    return Animate(
        object, [=] { return object->WorldPosition(); }, [=](glm::vec3 v) { object->SetWorldPosition(v); }, to,
        seconds);
}

// glm::slerp goes the shorter way round, so a target 270 degrees ahead is reached by 90 degrees
// backwards. TurnBy() suits longer turns.
Motion TurnTo(Object* object, glm::quat to, float seconds) {
    auto from = std::make_shared<glm::quat>();
    return {object, seconds,
            [=](bool again) {
                if (!again) *from = object->Rotation();
            },
            [=](float part) { object->SetRotation(glm::slerp(*from, to, part)); }};
}

Motion TurnBy(Object* object, glm::vec3 by, float seconds) {
    auto done = std::make_shared<float>(0.f);
    return {object, seconds, [=](bool) { *done = 0; },
            [=](float part) {
                // Turns by the difference since the last tick, about the object's own axes: for 90
                // degrees, going from part 0.5 to 0.75 adds 22.5.
                object->SetRotation(object->Rotation() * glm::quat(glm::radians(by * (part - *done))));
                *done = part;
            }};
}

Motion JumpTo(Object* object, glm::vec3 to, float height, int jumps, float seconds) {
    auto from = std::make_shared<glm::vec3>();
    return Motion{object, seconds,
                  [=](bool again) {
                      if (!again) *from = object->WorldPosition();
                  },
                  [=](float part) {
                      float arc = part * float(jumps), u = part >= 1 ? 0 : arc - std::floor(arc);
                      // It moves evenly along the ground, but ever more slowly in height, so that it always comes down
                      // onto its end.
                      glm::vec3 at = *from + (to - *from) * part;
                      // The last term is an arc that is 0 at both ends and `height` in the middle.
                      // One jump of height 1 from y 0 to y 2 is at 1.5 + 1 = 2.5 halfway. With no
                      // jumps the arc stays 0.
                      at.y = from->y + (to.y - from->y) * part * (2 - part) + 4 * height * u * (1 - u);
                      object->SetWorldPosition(at);
                  }}
        .With(Ease::Linear);
}

Motion PunchScale(Object* object, glm::vec3 by, float seconds, int vibrato, float elasticity) {
    return Punch<&Object::Scale, &Object::SetScale>(object, by, seconds, vibrato, elasticity);
}
Motion PunchPosition(Object* object, glm::vec3 by, float seconds, int vibrato, float elasticity) {
    return Punch<&Object::Position, &Object::SetPosition>(object, by, seconds, vibrato, elasticity);
}

// `show` is called only when the rounded number differs from the last one, and numbers passed
// between two ticks are left out. Each round forgets the last number, so its first one is shown
// again.
Motion Count(Living* target, int64_t from, int64_t to, float seconds, std::function<void(int64_t)> show) {
    auto last = std::make_shared<std::optional<int64_t>>();
    return {target, seconds, [=](bool) { last->reset(); },
            [=](float part) {
                // The end is taken as it is, so rounding can't miss it, however large the numbers
                // are.
                int64_t now = part >= 1 ? to : from + std::llround(double(to - from) * part);
                if (*last == now) return;
                *last = now;
                show(now);
            }};
}
