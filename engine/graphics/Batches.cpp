/*
 * Turns quads into few draw calls. After Begin, Open finds the lowest batch that new quads may
 * enter; each Add then cuts its quad to the innermost clip, appends the corners to the stream of
 * its kind and notes the quad in a batch. Clips and masks are stacks: a clip goes into each
 * corner, a mask into the batch. Keep, if used, comes after the last Add and redraws what has
 * changed; End then shows that picture, or else draws the batches in order.
 */
#include "engine/graphics/Batches.h"

#include <epoxy/gl.h>

namespace {
// Has to stay directly above the text, whose first, empty line is the rest of the line that this
// number names.
constexpr int textLine = __LINE__ + 1;
// BOXES, HEARTS or PICTURES chooses a program, and PASSED is an output of the vertex stage and an
// input of the other. Distance is negative inside a shape and 0 on its edge. Inside makes a cover
// of it: with a sharpness of 2, a point 0.25 outside has t = 0.5 and a cover of 0.25. The cover
// multiplies alpha too, since colours are already multiplied by it. With SHAPE, discarded points
// leave the stencil as it is, so masks have hard edges.
constexpr std::string_view text = R"(
#ifdef VERTEX
#define PASSED out
#else
#define PASSED in
#endif
PASSED vec2 cutFromPoint;
flat PASSED vec3 cutShapePoint;

#ifdef VERTEX
uniform vec2 size;
void Put(vec2 place, vec2 cutFrom, vec3 cutShape) {
    gl_Position = vec4(place / size * 2.0 - 1.0, 0.0, 1.0);
    cutFromPoint = cutFrom;
    cutShapePoint = cutShape;
}
#else
out vec4 result;

float Distance(vec2 from, vec3 shape) {
    vec2 beyond = abs(from) - shape.xy + shape.z;
    return length(max(beyond, 0.0)) + min(max(beyond.x, beyond.y), 0.0) - shape.z;
}

// A clean edge covers its pixels in part; a blurred one falls off as a bell curve's sum does.
float Inside(float distance, float sharp) {
    float t = clamp(distance * sharp, -1.0, 1.0), tt = t * t;
    return 0.5 - t * (sharp > 1.0 ? 0.5 : 1.0 - 0.75 * tt + 0.25 * tt * tt);
}

// Dark gradients would show steps: half a step of noise hides them.
void Put(vec4 colour, float cover) {
    float noise = fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715)))) - 0.5;
    cover *= Inside(Distance(cutFromPoint, cutShapePoint), 2.0);
    colour.rgb += noise * colour.a * (0.98 / 255.0);
    result = colour * cover;
#ifdef SHAPE
    if (result.a < 0.5) discard;
#endif
}
#endif

#ifdef BOXES
PASSED vec2 fromPoint;
PASSED vec4 colourPoint;
flat PASSED vec4 shapePoint, holePoint;
#ifdef VERTEX
layout(location = 0) in vec2 place;
layout(location = 1) in vec2 from;
layout(location = 2) in vec4 colour;
layout(location = 3) in vec4 shape;
layout(location = 4) in vec4 hole;
layout(location = 5) in vec2 cutFrom;
layout(location = 6) in vec3 cutShape;
void main() {
    fromPoint = from;
    colourPoint = colour;
    shapePoint = shape;
    holePoint = hole;
    Put(place, cutFrom, cutShape);
}
#else
void main() {
    float cover = Inside(Distance(fromPoint, shapePoint.xyz), shapePoint.w);
    vec2 fromHole = vec2(fromPoint.x, fromPoint.y - holePoint.y);
    float hole = Inside(Distance(fromHole, vec3(shapePoint.xy - holePoint.z, holePoint.x)), holePoint.w);
    Put(colourPoint, cover * (1.0 - hole));
}
#endif
#endif

#ifdef HEARTS
PASSED vec2 fromPoint, heartPoint;
flat PASSED vec3 shapePoint, atPoint;
flat PASSED vec4 coloursPoint[4];
PASSED float seenPoint;
#ifdef VERTEX
layout(location = 0) in vec2 place;
layout(location = 1) in vec2 from;
layout(location = 2) in vec2 heart;
layout(location = 3) in vec3 shape;
layout(location = 4) in vec4 colour0;
layout(location = 5) in vec4 colour1;
layout(location = 6) in vec4 colour2;
layout(location = 7) in vec4 colour3;
layout(location = 8) in vec3 at;
layout(location = 9) in vec2 cutFrom;
layout(location = 10) in vec3 cutShape;
layout(location = 11) in float seen;
void main() {
    fromPoint = from;
    heartPoint = heart;
    shapePoint = shape;
    coloursPoint = vec4[4](colour0, colour1, colour2, colour3);
    atPoint = at;
    seenPoint = seen;
    Put(place, cutFrom, cutShape);
}
#else
void main() {
    float far = length(heartPoint);
    vec4 colour = mix(coloursPoint[0], coloursPoint[1], clamp(far / atPoint.x, 0.0, 1.0));
    colour = mix(colour, coloursPoint[2], clamp((far - atPoint.x) / (atPoint.y - atPoint.x), 0.0, 1.0));
    colour = mix(colour, coloursPoint[3], clamp((far - atPoint.y) / (atPoint.z - atPoint.y), 0.0, 1.0));
    Put(colour, seenPoint * Inside(Distance(fromPoint, shapePoint), 2.0));
}
#endif
#endif

#ifdef PICTURES
PASSED vec2 uvPoint;
PASSED vec4 colourPoint;
#ifdef VERTEX
layout(location = 0) in vec2 place;
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 colour;
layout(location = 3) in vec2 cutFrom;
layout(location = 4) in vec3 cutShape;
void main() {
    uvPoint = uv;
    colourPoint = colour;
    Put(place, cutFrom, cutShape);
}
#else
uniform sampler2D picture;
void main() {
    // The bias of -0.5 prefers the larger of two sizes of the picture, which is crisper.
    vec4 colour = texture(picture, uvPoint, -0.5) * colourPoint;
    result = colour * Inside(Distance(cutFromPoint, cutShapePoint), 2.0);
#ifdef SHAPE
    if (result.a < 0.5) discard;
#endif
}
#endif
#endif
)";

constexpr Mesh::Attribute one{Mesh::Kind::Float, 1}, two{Mesh::Kind::Float, 2}, three{Mesh::Kind::Float, 3},
    four{Mesh::Kind::Float, 4};
constexpr Mesh::Attribute colour{Mesh::Kind::Part, 4};

// Mixes byte by byte, and the added half rounds to the nearest: 10 to 20 with part 0.25 gives
// 12.5, stored as 13. With 0 as `a` it fades a colour.
Packed Between(Packed a, Packed b, float part) {
    Packed mixed = 0;
    for (int shift = 0; shift < 32; shift += 8) {
        const float from = float(a >> shift & 255), to = float(b >> shift & 255);
        mixed |= Packed(from + (to - from) * part + 0.5f) << shift;
    }
    return mixed;
}

/// The point between two corners of a quad. Values that describe the whole quad are the same in both.
template <class Point>
Point Between(const Point& a, const Point& b, float part) {
    Point point = a;
    point.place = glm::mix(a.place, b.place, part);
    if constexpr (requires { a.from; }) point.from = glm::mix(a.from, b.from, part);
    if constexpr (requires { a.heart; }) point.heart = glm::mix(a.heart, b.heart, part);
    if constexpr (requires { a.uv; }) point.uv = glm::mix(a.uv, b.uv, part);
    if constexpr (requires { a.colour; }) point.colour = Between(a.colour, b.colour, part);
    point.cut.from = glm::mix(a.cut.from, b.cut.from, part);
    return point;
}

/// Cuts a convex shape along one side of a rectangle: keeps what is beyond `edge` on the axis, in the direction `way`.
template <class Point>
int CutAlong(const std::array<Point, 8>& from, int count, std::array<Point, 8>& to, int axis, float edge, float way) {
    // Walks round the shape, side by side. A convex shape crosses the edge at most twice, so a cut
    // adds at most one corner: four corners and four cuts fit into eight.
    int kept = 0;
    for (int i = 0; i < count; i++) {
        const Point &a = from[i], &b = from[(i + 1) % count];
        const float beyondA = (a.place[axis] - edge) * way, beyondB = (b.place[axis] - edge) * way;
        if (beyondA >= 0) to[kept++] = a;
        // The signs differ here, so the divisor isn't 0. With the edge at 4, a at 2, b at 10 and
        // `way` 1, the part is -2 / (-2 - 6) = 0.25, which lands on 4.
        if ((beyondA >= 0) != (beyondB >= 0)) to[kept++] = Between(a, b, beyondA / (beyondA - beyondB));
    }
    return kept;
}

/// Cuts a quad to the bounds and calls back with quads that make up the rest, which has up to eight corners. So
/// straight cuts need no shader.
template <class Point, class Work>
void CutTo(const Batches::Bounds& bounds, const Point* corners, Work&& put) {
    const Point &a = corners[0], &b = corners[1], &c = corners[2], &d = corners[3];
    const glm::vec2 low = glm::min(glm::min(a.place, b.place), glm::min(c.place, d.place));
    const glm::vec2 high = glm::max(glm::max(a.place, b.place), glm::max(c.place, d.place));
    const auto [from, to] = bounds;
    if (low.x >= from.x && low.y >= from.y && high.x <= to.x && high.y <= to.y) return put(a, b, c, d);
    if (low.x >= to.x || low.y >= to.y || high.x <= from.x || high.y <= from.y) return;

    std::array<Point, 8> shape{a, b, c, d}, next;
    int count = 4;
    for (int axis = 0; axis < 2; axis++) {
        if (low[axis] < from[axis]) count = CutAlong(shape, count, next, axis, from[axis], 1), shape = next;
        if (high[axis] > to[axis]) count = CutAlong(shape, count, next, axis, to[axis], -1), shape = next;
    }
    // A fan around the first corner. Five corners give (0, 1, 2, 3) and (0, 3, 4, 4), where the
    // repeated corner makes one triangle empty. Fewer than three give nothing.
    for (int i = 1; i + 1 < count; i += 2) put(shape[0], shape[i], shape[i + 1], shape[std::min(i + 2, count - 1)]);
}
}  // namespace

// Each mesh lists the fields of its point type in order, and the positions in that list are the
// locations in the shader text: change all three together.
Batches::Batches()
    : boxes{{}, Mesh{two, two, colour, four, four, two, three}, {}},
      hearts{{}, Mesh{two, two, two, three, colour, colour, colour, colour, three, two, three, one}, {}},
      pictures{{}, Mesh{two, two, colour, two, three}, {}} {
    boxes.shaders[0].emplace(ShaderFor(Boxes, false));
    hearts.shaders[0].emplace(ShaderFor(Hearts, false));
    pictures.shaders[0].emplace(ShaderFor(Pictures, false));
}

Shader Batches::ShaderFor(Sort sort, bool shapeOnly) {
    std::vector<std::string> defines{sort == Boxes ? "BOXES" : sort == Hearts ? "HEARTS" : "PICTURES"};
    if (shapeOnly) defines.push_back("SHAPE");
    return Shader(text, __FILE__, textLine, defines);
}

template <class Work>
void Batches::InStream(Sort sort, Work&& work) {
    if (sort == Boxes) work(boxes);
    if (sort == Hearts) work(hearts);
    if (sort == Pictures) work(pictures);
}

void Batches::Begin(int width, int height) {
    size = {width, height};
    for (const Sort sort : {Boxes, Hearts, Pictures})
        InStream(sort, [](auto& stream) { stream.points.clear(), stream.changed.clear(); });
    batches.clear();
    runs.clear();
    // One more than the division gives, since a quad may end exactly at the width and then touches
    // that further square.
    columns = width / KeptPicture::square + 1;
    rows = height / KeptPicture::square + 1;
    top.assign(size_t(columns) * rows, 0);
    // The outermost clip rounds nothing: its zero matrix puts each point at the middle of a shape
    // of half size 1, so Distance is -1 and the cover 1. It stays on the stack, so that back()
    // finds something.
    clips.assign(1, {{{0, 0}, size}, glm::mat3x2(0), {1, 1, 0}});
    masks.assign(1, {});
    fixed = toClear = hidden = 0;
    covered.clear();
}

/// The squares that a rectangle touches.
static KeptPicture::Squares SquaresOf(glm::vec2 low, glm::vec2 high) {
    constexpr int square = KeptPicture::square;
    return {int(low.x) / square, int(high.x) / square + 1, int(low.y) / square, int(high.y) / square + 1};
}

bool Batches::Open(const Bounds& bounds) {
    const Bounds& clip = clips.back().bounds;
    const glm::vec2 from = glm::max(bounds.low, clip.low), to = glm::min(bounds.high, clip.high);
    // After false, `opened` and `below` still describe the part opened before, so nothing may be
    // added until Open returns true.
    if (!(from.x < to.x && from.y < to.y)) return false;
    opened = SquaresOf(from, to);
    below = 0;
    for (int y = opened.low; y < opened.high; y++)
        for (int x = opened.left; x < opened.right; x++) below = std::max<int>(below, top[y * columns + x]);
    // `top` counts from 1, so 3 means batch 2. A quad may join that batch itself, because a batch
    // draws its quads in the order of their coming. Empty squares lead to `fixed`.
    below = std::max(fixed, below - 1);
    marked = -1;
    return true;
}

bool Batches::Batch::Takes(Sort otherSort, const Texture* otherTexture, const Mask& otherMask) const {
    return sort == otherSort && texture == otherTexture && mask == otherMask;
}

/// Finds the lowest batch in which the quad still lies over everything that it has to cover.
int Batches::BatchFor(Sort sort, const Texture* texture) {
    // Say a box is in batch 0 and a word over it in batch 1. A box in squares that neither touches
    // goes back to batch 0; a box over the word starts the search at 1, finds no match and opens
    // batch 2.
    const Mask& mask = masks.back();
    int found = below;
    while (found < int(batches.size()) && !batches[found].Takes(sort, texture, mask)) found++;
    if (found == int(batches.size())) {
        batches.push_back({sort, texture, mask, toClear, -1, -1, 0});
        toClear = 0;
    }
    if (found != marked) {
        marked = found;
        for (int y = opened.low; y < opened.high; y++)
            for (int x = opened.left; x < opened.right; x++) {
                uint16_t& number = top[y * columns + x];
                number = std::max<uint16_t>(number, uint16_t(found + 1));
            }
    }
    // What follows in the opened part may lie over this quad, so it can't go lower.
    below = found;
    return found;
}

// A batch's quads may be scattered over the stream, so it holds a list of runs linked by index,
// with -1 as the end. If quads 0, 1 and 3 join one batch, its runs are 2 from quad 0 and 1 from
// quad 3.
void Batches::Join(Sort sort, const Texture* texture, uint32_t quad) {
    Batch& batch = batches[BatchFor(sort, texture)];
    if (batch.last >= 0 && runs[batch.last].quad + runs[batch.last].count == quad) {
        runs[batch.last].count++;
        return;
    }
    const int run = int(runs.size());
    runs.push_back({quad, 1, -1});
    (batch.last >= 0 ? runs[batch.last].next : batch.first) = run;
    batch.last = run;
}

template <class Point>
void Batches::Add(Stream<Point>& stream, Sort sort, const Point (&corners)[4], const Texture* texture) {
    const Clip& clip = clips.back();
    const auto put = [&](const Point& a, const Point& b, const Point& c, const Point& d) {
        // Comes before the corners are appended: with 8 points there, the new quad is number 2.
        Join(sort, texture, uint32_t(stream.points.size() / 4));
        for (const Point* corner : {&a, &b, &c, &d}) {
            Point& point = stream.points.emplace_back(*corner);
            point.cut = {clip.toMiddle * glm::vec3(corner->place, 1), clip.shape};
            const float seen = clip.Seen(corner->place.y);
            // A heart's four colours don't run between corners, so it carries the fading as a
            // number of its own; other points fade their colour.
            if constexpr (requires { point.seen; })
                point.seen = seen;
            else if (seen < 1)
                point.colour = Between(0, point.colour, seen);
        }
    };
    const auto& [low, high] = clip.bounds;
    if (clip.fading == glm::vec2(0)) return CutTo(clip.bounds, corners, put);
    // A quad that reaches into a faded end is divided where the fading begins, since alpha runs evenly between its
    // corners.
    const float from = std::clamp(clip.clear.x, low.y, high.y), to = std::clamp(clip.clear.y, from, high.y);
    if (low.y < from) CutTo({low, {high.x, from}}, corners, put);
    if (from < to) CutTo({{low.x, from}, {high.x, to}}, corners, put);
    if (to < high.y) CutTo({{low.x, to}, high}, corners, put);
}

void Batches::Add(const BoxPoint (&corners)[4]) { Add(boxes, Boxes, corners, {}); }
void Batches::Add(const HeartPoint (&corners)[4]) { Add(hearts, Hearts, corners, {}); }
// Only the texture's address is kept, so the texture has to live until the canvas is drawn.
void Batches::Add(const PicturePoint (&corners)[4], const Texture& texture) {
    Add(pictures, Pictures, corners, &texture);
}

float Batches::Clip::Seen(float y) const {
    if (fading == glm::vec2(0)) return 1;
    // Avoids a division by zero at an end without fading. With a fading of 20 and `clear.x` at 20,
    // the height 5 gives 15 / 20 = 0.75, so 0.25 is seen.
    const glm::vec2 over = glm::max(fading, 1.f);
    return std::clamp(1 - std::max((clear.x - y) / over.x, (y - clear.y) / over.y), 0.f, 1.f);
}

void Batches::BeginClip(const Bounds& bounds, const glm::mat3x2& toMiddle, glm::vec3 shape, glm::vec2 fading) {
    // Of two round clips within each other, only the inner one keeps its round corners.
    const Clip& outer = clips.back();
    Clip clip{{glm::max(bounds.low, outer.bounds.low), glm::min(bounds.high, outer.bounds.high)}, toMiddle, shape};
    if (shape.x <= 0) clip.toMiddle = outer.toMiddle, clip.shape = outer.shape;
    clip.fading = outer.fading, clip.clear = outer.clear;
    // Reckoned from the clip's own bounds, so the fading doesn't move when an outer clip narrows
    // them. Bounds from 100 to 500 with a fading of (20, 0) are clear from 120 to 500.
    if (fading != glm::vec2(0)) clip.fading = fading, clip.clear = {bounds.low.y + fading.x, bounds.high.y - fading.y};
    clips.push_back(clip);
}

void Batches::EndClip() {
    if (clips.size() > 1) clips.pop_back();
}

void Batches::Hide(const Bounds& bounds) {
    const Clip& clip = clips.back();
    // In a mask or a turned clip the visible part may be no upright rectangle, so nothing is
    // noted.
    if (masks.size() > 1 || clip.toMiddle[0].y != 0 || clip.toMiddle[1].x != 0) return;
    // Moves the sides in until the rectangle fits into the round corners: a radius of 10 gives 3
    // pixels, which puts its corner 7 and 7 from the arc's middle, about 9.9 away.
    const float corner = 0.3f * clip.shape.z;
    glm::vec2 low = glm::max(bounds.low, clip.bounds.low + corner),
              high = glm::min(bounds.high, clip.bounds.high - corner);
    if (clip.fading != glm::vec2(0)) low.y = std::max(low.y, clip.clear.x), high.y = std::min(high.y, clip.clear.y);
    // The part has to begin at or below the rows already hidden, so that no gap remains: 40 rows
    // and a part from 30 to 90.5 make 90.
    if (low.x <= 0 && high.x >= size.x && low.y <= float(hidden)) hidden = std::max(hidden, int(high.y));
    constexpr float large = 5000;  // pixels
    if (low.x < high.x && low.y < high.y && (high.x - low.x) * (high.y - low.y) > large)
        covered.emplace_back(low, high);
}

void Batches::BeginMask() {
    const Mask& outer = masks.back();
    // The bits in use are the lowest ones without a gap, so 0 gives 1, 1 gives 2 and 3 gives 4.
    // Eight bits allow eight masks within each other.
    const auto bit = uint8_t(outer.bits + 1);  // the lowest that is free
    masks.push_back({outer.bits, outer.set, bit});
    toClear |= bit;
    // A later mask may use the same bit again. Its quads must not join older batches that look
    // alike, since the stencil differs by then.
    fixed = int(batches.size());
}

void Batches::UseMask(bool inverted) {
    Mask& mask = masks.back();
    mask.bits |= mask.drawn;
    // The bit is tested from now on. Inverted, it has to be 0, so content shows only outside the
    // shapes.
    if (!inverted) mask.set |= mask.drawn;
    mask.drawn = 0;
    fixed = int(batches.size());
}

void Batches::EndMask() {
    if (masks.size() > 1) masks.pop_back();
    fixed = int(batches.size());
}

/// Calls back with each quad's stream, the number of its first corner there, and the squares that it touches.
template <class Work>
void Batches::EachQuad(const Batch& batch, Work&& work) {
    InStream(batch.sort, [&](auto& stream) {
        for (int run = batch.first; run >= 0; run = runs[run].next)
            for (uint32_t corner = runs[run].quad * 4, end = corner + runs[run].count * 4; corner < end; corner += 4) {
                const auto* at = &stream.points[corner];
                const glm::vec2 a = at[0].place, b = at[1].place, c = at[2].place, d = at[3].place;
                work(stream, corner,
                     SquaresOf(glm::min(glm::min(a, b), glm::min(c, d)), glm::max(glm::max(a, b), glm::max(c, d))));
            }
    });
}

void Batches::Keep() {
    if (!kept) kept.emplace();
    kept->Begin(int(size.x), int(size.y));
    // Hashes raw bytes. The points consist of four-byte fields and a mask of single bytes; a field
    // that brought padding could make an unmoved quad look changed.
    const auto hash = [](const auto* first, size_t count) {
        return std::hash<std::string_view>()({reinterpret_cast<const char*>(first), count * sizeof *first});
    };
    for (const Batch& batch : batches) {
        const uint64_t about = hash(&batch.mask, 1) + (batch.texture ? batch.texture->Version() : 0);
        EachQuad(batch, [&](const auto& stream, uint32_t corner, const Squares& where) {
            kept->Add(where, hash(&stream.points[corner], 4) + about);
        });
    }
    // The canvas is kept even if everything in it moves: a driver would compile each shader once more to draw straight
    // onto the screen.
    isKept = true;
    // `isKept` is already set, so after this return End shows the old picture; otherwise
    // FillMeshes takes only the changes.
    if (!kept->HasChanged({0, columns, 0, rows})) return;
    kept->BeginChanges();
    DrawAll();
    kept->EndChanges();
}

int Batches::End() {
    glDisable(GL_DEPTH_TEST);
    if (std::exchange(isKept, false))
        kept->Show();
    else
        DrawAll();
    return int(batches.size());
}

/// Fills the meshes in the order of the batches, so that each batch is one call. Of a kept canvas they hold only what
/// has changed.
void Batches::FillMeshes() {
    for (auto& list : indices) list.clear();
    for (Batch& batch : batches) {
        std::vector<uint32_t>& list = indices[batch.sort];
        const size_t before = list.size();
        const auto add = [&](uint32_t corner) {
            for (const uint32_t i : {0, 1, 2, 0, 2, 3}) list.push_back(corner + i);
        };
        EachQuad(batch, [&](auto& stream, uint32_t corner, const Squares& where) {
            if (!isKept) return add(corner);
            if (!kept->HasChanged(where)) return;
            // A large quad touches some change in each frame, but only a small part of it has to be drawn anew.
            const auto* at = &stream.points[corner];
            const std::span<const glm::vec2> changes = kept->Changes();
            for (size_t i = 0; i < changes.size(); i += 4)
                CutTo({changes[i], changes[i + 2]}, at,
                      [&](const auto& a, const auto& b, const auto& c, const auto& d) {
                          add(uint32_t(stream.changed.size()));
                          stream.changed.insert(stream.changed.end(), {a, b, c, d});
                      });
        });
        // Batches of one sort follow one another in its list, so DrawAll finds where each begins
        // by adding up these counts.
        batch.indices = list.size() - before;
    }
    for (const Sort sort : {Boxes, Hearts, Pictures})
        InStream(sort, [&](auto& stream) {
            if (indices[sort].empty()) return;
            stream.mesh.SetVertices(std::span(isKept ? stream.changed : stream.points), true);
            stream.mesh.SetIndices(std::span(indices[sort]), true);
        });
}

void Batches::DrawAll() {
    FillMeshes();
    glDisable(GL_CULL_FACE);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    // Stands for the state at the start: the stencil test stays off until a mask comes. An empty
    // mask after that compares no bits and passes everywhere.
    Mask mask;
    shaderInUse = nullptr;
    textureInUse = nullptr;
    size_t firsts[Sorts] = {};
    for (const Batch& batch : batches) {
        // Comes before the skip, since a batch without indices may still have to clear bits for
        // later ones. The stencil mask spares the bits of outer masks.
        if (batch.cleared) {
            glStencilMask(batch.cleared);
            glClear(GL_STENCIL_BUFFER_BIT);
        }
        if (batch.indices == 0) continue;
        if (batch.mask != mask) {
            mask = batch.mask;
            const bool drawn = mask.drawn > 0;
            glEnable(GL_STENCIL_TEST);
            glStencilMask(mask.drawn);
            // `drawn` is in the reference only to be written, as `bits` doesn't contain it. Within
            // a mask of bit 1, a shape for bit 2 has the reference 3: it passes where bit 1 is set
            // and turns 1 into 3.
            glStencilFunc(GL_EQUAL, mask.set | mask.drawn, mask.bits);
            glStencilOp(GL_KEEP, GL_KEEP, drawn ? GL_REPLACE : GL_KEEP);
            glColorMask(!drawn, !drawn, !drawn, !drawn);
        }
        InStream(batch.sort, [&](auto& stream) { Draw(stream, batch, firsts[batch.sort]); });
        firsts[batch.sort] += batch.indices;
    }
    // These settings would also limit later clears and drawing, so all bits and colours are opened
    // again.
    glStencilMask(0xff);
    glColorMask(true, true, true, true);
    glDisable(GL_STENCIL_TEST);
    glDisable(GL_BLEND);
}

template <class Point>
void Batches::Draw(Stream<Point>& stream, const Batch& batch, size_t first) {
    const bool shapeOnly = batch.mask.drawn > 0;
    std::optional<Shader>& shader = stream.shaders[shapeOnly];
    if (!shader) shader.emplace(ShaderFor(batch.sort, shapeOnly));
    if (std::exchange(shaderInUse, &*shader) != &*shader) {
        shader->Use();
        shader->Set("size", size);
    }
    // Boxes and hearts leave the last texture bound, so a later batch with the same one needn't
    // bind it again.
    if (const Texture* texture = batch.texture)
        if (std::exchange(textureInUse, texture) != texture) texture->Bind(0);  // the unit that samplers read at first
    stream.mesh.Draw(first, batch.indices);
}
