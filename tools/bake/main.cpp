// bake person|thing IN.glb OUT: writes OUT.model with the meshes and nodes, and OUT.clips when there are animations.
// Things are made in units of the court and get their z negated. People are made in metres and look at the viewer:
// they are mirrored the other way, which turns them around as well, and grow to the court's 1.7 units a metre.
// Bones must stand in the file as they were when the skin was put on.
#include <tiny_gltf.h>

#include "engine/animation/ClipData.h"
#include "engine/world/ModelData.h"

namespace {

// The change from the file's axes to the court's. Exactly one axis of the mirror is negative,
// which Turn and the swapped triangle corners rely on. A person's point (1, 2, 3) becomes (-1.7,
// 3.4, 5.1), a thing's (1, 2, -3).
struct Axes {
    glm::vec3 mirror;
    float size;

    glm::vec3 Place(const glm::vec3& v) const { return v * mirror * size; }
    // Without the size, so that a normal keeps its length of one.
    glm::vec3 Direction(const glm::vec3& v) const { return v * mirror; }
    glm::quat Turn(const glm::quat& q) const {
        // For people a turn about y changes its sign, while one about x stays as it is, since x is
        // the axis that is mirrored.
        const glm::vec3 axis = -mirror * glm::vec3(q.x, q.y, q.z);  // a mirror also turns the other way round
        return {q.w, axis.x, axis.y, axis.z};
    }
};

constexpr Axes personAxes{{-1, 1, 1}, 1.7f};
constexpr Axes thingAxes{{1, 1, -1}, 1};

/// One accessor as floats, whatever it is stored as.
class Numbers {
public:
    // The accessor leads to a view and the view to a buffer, and both offsets add up. The stride
    // may be wider than one element, so interleaved vertices are read as well. An index of -1, the
    // file's way to say there is none, makes at() throw.
    Numbers(const tinygltf::Model& file, int accessor) {
        const tinygltf::Accessor& from = file.accessors.at(accessor);
        const tinygltf::BufferView& view = file.bufferViews.at(from.bufferView);
        const std::uint8_t* data = file.buffers.at(view.buffer).data.data() + view.byteOffset + from.byteOffset;
        const int bytes = tinygltf::GetComponentSizeInBytes(from.componentType), stride = from.ByteStride(view);
        width = tinygltf::GetNumComponentsInType(from.type);
        size = from.count;
        for (std::size_t i = 0; i < size; ++i)
            for (int k = 0; k < width; ++k)
                values.push_back(One(data + i * stride + k * bytes, from.componentType, from.normalized));
    }

    float At(std::size_t i, int k) const { return values[i * width + k]; }
    template <class Vector>
    Vector As(std::size_t i) const {
        // Components the file lacks stay 0, and those beyond the vector's length are left out.
        Vector v(0);
        for (int k = 0; k < std::min<int>(width, Vector::length()); ++k) v[k] = At(i, k);
        return v;
    }
    // The file stores x, y, z, w, while glm's constructor takes w first.
    glm::quat AsTurn(std::size_t i) const { return {At(i, 3), At(i, 0), At(i, 1), At(i, 2)}; }

    std::size_t size;
    int width;

private:
    static float One(const std::uint8_t* from, int type, bool normalized) {
        // The argument gives only the type, and its value is overwritten. Bytes are copied because
        // they may not be aligned for that type. Normalized whole numbers are divided by their
        // type's maximum: an unsigned byte of 51 becomes 0.2.
        const auto read = [&]<class Value>(Value value) {
            std::memcpy(&value, from, sizeof value);
            return static_cast<float>(value) / (normalized ? static_cast<float>(std::numeric_limits<Value>::max()) : 1);
        };
        switch (type) {
            case TINYGLTF_COMPONENT_TYPE_BYTE:
                return read(std::int8_t());
            case TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE:
                return read(std::uint8_t());
            case TINYGLTF_COMPONENT_TYPE_SHORT:
                return read(std::int16_t());
            case TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT:
                return read(std::uint16_t());
            case TINYGLTF_COMPONENT_TYPE_UNSIGNED_INT:
                return read(std::uint32_t());
            case TINYGLTF_COMPONENT_TYPE_FLOAT:
                float value;
                std::memcpy(&value, from, sizeof value);
                return value;
        }
        // Reached for component types that the cases above don't name, such as doubles.
        throw std::runtime_error("unknown kind of number: " + std::to_string(type));
    }

    std::vector<float> values;
};

// Rounds instead of cutting off: 0.5 becomes 128. What lies outside 0 to 1 is clamped first, as
// the cast would wrap it.
std::uint8_t ToByte(float part) { return static_cast<std::uint8_t>(std::lround(std::clamp(part, 0.f, 1.f) * 255)); }
// Linear light to the sRGB curve, straight near black and a power above. A light of 0.5 gives
// about 0.735, which ToByte turns into 188.
float ToScreen(float light) {
    return light <= 0.0031308f ? light * 12.92f : 1.055f * std::pow(light, 1 / 2.4f) - 0.055f;
}

// Turns one loaded file into a model and its clips. Nodes are numbered anew on the way, and
// `places` translates the file's numbers for the bones. Clips name their nodes instead, so they
// don't depend on that table.
class Baker {
public:
    Baker(const tinygltf::Model& file, const Axes& axes) : file(file), axes(axes), places(file.nodes.size(), -1) {}

    ModelData Model() {
        // Nodes come before meshes, because AddPart looks up bones in `places`. Only the first
        // scene's nodes are taken, but every mesh in the file is, placed or not.
        for (const int root : file.scenes.at(0).nodes) AddNode(root, -1);
        for (const tinygltf::Mesh& mesh : file.meshes) model.meshes.push_back(BakeMesh(mesh));
        // The model is moved out, so this is good for one call.
        return std::move(model);
    }

    std::vector<ClipData> Clips() const {
        std::vector<ClipData> clips;
        for (const tinygltf::Animation& animation : file.animations) clips.push_back(BakeClip(animation));
        return clips;
    }

private:
    void AddNode(int index, int parent) {
        const tinygltf::Node& from = file.nodes[index];
        // Nothing below such a node is added either, and its entry in `places` stays -1.
        if (from.skin >= 0) return;  // its bones place it
        // The number is taken before the node is added, and children are added after it. Parents
        // therefore stand before their children in the model, and whoever multiplies matrices can
        // go through the list once.
        places[index] = static_cast<int>(model.nodes.size());
        ModelData::Node node{.name = from.name, .parent = parent, .mesh = from.mesh};
        // The lists are empty where the file says nothing, and the node then keeps its defaults.
        if (const auto& v = from.translation; !v.empty()) node.place = axes.Place({v[0], v[1], v[2]});
        if (const auto& v = from.rotation; !v.empty()) node.turn = axes.Turn(glm::quat(v[3], v[0], v[1], v[2]));
        // Scale acts along the axes themselves, so neither the mirror nor the size changes it.
        if (const auto& v = from.scale; !v.empty()) node.scale = {v[0], v[1], v[2]};
        model.nodes.push_back(node);
        for (const int child : from.children) AddNode(child, places[index]);
    }

    ModelData::Mesh BakeMesh(const tinygltf::Mesh& from) const {
        ModelData::Mesh mesh;
        mesh.name = from.name;
        // The shapes have to exist before the parts are added, since each part appends its moves
        // to every one of them.
        if (from.extras.Has("targetNames")) {
            const tinygltf::Value& names = from.extras.Get("targetNames");
            for (std::size_t i = 0; i < names.ArrayLen(); ++i)
                mesh.shapes.push_back({names.Get(static_cast<int>(i)).Get<std::string>(), {}});
        }
        for (const tinygltf::Primitive& part : from.primitives) AddPart(mesh, part);
        // Indices have 16 bits and reach up to vertex 65535. In a larger mesh AddPart has already
        // wrapped some, but throwing here keeps it from being saved.
        if (mesh.vertices.size() > 65536) throw std::runtime_error(mesh.name + ": more than 65536 vertices");
        return mesh;
    }

    void AddPart(ModelData::Mesh& mesh, const tinygltf::Primitive& part) const {
        // All parts share one list of vertices. If 100 are there already, this part's vertex 0
        // becomes number 100.
        const std::size_t base = mesh.vertices.size();
        // Runs `set` over one attribute of the part's vertices. An attribute that the part lacks
        // leaves the defaults. The first one found makes room, and the others have the same count
        // and find their vertices there.
        const auto each = [&](const char* name, auto set) {
            const auto found = part.attributes.find(name);
            if (found == part.attributes.end()) return;
            const Numbers values(file, found->second);
            mesh.vertices.resize(base + values.size);
            for (std::size_t i = 0; i < values.size; ++i) set(mesh.vertices[base + i], values, i);
        };
        using Vertex = ModelData::Vertex;
        each("POSITION", [&](Vertex& v, const Numbers& n, std::size_t i) { v.place = axes.Place(n.As<glm::vec3>(i)); });
        each("NORMAL", [&](Vertex& v, const Numbers& n, std::size_t i) {
            const glm::vec3 normal = axes.Direction(glm::normalize(n.As<glm::vec3>(i)));
            // A signed byte a component: 1 becomes 127 and -1 becomes -127. Readers have to
            // normalize again.
            for (int k = 0; k < 3; ++k) v.normal[k] = static_cast<std::int8_t>(std::lround(normal[k] * 127));
        });
        each("TEXCOORD_0", [&](Vertex& v, const Numbers& n, std::size_t i) { v.uv = n.As<glm::vec2>(i); });
        each("COLOR_0", [&](Vertex& v, const Numbers& n, std::size_t i) {
            // Red, green and blue are light and go through the curve, but the fourth component is
            // opacity and stays linear. With three components the fourth keeps its default.
            for (int k = 0; k < n.width; ++k) v.colour[k] = ToByte(k < 3 ? ToScreen(n.At(i, k)) : n.At(i, k));
        });
        each("JOINTS_0", [&](Vertex& v, const Numbers& n, std::size_t i) {
            for (int k = 0; k < 4; ++k) {
                // Three steps: the vertex names a place in the skin's list of joints, the list
                // names a node of the file, and `places` names the model's node. The result has to
                // fit a byte, so bones must be among the first 256 nodes.
                const int node = places.at(file.skins.at(0).joints.at(static_cast<std::size_t>(n.At(i, k))));
                v.bones[k] = static_cast<std::uint8_t>(node);
            }
            // One part with joints makes the whole mesh bend.
            mesh.bends = true;
        });
        each("WEIGHTS_0", [&](Vertex& v, const Numbers& n, std::size_t i) {
            // A full weight is 255, so readers divide by that.
            for (int k = 0; k < 4; ++k) v.weights[k] = ToByte(n.At(i, k));
        });

        for (std::size_t s = 0; s < mesh.shapes.size(); ++s) {
            // Every part needs a target for each named shape, or at() throws. As each part appends
            // one move a vertex, the moves run parallel to the mesh's vertices. They are
            // differences, which Place may treat like points because it adds no offset.
            const Numbers moves(file, part.targets.at(s).at("POSITION"));
            for (std::size_t i = 0; i < moves.size; ++i)
                mesh.shapes[s].moves.push_back(axes.Place(moves.As<glm::vec3>(i)));
        }

        const Numbers indices(file, part.indices);
        const auto first = static_cast<std::uint32_t>(mesh.indices.size());
        // Takes three indices at a time, so the part must be a plain list of triangles. With a
        // base of 100, the corners 4, 5, 6 are stored as 104, 106, 105.
        for (std::size_t i = 0; i < indices.size; i += 3)
            for (const std::size_t corner : {0, 2, 1})  // the mirror turned the triangles around
                mesh.indices.push_back(static_cast<std::uint16_t>(base + indices.At(i + corner, 0)));
        // A part without a material ends the baking here.
        const tinygltf::Material& material = file.materials.at(part.material);
        mesh.parts.push_back({material.name, first, static_cast<std::uint32_t>(indices.size), material.doubleSided});
    }

    // Each channel becomes one track, under the name of the node it moves. Values go through the
    // same Axes as the nodes' own, so a track can simply take the place of a node's turn, place or
    // scale.
    ClipData BakeClip(const tinygltf::Animation& from) const {
        ClipData clip;
        clip.name = from.name;
        for (const tinygltf::AnimationChannel& channel : from.channels) {
            const tinygltf::AnimationSampler& sampler = from.samplers.at(channel.sampler);
            const Numbers times(file, sampler.input), values(file, sampler.output);
            const std::string& node = file.nodes.at(channel.target_node).name;
            // Key times ascend, so the last one ends the channel, and the longest channel decides.
            clip.length = std::max(clip.length, times.At(times.size - 1, 0));
            if (channel.target_path == "rotation")
                clip.turns.push_back(
                    Track<glm::quat>(node, times, [&](std::size_t i) { return axes.Turn(values.AsTurn(i)); }));
            else if (channel.target_path == "translation")
                clip.places.push_back(
                    Track<glm::vec3>(node, times, [&](std::size_t i) { return axes.Place(values.As<glm::vec3>(i)); }));
            else if (channel.target_path == "scale")
                clip.scales.push_back(
                    Track<glm::vec3>(node, times, [&](std::size_t i) { return values.As<glm::vec3>(i); }));
            else
                throw std::runtime_error(from.name + ": can't move " + channel.target_path);
        }

        const tinygltf::Value& about = from.extras;
        // The settings come from the animation's extras, and a missing one gets the usual value.
        const auto number = [&](const char* name, float usual) {
            return about.Has(name) ? static_cast<float>(about.Get(name).GetNumberAsDouble()) : usual;
        };
        const auto flag = [&](const char* name) { return about.Has(name) && about.Get(name).Get<bool>(); };
        // A length given there beats the last key, so a clip can end before it or rest after it.
        clip.length = number("length", clip.length);
        clip.loop = flag("loop");
        clip.hold = flag("hold");
        clip.stride = number("stride", 0);
        clip.shortBody = number("slow", 1);
        // An event is a list of three: a time, a name and a number. The test for the list comes
        // first, so it isn't asked for its length when it is missing.
        for (std::size_t i = 0; about.Has("events") && i < about.Get("events").ArrayLen(); ++i) {
            const tinygltf::Value& event = about.Get("events").Get(static_cast<int>(i));
            clip.events.push_back({static_cast<float>(event.Get(0).GetNumberAsDouble()),
                                   event.Get(1).Get<std::string>(),
                                   static_cast<float>(event.Get(2).GetNumberAsDouble())});
        }
        return clip;
    }

    // Pairs each key time with the value that `get` makes of the same index, already in the
    // court's axes.
    template <class Value, class Get>
    static ClipData::Track<Value> Track(const std::string& node, const Numbers& times, Get get) {
        ClipData::Track<Value> track{.node = node, .times = {}, .values = {}};
        for (std::size_t i = 0; i < times.size; ++i) {
            track.times.push_back(times.At(i, 0));
            track.values.push_back(get(i));
        }
        return track;
    }

    // Both are references and must outlive the baker.
    const tinygltf::Model& file;
    const Axes& axes;
    std::vector<int> places;  // of the file's nodes in the model's
    ModelData model;
};

int Bake(const std::string& kind, const std::string& from, const std::string& to) {
    tinygltf::Model file;
    std::string error, warning;
    if (!tinygltf::TinyGLTF().LoadBinaryFromFile(&file, &error, &warning, from))
        throw std::runtime_error(from + ": " + error);

    // main has let through just the two kinds, so what is no person is a thing.
    Baker baker(file, kind == "person" ? personAxes : thingAxes);
    // A file with animations alone writes no model, and one without them writes no clips.
    if (!file.meshes.empty()) baker.Model().Save(to + ".model");
    if (!file.animations.empty()) ClipData::Save(baker.Clips(), to + ".clips");
    return 0;
}

}  // namespace

int main(int count, char** words) {
    // A wrong number of words leaves the kind empty, which then fails the same test as an unknown
    // one.
    const std::string kind = count == 4 ? words[1] : "";
    if (kind != "person" && kind != "thing") {
        std::fputs("bake person|thing IN.glb OUT\n", stderr);
        return 2;
    }
    try {
        // Wrong usage returns 2 and a failed bake 1. The exceptions of at() arrive here as well,
        // so a damaged reference in the file ends with a message.
        return Bake(kind, words[2], words[3]);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "bake: %s\n", error.what());
        return 1;
    }
}
