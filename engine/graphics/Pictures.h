/// The pictures that screens call by name: icons, drawings, photographs. Small ones lie together in an atlas that the
/// build bakes (tools/pictures), large ones are read when they are first asked for: beside the loop, which puts its
/// frame together meanwhile and waits for them only before it paints.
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
    std::string_view finer = {};                 // a file with more pixels, for where it is drawn larger than it is
    PictureFile* file = nullptr;                 // its own, from which it comes whenever it is painted

    static Picture Of(const Texture& texture);
    /// What a camera or a canvas has drawn, the right way up.
    static Picture Of(const RenderTarget& target);
};

/// One that has a texture of its own.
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

    /// By its file's name, or by its path under assets/. Null, and told to the log, when there is none. A picture stays
    /// where it is for good.
    const Picture* Find(std::string_view name);
    /// A file: WebP, PNG or JPEG. Null, and told to the log, when it can't be read.
    const Picture* Load(std::string_view path);
    bool Has(std::string_view name) const { return named.contains(name); }
    /// Begins to read one that will soon be shown.
    void Fetch(std::string_view name);
    /// It is being painted: `Finish` waits for its file, if that isn't there or has had to leave.
    void Await(const Picture& picture);
    void Finish();

private:
    struct Entry {
        Picture picture, shade;
        std::string file;  // its own, or the finer one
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
