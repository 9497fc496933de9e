/*
 * Keeps the canvas from frame to frame and finds out by hashes which squares have to be drawn
 * again. Begin empties the new hashes, Add mixes one in for everything drawn, and HasChanged
 * compares them with the kept ones. BeginChanges then clears the differing squares, EndChanges
 * keeps the new hashes, and Show blends the picture over the screen. Clearing and showing share
 * Fill, so Show overwrites the corners that BeginChanges left for Changes.
 */
#include "engine/graphics/KeptPicture.h"

#include <epoxy/gl.h>

namespace {
constexpr int textLine = __LINE__ + 1;
constexpr std::string_view text = R"(
#ifdef VERTEX
layout(location = 0) in vec2 place;
uniform vec2 size;
void main() { gl_Position = vec4(place / size * 2.0 - 1.0, 0.0, 1.0); }
#else
out vec4 result;
#ifdef SHOW
uniform sampler2D picture;
void main() { result = texelFetch(picture, ivec2(gl_FragCoord.xy), 0); }
#else
void main() { result = vec4(0.0); }
#endif
#endif
)";
}  // namespace

KeptPicture::KeptPicture()
    : clear(text, __FILE__, textLine), show(text, __FILE__, textLine, {"SHOW"}), mesh({{Mesh::Kind::Float, 2}}) {}

void KeptPicture::Begin(int width, int height) {
    if (!picture || picture->Width() != width || picture->Height() != height) {
        picture = std::make_unique<RenderTarget>(width, height, 1, RenderTarget::Flat);
        // The extra column and row take in the rest that fills no whole square: 540 / 16 + 1 = 34
        // columns reach to 544 pixels.
        columns = width / square + 1, rows = height / square + 1;
        squares.assign(size_t(columns * rows), {});
    }
    for (Square& one : squares) one.now = 0;
}

void KeptPicture::Add(const Squares& where, uint64_t number) {
    for (int y = where.low; y < where.high; y++)
        for (int x = where.left; x < where.right; x++) {
            uint64_t& now = squares[size_t(y * columns + x)].now;
            // Adding 1 keeps a first number of 0 from leaving 0, which would mean empty.
            now = (now ^ number) * 0x9e3779b97f4a7c15 + 1;  // the order counts: what comes later lies above
        }
}

bool KeptPicture::HasChanged(const Squares& where) const {
    for (int y = where.low; y < where.high; y++)
        for (int x = where.left; x < where.right; x++) {
            const Square& one = squares[size_t(y * columns + x)];
            if (one.now != one.kept) return true;
        }
    return false;
}

/// Covers the squares that `which` chooses with as few quads as possible, since a renderer in software paints the
/// pixels on their diagonals twice.
template <class Which>
void KeptPicture::Fill(Shader& shader, Which&& which) {
    corners.clear();
    indices.clear();
    for (int y = 0; y < rows; y++)
        for (int x = 0; x < columns; x++) {
            const int from = x;
            while (x < columns && which(squares[size_t(y * columns + x)])) x++;
            if (x == from) continue;
            const glm::vec2 left(from * square, y * square), right(x * square, y * square);
            // A run of squares 2 to 4 in row 0 gives the corners (32, 0), (32, 16), (80, 16), (80,
            // 0). The same run in row 1 starts at (32, 16) and (80, 16), finds them as corners 1
            // and 2, and only raises both to 32.
            size_t quad = 0;  // a quad that ends here and is as wide grows by this row
            while (quad < corners.size() && (corners[quad + 1] != left || corners[quad + 2] != right)) quad += 4;
            if (quad == corners.size()) {
                for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) indices.push_back(uint32_t(quad) + corner);
                corners.insert(corners.end(), {left, left, right, right});
            }
            corners[quad + 1].y = corners[quad + 2].y = float((y + 1) * square);
        }
    if (indices.empty()) return;
    mesh.SetVertices(std::span(corners), true);
    mesh.SetIndices(std::span(indices), true);
    shader.Use();
    shader.Set("size", glm::vec2(picture->Width(), picture->Height()));
    mesh.Draw(0, indices.size());
}

void KeptPicture::BeginChanges() {
    picture->Begin(false);
    Fill(clear, [](const Square& one) { return one.now != one.kept; });
}

void KeptPicture::EndChanges() {
    picture->End();
    for (Square& one : squares) one.kept = one.now;
}

void KeptPicture::Show() {
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    show.Use();
    show.Set("picture", picture->Result(), 0);
    // Squares with nothing in them are left out, so what they hold in the picture doesn't matter.
    Fill(show, [](const Square& one) { return one.now != 0; });
    glDisable(GL_BLEND);
}
