/// The pictures that screens call by name: icons, drawings, photographs. Small ones lie together in an atlas that the
/// build bakes (tools/pictures), large ones are loaded when they are first asked for.
#pragma once

#include "engine/graphics/Texture.h"

/// A part of a texture. Sizes are canvas units; `left` to `bottom` are parts of the texture, from its first row.
struct Picture {
    const Texture* texture = nullptr;
    float width = 0, height = 0;
    float left = 0, top = 0, right = 1, bottom = 1;

    const Picture* shade = nullptr;  // the soft shadow that icons throw; it reaches beyond them by `shadeMargin`
    static constexpr float shadeMargin = 0.25f;  // of the width, at each side
    std::string_view finer = {};                 // a file with more pixels, for where it is drawn larger than it is

    static Picture Of(const Texture& texture);
    /// What a camera or a canvas has drawn, the right way up.
    static Picture Of(const RenderTarget& target);
};

class Pictures {
public:
    /// `baked` is the folder that the build has filled.
    explicit Pictures(const std::filesystem::path& baked);

    /// By the name that kit.xml gives it or that its file has. Null, and told to the log, when there is none.
    /// A picture stays where it is for good.
    const Picture* Find(std::string_view name);
    bool Has(std::string_view name) const { return named.contains(name); }
    /// A file: WebP, PNG or JPEG. Null, and told to the log, when it can't be read.
    const Picture* Load(std::string_view path);

private:
    struct Entry {
        Picture picture, shade;
        std::string file;  // its own, or the finer one
    };
    void ReadAtlas(const std::filesystem::path& baked);

    std::map<std::string, Entry, std::less<>> named;
    std::map<std::string, std::optional<Picture>, std::less<>> loaded;
    std::vector<std::unique_ptr<Texture>> textures;
};
