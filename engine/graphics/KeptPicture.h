/// A picture of the last canvas, so that only the changes have to be drawn in the next frame. The canvas is divided
/// into squares, each with a hash of everything that is drawn there. Batches uses it.
#pragma once

#include "engine/graphics/Mesh.h"
#include "engine/graphics/Shader.h"
#include "engine/graphics/Texture.h"

class KeptPicture {
public:
    static constexpr int square = 16;  // pixels
    /// The squares from `left` to `right` and from `low` to `high`, without `right` and `high` themselves.
    struct Squares {
        int left, right, low, high;
    };

    KeptPicture();

    /// Begins the next frame, in which nothing is drawn yet.
    void Begin(int width, int height);
    /// Something is drawn in these squares. `number` is its hash: things that look different have different ones.
    void Add(const Squares& where, uint64_t number);
    bool HasChanged(const Squares& where) const;

    /// Clears the changed parts of the picture. Until `EndChanges` everything is drawn into it.
    void BeginChanges();
    /// The changed parts, beyond which nothing may be drawn: four corners for each, the lower left first, the upper
    /// right third.
    std::span<const glm::vec2> Changes() const { return corners; }
    void EndChanges();
    /// Draws the picture over whatever is on the screen.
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
