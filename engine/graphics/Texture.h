/// A picture on the graphics card, and a picture that is drawn into.
#pragma once

#include <glm/vec2.hpp>

#include "engine/graphics/Bitmap.h"

class Texture {
public:
    enum class Form {
        Colour,  // four bytes a pixel
        Cover,   // one byte, read as white with that alpha: glyphs, masks
    };
    struct Options {
        bool repeat = false;
        bool smooth = true;  // no: pixels stay squares
    };

    /// There is no picture on the graphics card yet.
    Texture() = default;
    /// The texture is empty when `pixels` are null. Rows come from the top, as in a Bitmap.
    Texture(int width, int height, Form form, const void* pixels, const Options& options);
    Texture(int width, int height, Form form = Form::Colour) : Texture(width, height, form, nullptr, Options()) {}
    Texture(const Bitmap& bitmap, const Options& options) : Texture(std::span(&bitmap, 1), options) {}
    /// Each level is half as large as the one before.
    Texture(std::span<const Bitmap> levels, const Options& options);
    Texture(int width, int height, std::span<const uint8_t* const> levels);
    ~Texture();
    Texture(Texture&& other) noexcept;
    Texture& operator=(Texture&& other) noexcept;

    /// Writes a part of the texture. `stride` is the width of the picture from which the rows come; 0: that of the
    /// part.
    void Write(int left, int top, int width, int height, const void* pixels, int stride = 0);
    void Bind(int unit) const;

    int Width() const { return width; }
    int Height() const { return height; }
    unsigned Id() const { return id; }
    /// The number changes whenever something is drawn into the texture, and no other texture ever has the same.
    uint64_t Version() const { return version; }

    static inline size_t deleted = 0;  // bytes of all textures deleted since this was last set to 0

private:
    friend class RenderTarget;
    Texture(int width, int height, Form form, const Options& options, int levels);
    void WriteLevel(int level, const void* pixels);
    void Changed();

    unsigned id = 0;
    int width = 0, height = 0;
    Form form = Form::Colour;
    uint64_t version = 0;
};

/// Takes the place of the screen while something is drawn for later use: a camera's view for a panel, a shadow.
class RenderTarget {
public:
    enum Depth { Deep, Flat };  // a canvas needs only the stencil, which takes a quarter of the memory
    /// `samples` above 1 smooth the edges of models.
    RenderTarget(int width, int height, int samples = 1, Depth depth = Deep);
    ~RenderTarget();
    RenderTarget(const RenderTarget&) = delete;

    /// Makes everything that follows draw into this target, which is cleared first unless told otherwise.
    void Begin(bool clears = true);
    /// Draws into the previous target, or the screen, again. The result stands on its head, as GL has it; `Picture::Of`
    /// turns it.
    void End();
    const Texture& Result() const { return colour; }
    int Width() const { return colour.Width(); }
    int Height() const { return colour.Height(); }

private:
    Texture colour;
    unsigned frame = 0, behind = 0;           // the target itself …
    unsigned manyColours = 0, manyFrame = 0;  // … and the one with several samples a pixel
    int samples;
    int before = 0, viewBefore[4] = {};
};
