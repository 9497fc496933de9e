/*
 * Packs models into a compact binary file and reads them back. WriteMesh and ReadMesh go through
 * the same fields in the same order, so a change to one needs the same change in the other.
 * Places, texture points and shape moves shrink to 16-bit steps through a box stored just before
 * them. Load works out what Save leaves out, such as the boxes and the nodes' ways from rest, and
 * checks indices, parts, parents and bones, since later code uses them as subscripts.
 */
#include "engine/world/ModelData.h"

#include <glm/gtc/matrix_inverse.hpp>
#include <glm/gtc/matrix_transform.hpp>

namespace {

constexpr std::string_view fileKind = "model 1";
constexpr float finest = 65535;

/// What a mesh has beside places and normals.
enum Holds : std::uint8_t { UV = 1, COLOURS = 2, BONES = 4 };

/// A vector as three 16-bit steps through the box that holds all of them: 0.05 mm on a player.
template <int N>
struct Steps {
    using Vector = glm::vec<N, float>;
    using Packed = std::array<std::uint16_t, N>;
    // WriteSteps puts this struct into the file whole and ReadSteps takes it out whole, so another
    // field here would change the format.
    Vector low, size;

    template <class Values, class Get>
    static Steps Around(const Values& values, Get get) {
        // The box starts inside out, so that the first value sets both ends. With no values it
        // would stay that way, hence the zero box for an empty list.
        Vector low(std::numeric_limits<float>::max()), high(-low);
        for (const auto& value : values) low = glm::min(low, get(value)), high = glm::max(high, get(value));
        return values.empty() ? Steps{Vector(0), Vector(0)} : Steps{low, high - low};
    }
    // Rounds to the nearest step: with low 0 and size 2, 0.5 gives 16383.75, so 16384, which
    // Unpack turns into about 0.500008. Where all values agree on an axis, its size is 0; the step
    // then stays 0, which avoids a division by zero, and Unpack gives back low.
    Packed Pack(const Vector& value) const {
        Packed packed{};
        for (int i = 0; i < N; ++i)
            if (size[i] > 0)
                packed[i] = static_cast<std::uint16_t>(std::lround((value[i] - low[i]) / size[i] * finest));
        return packed;
    }
    Vector Unpack(const Packed& packed) const {
        Vector value;
        for (int i = 0; i < N; ++i) value[i] = low[i] + size[i] * (static_cast<float>(packed[i]) / finest);
        return value;
    }
};

using Vertex = ModelData::Vertex;

template <class Member>
void WriteEach(BinaryWriter& file, const std::vector<Vertex>& vertices, Member Vertex::*member) {
    for (const Vertex& vertex : vertices) file.Write(vertex.*member);
}

template <class Member>
void ReadEach(BinaryReader& file, std::vector<Vertex>& vertices, Member Vertex::*member) {
    const auto values = file.ReadMany<Member>(vertices.size());
    for (std::size_t i = 0; i < values.size(); ++i) vertices[i].*member = values[i];
}

template <int N, class Values, class Get>
void WriteSteps(BinaryWriter& file, const Values& values, Get get) {
    const auto steps = Steps<N>::Around(values, get);
    file.Write(steps);
    for (const auto& value : values) file.Write(steps.Pack(get(value)));
}

template <int N, class Values, class Get>
void ReadSteps(BinaryReader& file, Values& values, Get get) {
    const auto steps = file.Read<Steps<N>>();
    const auto packed = file.ReadMany<typename Steps<N>::Packed>(values.size());
    for (std::size_t i = 0; i < packed.size(); ++i) get(values[i]) = steps.Unpack(packed[i]);
}

constexpr auto placeOf = [](auto& vertex) -> auto& { return vertex.place; };
constexpr auto textureOf = [](auto& vertex) -> auto& { return vertex.uv; };
constexpr auto moveOf = [](auto& move) -> auto& { return move; };

void WriteMesh(BinaryWriter& file, const ModelData::Mesh& mesh) {
    const auto any = [&](auto has) { return std::any_of(mesh.vertices.begin(), mesh.vertices.end(), has); };
    // Members that are at their default in the whole mesh are left out: one with a texture and
    // bones but no colours gets 1 + 4 = 5. ReadMesh needs no else for them, since its resize has
    // already made uv zero and colour white.
    const int holds = (any([](const Vertex& v) { return v.uv != glm::vec2(0); }) ? UV : 0) |
                      (any([](const Vertex& v) { return v.colour != Vertex{}.colour; }) ? COLOURS : 0) |
                      (mesh.bends ? BONES : 0);
    file.WriteText(mesh.name);
    file.Write(static_cast<std::uint8_t>(holds));
    file.WriteCount(mesh.vertices.size());
    WriteSteps<3>(file, mesh.vertices, placeOf);
    WriteEach(file, mesh.vertices, &Vertex::normal);
    if (holds & UV) WriteSteps<2>(file, mesh.vertices, textureOf);
    if (holds & COLOURS) WriteEach(file, mesh.vertices, &Vertex::colour);
    if (holds & BONES) WriteEach(file, mesh.vertices, &Vertex::bones), WriteEach(file, mesh.vertices, &Vertex::weights);
    file.WriteCount(mesh.indices.size());
    file.WriteMany(std::span(mesh.indices));
    file.WriteCount(mesh.parts.size());
    for (const ModelData::Part& part : mesh.parts) {
        file.WriteText(part.slot);
        file.WriteCount(part.first);
        file.WriteCount(part.count);
        file.Write(static_cast<std::uint8_t>(part.twoSided));
    }
    file.WriteCount(mesh.shapes.size());
    for (const ModelData::Shape& shape : mesh.shapes) {
        file.WriteText(shape.name);
        // No count is stored, because the reader expects one move a vertex. A shape with more or
        // fewer would shift all that follows in the file.
        WriteSteps<3>(file, shape.moves, moveOf);
    }
}

ModelData::Mesh ReadMesh(BinaryReader& file) {
    ModelData::Mesh mesh;
    mesh.name = file.ReadText();
    const auto holds = file.Read<std::uint8_t>();
    mesh.bends = holds & BONES;
    mesh.vertices.resize(file.ReadCount(sizeof(Steps<3>::Packed)));
    ReadSteps<3>(file, mesh.vertices, placeOf);
    ReadEach(file, mesh.vertices, &Vertex::normal);
    if (holds & UV) ReadSteps<2>(file, mesh.vertices, textureOf);
    if (holds & COLOURS) ReadEach(file, mesh.vertices, &Vertex::colour);
    if (holds & BONES) ReadEach(file, mesh.vertices, &Vertex::bones), ReadEach(file, mesh.vertices, &Vertex::weights);
    // Taken from the unpacked places, so that it fits them even after rounding. The moves of the
    // shapes aren't in it.
    const auto box = Steps<3>::Around(mesh.vertices, placeOf);
    mesh.low = box.low;
    mesh.high = box.low + box.size;

    mesh.indices = file.ReadMany<std::uint16_t>(file.ReadCount());
    for (const std::uint16_t index : mesh.indices) file.Check(index < mesh.vertices.size());
    mesh.parts.resize(file.ReadCount());
    for (ModelData::Part& part : mesh.parts) {
        part.slot = file.ReadText();
        part.first = file.Read<std::uint32_t>();
        part.count = file.Read<std::uint32_t>();
        part.twoSided = file.Read<std::uint8_t>() != 0;
        // The sum of the two could wrap around in 32 bits: 4294967295 + 2 gives 1 and would pass.
        // The subtraction can't go below zero, as first has been compared before. With 300
        // indices, first 290 and count 20 fail, since 20 is more than 10.
        file.Check(part.first <= mesh.indices.size() && part.count <= mesh.indices.size() - part.first);
    }
    mesh.shapes.resize(file.ReadCount());
    for (ModelData::Shape& shape : mesh.shapes) {
        shape.name = file.ReadText();
        shape.moves.resize(mesh.vertices.size());
        ReadSteps<3>(file, shape.moves, moveOf);
    }
    return mesh;
}

template <class List>
int Find(const List& list, std::string_view name) {
    const auto found = std::find_if(list.begin(), list.end(), [&](const auto& one) { return one.name == name; });
    return found == list.end() ? -1 : static_cast<int>(found - list.begin());
}

}  // namespace

void ModelData::Vertex::Move(const glm::mat4& by) {
    place = glm::vec3(by * glm::vec4(place, 1));
    // The inverse transpose keeps a normal upright on its surface when the scale is uneven. If x
    // is doubled, (90, 90, 0) turns into (45, 90, 0) and is stored as (57, 114, 0). The matrix
    // must be invertible.
    const glm::vec3 turned = glm::inverseTranspose(glm::mat3(by)) * glm::vec3(normal[0], normal[1], normal[2]);
    const glm::vec3 whole = glm::normalize(turned) * 127.f;
    for (int i = 0; i < 3; i++) normal[i] = static_cast<std::int8_t>(std::lround(whole[i]));
}

ModelData ModelData::Load(const std::filesystem::path& path) {
    BinaryReader file(path, fileKind);
    ModelData model;
    model.meshes.resize(file.ReadCount());
    for (Mesh& mesh : model.meshes) {
        // The offset and length of the mesh within the file, with which the other Load can read it
        // again by itself.
        const std::size_t from = file.At();
        mesh = ReadMesh(file);
        mesh.piece = {from, file.At() - from};
    }

    model.nodes.resize(file.ReadCount());
    std::vector<glm::mat4> rest(model.nodes.size());
    for (std::size_t i = 0; i < model.nodes.size(); ++i) {
        Node& node = model.nodes[i];
        node.name = file.ReadText();
        node.parent = file.Read<std::int16_t>();
        node.mesh = file.Read<std::int16_t>();
        node.place = file.Read<glm::vec3>();
        node.turn = file.Read<glm::quat>();
        node.scale = file.Read<glm::vec3>();
        // A parent must come earlier, so that its matrix in `rest` is finished when a child
        // multiplies by it; -1 marks a root.
        file.Check(node.parent >= -1 && node.parent < static_cast<int>(i));
        file.Check(node.mesh >= -1 && node.mesh < static_cast<int>(model.meshes.size()));
        // Applied from right to left: scale, turn, place. Without a turn, scale 2 and place (1, 0,
        // 0) bring the point (1, 0, 0) to (3, 0, 0). The parent's matrix then leads on into the
        // model.
        rest[i] = glm::scale(glm::translate(glm::mat4(1), node.place) * glm::mat4_cast(node.turn), node.scale);
        if (node.parent >= 0) rest[i] = rest[node.parent] * rest[i];
        node.fromRest = glm::inverse(rest[i]);
    }
    // This has to wait until the nodes are read, as bones are numbers of nodes. All four are
    // checked, even those with weight 0.
    for (const Mesh& mesh : model.meshes)
        if (mesh.bends)
            for (const Vertex& vertex : mesh.vertices)
                for (const std::uint8_t bone : vertex.bones) file.Check(bone < model.nodes.size());
    file.Finish();
    return model;
}

// The piece must come from a full Load of the same file. Bones aren't compared with the nodes
// here, because no nodes are read.
ModelData::Mesh ModelData::Load(const std::filesystem::path& path, const BinaryReader::Piece& mesh) {
    BinaryReader file(path, mesh);
    return ReadMesh(file);
}

// Boxes, pieces and fromRest aren't written, since Load makes them anew. Parents must already
// stand before their children, or Load will refuse the file.
void ModelData::Save(const std::filesystem::path& path) const {
    BinaryWriter file(fileKind);
    file.WriteCount(meshes.size());
    for (const Mesh& mesh : meshes) WriteMesh(file, mesh);
    file.WriteCount(nodes.size());
    for (const Node& node : nodes) {
        file.WriteText(node.name);
        file.Write(static_cast<std::int16_t>(node.parent));
        file.Write(static_cast<std::int16_t>(node.mesh));
        file.Write(node.place);
        file.Write(node.turn);
        file.Write(node.scale);
    }
    file.Save(path);
}

const ModelData::Mesh* ModelData::FindMesh(std::string_view name) const {
    const int found = Find(meshes, name);
    return found < 0 ? nullptr : &meshes[found];
}

int ModelData::FindNode(std::string_view name) const { return Find(nodes, name); }
