/// Combines the models of a scene into one, so that they are drawn at once: for what stands far away and never moves
/// apart. `assets/scenes/TestCombine.xml` lists the models, `./play --scene TestCombine` shows the combined model in
/// their place and logs where its file is.
#pragma once

#include "engine/world/Model.h"

class TestCombine : public Component {
public:
    /// Combines everything in the first model's first material.
    void CombineMesh();
    /// Combines the models so that each part keeps its material.
    void CombineMeshMultiple();

    /// Corners of one colour at the same place become one, with the normal of the first; unused ones go.
    static ModelData::Mesh RemoveDuplicateVertices(const ModelData::Mesh& mesh);
    /// Removes triangles that occur twice or are too small to be seen.
    static void OptimizeTriangles(ModelData::Mesh& mesh);
    static float CalculateTriangleArea(const glm::vec3& a, const glm::vec3& b, const glm::vec3& c);

private:
    void Started() override { keepsMaterials ? CombineMeshMultiple() : CombineMesh(); }
    std::vector<ModelData::Mesh> ByMaterial() const;
    void Show(const std::vector<ModelData::Mesh>& materials);

    std::vector<Ref<Model>> listMeshFilter;  // each shows a whole file
    Ref<Model> TargetMesh;
    bool keepsMaterials = true;

    NAMES(TestCombine, listMeshFilter, TargetMesh, keepsMaterials)
};
