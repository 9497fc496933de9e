/*
 * Keeps opened model files in a shared table and prepares their meshes for drawing. Opening reads
 * everything once and learns from the vertices which bones bend something. The first Find that
 * makes a mesh then drops the points from memory; a single mesh is read from the disk again when
 * it is first drawn, while a whole file carries its merged points along until then.
 */
#include "engine/world/ModelFile.h"

#include "engine/services/Files.h"

namespace {

// The ball goes through the corners of the box: from (-1, 0, -1) to (1, 2, 1), the middle is (0,
// 1, 0) and the radius about 1.73.
void FitBall(ModelMesh& mesh, const glm::vec3& low, const glm::vec3& high) {
    mesh.middle = (low + high) * 0.5f;
    mesh.radius = glm::length(high - low) * 0.5f;
}

// Holds a share of each file, so a file stays open without any Model until CloseUnused finds that
// this share is the last.
std::map<std::string, std::shared_ptr<ModelFile>> open;

}  // namespace

Mesh ModelMesh::Upload(std::span<const ModelData::Vertex> vertices) {
    using enum Mesh::Kind;
    // The order follows the fields of ModelData::Vertex and the locations 0 to 5 in the model
    // shader, so the three must change together.
    Mesh mesh({{Float, 3}, {Float, 2}, {SignedPart, 4}, {Part, 4}, {Whole, 4}, {Part, 4}});
    mesh.SetVertices(vertices);
    return mesh;
}

const Mesh& ModelMesh::OnCard() const {
    if (!mesh) {
        mesh = std::make_unique<Mesh>(upload());
        // Frees what the function has captured, which for a whole file is all its vertices and
        // indices. If the upload throws, it is kept and the next call tries again.
        upload = nullptr;
    }
    return *mesh;
}

std::shared_ptr<ModelFile> ModelFile::Open(const std::string& name) {
    if (const auto known = open.find(name); known != open.end()) return known->second;
    // The file is read before the table gets its entry, so a failed read leaves no empty one
    // behind.
    return open[name] = std::shared_ptr<ModelFile>(new ModelFile(Resources::Path("baked/" + name + ".model")));
}

void ModelFile::CloseUnused() {
    std::erase_if(open, [](const auto& entry) { return entry.second.use_count() == 1; });
}

ModelFile::ModelFile(const std::filesystem::path& path) : path(path), data(ModelData::Load(path)) {
    std::vector<Bone> all;
    for (const ModelData::Node& node : data.nodes)
        all.push_back({node.name, node.parent, {node.place, node.turn, node.scale}, node.mesh >= 0});
    for (const ModelData::Mesh& mesh : data.meshes)
        if (mesh.bends)
            for (const ModelData::Vertex& vertex : mesh.vertices)
                for (size_t i = 0; i < vertex.bones.size(); i++)
                    if (vertex.weights[i] > 0) all[vertex.bones[i]].bends = true;
    bones = std::make_shared<const std::vector<Bone>>(std::move(all));
}

const ModelMesh* ModelFile::Find(const std::string& name) {
    if (const auto known = meshes.find(name); known != meshes.end()) return &known->second;
    if (name.empty()) {
        // Once the points are forgotten, they must be read again, because Whole needs those of all
        // meshes.
        meshes[name] = Whole(hasPoints ? data : ModelData::Load(path));
        ForgetPoints();
        return &meshes[name];
    }
    ForgetPoints();
    const ModelData::Mesh* from = data.FindMesh(name);
    if (!from) return nullptr;

    ModelMesh& made = meshes[name];
    made.parts = from->parts;
    // These pointers, and those that Find returns, stay good as long as the file does: data.meshes
    // isn't resized, and a std::map doesn't move its entries.
    made.data = from;
    FitBall(made, from->low, from->high);
    made.upload = [this, from] {
        const ModelData::Mesh whole = Read(*from);
        Mesh mesh = ModelMesh::Upload(whole.vertices);
        mesh.SetIndices(std::span(whole.indices));
        return mesh;
    };
    return &made;
}

void ModelFile::ForgetPoints() {
    // Works once; names, parts, boxes and pieces remain, and Read needs the pieces.
    if (!std::exchange(hasPoints, false)) return;
    for (ModelData::Mesh& mesh : data.meshes) {
        mesh.vertices = std::vector<ModelData::Vertex>();  // unlike {} or clear(), this gives the memory back
        mesh.indices = std::vector<std::uint16_t>();
        for (ModelData::Shape& shape : mesh.shapes) shape.moves = std::vector<glm::vec3>();
    }
}

ModelMesh ModelFile::Whole(const ModelData& data) {
    std::vector<ModelData::Vertex> vertices;
    // Parts of different meshes that wear the same slot become one run. Indices have 32 bits here,
    // since all meshes together may have more than 65536 vertices.
    std::map<std::string, std::vector<std::uint32_t>> slots;
    glm::vec3 low(std::numeric_limits<float>::max()), high(-low);
    for (const ModelData::Node& node : data.nodes) {
        if (node.mesh < 0) continue;
        const ModelData::Mesh& mesh = data.meshes[node.mesh];
        // fromRest leads from the model into the node, so its inverse puts the mesh where the node
        // stands at rest. A mesh that two nodes use is added twice.
        const glm::mat4 place = glm::inverse(node.fromRest);
        const auto first = static_cast<std::uint32_t>(vertices.size());
        for (ModelData::Vertex vertex : mesh.vertices) {
            vertex.Move(place);
            vertex.bones = {static_cast<std::uint8_t>(&node - data.nodes.data())};  // for clips that move nodes
            vertex.weights = {255, 0, 0, 0};
            low = glm::min(low, vertex.place), high = glm::max(high, vertex.place);
            vertices.push_back(vertex);
        }
        for (const ModelData::Part& part : mesh.parts)
            for (std::uint32_t i = 0; i < part.count; i++)
                slots[part.slot].push_back(first + mesh.indices[part.first + i]);
    }

    ModelMesh whole;
    std::vector<std::uint32_t> indices;
    for (const auto& [slot, triangles] : slots) {
        whole.parts.push_back({slot, std::uint32_t(indices.size()), std::uint32_t(triangles.size())});
        indices.insert(indices.end(), triangles.begin(), triangles.end());
    }
    FitBall(whole, low, high);
    whole.upload = [vertices = std::move(vertices), indices = std::move(indices)] {
        Mesh mesh = ModelMesh::Upload(vertices);
        mesh.SetIndices(std::span(indices));
        return mesh;
    };
    return whole;
}
