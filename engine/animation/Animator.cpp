/*
 * Leads a figure through the states of a controller and writes each frame's pose to its skeleton.
 * Animate chooses a state, advances its clip, follows `until` and `next`, poses the figure and
 * fires the passed events last. Enter only begins the clip and records its first pose; Pose then
 * measures how far the last frames shown were from it and lets that difference fade out. Ready
 * loads the controller on first need or when its name has changed, and starts from the beginning.
 */
#include "engine/animation/Animator.h"

namespace {

/// The turn as an axis whose length is the angle.
glm::vec3 AxisOf(glm::quat turn) {
    // A turn and its negative are the same; a w of at least 0 picks the shorter way, at most half
    // a round.
    if (turn.w < 0) turn = -turn;
    const glm::vec3 axis(turn.x, turn.y, turn.z);
    const float sine = glm::length(axis);
    // The vector part is as long as the sine of half the angle: for 90 degrees 0.707, from which
    // atan2 makes 0.785, doubled 1.571. Near zero sine and angle are equal, and the division would
    // fail.
    return sine < 0.0001f ? 2.f * axis : axis * (2 * std::atan2(sine, turn.w) / sine);
}
glm::quat TurnOf(const glm::vec3& axis) {
    const float angle = glm::length(axis);
    return angle < 0.0001f ? glm::quat(1, 0, 0, 0) : glm::angleAxis(angle, axis / angle);
}

/// The bones of a figure in the middle of a clip.
void PoseOf(Playback& playback, const Bones& bones, std::vector<BonePlace>& places) {
    // The clip writes only bones for which it has tracks; the others must not keep the pose of the
    // last frame.
    places.resize(bones->size());
    for (size_t i = 0; i < places.size(); i++) places[i] = (*bones)[i].rest;
    playback.Pose(bones, places);
}

bool Walks(const Playback& one) { return one.Playing() && one.Playing()->stride > 0; }

/// The part of its clip at which a state begins. It differs each time, so that two figures in the same state neither
/// breathe nor step alike.
float BeginOf(const Controller::State& state, const Playback& before) {
    static bool otherFoot = false;
    if (state.steps >= 0) otherFoot = !otherFoot;
    // Enter swaps first, so `before` is the clip just left or the last walk. A progress of 3.4
    // begins here at 0.4.
    if (state.instep && Walks(before)) return std::fmod(before.Progress(), 1.f);
    // Steps of 0.85 begin in turn at 0.85 and at 1.35, which wraps to 0.35.
    if (state.steps >= 0) return std::fmod(state.steps + 0.5f * float(otherFoot), 1.f);
    if (!state.anywhere) return state.from;
    // Steps of the golden section spread the beginnings evenly, however many there are.
    static float somewhere = 0;
    return somewhere = std::fmod(somewhere + 0.618f, 1.f);
}

}  // namespace

bool Animator::Ready() {
    if (!loaded || loadedName != controller) {
        if (controller.empty()) return false;
        loaded = &Controller::Load(controller);
        loadedName = controller;
        // `state` is an index into the controller's list, so none may outlive a change of
        // controller.
        Begin();
    }
    return true;
}

void Animator::Begin() {
    triggers.clear();
    flags.clear();
    Enter(loaded->start, 0);
}

void Animator::Enter(int to, float seconds) {
    if (Walks(now) || blended >= blend) std::swap(now, before);  // else the next steps still follow the last walk
    state = to;
    blend = seconds;
    blended = 0;
    begun++;
    // Without a start the state stays -1, which must be tested before it is used as an index.
    if (to < 0) return now.Stop();
    const Controller::State& next = loaded->states[size_t(to)];
    now.Begin(next.clip, next.speed * (shortBody ? next.clip->shortBody : 1), BeginOf(next, before));
    // Empty offsets tell Pose that this blend has still to be measured.
    offsets.clear();
    if (seconds > 0 && skeleton && skeleton->GetBones()) PoseOf(now, skeleton->GetBones(), first);
}

/// Each bone keeps its speed and is led into the new clip from there, so that no movement stops short.
void Animator::GoOn(const std::vector<BonePlace>& next, float seconds) {
    if (first.size() != next.size() || seen.size() != next.size() || seenBefore.size() != next.size()) return;
    // Without a limit, an arm that has just thrown hard would swing far past the pose of the new clip.
    const auto calm = [this](const glm::vec3& speed) {
        constexpr float most = 1.5f;  // a seventh of this is the most that is seen
        // With a blend of 0.1, a speed of 30 would reach 3, so it is halved to 15.
        const float far = glm::length(speed) * blend;
        return far > most ? speed * (most / far) : speed;
    };
    offsets.resize(next.size());
    for (size_t i = 0; i < next.size(); i++) {
        const BonePlace &is = seen[i], &was = seenBefore[i], &begins = first[i];
        // Differences of turns stand on the left, as Pose puts them back: is.turn * back *
        // begins.turn is is.turn again.
        const glm::quat back = glm::inverse(begins.turn);
        const glm::vec3 moved = took > 0 ? (is.place - was.place) / took : glm::vec3(0);
        const glm::vec3 turned = took > 0 ? AxisOf(is.turn * glm::inverse(was.turn)) / took : glm::vec3(0);
        offsets[i] = {is.place - begins.place, AxisOf(is.turn * back), is.scale - begins.scale,
                      calm(moved - (next[i].place - begins.place) / seconds),
                      calm(turned - AxisOf(next[i].turn * back) / seconds)};
    }
}

int Animator::NextState() {
    if (!triggers.empty()) {
        int next = triggers.front();
        triggers.erase(triggers.begin());
        return next;
    }
    // Flags count only when no trigger waits, and the first fitting line of the controller wins.
    // `unless` has `on` false and so fits while the flag is missing.
    for (const Controller::Switch& way : loaded->switches)
        if (way.from == state && flags.contains(way.flag) == way.on) return way.to;
    return -1;
}

void Animator::Animate(float seconds) {
    if (!Ready()) return;
    if (int next = NextState(); next >= 0) Enter(next, loaded->states[size_t(next)].blend);
    std::vector<const ClipData::Event*> passed;
    // `rest` is the time left over after the clip's end. The state that follows gets it below, so
    // no time is lost between them.
    float rest = now.Advance(seconds, &passed);
    if (const float until = state < 0 ? 0 : loaded->states[size_t(state)].until; until > 0 && now.Progress() >= until)
        Enter(state, loaded->states[size_t(state)].blend);
    if (int next = state < 0 ? -1 : loaded->states[size_t(state)].next; next >= 0 && now.Ended()) {
        Enter(next, loaded->states[size_t(next)].blend);
        now.Advance(rest, &passed);
    }
    // The clip left behind runs on, so that an instep state can still take up its step.
    before.Advance(seconds);
    blended += seconds;
    Pose(seconds);
    Fire(passed);
}

void Animator::Pose(float seconds) {
    now.Apply(object());
    if (!skeleton) skeleton = Get<Skeleton>();
    if (!skeleton || !skeleton->GetBones()) return;
    std::vector<BonePlace>& shown = skeleton->Places();
    PoseOf(now, skeleton->GetBones(), shown);
    if (blended < blend) {
        if (offsets.empty() && seconds > 0)
            GoOn(shown, seconds);
        else if (offsets.empty() && seen.size() == shown.size())
            shown = seen;  // the clock stands still
        // `off` falls from 1 to 0 and is level at both ends; `way` starts at 0 with the old speed
        // and ends at 0. Halfway through a blend of 0.1 they are 0.5 and 0.0125.
        const float part = blended / blend, rest = (1 - part) * (1 - part);
        const float off = rest * (1 + 2 * part), way = rest * blended;
        for (size_t i = 0; i < std::min(offsets.size(), shown.size()); i++) {
            const Offset& was = offsets[i];
            shown[i].place += was.place * off + was.moves * way;
            shown[i].turn = TurnOf(was.turn * off + was.turns * way) * shown[i].turn;
            shown[i].scale += was.scale * off;
        }
    }
    std::swap(seen, seenBefore);
    seen = shown;
    // After Play or Rebind this is 0, and a blend that starts next takes over no speed.
    took = seconds;
    skeleton->Moved();
}

void Animator::SetTrigger(const std::string& name) {
    if (!Ready()) return;
    int to = loaded->Find(name);
    if (to >= 0 && std::find(triggers.begin(), triggers.end(), to) == triggers.end()) triggers.push_back(to);
}

void Animator::ResetTriggers() { triggers.clear(); }

void Animator::SetFlag(const std::string& flag, bool on) {
    // Ready comes first because loading a controller clears the flags, this one included.
    if (Ready()) on ? void(flags.insert(flag)) : void(flags.erase(flag));
}

void Animator::Play(const std::string& name) {
    if (!Ready()) return;
    int to = loaded->Find(name);
    if (to < 0) return;
    // Otherwise the next Shown would rebind and throw away the state asked for here.
    anew = false;
    Enter(to, 0);
    Pose();
}

void Animator::Skip(float seconds) {
    now.Advance(seconds);
    Pose();
}

void Animator::Rebind() {
    if (!Ready()) return;
    Begin();
    Pose();
}

std::vector<std::string> Animator::States() {
    std::vector<std::string> names;
    if (Ready())
        for (const Controller::State& one : loaded->states) names.push_back(one.name);
    return names;
}

const std::string& Animator::State() const {
    static const std::string none;
    return state < 0 ? none : loaded->states[size_t(state)].name;
}

void Animator::Shown() {
    Animated::Shown();
    if (std::exchange(anew, false) && !keepsState) Rebind();
}

void Animator::Hidden() {
    Animated::Hidden();
    anew = !object().Active();
}
