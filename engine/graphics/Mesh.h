/// Points on the graphics card and the triangles between them.
#pragma once

#include "engine/Common.h"

class Mesh {
public:
    enum class Kind : uint8_t {
        Float,
        Part,        // a byte that means 0 to 1
        SignedPart,  // a byte that means -1 to 1
        Whole,       // a byte that is a number from 0 to 255: uvec4 in the shader
    };
    struct Attribute {
        Kind kind;
        int count;  // 1 to 4
    };

    /// What a vertex holds, without gaps. The first attribute is `layout(location = 0) in …` in the shader, and so on.
    explicit Mesh(std::initializer_list<Attribute> vertex);
    ~Mesh();
    Mesh(Mesh&& other) noexcept;

    /// `often`: the vertices change in each frame.
    template <class Vertex, size_t Extent>
    void SetVertices(std::span<Vertex, Extent> vertices, bool often = false) {
        CheckSize(sizeof(Vertex));
        Fill(false, vertices.data(), vertices.size_bytes(), often);
    }
    /// An index has 16 or 32 bits.
    template <class Index, size_t Extent>
    void SetIndices(std::span<Index, Extent> indices, bool often = false) {
        static_assert(sizeof(Index) == 2 || sizeof(Index) == 4);
        indexSize = sizeof(Index);
        Fill(true, indices.data(), indices.size_bytes(), often);
    }

    /// Draws the triangles of `count` indices with the shader in use.
    void Draw(size_t first, size_t count) const;

private:
    void CheckSize(size_t vertex) const;
    void Fill(bool indices, const void* data, size_t size, bool often);

    unsigned array = 0, buffers[2] = {};
    size_t vertexSize = 0, indexSize = 2;
};
