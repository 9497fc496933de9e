/// A file of models, and the parts of it that are on the graphics card. All Models that show something of the file
/// share it.
#pragma once

#include "engine/animation/Skeleton.h"
#include "engine/graphics/Mesh.h"
#include "engine/world/ModelData.h"

/// Something that can be drawn: triangles, one run of them for each slot.
struct ModelMesh {
    std::vector<ModelData::Part> parts;
    const ModelData::Mesh* data = nullptr;  // without its points; none for a whole file
    glm::vec3 middle{0};                    // of the ball around it
    float radius = 0;

    /// Uploads it at its first drawing, so that a game without a picture needs no graphics card.
    const Mesh& OnCard() const;
    static Mesh Upload(std::span<const ModelData::Vertex> vertices);

    mutable std::function<Mesh()> upload;

private:
    mutable std::unique_ptr<Mesh> mesh;
};

class ModelFile {
public:
    /// Reads a file such as "players/player", below assets/baked. Throws std::runtime_error with the path if it can't.
    static std::shared_ptr<ModelFile> Open(const std::string& name);
    /// Closes files that nobody uses. That happens at the end of a frame, since a new scene often uses the files of the
    /// last one.
    static void CloseUnused();

    /// Without a name: all that the file's nodes place, put together into one. Null when no mesh has that name.
    const ModelMesh* Find(const std::string& mesh);
    /// Reads the mesh with all its points, which aren't kept in memory.
    ModelData::Mesh Read(const ModelData::Mesh& mesh) const { return ModelData::Load(path, mesh.piece); }
    const Bones& GetBones() const { return bones; }
    /// From the model at rest into each bone's own space.
    const glm::mat4& FromRest(int bone) const { return data.nodes[bone].fromRest; }

private:
    explicit ModelFile(const std::filesystem::path& path);
    static ModelMesh Whole(const ModelData& data);
    void ForgetPoints();

    std::filesystem::path path;
    ModelData data;
    bool hasPoints = true;
    Bones bones;
    std::map<std::string, ModelMesh> meshes;
};
