/*
 * Reads and writes baked clips in a compact binary form. Load and Save go through the same fields
 * in the same order, so a change to one needs the same change in the other. Key times are kept as
 * whole milliseconds and turns as four 16-bit numbers, while places and scales stay as they are.
 * Track::At then finds the value between two keys, relying on the order that ReadTracks has
 * checked.
 */
#include "engine/animation/ClipData.h"

#include "engine/core/Binary.h"

namespace {

constexpr std::string_view fileKind = "clips 1";
constexpr float millisecondsInSecond = 1000;
constexpr float wholeTurn = 32767;

using PackedTurn = std::array<std::int16_t, 4>;

PackedTurn Pack(const glm::quat& turn) {
    // 1 becomes 32767 and 0.7071 becomes 23170. The turn must have length 1, since a larger part
    // wouldn't fit into 16 bits.
    const auto pack = [](float part) { return static_cast<std::int16_t>(std::lround(part * wholeTurn)); };
    return {pack(turn.w), pack(turn.x), pack(turn.y), pack(turn.z)};
}
// Normalizing removes the factor of 32767 along with the rounding error, so nothing has to be
// divided before.
glm::quat Unpack(const PackedTurn& turn) { return glm::normalize(glm::quat(turn[0], turn[1], turn[2], turn[3])); }
// Places and scales pass unchanged; the pair exists so that the track templates can treat all
// values alike.
glm::vec3 Pack(const glm::vec3& place) { return place; }
glm::vec3 Unpack(const glm::vec3& place) { return place; }

// lerp doesn't look for the shorter way, so neighbouring keys should have the same sign.
glm::quat Between(const glm::quat& from, const glm::quat& to, float part) {
    return glm::normalize(glm::lerp(from, to, part));
}
glm::vec3 Between(const glm::vec3& from, const glm::vec3& to, float part) { return glm::mix(from, to, part); }

template <class Tracks>
void WriteTracks(BinaryWriter& file, const Tracks& tracks) {
    file.WriteCount(tracks.size());
    for (const auto& track : tracks) {
        file.WriteText(track.node);
        // The values get no count of their own: there must be exactly one for each time.
        file.WriteCount(track.times.size());
        // Sixteen bits of milliseconds end at 65.535 seconds, so keys must lie between 0 and
        // there.
        for (const float time : track.times)
            file.Write(static_cast<std::uint16_t>(std::lround(time * millisecondsInSecond)));
        for (const auto& value : track.values) file.Write(Pack(value));
    }
}

template <class Value>
void ReadTracks(BinaryReader& file, std::vector<ClipData::Track<Value>>& tracks) {
    using Packed = decltype(Pack(Value()));
    tracks.resize(file.ReadCount());
    for (auto& track : tracks) {
        track.node = file.ReadText();
        const auto times = file.ReadMany<std::uint16_t>(file.ReadCount());
        // At takes the first and last value without asking and searches by halves, so it needs at
        // least one key and sorted times.
        file.Check(!times.empty() && std::is_sorted(times.begin(), times.end()));
        track.times.reserve(times.size());
        track.values.reserve(times.size());
        for (const std::uint16_t time : times) track.times.push_back(time / millisecondsInSecond);
        for (const Packed& value : file.ReadMany<Packed>(times.size())) track.values.push_back(Unpack(value));
    }
}

}  // namespace

template <class Value>
Value ClipData::Track<Value>::At(float time) const {
    // Finds the first key after `time`: with keys at 0, 0.5 and 1, a time of 0.5 gives 2 and a
    // part of 0. The key before is never later than `time`, so even two keys at one moment can't
    // make the divisor below zero.
    const auto next = static_cast<std::size_t>(std::upper_bound(times.begin(), times.end(), time) - times.begin());
    if (next == 0) return values.front();
    if (next == times.size()) return values.back();
    return Between(values[next - 1], values[next], (time - times[next - 1]) / (times[next] - times[next - 1]));
}

// At is defined here but called from other sources, so both kinds must be made here.
template struct ClipData::Track<glm::quat>;
template struct ClipData::Track<glm::vec3>;

std::vector<ClipData> ClipData::Load(const std::filesystem::path& path) {
    BinaryReader file(path, fileKind);
    std::vector<ClipData> clips(file.ReadCount());
    for (ClipData& clip : clips) {
        clip.name = file.ReadText();
        clip.length = file.Read<float>();
        clip.loop = file.Read<std::uint8_t>() != 0;
        clip.hold = file.Read<std::uint8_t>() != 0;
        clip.stride = file.Read<float>();
        clip.shortBody = file.Read<float>();
        clip.events.resize(file.ReadCount());
        for (Event& event : clip.events) {
            event.time = file.Read<float>();
            event.name = file.ReadText();
            event.argument = file.Read<float>();
        }
        ReadTracks(file, clip.turns);
        ReadTracks(file, clip.places);
        ReadTracks(file, clip.scales);
    }
    file.Finish();
    return clips;
}

void ClipData::Save(std::span<const ClipData> clips, const std::filesystem::path& path) {
    BinaryWriter file(fileKind);
    file.WriteCount(clips.size());
    for (const ClipData& clip : clips) {
        file.WriteText(clip.name);
        file.Write(clip.length);
        file.Write(static_cast<std::uint8_t>(clip.loop));
        file.Write(static_cast<std::uint8_t>(clip.hold));
        file.Write(clip.stride);
        file.Write(clip.shortBody);
        file.WriteCount(clip.events.size());
        // Events are written as they stand and Load doesn't sort them, so they must already be in
        // order of time.
        for (const Event& event : clip.events) {
            file.Write(event.time);
            file.WriteText(event.name);
            file.Write(event.argument);
        }
        WriteTracks(file, clip.turns);
        WriteTracks(file, clip.places);
        WriteTracks(file, clip.scales);
    }
    file.Save(path);
}
