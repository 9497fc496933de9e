#include "engine/animation/Animator.h"

namespace {

void Mix(BonePlace& to, const BonePlace& from, float part) {
    to.place = glm::mix(from.place, to.place, part);
    to.scale = glm::mix(from.scale, to.scale, part);
    glm::quat nearer = glm::dot(from.turn, to.turn) < 0 ? -from.turn : from.turn;
    to.turn = glm::normalize(glm::lerp(nearer, to.turn, part));
}

/// The bones of a figure in the middle of a clip.
void PoseOf(Playback& playback, const Bones& bones, std::vector<BonePlace>& places) {
    places.resize(bones->size());
    for (size_t i = 0; i < places.size(); i++) places[i] = (*bones)[i].rest;
    playback.Pose(bones, places);
}

}  // namespace

bool Animator::Ready() {
    if (!loaded || loadedName != controller) {
        if (controller.empty()) return false;
        loaded = &Controller::Load(controller);
        loadedName = controller;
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
    const auto walks = [](const Playback& one) { return one.Playing() && one.Playing()->stride > 0; };
    const bool breaksOff = blended < blend && walks(before) && !walks(now);  // his feet still come out of that walk
    const bool walked = walks(now) || breaksOff;
    const float step = std::fmod((breaksOff ? before : now).Progress(), 1.f);
    if (blended < blend || !now.Playing()) {  // no single clip makes up what is seen now, so it fades out as it stands
        if (skeleton) left = skeleton->Places();
        before.Stop();
    } else {
        std::swap(now, before);
    }
    state = to;
    blend = seconds;
    blended = 0;
    begun++;
    if (to < 0) return now.Stop();
    const Controller::State& next = loaded->states[size_t(to)];
    static float somewhere = 0;
    // Steps of the golden section spread the beginnings evenly, however many there are.
    if (next.anywhere) somewhere = std::fmod(somewhere + 0.618f, 1.f);
    const float begins = next.anywhere ? somewhere : next.instep && walked ? step : 0;
    now.Begin(next.clip, next.speed * (shortBody ? next.clip->shortBody : 1), begins);
}

int Animator::NextState() {
    if (!triggers.empty()) {
        int next = triggers.front();
        triggers.erase(triggers.begin());
        return next;
    }
    for (const Controller::Switch& way : loaded->switches)
        if (way.from == state && flags.contains(way.flag) == way.on) return way.to;
    return -1;
}

void Animator::Animate(float seconds) {
    if (!Ready()) return;
    if (int next = NextState(); next >= 0) Enter(next, loaded->states[size_t(next)].blend);
    std::vector<const ClipData::Event*> passed;
    float rest = now.Advance(seconds, &passed);
    if (int next = state < 0 ? -1 : loaded->states[size_t(state)].next; next >= 0 && now.Ended()) {
        Enter(next, loaded->states[size_t(next)].blend);
        now.Advance(rest, &passed);
    }
    before.Advance(seconds);
    blended += seconds;
    Pose();
    Fire(passed);
}

void Animator::Pose() {
    now.Apply(object());
    if (!skeleton) skeleton = Get<Skeleton>();
    if (!skeleton || !skeleton->GetBones()) return;
    const Bones& bones = skeleton->GetBones();
    std::vector<BonePlace>& shown = skeleton->Places();
    PoseOf(now, bones, shown);
    if (blended < blend) {
        if (before.Playing()) PoseOf(before, bones, left);
        float part = blended / blend;
        part *= part * (3 - 2 * part);
        for (size_t i = 0; i < std::min(shown.size(), left.size()); i++) Mix(shown[i], left[i], part);
    }
    skeleton->Moved();
}

void Animator::SetTrigger(const std::string& name) {
    if (!Ready()) return;
    int to = loaded->Find(name);
    if (to >= 0 && std::find(triggers.begin(), triggers.end(), to) == triggers.end()) triggers.push_back(to);
}

void Animator::ResetTriggers() { triggers.clear(); }

void Animator::SetFlag(const std::string& flag, bool on) {
    if (Ready()) on ? void(flags.insert(flag)) : void(flags.erase(flag));
}

void Animator::Play(const std::string& name) {
    if (!Ready()) return;
    int to = loaded->Find(name);
    if (to < 0) return;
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
