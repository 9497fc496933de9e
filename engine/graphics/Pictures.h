/// The pictures that screens call by name: icons, drawings, photographs. Small ones lie together in an atlas that the
/// build bakes (tools/pictures), large ones are read by other threads when they are first asked for. The loop waits for
/// them only before it paints.
#pragma once

#include "engine/graphics/PassingTexture.h"

struct PictureFile;

/// A part of a texture. Sizes are canvas units; `left` to `bottom` are parts of the texture, from its first row.
struct Picture {
    const Texture* texture = nullptr;
    float width = 0, height = 0;
    float left = 0, top = 0, right = 1, bottom = 1;

    const Picture* shade = nullptr;  // the soft shadow that icons throw; it reaches beyond them by `shadeMargin`
    static constexpr float shadeMargin = 0.25f;  // of the width, at each side
    std::string_view finer = {};                 // a file with more pixels, for places where the picture is drawn large
    PictureFile* file = nullptr;                 // its own file, from which it is loaded when it is painted

    static Picture Of(const Texture& texture);
    /// A picture of what a camera or a canvas has drawn, the right way up.
    static Picture Of(const RenderTarget& target);
};

/// A picture with a file and a texture of its own.
struct PictureFile {
    std::optional<Picture> picture;  // none: can't be read
    std::string_view path;
    bool half = false;  // half as wide and high is enough
    PassingTexture texture;
    bool awaited = false;
};

class Pictures {
public:
    /// `baked` is the folder that the build has filled.
    explicit Pictures(const std::filesystem::path& baked);

    /// Finds a picture by its file's name, or by its path under assets/. Null, with a line in the log, when there is
    /// none. The pointer stays valid for good.
    const Picture* Find(std::string_view name);
    /// Opens a WebP, PNG or JPEG file. Null, with a line in the log, when it can't be read.
    const Picture* Load(std::string_view path);
    bool Has(std::string_view name) const { return named.contains(name); }
    /// Begins to read a picture that will soon be shown.
    void Fetch(std::string_view name);
    /// The picture is about to be painted, so `Finish` has to load its file if it isn't in memory.
    void Await(const Picture& picture);
    void Finish();

private:
    struct Entry {
        Picture picture, shade;
        std::string file;  // the picture's own file, or the finer one
    };
    using Files = std::map<std::string, PictureFile, std::less<>>;
    void ReadAtlas(const std::filesystem::path& baked);
    PictureFile& Open(std::string_view path, Files& among);

    std::map<std::string, Entry, std::less<>> named;
    Files files;
    Files halves;  // half as wide and high: portraits are many and mostly small
    std::vector<PictureFile*> awaited;
    std::unique_ptr<Texture> atlas;
};
