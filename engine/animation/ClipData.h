/// A clip as plain data: how nodes of a model move over time, and what happens on the way.
/// It names nodes, so that one clip serves every model that has them.
#pragma once

#include <glm/gtc/quaternion.hpp>

#include "engine/Common.h"

struct ClipData {
    /// One property of one node. Between two keys it changes evenly, outside of them it stays.
    template <class Value>
    struct Track {
        std::string node;
        std::vector<float> times;
        std::vector<Value> values;

        Value At(float time) const;
    };
    /// Calls an operation by name. A clip keeps its events sorted by time.
    struct Event {
        float time;
        std::string name;
        float argument;
    };

    std::string name;
    float length = 0;     // seconds
    bool loop = false;    // starts again at its end
    bool hold = false;    // keeps its last pose; otherwise a clip that ends returns to standing
    float stride = 0;     // court units a second at which the feet don't slide; 0: on the spot
    float shortBody = 1;  // speed at which the smallest body plays it
    std::vector<Event> events;
    std::vector<Track<glm::quat>> turns;
    std::vector<Track<glm::vec3>> places, scales;

    /// All clips of one file. Throws std::runtime_error, with the path in its message, when it is missing or damaged.
    static std::vector<ClipData> Load(const std::filesystem::path& path);
    static void Save(std::span<const ClipData> clips, const std::filesystem::path& path);
};
