/*
 * Creates, fills and binds textures, and makes framebuffers whose result is a texture. A texture's
 * storage is fixed when it is created; writing changes its pixels and gives it a new `version`. A
 * RenderTarget draws straight into its colour texture or, with several samples, into a
 * renderbuffer that End resolves into the texture. Begin and End come in pairs, since End restores
 * the framebuffer and viewport that Begin has saved.
 */
#include "engine/graphics/Texture.h"

#include <epoxy/gl.h>

namespace {
unsigned Format(Texture::Form form) { return form == Texture::Form::Colour ? GL_RGBA : GL_RED; }
}  // namespace

// Leaves the new texture bound, which WriteLevel relies on in the constructors below.
Texture::Texture(int width, int height, Form form, const Options& options, int levels)
    : width(width), height(height), form(form) {
    Changed();
    glGenTextures(1, &id);
    glBindTexture(GL_TEXTURE_2D, id);
    // Reserves all levels at once: adding one later would make the driver build the whole texture again.
    glTexStorage2D(GL_TEXTURE_2D, levels, form == Form::Colour ? GL_RGBA8 : GL_R8, width, height);
    // A cover has a single channel, which shaders read in all four: 0.5 arrives as (0.5, 0.5, 0.5,
    // 0.5).
    if (form == Form::Cover)
        for (unsigned part : {GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A})
            glTexParameteri(GL_TEXTURE_2D, part, GL_RED);
    const int smooth = options.smooth ? GL_LINEAR : GL_NEAREST;
    // With several levels, `smooth` decides just how the texture is magnified.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, levels > 1 ? GL_LINEAR_MIPMAP_NEAREST : smooth);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, smooth);
    const int edge = options.repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, edge);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, edge);
}

Texture::Texture(int width, int height, Form form, const void* pixels, const Options& options)
    : Texture(width, height, form, options, 1) {
    if (pixels) WriteLevel(0, pixels);
}

Texture::Texture(std::span<const Bitmap> levels, const Options& options)
    : Texture(levels[0].width, levels[0].height, Form::Colour, options, int(levels.size())) {
    for (int level = 0; level < int(levels.size()); level++) WriteLevel(level, levels[size_t(level)].pixels.data());
}

Texture::Texture(int width, int height, std::span<const uint8_t* const> levels)
    : Texture(width, height, Form::Colour, Options(), int(levels.size())) {
    for (int level = 0; level < int(levels.size()); level++) WriteLevel(level, levels[size_t(level)]);
}

// Each level has half the size of the one before, rounded down: a width of 300 leads to 150, 75
// and 37. The pixels have to be laid out to match.
void Texture::WriteLevel(int level, const void* pixels) {
    // By default OpenGL expects rows to begin at multiples of 4 bytes, which would skew a cover 5
    // pixels wide.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexSubImage2D(GL_TEXTURE_2D, level, 0, 0, width >> level, height >> level, Format(form), GL_UNSIGNED_BYTE,
                    pixels);
}

void Texture::Changed() {
    // Shared by all textures, so no number is handed out twice.
    static uint64_t versions = 0;
    version = ++versions;
}

Texture::~Texture() {
    if (!id) return;
    glDeleteTextures(1, &id);
    deleted += size_t(width) * size_t(height) * (form == Form::Colour ? 4 : 1);
}

Texture::Texture(Texture&& other) noexcept
    : id(std::exchange(other.id, 0)),
      width(other.width),
      height(other.height),
      form(other.form),
      version(other.version) {}

Texture& Texture::operator=(Texture&& other) noexcept {
    // The swap hands the old texture to `other`, whose destructor deletes it. After `texture =
    // Texture()` it is gone at once.
    std::swap(id, other.id);
    std::swap(width, other.width);
    std::swap(height, other.height);
    std::swap(form, other.form);
    std::swap(version, other.version);
    return *this;
}

void Texture::Write(int left, int top, int width, int height, const void* pixels, int stride) {
    Changed();
    glBindTexture(GL_TEXTURE_2D, id);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    // Counted in pixels, not bytes. It is reset below because WriteLevel expects rows without
    // gaps.
    glPixelStorei(GL_UNPACK_ROW_LENGTH, stride);
    glTexSubImage2D(GL_TEXTURE_2D, 0, left, top, width, height, Format(form), GL_UNSIGNED_BYTE, pixels);
    glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
}

void Texture::Bind(int unit) const {
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(GL_TEXTURE_2D, id);
    // Creating and writing bind to the active unit. With unit 0 active again, they don't displace
    // what is bound to the others.
    glActiveTexture(GL_TEXTURE0);
}

RenderTarget::RenderTarget(int width, int height, int samples, Depth depth) : colour(width, height), samples(samples) {
    int most = 1;
    glGetIntegerv(GL_MAX_SAMPLES, &most);
    // Caps both the member, which Begin and End use, and the parameter that hides it in this
    // constructor.
    this->samples = samples = std::min(samples, most);
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &before);

    glGenFramebuffers(1, &frame);
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, colour.Id(), 0);
    const auto buffer = [&](unsigned& id, unsigned form, unsigned place) {
        glGenRenderbuffers(1, &id);
        glBindRenderbuffer(GL_RENDERBUFFER, id);
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples > 1 ? samples : 0, form, width, height);
        // Attaches to the framebuffer bound at the time, so with several samples depth and stencil
        // belong to `manyFrame`, otherwise to `frame`.
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, id);
    };
    if (samples > 1) {
        glGenFramebuffers(1, &manyFrame);
        glBindFramebuffer(GL_FRAMEBUFFER, manyFrame);
        buffer(manyColours, GL_RGBA8, GL_COLOR_ATTACHMENT0);
    }
    if (depth == Deep)
        buffer(behind, GL_DEPTH24_STENCIL8, GL_DEPTH_STENCIL_ATTACHMENT);
    else
        buffer(behind, GL_STENCIL_INDEX8, GL_STENCIL_ATTACHMENT);
    const bool whole = glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
    glBindFramebuffer(GL_FRAMEBUFFER, before);
    if (!whole)
        throw std::runtime_error("No picture of " + std::to_string(width) + " x " + std::to_string(height) +
                                 " pixels can be drawn into");
}

RenderTarget::~RenderTarget() {
    glDeleteFramebuffers(1, &frame);
    glDeleteFramebuffers(1, &manyFrame);
    glDeleteRenderbuffers(1, &behind);
    glDeleteRenderbuffers(1, &manyColours);
}

void RenderTarget::Begin(bool clears) {
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &before);
    glGetIntegerv(GL_VIEWPORT, viewBefore);
    glBindFramebuffer(GL_FRAMEBUFFER, samples > 1 ? manyFrame : frame);
    glViewport(0, 0, colour.Width(), colour.Height());
    // glClear obeys these masks: one left off by earlier drawing would keep old depth or stencil
    // values.
    glDepthMask(true);
    glStencilMask(0xff);
    if (!clears) return;
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
}

void RenderTarget::End() {
    if (samples > 1) {
        glBindFramebuffer(GL_READ_FRAMEBUFFER, manyFrame);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, frame);
        // Merges the samples of each pixel into one. Both rectangles must be equal for this, as
        // nothing can be scaled while resolving.
        glBlitFramebuffer(0, 0, Width(), Height(), 0, 0, Width(), Height(), GL_COLOR_BUFFER_BIT, GL_NEAREST);
    }
    colour.Changed();
    // Joins the targets for reading and drawing again, which the blit has set apart.
    glBindFramebuffer(GL_FRAMEBUFFER, before);
    glViewport(viewBefore[0], viewBefore[1], viewBefore[2], viewBefore[3]);
}
