/*
 * Builds a program by compiling one text twice, with VERTEX defined for the first stage, and sets
 * its uniforms. The constructor lists the uniforms' locations once after linking, and Set searches
 * that list by name. Set writes to whatever program is in use, so Use has to come before it.
 * Errors in the text end as exceptions that carry the file's name and, where the driver's message
 * allows it, the line.
 */
#include "engine/graphics/Shader.h"

#include <epoxy/gl.h>
#ifdef __GLIBC__
#include <malloc.h>
#endif

#include "engine/graphics/Texture.h"

namespace {
/// Drivers write "0:12(5): error: …" or "ERROR: 0:12: …", where 12 is the line of the text. This puts the file's name
/// before the line.
std::string Named(const std::string& log, const std::string& file) {
    std::istringstream lines(log);
    std::string all;
    for (std::string line; std::getline(lines, line);) {
        // In "ERROR: 0:12: bad" the search has to skip 7 characters, or it would stop right behind
        // ERROR. The result is "file:12: bad"; likewise "0:12(5): error: bad" becomes "file:12:
        // error: bad". Lines of another form stay as they are.
        const size_t begin = line.starts_with("ERROR: ") ? 7 : 0, end = line.find(": ", begin);
        int number = 0;
        if (end != std::string::npos && std::sscanf(&line[begin], "%*d:%d", &number) == 1)
            line.replace(0, end, file + ':' + std::to_string(number));
        all += (all.empty() ? "" : "\n") + line;
    }
    return all;
}

unsigned Compile(unsigned stage, std::string_view text, const std::string& file, int line,
                 const std::vector<std::string>& defines) {
    // GLSL wants #version before everything else, so this head goes in front of the text as a
    // string of its own.
    std::string head = "#version 300 es\nprecision highp float;\nprecision highp int;\nprecision highp sampler2D;\n";
    if (stage == GL_VERTEX_SHADER) head += "#define VERTEX\n";
    for (const std::string& name : defines) head += "#define " + name + '\n';
    // Makes the compiler count the text's first line as `line`, however long the head is.
    head += "#line " + std::to_string(line) + '\n';

    const char* texts[] = {head.data(), text.data()};
    // A string_view need not end with a zero, so the lengths are passed along.
    const int lengths[] = {int(head.size()), int(text.size())};
    const unsigned shader = glCreateShader(stage);
    glShaderSource(shader, 2, texts, lengths);
    glCompileShader(shader);
    int good = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
    if (good) return shader;

    char log[2000] = "";
    glGetShaderInfoLog(shader, sizeof log, nullptr, log);
    glDeleteShader(shader);
    throw std::runtime_error(Named(log, file));
}
}  // namespace

Shader::Shader(std::string_view text, const std::string& file, int line, const std::vector<std::string>& defines) {
    const unsigned vertex = Compile(GL_VERTEX_SHADER, text, file, line, defines);
    unsigned fragment = 0;
    // A constructor that throws runs no destructor, so what it has made is deleted by hand, here
    // and after a failed link.
    try {
        fragment = Compile(GL_FRAGMENT_SHADER, text, file, line, defines);
    } catch (...) {
        glDeleteShader(vertex);
        throw;
    }
    program = glCreateProgram();
    glAttachShader(program, vertex);
    glAttachShader(program, fragment);
#ifdef __GLIBC__
    // Mesa keeps each program in many blocks that are nearly empty. Only in fresh memory do their unused pages cost
    // nothing, so what is free goes back to the system first.
    malloc_trim(0);
#endif
    glLinkProgram(program);
    // The program keeps its attached stages alive; they go when it is deleted.
    glDeleteShader(vertex);
    glDeleteShader(fragment);
    int good = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &good);
    if (!good) {
        char log[2000] = "";
        glGetProgramInfoLog(program, sizeof log, nullptr, log);
        glDeleteProgram(program);
        throw std::runtime_error(file + ": its stages don't fit together: " + log);
    }

    int count = 0;
    glGetProgramiv(program, GL_ACTIVE_UNIFORMS, &count);
    for (int i = 0; i < count; i++) {
        char name[200];
        int size;
        unsigned type;
        glGetActiveUniform(program, i, sizeof name, nullptr, &size, &type, name);
        const int place = glGetUniformLocation(program, name);
        // So "bones[0]" is found as "bones". The location is that of element 0, from which the
        // setters for spans write onwards.
        if (char* bracket = std::strchr(name, '[')) *bracket = 0;  // an array is called by its plain name
        places.emplace_back(name, place);
    }
}

Shader::~Shader() {
    if (program) glDeleteProgram(program);
}

// With 0 left in `other`, its destructor deletes nothing.
Shader::Shader(Shader&& other) noexcept : program(std::exchange(other.program, 0)), places(std::move(other.places)) {}

void Shader::Use() const { glUseProgram(program); }

int Shader::Find(std::string_view uniform) {
    for (const auto& [name, place] : places)
        if (name == uniform) return place;
    // OpenGL silently ignores a write to location -1, which covers uniforms that the linker has
    // dropped.
    return -1;
}

void Shader::Set(std::string_view name, int value) { glUniform1i(Find(name), value); }
void Shader::Set(std::string_view name, float value) { glUniform1f(Find(name), value); }
void Shader::Set(std::string_view name, const glm::vec2& value) { glUniform2fv(Find(name), 1, &value.x); }
void Shader::Set(std::string_view name, const glm::vec3& value) { glUniform3fv(Find(name), 1, &value.x); }
void Shader::Set(std::string_view name, const glm::vec4& value) { glUniform4fv(Find(name), 1, &value.x); }
void Shader::Set(std::string_view name, const glm::mat4& value) { Set(name, std::span(&value, 1)); }
// `values` must hold at least one element, since the address of the first is taken.
void Shader::Set(std::string_view name, std::span<const glm::vec4> values) {
    glUniform4fv(Find(name), int(values.size()), &values[0].x);
}
void Shader::Set(std::string_view name, std::span<const glm::mat4> values) {
    glUniformMatrix4fv(Find(name), int(values.size()), false, &values[0][0].x);
}
void Shader::Set(std::string_view name, const Texture& texture, int unit) {
    texture.Bind(unit);
    Set(name, unit);
}
