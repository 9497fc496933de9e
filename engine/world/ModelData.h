/// A model as plain data: meshes, and the nodes that place them, bend them and carry other things.
/// Left-handed, y up, in units of the court; people look along +z. `tools/bake` makes the files.
#pragma once

#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>

#include "engine/core/Binary.h"

struct ModelData {
    struct Vertex {
        glm::vec3 place;
        glm::vec2 uv;                                            // v from the picture's upper edge
        std::array<std::int8_t, 4> normal;                       // 127 is 1
        std::array<std::uint8_t, 4> colour{255, 255, 255, 255};  // sRGB; what alpha means is up to the slot
        std::array<std::uint8_t, 4> bones;                       // nodes that pull at this point
        std::array<std::uint8_t, 4> weights;                     // how much, 255 in all; 0 where nothing bends

        /// Moves the point and turns its normal.
        void Move(const glm::mat4& by);
    };
    /// Triangles of one material.
    struct Part {
        std::string slot;
        std::uint32_t first, count;  // indices
        bool twoSided = false;       // seen from behind as well
    };
    /// Another form of the mesh, such as a slim man or a smile: its moves times its weight are added to the places.
    struct Shape {
        std::string name;
        std::vector<glm::vec3> moves;  // one a vertex
    };
    struct Mesh {
        std::string name;
        bool bends = false;  // follows its bones, wherever the node is
        std::vector<Vertex> vertices;
        std::vector<std::uint16_t> indices;  // clockwise triangles face the viewer
        std::vector<Part> parts;
        std::vector<Shape> shapes;
        glm::vec3 low{0}, high{0};  // the box around it
        BinaryReader::Piece piece;  // where its file has it
    };
    /// A bone, an anchor such as `rightHand`, or a thing that stands in the model.
    struct Node {
        std::string name;
        int parent = -1;  // always an earlier node
        int mesh = -1;
        glm::vec3 place{0};  // at rest, as seen from the parent; clips replace all three
        glm::quat turn{1, 0, 0, 0};
        glm::vec3 scale{1};
        glm::mat4 fromRest{1};  // from the model at rest into this node's own space: the first half of skinning
    };

    std::vector<Mesh> meshes;
    std::vector<Node> nodes;

    /// Throws std::runtime_error, with the path in its message, when the file is missing or damaged.
    static ModelData Load(const std::filesystem::path& path);
    /// Reads one of its meshes alone.
    static Mesh Load(const std::filesystem::path& path, const BinaryReader::Piece& mesh);
    void Save(const std::filesystem::path& path) const;

    const Mesh* FindMesh(std::string_view name) const;  // none: null
    int FindNode(std::string_view name) const;          // none: -1
};
