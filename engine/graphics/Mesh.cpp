/*
 * Owns a vertex array with one buffer for vertices and one for indices. The constructor records
 * the layout in the array; the setters then fill the buffers, and Draw needs only to bind the
 * array.
 */
#include "engine/graphics/Mesh.h"

#include <epoxy/gl.h>

Mesh::Mesh(std::initializer_list<Attribute> vertex) {
    for (const Attribute& attribute : vertex) vertexSize += attribute.count * (attribute.kind == Kind::Float ? 4 : 1);
    glGenVertexArrays(1, &array);
    glGenBuffers(2, buffers);
    glBindVertexArray(array);
    glBindBuffer(GL_ARRAY_BUFFER, buffers[0]);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[1]);
    unsigned place = 0;
    // The attributes {Float, 2} and {Part, 4} start at bytes 0 and 8 of a vertex of 12.
    size_t offset = 0;
    for (const auto& [kind, count] : vertex) {
        const auto* from = reinterpret_cast<const void*>(offset);
        const unsigned type = kind == Kind::Float ? GL_FLOAT : kind == Kind::SignedPart ? GL_BYTE : GL_UNSIGNED_BYTE;
        glEnableVertexAttribArray(place);
        if (kind == Kind::Whole)
            glVertexAttribIPointer(place, count, type, int(vertexSize), from);
        else
            glVertexAttribPointer(place, count, type, kind != Kind::Float, int(vertexSize), from);
        offset += count * (kind == Kind::Float ? 4 : 1);
        place++;
    }
    glBindVertexArray(0);
}

Mesh::~Mesh() {
    // A mesh that was moved from has array 0 and no longer owns the buffers whose names it still
    // holds.
    if (!array) return;
    glDeleteVertexArrays(1, &array);
    glDeleteBuffers(2, buffers);
}

Mesh::Mesh(Mesh&& other) noexcept
    : array(std::exchange(other.array, 0)), vertexSize(other.vertexSize), indexSize(other.indexSize) {
    std::copy_n(other.buffers, 2, buffers);
}

void Mesh::CheckSize(size_t vertex) const {
    if (vertex != vertexSize) throw std::logic_error("A mesh was told of other vertices than it gets");
}

void Mesh::Fill(bool indices, const void* data, size_t size, bool often) {
    glBindVertexArray(0);  // else the array in use would take these indices as its own
    const unsigned target = indices ? GL_ELEMENT_ARRAY_BUFFER : GL_ARRAY_BUFFER;
    glBindBuffer(target, buffers[indices]);
    glBufferData(target, ptrdiff_t(size), data, often ? GL_STREAM_DRAW : GL_STATIC_DRAW);
}

void Mesh::Draw(size_t first, size_t count) const {
    glBindVertexArray(array);
    // `first` counts indices, while GL wants an offset in bytes.
    glDrawElements(GL_TRIANGLES, int(count), indexSize == 2 ? GL_UNSIGNED_SHORT : GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(first * indexSize));
}
