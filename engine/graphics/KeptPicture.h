/// What a canvas looked like, so that of its next frame only that is drawn which has changed. It knows the canvas in
/// squares, each with a hash of all that is drawn there. Batches uses it.
#pragma once

#include "engine/graphics/Mesh.h"
#include "engine/graphics/Shader.h"
#include "engine/graphics/Texture.h"

class KeptPicture {
public:
    static constexpr int square = 16;  // pixels
    /// Those from `left` to `right` and from `low` to `high`, without the last ones.
    struct Squares {
        int left, right, low, high;
    };

    KeptPicture();

    /// Begins the next frame, in which nothing is drawn yet.
    void Begin(int width, int height);
    /// `number` is the hash of something that is drawn there; only what looks the same has the same one.
    void Add(const Squares& where, uint64_t number);
    bool HasChanged(const Squares& where) const;

    /// Until `EndChanges` everything is drawn into the picture, which is empty now where something has changed.
    void BeginChanges();
    /// Nothing may be drawn beyond these rectangles: four corners each, the lower left first, the upper right third.
    std::span<const glm::vec2> Changes() const { return corners; }
    void EndChanges();
    /// Lays it over what is on the screen.
    void Show();

private:
    struct Square {
        uint64_t now = 0, kept = 0;  // 0: empty
    };
    template <class Which>
    void Fill(Shader& shader, Which&& which);

    std::vector<Square> squares;
    int columns = 0, rows = 0;
    std::unique_ptr<RenderTarget> picture;
    Shader clear, show;
    Mesh mesh;
    std::vector<glm::vec2> corners;
    std::vector<uint32_t> indices;
};
