/// Pictures that always face the viewer: the base of particles and billboards.
#pragma once

#include "engine/core/Object.h"
#include "engine/world/Surface.h"

struct SpriteCorner {
    glm::vec3 at;
    glm::vec2 uv;
    std::array<uint8_t, 4> colour;
};

struct SpritePart {
    glm::vec2 low{0}, high{1};  // of the picture, from its upper left corner
};

/// Collects them, four corners each, for a viewer whose picture has these axes.
struct SpriteList {
    glm::vec3 right{1, 0, 0}, up{0, 1, 0};
    std::vector<SpriteCorner> corners;

    /// `turn` in radians; `half` is half of its width and height.
    void Add(const glm::vec3& middle, const glm::vec2& half, float turn, const Colour& colour,
             const SpritePart& part = {});
    void AddLine(const glm::vec3& from, const glm::vec3& to, float width, const Colour& colour);
};

class Sprites : public Component {
public:
    std::string picture;  // below assets/baked
    bool glow = false;    // adds to what lies behind

    virtual void AddTo(SpriteList& list) const = 0;
    WorldPicture* Picture();
    uint32_t Layers() const { return layers; }

    static const std::vector<Sprites*>& All();

    void Shown() override;
    void Hidden() override;

protected:
    std::shared_ptr<WorldPicture> loaded;

private:
    std::string loadedName;
    uint32_t layers = 1;

    NAMES(Sprites, picture, glow)
};

/// One picture, which leans as its object does: `<Billboard picture="effects/halo" width="2" height="2" glow="yes"/>`.
class Billboard : public Sprites {
public:
    float width = 1, height = 1;
    Colour colour;

    void AddTo(SpriteList& list) const override;

private:
    NAMES(Billboard, width, height, colour)
};

/// Lines for developers, drawn over everything in this frame only.
struct DebugLine {
    glm::vec3 from, to;
    Colour colour;

    static std::vector<DebugLine> all;
};
