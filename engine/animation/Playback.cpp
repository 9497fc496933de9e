/*
 * Keeps the time of a clip and turns it into bone poses, properties of objects and passed events.
 * Advance moves the time, so Pose and Apply come after it; they only read it. Which track belongs
 * to which bone is found once and kept until clip or bones change. The second half runs the
 * animation phase: what is shown enters one common list, and Run animates this in two passes.
 */
#include "engine/animation/Playback.h"

#include "engine/core/Log.h"
#include "engine/core/Loop.h"

namespace {

/// Tracks and bones mostly stand in the same order, so each search goes on where the last one ended.
template <class Track>
void Bind(const std::vector<Track>& tracks, const std::vector<Bone>& bones, std::vector<int16_t>& found) {
    found.clear();
    size_t at = 0;
    for (const Track& track : tracks) {
        size_t tried = 0;
        // A track without a bone goes once round, which leaves `at` where it was for the next
        // track, and is marked -1. Indices have 16 bits, so bones beyond 32767 can't be reached.
        for (; tried < bones.size() && bones[at].name != track.node; tried++) at = (at + 1) % bones.size();
        found.push_back(tried < bones.size() ? int16_t(at) : int16_t(-1));
    }
}

void Write(Object& object, const std::string& property, float value) {
    constexpr std::string_view axes = "xyz";
    if (size_t axis = axes.find(property); axis != std::string::npos) {
        glm::vec3 place = object.Position();
        // Counts from the resting place on this axis alone; the other two stay where they are now.
        place[int(axis)] = object.RestingPlace()[int(axis)] + value;
        return object.SetPosition(place);
    }
    if (property == "scale") return object.SetScale(value);
    if (property.size() == 5 && property.starts_with("turn")) {
        glm::vec3 axis{0};
        axis[int(axes.find(property.back()))] = 1;
        return object.SetRotation(glm::angleAxis(glm::radians(value), axis));
    }
    // The first component that knows the name gets the value, and those after it aren't asked.
    for (auto& component : object.Components())
        if (const Name* name = FindName(*component, property))
            return name->field ? name->Set(*component, double(value)) : name->Call(*component, double(value));
    Log::Error(object.name, " has no ", property, " that a clip could change");
}

}  // namespace

void Playback::Begin(const Clip* what, float pace, float leftOut) {
    clip = what;
    speed = pace;
    time = leftOut * clip->length;
    // No clip begins at a time below 0, so the first Apply is sure to write.
    applied = -1;
    rounds = 0;
    // Events before the beginning are left out; one exactly there still comes.
    for (nextEvent = 0; nextEvent < clip->events.size() && clip->events[nextEvent].time < time;) nextEvent++;
    // The found bones belong to the tracks of the former clip and must be looked up again.
    bound = nullptr;
}

float Playback::Advance(float seconds, std::vector<const ClipData::Event*>* passed) {
    if (!clip) return 0;
    time += seconds * speed;
    // One turn for each round that ends. A loop of length 1 at 0.9 that advances by 0.3 passes the
    // events left in this round, goes on at 0.2 and passes those up to there.
    for (;;) {
        bool round = time >= clip->length;
        for (; nextEvent < clip->events.size() && (round || clip->events[nextEvent].time <= time); nextEvent++)
            if (passed) passed->push_back(&clip->events[nextEvent]);
        if (!round) return 0;
        if (!Loops()) {
            float rest = time - clip->length;
            time = clip->length;
            // Back from clip time to seconds: 0.1 too far at speed 2 is a rest of 0.05.
            return speed > 0 ? rest / speed : 0;
        }
        time -= clip->length;
        rounds++;
        nextEvent = 0;
    }
}

float Playback::Progress() const {
    if (!clip) return 0;
    // Two full rounds and a quarter give 2.25. A clip without length counts as played.
    return clip->length > 0 ? float(rounds) + time / clip->length : 1;
}

void Playback::Pose(const Bones& bones, std::span<BonePlace> to) {
    if (!clip) return;
    if (bound != bones) {
        bound = bones;
        Bind(clip->turns, *bones, turns);
        Bind(clip->places, *bones, places);
        Bind(clip->scales, *bones, scales);
    }
    // Bones without a track keep what `to` held before, so the caller has to provide their pose.
    for (size_t i = 0; i < turns.size(); i++)
        if (turns[i] >= 0) to[size_t(turns[i])].turn = clip->turns[i].At(time);
    for (size_t i = 0; i < places.size(); i++)
        if (places[i] >= 0) to[size_t(places[i])].place = clip->places[i].At(time);
    for (size_t i = 0; i < scales.size(); i++)
        if (scales[i] >= 0) to[size_t(scales[i])].scale = clip->scales[i].At(time);
}

void Playback::Rest(const Bones& bones, std::span<BonePlace> to) const {
    if (!clip || bound != bones) return;
    for (const auto* found : {&turns, &places, &scales})
        for (int16_t bone : *found)
            if (bone >= 0) to[size_t(bone)] = (*bones)[size_t(bone)].rest;
}

void Playback::Apply(Object& object) {
    // While the time stands, as after the end of a clip, nothing is written, and values set by
    // others remain.
    if (!clip || applied == time) return;
    applied = time;
    for (const Clip::Change& change : clip->changes) {
        Object* at = change.object == "." ? &object : object.Find(change.object);
        if (at)
            Write(*at, change.property, change.At(time));
        else
            Log::Error(object.name, " has no ", change.object, " that ", clip->name, " could change");
    }
}

// ---------------------------------------------------------------- The animation phase

namespace {

std::vector<Animated*> all;  // in the order in which they were shown; those that leave meanwhile leave a gap

}  // namespace

void Animated::Run() {
    // Those on top come second and so overwrite what the first pass has moved.
    for (bool onTop : {false, true})
        for (size_t i = 0, count = all.size(); i < count; i++) {
            Animated* one = all[i];
            if (!one || one->onTop != onTop) continue;
            float seconds = (one->real ? Clock::realDelta : one->Delta()) * one->speed;
            Guarded([&] { one->Animate(seconds); }, "clips");
        }
    std::erase(all, nullptr);
}

void Animated::Shown() {
    // The first one ever shown registers Run, and no later one does it again.
    static const bool listening = (Loop::At(Phase::Animation, Run), true);
    if (listening) all.push_back(this);
}

// Leaves a gap instead of erasing, so that the indices in a running pass still fit. Run removes
// the gaps at its end.
void Animated::Hidden() { std::replace(all.begin(), all.end(), this, static_cast<Animated*>(nullptr)); }

void Animated::Fire(const std::vector<const ClipData::Event*>& events) {
    if (!fireEvents) return;
    Ref<Animated> self = this;
    uint32_t before = begun;
    for (const ClipData::Event* event : events) {
        object().Send(event->name, double(event->argument));
        // An operation may destroy, hide or silence this object or begin another clip. The
        // remaining events belong to what was playing before and are dropped.
        if (!self || begun != before || !IsShown() || !fireEvents) return;
    }
}
