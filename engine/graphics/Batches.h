/// Gathers what a canvas shows and draws it in few calls: quads that don't overlap may trade places, so that all boxes
/// of a row are drawn together, then all icons in them, then all words. The Painter uses it.
#pragma once

#include <glm/mat3x2.hpp>

#include "engine/graphics/KeptPicture.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/Shader.h"
#include "engine/graphics/Texture.h"

/// A colour with red in its lowest byte, already multiplied by alpha.
using Packed = uint32_t;

class Batches {
public:
    /// Where a point lies in the rounded rectangle that cuts it.
    struct Cut {
        glm::vec2 from{0};         // its middle
        glm::vec3 shape{1, 1, 0};  // half the size, radius
    };
    /// What is within a rounded shape and outside a hole in it. All lengths are pixels.
    struct BoxPoint {
        struct Shape {
            glm::vec2 half;
            float radius;
            float sharp;  // 1 through the reach of its edge to both sides; above 1: a clean edge, else a blurred one
        };
        struct Hole {
            float radius, up;  // how much higher the hole lies than the shape
            float smaller;     // at each side
            float sharp;
        };
        glm::vec2 place, from;  // on the canvas; from the shape's middle
        Packed colour;
        Shape shape;
        Hole hole;
        Cut cut;
    };
    /// A box whose colours run from a heart outwards.
    struct HeartPoint {
        glm::vec2 place, from, heart;  // `heart`: the way from the heart, with the length 1 where the colours end
        glm::vec3 shape;
        Packed colours[4];
        glm::vec3 at;  // where the last three colours stand
        Cut cut;
        float seen = 1;  // less at the faded end of a list
    };
    struct PicturePoint {
        glm::vec2 place, uv;
        Packed colour;
        Cut cut;
    };
    struct Bounds {
        glm::vec2 low, high;
    };

    Batches();

    void Begin(int width, int height);
    /// Promises that everything added until the next call lies within these bounds. False when nothing there can be
    /// seen.
    bool Open(const Bounds& bounds);
    void Add(const BoxPoint (&corners)[4]);
    void Add(const HeartPoint (&corners)[4]);
    void Add(const PicturePoint (&corners)[4], const Texture& texture);
    /// Tells that nothing behind this part of the canvas can be seen.
    void Hide(const Bounds& bounds);
    /// How many rows of pixels, from the lowest one up, are hidden from side to side.
    int Hidden() const { return hidden; }
    /// All large parts of the screen that are hidden: their lower left and upper right corners.
    const std::vector<glm::vec4>& Covered() const { return covered; }
    /// Draws only what has changed since the last canvas, into a picture that is kept.
    void Keep();
    /// Shows the kept picture, or draws everything. Returns the number of batches.
    int End();

    /// `shape` is half the size and the radius; without a size the cut is straight, along the bounds. `fading`: over
    /// how many pixels the content fades out at the lower and the upper end.
    void BeginClip(const Bounds& bounds, const glm::mat3x2& toMiddle, glm::vec3 shape, glm::vec2 fading);
    void EndClip();
    void BeginMask();
    void UseMask(bool inverted);
    void EndMask();

private:
    enum Sort : uint8_t { Boxes, Hearts, Pictures, Sorts };
    /// Bits of the stencil: one for each mask that lies within another.
    struct Mask {
        uint8_t bits = 0, set = 0;  // which bits count, and which of them have to be set
        uint8_t drawn = 0;          // the bit that is being drawn now
        friend bool operator==(const Mask&, const Mask&) = default;
    };
    struct Clip {
        Bounds bounds;
        glm::mat3x2 toMiddle;
        glm::vec3 shape;
        glm::vec2 fading{0}, clear{0};  // over how many pixels, and between which heights nothing fades
        float Seen(float y) const;
    };
    struct Batch {
        Sort sort;
        const Texture* texture;  // none for boxes
        Mask mask;
        uint8_t cleared;  // bits of the stencil that are cleared before this batch
        int first, last;  // runs
        size_t indices;   // how many are to be drawn
        bool Takes(Sort otherSort, const Texture* otherTexture, const Mask& otherMask) const;
    };
    struct Run {
        uint32_t quad, count;
        int next;
    };
    template <class Point>
    struct Stream {
        std::vector<Point> points;
        Mesh mesh;
        std::optional<Shader> shaders[2];  // the second one draws shapes of masks
        std::vector<Point> changed{};      // the points in parts of the kept picture that are drawn anew
    };

    static Shader ShaderFor(Sort sort, bool shapeOnly);
    template <class Point>
    void Add(Stream<Point>& stream, Sort sort, const Point (&corners)[4], const Texture* texture);
    void Join(Sort sort, const Texture* texture, uint32_t quad);
    int BatchFor(Sort sort, const Texture* texture);
    template <class Work>
    void InStream(Sort sort, Work&& work);
    template <class Work>
    void EachQuad(const Batch& batch, Work&& work);
    void FillMeshes();
    void DrawAll();
    template <class Point>
    void Draw(Stream<Point>& stream, const Batch& batch, size_t first);

    Stream<BoxPoint> boxes;
    Stream<HeartPoint> hearts;
    Stream<PicturePoint> pictures;
    std::vector<uint32_t> indices[Sorts];

    glm::vec2 size{0};
    std::vector<Clip> clips;
    std::vector<Mask> masks;
    std::vector<Batch> batches;
    std::vector<Run> runs;
    int fixed = 0;  // batches before this one are closed
    uint8_t toClear = 0;
    int hidden = 0;
    std::vector<glm::vec4> covered;

    const Shader* shaderInUse = nullptr;
    const Texture* textureInUse = nullptr;

    using Squares = KeptPicture::Squares;
    std::optional<KeptPicture> kept;
    bool isKept = false;  // this canvas is drawn into the kept picture

    // Which batch lies on top, in each square.
    std::vector<uint16_t> top;  // 0: none, else 1 + its number
    int columns = 0, rows = 0;
    Squares opened{};
    int below = 0;    // the first batch that may take quads in the opened squares
    int marked = -1;  // the batch that was last noted in these squares
};
