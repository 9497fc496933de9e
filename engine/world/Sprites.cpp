/*
 * Turns billboards and lines into quads of four corners, laid out along the viewer's own axes so
 * that they face him. Sprites enter a common list when shown and leave it when hidden, and each
 * can add its corners to a SpriteList.
 */
#include "engine/world/Sprites.h"

#include "engine/world/Layer.h"

namespace {

std::vector<Sprites*> all;

std::array<uint8_t, 4> Bytes(const Colour& colour) {
    const auto byte = [](float part) { return uint8_t(std::clamp(part, 0.f, 1.f) * 255 + 0.5f); };
    return {byte(colour.r), byte(colour.g), byte(colour.b), byte(colour.a)};
}

}  // namespace

std::vector<DebugLine> DebugLine::all;

void SpriteList::Add(const glm::vec3& middle, const glm::vec2& half, float turn, const Colour& colour,
                     const SpritePart& part) {
    const float cosine = std::cos(turn), sine = std::sin(turn);
    const glm::vec3 x = (right * cosine + up * sine) * half.x, y = (up * cosine - right * sine) * half.y;
    const auto bytes = Bytes(colour);
    // The corners go round from lower left by upper left; v runs downwards in the picture, so the
    // lower ones take high.y.
    corners.push_back({middle - x - y, {part.low.x, part.high.y}, bytes});
    corners.push_back({middle - x + y, part.low, bytes});
    corners.push_back({middle + x + y, {part.high.x, part.low.y}, bytes});
    corners.push_back({middle + x - y, part.high, bytes});
}

void SpriteList::AddLine(const glm::vec3& from, const glm::vec3& to, float width, const Colour& colour) {
    const glm::vec3 along = to - from;
    const float length = glm::length(along);
    if (length == 0) return;
    // As the viewer sees it: across the line and across his own look.
    const glm::vec3 side = glm::cross(along / length, glm::cross(right, up));
    // A line that points straight at the viewer has a side of almost no length; the lower bound
    // then lets its width shrink instead of dividing by zero.
    const glm::vec3 half = side * (width / 2 / std::max(glm::length(side), 1e-3f));
    const auto bytes = Bytes(colour);
    corners.push_back({from - half, {0, 0}, bytes});
    corners.push_back({to - half, {0, 1}, bytes});
    corners.push_back({to + half, {1, 1}, bytes});
    corners.push_back({from + half, {1, 0}, bytes});
}

const std::vector<Sprites*>& Sprites::All() { return all; }

void Sprites::Shown() {
    layers = Layer::Of(object());
    all.push_back(this);
}
void Sprites::Hidden() { std::erase(all, this); }

WorldPicture* Sprites::Picture() {
    // The name is noted as it is loaded, so the picture is looked up again only after `picture`
    // changes.
    if (picture != loadedName) loaded = WorldPicture::Load(loadedName = picture);
    return loaded.get();
}

void Billboard::AddTo(SpriteList& list) const {
    const glm::vec3 scale = object().WorldScale(), upwards = object().WorldRotation() * glm::vec3(0, 1, 0);
    // Measures the object's upward axis against the viewer's, with the sign Add expects: leaning
    // fully to the right gives -90 degrees, and Add's y becomes `right`.
    const float turn = std::atan2(-glm::dot(upwards, list.right), glm::dot(upwards, list.up));
    // A blended pixel costs as much where the picture is empty.
    const glm::vec2 margin = loaded ? loaded->Margin() : glm::vec2(0);
    // Quad and picture part shrink alike, so nothing appears to move: a margin of 0.25 halves the
    // width and shows 0.25 to 0.75.
    const glm::vec2 half = glm::vec2(width, height) * glm::vec2(scale) * (0.5f - margin);
    list.Add(object().WorldPosition(), half, turn, colour, {margin, 1.f - margin});
}
