// show MODEL OUT.png [MESH…] [SLOT=PICTURE.webp…] [clip=FILE.clips:NAME] [yaw=30] [pitch=15] [size=900] [moments=6]
// Draws a baked model without a graphics card: all that its nodes place, or the meshes named; with a clip, moments of
// it side by side. For a look at fresh art.
#include <webp/decode.h>

#include <glm/gtc/matrix_transform.hpp>

#include "engine/animation/ClipData.h"
#include "engine/world/ModelData.h"

#define STB_IMAGE_WRITE_IMPLEMENTATION
#include <stb/stb_image_write.h>

namespace {

// Copies share the pixels, which WebP allocated and its own function has to free.
struct Picture {
    int width = 0, height = 0;
    std::shared_ptr<std::uint8_t> pixels;

    explicit Picture(const std::string& path) {
        std::ifstream file(path, std::ios::binary);
        const std::string bytes{std::istreambuf_iterator<char>(file), {}};
        // A file that can't be opened gives no bytes, so it fails in the decoder and ends in the
        // same message as a damaged one.
        pixels.reset(WebPDecodeRGBA(reinterpret_cast<const std::uint8_t*>(bytes.data()), bytes.size(), &width, &height),
                     WebPFree);
        if (!pixels) throw std::runtime_error(path + ": no picture");
    }
    glm::vec4 At(glm::vec2 uv) const {
        // Repeats the picture in both directions: 1.25 and -0.75 both become 0.25. The nearest
        // pixel is taken without blending, four bytes each.
        uv -= glm::floor(uv);
        const std::uint8_t* p = pixels.get() + 4 * (static_cast<int>(uv.y * static_cast<float>(height)) * width +
                                                    static_cast<int>(uv.x * static_cast<float>(width)));
        return glm::vec4(p[0], p[1], p[2], p[3]) / 255.f;
    }
};

struct Corner {
    glm::vec3 place, normal;
    glm::vec4 colour;
    glm::vec2 uv;
};

// Width and height must stay the first members, because the sizes of the two lists are computed
// from them. A depth of 1e9 means that nothing has been drawn there yet.
struct Sheet {
    int width, height;
    std::vector<std::uint8_t> pixels = std::vector<std::uint8_t>(static_cast<std::size_t>(width) * height * 3, 58);
    std::vector<float> depth = std::vector<float>(static_cast<std::size_t>(width) * height, 1e9f);

    /// Places are pixels, y down, z into the picture. Triangles that turn their back on us stay out.
    void Draw(const Corner& a, const Corner& b, const Corner& c, const Picture* picture) {
        const auto cross = [](glm::vec2 u, glm::vec2 v) { return u.x * v.y - u.y * v.x; };
        const glm::vec2 pa(a.place), pb(b.place), pc(c.place);
        // Twice the triangle's area, positive when the corners run clockwise on the sheet: (0,0),
        // (10,0), (0,10) gives 100 and is drawn. Flat triangles go too, which keeps the division
        // below from meeting a zero.
        const float area = cross(pb - pa, pc - pa);
        if (area <= 0) return;
        // The triangle's box, cut to the sheet, so the loops never write outside it.
        const glm::ivec2 low = glm::max(glm::ivec2(glm::min(pa, glm::min(pb, pc))), 0);
        const glm::ivec2 high = glm::min(glm::ivec2(glm::max(pa, glm::max(pb, pc))) + 1, glm::ivec2(width, height) - 1);
        for (int y = low.y; y <= high.y; ++y)
            for (int x = low.x; x <= high.x; ++x) {
                const glm::vec2 p(static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f);
                // The shares of the corners a, b and c at the pixel's centre. They add up to 1,
                // and a negative one means the centre lies outside. At corner a itself u is 1.
                const float u = cross(pb - p, pc - p) / area, v = cross(pc - p, pa - p) / area, w = 1 - u - v;
                if (u < 0 || v < 0 || w < 0) continue;
                const float z = a.place.z * u + b.place.z * v + c.place.z * w;
                float& before = depth[static_cast<std::size_t>(y) * width + x];
                // Larger is farther. Half a pixel of tolerance lets the later triangle win where
                // two coincide: over a depth of 10, one at 10.3 is still drawn and one at 10.6 is
                // not.
                if (z > before + 0.5f) continue;  // what is printed on a shirt lies exactly on it
                glm::vec4 colour = a.colour * u + b.colour * v + c.colour * w;
                if (picture) colour *= picture->At(a.uv * u + b.uv * v + c.uv * w);
                // Comes before the depth is written, so holes in a picture show what lies behind
                // them.
                if (picture && colour.a < 0.5f) continue;
                before = z;
                // The blend of three normals is shorter than they are, and they come in with
                // lengths near 127.
                const glm::vec3 normal = glm::normalize(a.normal * u + b.normal * v + c.normal * w);
                // From 0.45 where the surface turns away up to 1 where it faces the light. The
                // light comes from the upper left and from our side, as negative y is up and
                // negative z is towards us.
                const float light =
                    0.45f + 0.55f * std::max(glm::dot(normal, glm::normalize(glm::vec3(-0.5f, -0.7f, -0.6f))), 0.f);
                for (int k = 0; k < 3; ++k)
                    pixels[(static_cast<std::size_t>(y) * width + x) * 3 + k] =
                        static_cast<std::uint8_t>(colour[k] * light * 255);
            }
    }
};

using Matrices = std::vector<glm::mat4>;

// A track replaces the node's own value and adds nothing to it. Tracks for nodes that the model
// lacks are passed over.
template <class Value>
void Move(const ModelData& model, std::vector<ModelData::Node>& nodes,
          const std::vector<ClipData::Track<Value>>& tracks, Value ModelData::Node::*member, float time) {
    for (const auto& track : tracks)
        if (const int node = model.FindNode(track.node); node >= 0) nodes[node].*member = track.At(time);
}

Matrices Pose(const ModelData& model, const ClipData* clip, float time) {
    // A copy, so the model stays at rest and each moment starts from there, whatever the clip
    // leaves unmoved.
    std::vector<ModelData::Node> nodes = model.nodes;
    if (clip) {
        Move(model, nodes, clip->turns, &ModelData::Node::turn, time);
        Move(model, nodes, clip->places, &ModelData::Node::place, time);
        Move(model, nodes, clip->scales, &ModelData::Node::scale, time);
    }
    Matrices pose;
    for (const ModelData::Node& node : nodes) {
        const glm::mat4 own =
            glm::scale(glm::translate(glm::mat4(1), node.place) * glm::mat4_cast(node.turn), node.scale);
        // Works in one pass because parents stand before their children, so the parent's matrix is
        // ready.
        pose.push_back(node.parent < 0 ? own : pose[node.parent] * own);
    }
    return pose;
}

// Sorts the words by their form: without a value a mesh, then `clip`, then the known numbers, and
// any other name is a slot with its picture. Files are loaded right here, so a bad one fails
// before the model is opened.
struct Wish {
    std::vector<std::string> meshes;
    std::map<std::string, Picture> pictures;
    std::vector<ClipData> clips;
    std::string clip;
    std::map<std::string, float> numbers{{"yaw", 30}, {"pitch", 15}, {"size", 900}, {"moments", 6}};

    explicit Wish(std::span<char*> words) {
        for (const std::string word : words) {
            const std::size_t is = word.find('=');
            const std::string name = word.substr(0, is), value = is == std::string::npos ? "" : word.substr(is + 1);
            if (value.empty()) {
                meshes.push_back(word);
            } else if (name == "clip") {
                // Split at the last colon, so a path may contain colons itself.
                clips = ClipData::Load(value.substr(0, value.rfind(':')));
                clip = value.substr(value.rfind(':') + 1);
            } else if (numbers.contains(name)) {
                // Throws when the value doesn't begin with a number, and main reports it.
                numbers[name] = std::stof(value);
            } else {
                // A slot named twice keeps its first picture.
                pictures.emplace(name, Picture(value));
            }
        }
    }
};

/// Corners in the viewer's axes, moment after moment, so that one box fits them all.
class Scene {
public:
    // The matrix on the right acts first: the model is turned about its upright axis by the yaw,
    // and the result is then tilted by the pitch. There is no perspective.
    Scene(const ModelData& model, float yaw, float pitch)
        : model(model),
          view(glm::rotate(glm::rotate(glm::mat4(1), glm::radians(-pitch), {1, 0, 0}), glm::radians(yaw), {0, 1, 0})) {}

    void Add(int moment, const Matrices& pose, const std::vector<std::string>& meshes) {
        // Without names, every node that has a mesh draws it where the pose puts it. The baker
        // gives skinned meshes no node, so those appear only when named.
        if (meshes.empty())
            for (std::size_t i = 0; i < model.nodes.size(); ++i)
                if (const int mesh = model.nodes[i].mesh; mesh >= 0) Add(moment, pose, model.meshes[mesh], pose[i]);
        for (const std::string& name : meshes) {
            const ModelData::Mesh* mesh = model.FindMesh(name);
            if (!mesh) throw std::runtime_error("no mesh " + name);
            // A named mesh stands at the origin, unless it bends, in which case its bones place
            // it.
            Add(moment, pose, *mesh, glm::mat4(1));
        }
    }

    /// The moments side by side, each `size` pixels wide or high.
    Sheet Draw(int moments, float size, const std::map<std::string, Picture>& pictures) const {
        const glm::vec3 extent = high - low, middle = (low + high) * 0.5f;
        // The longer side gets `size` pixels. A figure 2 wide and 4 high at 900 has a scale of
        // 225, so a column is 450 wide and six moments make 2700.
        const float scale = size / std::max(extent.x, extent.y);
        const int column = static_cast<int>(extent.x * scale);
        Sheet sheet{column * moments, static_cast<int>(extent.y * scale)};
        // Takes copies, since the corners are moved to the sheet below and the scene stays as it
        // is.
        for (auto [corners, mesh, moment] : all) {
            const glm::vec3 place(static_cast<float>(column) * (static_cast<float>(moment) + 0.5f),
                                  static_cast<float>(sheet.height) / 2, 0);
            for (Corner& corner : corners) {
                // Turns y around, as the sheet counts downwards, and leaves a small margin. Depth
                // is scaled as well, so the tolerance in Sheet::Draw is measured in pixels.
                corner.place = (corner.place - middle) * glm::vec3(1, -1, 1) * scale * 0.96f + place;
                // Must follow the flip of the places, or the light would come from below.
                corner.normal.y = -corner.normal.y;
            }
            for (const ModelData::Part& part : mesh->parts) {
                // A slot without a picture is drawn in the colours of its vertices.
                const auto picture = pictures.find(part.slot);
                for (std::uint32_t i = part.first; i < part.first + part.count; i += 3)
                    sheet.Draw(corners[mesh->indices[i]], corners[mesh->indices[i + 1]], corners[mesh->indices[i + 2]],
                               picture == pictures.end() ? nullptr : &picture->second);
            }
        }
        return sheet;
    }

private:
    void Add(int moment, const Matrices& pose, const ModelData::Mesh& mesh, const glm::mat4& where) {
        std::vector<Corner> corners;
        for (const ModelData::Vertex& v : mesh.vertices) {
            const glm::mat4 turn = view * (mesh.bends ? Bent(v, pose) : where);
            // The stored opacity is replaced by 255, so holes can come from pictures alone.
            const glm::vec4 colour = glm::vec4(v.colour[0], v.colour[1], v.colour[2], 255) / 255.f;
            const glm::vec3 normal(v.normal[0], v.normal[1], v.normal[2]);
            corners.push_back({glm::vec3(turn * glm::vec4(v.place, 1)), glm::mat3(turn) * normal, colour, v.uv});
            // The box grows over all moments, so every Add has to come before Draw.
            low = glm::min(low, corners.back().place), high = glm::max(high, corners.back().place);
        }
        all.push_back({std::move(corners), &mesh, moment});
    }
    glm::mat4 Bent(const ModelData::Vertex& v, const Matrices& pose) const {
        // Blends the bones' matrices by weight, in parts of 255: weights of 204 and 51 take 0.8 of
        // one bone and 0.2 of another.
        glm::mat4 sum(0);
        for (int k = 0; k < 4; ++k)
            sum += pose[v.bones[k]] * model.nodes[v.bones[k]].fromRest * (static_cast<float>(v.weights[k]) / 255);
        return sum;
    }

    struct Triangles {
        std::vector<Corner> corners;
        // Points into the model, which has to outlive the scene.
        const ModelData::Mesh* mesh;
        int moment;
    };
    const ModelData& model;
    glm::mat4 view;
    std::vector<Triangles> all;
    // Inverted at first, so that the first corner sets both ends.
    glm::vec3 low{1e9f}, high{-1e9f};
};

void Show(const std::string& from, const std::string& to, const Wish& wish) {
    const ModelData model = ModelData::Load(from);
    const auto clip = std::ranges::find(wish.clips, wish.clip, &ClipData::name);
    // A name that isn't in the file is an error, while no clip at all is fine and draws one moment
    // at rest.
    if (!wish.clip.empty() && clip == wish.clips.end()) throw std::runtime_error("no clip " + wish.clip);
    const bool moves = clip != wish.clips.end();
    const int moments = moves ? static_cast<int>(wish.numbers.at("moments")) : 1;

    Scene scene(model, wish.numbers.at("yaw"), wish.numbers.at("pitch"));
    for (int moment = 0; moment < moments; ++moment) {
        // The end is left out: six moments of 1.2 seconds stand at 0, 0.2 and so on up to 1.0. In
        // a loop the end would repeat the beginning.
        const float time = moves ? clip->length * static_cast<float>(moment) / static_cast<float>(moments) : 0;
        scene.Add(moment, Pose(model, moves ? &*clip : nullptr, time), wish.meshes);
    }
    const Sheet sheet = scene.Draw(moments, wish.numbers.at("size"), wish.pictures);
    // The last argument is a row's length in bytes, three for each pixel. A result of 0 means
    // failure.
    if (!stbi_write_png(to.c_str(), sheet.width, sheet.height, 3, sheet.pixels.data(), sheet.width * 3))
        throw std::runtime_error(to + ": can't be written");
}

}  // namespace

int main(int count, char** words) {
    if (count < 3) {
        std::fputs(
            "show MODEL OUT.png [MESH…] [SLOT=PICTURE.webp…] [clip=FILE.clips:NAME] [yaw=30] [pitch=15] [size=900] "
            "[moments=6]\n",
            stderr);
        return 2;
    }
    try {
        // The words after the first two make the wish, and there may be none. Returns 2 for wrong
        // usage and 1 for a failure.
        Show(words[1], words[2], Wish({words + 3, words + count}));
    } catch (const std::exception& error) {
        std::fprintf(stderr, "show: %s\n", error.what());
        return 1;
    }
}
