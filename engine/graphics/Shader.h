/// A program of the graphics card. Its vertex and fragment stages stand in one text, apart by `#ifdef VERTEX`, so that
/// they share what they declare:
///
///     uniform mat4 view;
///     #ifdef VERTEX
///     layout(location = 0) in vec3 place;  // the first of a Mesh's attributes
///     void main() { gl_Position = view * vec4(place, 1.0); }
///     #else
///     out vec4 colour;
///     void main() { colour = vec4(1.0); }
///     #endif
///
/// Version and precision are set. Errors are thrown with file and line.
#pragma once

#include <glm/glm.hpp>

#include "engine/Common.h"

class Texture;

class Shader {
public:
    /// The text stands in a source: pass its file and the line in which it begins. `defines` are names that it asks for
    /// with #ifdef.
    Shader(std::string_view text, const std::string& file, int line = 1, const std::vector<std::string>& defines = {});
    ~Shader();
    Shader(Shader&& other) noexcept;

    /// Draws everything from now on with this shader. Uniforms are set for the shader in use; names that it doesn't
    /// have, or doesn't need, are ignored.
    void Use() const;
    void Set(std::string_view uniform, int value);
    void Set(std::string_view uniform, float value);
    void Set(std::string_view uniform, const glm::vec2& value);
    void Set(std::string_view uniform, const glm::vec3& value);
    void Set(std::string_view uniform, const glm::vec4& value);
    void Set(std::string_view uniform, const glm::mat4& value);
    void Set(std::string_view uniform, std::span<const glm::vec4> values);
    void Set(std::string_view uniform, std::span<const glm::mat4> values);
    /// Binds the texture to the unit and the sampler to that unit.
    void Set(std::string_view sampler, const Texture& texture, int unit);

private:
    int Find(std::string_view uniform);

    unsigned program = 0;
    std::vector<std::pair<std::string, int>> places;  // of all uniforms, few enough to search
};
