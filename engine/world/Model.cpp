/*
 * Shows one mesh of a model file, with a surface for each of its parts, shapes that change its
 * form, and bones if it bends. Ready loads when the file or mesh name has changed, and the methods
 * for slots and shapes call it first. Weights are only noted by SetShape; OnCard works them into
 * vertices when the mesh is next drawn. Models below one skeleton share its pose and the bones
 * worked out from it.
 */
#include "engine/world/Model.h"

#include "engine/animation/Playback.h"
#include "engine/core/Log.h"
#include "engine/world/Layer.h"

namespace {
std::vector<Model*> all;
constexpr size_t mostBones = 64;  // as many as every graphics card takes
}  // namespace

const std::vector<Model*>& Model::All() { return all; }

void Model::Created() { Ready(); }

void Model::Shown() {
    // Read once, at showing: another layer counts only when the model is shown again.
    layers = Layer::Of(object());
    all.push_back(this);
}

void Model::Hidden() { std::erase(all, this); }

void Model::Show(const std::string& newFile, const std::string& newMesh) {
    file = newFile;
    mesh = newMesh;
    Ready();
}

// Loads what the names ask for, if that is not done yet, and tells whether there is a mesh.
// Surfaces and weights set before belong to the old mesh and are dropped.
bool Model::Ready() {
    if (file == readyFile && mesh == readyMesh) return shown;
    // Noted before loading, so that a file that fails is not tried again at every call.
    readyFile = file, readyMesh = mesh;
    shown = nullptr;
    slots.clear();
    weights.clear();
    formed = nullptr;
    points = nullptr;
    if (file.empty()) return false;
    Guarded(
        [&] {
            source = ModelFile::Open(file);
            shown = source->Find(mesh);
            if (!shown) throw std::runtime_error(file + " has no mesh \"" + mesh + "\"");
            // The part before the first slash: "arena/hoop" gives "arena". A name without a slash
            // is taken whole.
            const std::string folder = file.substr(0, file.find('/'));
            // One slot for each part, in the same order: FindSlot relies on an index fitting both.
            for (const ModelData::Part& part : shown->parts)
                slots.push_back({part.slot == without ? Surface::Nothing() : Surface::Of(part.slot, folder)});
            if (shown->data) weights.resize(shown->data->shapes.size());
            FindSkeleton();
        },
        "model of ", object().name);
    return shown;
}

// A mesh without data bends only if its object is animated. A skeleton found above is shared, as
// by head and body of one man; otherwise the object gets its own.
void Model::FindSkeleton() {
    skeleton = nullptr;
    const bool bends = shown->data ? shown->data->bends : object().Get<Animated>() != nullptr;
    if (!bends) return;
    Skeleton* found = object().GetAbove<Skeleton>();
    if (!found) found = object().Add<Skeleton>();
    if (source->GetBones()->size() > mostBones) throw std::runtime_error(file + " has too many bones");
    // Other bones replace those of a shared skeleton. Models of another file then get no bones
    // from BonesInWorld.
    if (found->GetBones() != source->GetBones()) found->SetBones(source->GetBones());
    skeleton = found;
}

int Model::FindSlot(std::string_view name) {
    if (Ready())
        for (size_t i = 0; i < slots.size(); i++)
            if (shown->parts[i].slot == name) return int(i);
    return -1;
}

const std::shared_ptr<Surface>& Model::GetSurface(int slot) {
    Ready();
    return slots.at(size_t(slot)).surface;
}

void Model::SetSurface(int slot, std::shared_ptr<Surface> surface) {
    Ready();
    slots.at(size_t(slot)) = {std::move(surface)};
}

void Model::SetSurfaces(const std::shared_ptr<Surface>& surface) {
    Ready();
    for (Slot& slot : slots) slot = {surface};
}

// The first call copies the look into a surface of this model alone, so that changes do not reach
// others that share it; later calls return that copy. SetSurface ends the ownership, and the next
// call copies again.
Surface& Model::OwnSurface(int index) {
    Ready();
    Slot& slot = slots.at(size_t(index));
    if (!slot.own) slot = {std::make_shared<Surface>(static_cast<const SurfaceLook&>(*slot.surface)), true};
    return *slot.surface;
}

void Model::SetShape(std::string_view name, float weight) {
    if (!Ready() || !shown->data) return;
    const auto& shapes = shown->data->shapes;
    for (size_t i = 0; i < shapes.size(); i++)
        if (shapes[i].name == name && weights[i] != weight) {
            weights[i] = weight;
            // Forming waits for OnCard, so several shapes set in a row cost one pass over the
            // vertices.
            formChanged = true;
        }
}

struct Model::Points {
    ModelData::Mesh rest;
    std::vector<ModelData::Vertex> seen;
};

// Adds the weighted moves of all shapes to the places at rest: a move of 0.02 at weight 0.5 shifts
// a vertex by 0.01. It starts from rest each time, so nothing adds up over repeated calls.
void Model::Form() {
    if (!points) {
        points = std::make_shared<Points>();
        points->rest = source->Read(*shown->data);
    }
    auto& [rest, seen] = *points;
    seen = rest.vertices;
    for (size_t shape = 0; shape < weights.size(); shape++)
        if (weights[shape] != 0)
            for (size_t i = 0; i < seen.size(); i++) seen[i].place += rest.shapes[shape].moves[i] * weights[shape];
    if (formed) {
        // The triangles stay the same, so only vertices are sent again.
        formed->SetVertices(std::span(seen), true);
    } else {
        formed = std::make_unique<Mesh>(ModelMesh::Upload(seen));
        formed->SetIndices(std::span(rest.indices));
    }
    // A model that seldom changes gives the memory back and reads the file again at its next
    // change.
    if (!changes) points = nullptr;
}

const Mesh& Model::OnCard() {
    if (std::exchange(formChanged, false) || (changes && !formed)) Form();
    return formed ? *formed : shown->OnCard();
}

// Three rows for each bone, bone i from row 3 * i on. They are kept in the skeleton and worked out
// again only when its pose or place has a new version, so models that share it do the work once.
std::span<const glm::vec4> Model::BonesInWorld() {
    if (!skeleton || skeleton->GetBones() != source->GetBones()) return {};  // another file's by now
    const uint32_t pose = skeleton->PoseVersion(), place = skeleton->object().PlaceVersion();
    auto& [rows, poseSeen, placeSeen] = skeleton->inWorld;
    if (rows.empty() || pose != poseSeen || place != placeSeen) {
        poseSeen = pose, placeSeen = place;
        const glm::mat4& world = skeleton->object().WorldMatrix();
        const std::vector<glm::mat4>& poses = skeleton->Pose();
        rows.resize(poses.size() * 3);
        for (size_t i = 0; i < poses.size(); i++) {
            if (!(*skeleton->GetBones())[i].bends) continue;
            // From right to left: out of the rest position, into the pose, into the world.
            // Transposed, the fourth row is 0, 0, 0, 1 and can be left out.
            const glm::mat4 bone = glm::transpose(world * poses[i] * source->FromRest(int(i)));
            std::copy_n(&bone[0], 3, &rows[i * 3]);
        }
    }
    return rows;
}

// A ball around the mesh in the world, its radius in w. The largest of the three scales counts, so
// that uneven scaling does not make it too small. Needs a loaded mesh.
glm::vec4 Model::Ball() const {
    const glm::mat4& world = object().WorldMatrix();
    const float size = std::max(
        {glm::length(glm::vec3(world[0])), glm::length(glm::vec3(world[1])), glm::length(glm::vec3(world[2]))});
    if (!skeleton) return {glm::vec3(world * glm::vec4(shown->middle, 1)), shown->radius * size};
    // The ball follows the first bone, the hips. It is larger than the mesh at rest, since arms can reach beyond that,
    // and so can feet and head when the hips lean.
    const glm::vec3 fromHips = source->FromRest(0) * glm::vec4(shown->middle, 1);
    const glm::mat4 hips = skeleton->object().WorldMatrix() * skeleton->Pose()[0];
    // With radius 1 and the middle 0.5 from the hips, 2 wins over 1.6; at a distance of 1 it is
    // 2.2.
    const float reach = std::max(2 * shown->radius, shown->radius + 1.2f * glm::length(fromHips));
    return {glm::vec3(hips * glm::vec4(fromHips, 1)), reach * size};
}
