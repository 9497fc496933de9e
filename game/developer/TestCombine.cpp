/*
 * Joins the listed models into one mesh, saves it as a model file and shows that in their place.
 * ByMaterial loads the file of each model, moves its corners to their places in the world and
 * gathers the triangles by material slot. CombineMeshMultiple passes these meshes on as they are,
 * while CombineMesh first merges them under the part of the first. Show writes the file before it
 * hides the single models, so an exception on the way, such as for too many corners, leaves them
 * visible.
 */
#include "game/developer/TestCombine.h"

#include <set>

#include "engine/core/Log.h"
#include "engine/services/Files.h"

namespace {

constexpr size_t mostVertices = 65536;  // as many as an index can address

/// Moves the triangles of `from` into `to`, together with all corners they might use.
void Append(ModelData::Mesh& to, const ModelData::Mesh& from, std::span<const std::uint16_t> triangles,
            const glm::mat4& place) {
    const size_t first = to.vertices.size();
    // All corners of `from` count, before duplicates are removed: two parts of one material in a
    // mesh of 40000 corners ask for 80000 and throw.
    if (first + from.vertices.size() > mostVertices) throw std::runtime_error("Too much for one model.");
    for (ModelData::Vertex vertex : from.vertices) {
        vertex.Move(place);
        to.vertices.push_back(vertex);
    }
    // Indices shift by the corners already there: behind 100 corners, index 5 becomes 105.
    for (const std::uint16_t corner : triangles) to.indices.push_back(std::uint16_t(first + corner));
}

}  // namespace

// ---------------------------------------------------------------- Putting together

void TestCombine::CombineMesh() {
    ModelData::Mesh all;
    for (const ModelData::Mesh& material : ByMaterial()) {
        // Only the material of this part matters; Show works out its range anew.
        if (all.parts.empty()) all.parts = material.parts;
        Append(all, material, material.indices, glm::mat4(1));
    }
    Show({RemoveDuplicateVertices(all)});
}

void TestCombine::CombineMeshMultiple() { Show(ByMaterial()); }

/// Makes a mesh for each material, with places in the world.
std::vector<ModelData::Mesh> TestCombine::ByMaterial() const {
    std::vector<ModelData::Mesh> materials;
    for (const Ref<Model>& model : listMeshFilter) {
        const ModelData data = ModelData::Load(Resources::Path("baked/" + model->file + ".model"));
        for (const ModelData::Node& node : data.nodes) {
            if (node.mesh < 0) continue;
            const ModelData::Mesh& mesh = data.meshes[size_t(node.mesh)];
            // Read from right to left: a corner is first freed from the node's `fromRest` and then
            // placed in the world by the model's matrix.
            const glm::mat4 place = model->object().WorldMatrix() * glm::inverse(node.fromRest);
            for (const ModelData::Part& part : mesh.parts) {
                // Only the slot decides, so parts from different files with the same slot end up
                // in one mesh, under the part that came first.
                const auto same = [&](const ModelData::Mesh& one) { return one.parts[0].slot == part.slot; };
                auto found = std::ranges::find_if(materials, same);
                if (found == materials.end()) {
                    // Inserting may move the whole vector, so `found` has to take the returned
                    // iterator. The part is set right away because the next search reads parts[0].
                    found = materials.insert(found, ModelData::Mesh());
                    found->parts = {part};
                }
                Append(*found, mesh, std::span(mesh.indices).subspan(part.first, part.count), place);
            }
        }
    }
    for (ModelData::Mesh& material : materials) material = RemoveDuplicateVertices(material);
    return materials;
}

/// Shows the combined model in place of the single ones, in their middle.
void TestCombine::Show(const std::vector<ModelData::Mesh>& materials) {
    if (materials.empty()) return;
    glm::vec3 middle(0);
    // The average of the models' positions, regardless of their size.
    for (const Ref<Model>& model : listMeshFilter)
        middle += model->object().WorldPosition() / float(listMeshFilter.size());

    ModelData::Mesh whole;
    whole.name = object().name;
    for (const ModelData::Mesh& material : materials) {
        ModelData::Part part = material.parts[0];
        // Each part covers the stretch its triangles take in the whole: after 300 indices, a
        // second material with 120 gets first 300 and count 120.
        part.first = std::uint32_t(whole.indices.size());
        part.count = std::uint32_t(material.indices.size());
        whole.parts.push_back(part);
        // Taking the middle away here is balanced by placing TargetMesh there below, so everything
        // stays where it was.
        Append(whole, material, material.indices, glm::translate(glm::mat4(1), -middle));
    }

    // A model finds its materials by the folder in which it lies.
    const std::string& first = listMeshFilter[0]->file;
    // For an object named "All", "rocks/big" gives "rocks/All". Without a slash, npos + 1 wraps
    // round to 0 and the folder part is empty.
    const std::string name =
        first.substr(0, first.find('/') + 1) + object().name + (materials.size() > 1 ? "" : "-plain");
    const std::filesystem::path folder = PlayerFiles::Path("models"), file = folder / "baked" / (name + ".model");
    std::filesystem::create_directories(file.parent_path());
    ModelData data;
    data.meshes = {whole};
    data.nodes.resize(1);
    data.nodes[0].mesh = 0;
    data.Save(file);
    Log::Info(file.string(), ": ", listMeshFilter.size(), " models with ", whole.vertices.size(), " corners and ",
              whole.indices.size() / 3, " triangles");

    // Has to come after saving and before TargetMesh->Show, which asks for the new model by name.
    Resources::AddFolder(folder);
    for (const Ref<Model>& model : listMeshFilter) model->visible = false;
    TargetMesh->object().SetWorldPosition(middle);
    TargetMesh->Show(name, "");
}

// ---------------------------------------------------------------- Cleaning

ModelData::Mesh TestCombine::RemoveDuplicateVertices(const ModelData::Mesh& mesh) {
    ModelData::Mesh clean;
    clean.name = mesh.name;
    clean.parts = mesh.parts;
    // Places are compared exactly, so corners that differ by a rounding error stay apart.
    std::map<std::pair<std::array<float, 3>, std::array<std::uint8_t, 4>>, std::uint16_t> known;
    for (const std::uint16_t corner : mesh.indices) {
        const auto& [place, uv, normal, colour, bones, weights] = mesh.vertices[corner];
        const auto [found, isNew] =
            known.try_emplace({{place.x, place.y, place.z}, colour}, std::uint16_t(clean.vertices.size()));
        if (isNew) clean.vertices.push_back(mesh.vertices[corner]);
        clean.indices.push_back(found->second);
    }
    return clean;
}

void TestCombine::OptimizeTriangles(ModelData::Mesh& mesh) {
    constexpr float smallest = 0.0001f;
    std::set<std::array<std::uint16_t, 3>> known;
    std::vector<std::uint16_t> kept;
    // Adding to i instead of subtracting from the size keeps an empty list from wrapping round; an
    // incomplete triangle at the end is dropped.
    for (size_t i = 0; i + 2 < mesh.indices.size(); i += 3) {
        const std::array<std::uint16_t, 3> triangle{mesh.indices[i], mesh.indices[i + 1], mesh.indices[i + 2]};
        const auto place = [&](size_t corner) { return mesh.vertices[triangle[corner]].place; };
        std::array<std::uint16_t, 3> sorted = triangle;
        // Sorted only for the comparison, so (4, 2, 9) and (9, 4, 2) count as the same, and so
        // does a triangle facing the other way. The kept one retains its own order and thus its
        // facing.
        std::ranges::sort(sorted);
        if (CalculateTriangleArea(place(0), place(1), place(2)) <= smallest || !known.insert(sorted).second) continue;
        kept.insert(kept.end(), triangle.begin(), triangle.end());
    }
    mesh.indices = std::move(kept);
}

float TestCombine::CalculateTriangleArea(const glm::vec3& a, const glm::vec3& b, const glm::vec3& c) {
    // The cross product is as long as the parallelogram is large, hence the half: legs of 2 and 3
    // at a right angle give 3. Corners in one line give 0.
    return glm::length(glm::cross(b - a, c - a)) / 2;
}
