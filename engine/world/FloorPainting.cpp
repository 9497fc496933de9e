#include <epoxy/gl.h>

#include <glm/gtc/matrix_transform.hpp>

#include "engine/world/WorldPainter.h"

namespace {

constexpr int coarser = 2;  // the image below the floor has half of the pixels each way, since it is soft anyway
constexpr glm::ivec2 cells{48, 24};  // of the ground: the gleam of the varnish is worked out at their corners
constexpr float legs = 2.6f;         // so much of a man the varnish mirrors, as the shader of mirror images has it

/// Under many lamps, as in a hall: shadows are soft and lose themselves upwards. The sun's are sharp and whole.
bool IsLamplit(const Light* light) { return light && light->lamp.y > 0; }

void SetFloor(Shader& shader, const Floor& floor) {
    shader.Set("middle", floor.object().WorldPosition());
    shader.Set("size", glm::vec2(floor.width, floor.depth));
}

/// Takes the world to its shadow on the floor at height 0.
glm::mat4 Flattened(const Light* light, float viewer) {
    glm::mat4 flat(1);
    const glm::vec3 sun = light ? light->sunFrom : glm::vec3(0, 1, 0);
    flat[1] = {-sun.x / std::max(sun.y, 0.1f), 0, -sun.z / std::max(sun.y, 0.1f), 0};
    if (IsLamplit(light)) {
        const glm::vec3 at{std::clamp(viewer, -light->lamp.x, light->lamp.x), light->lamp.y, light->lamp.z};
        flat[1] = {-at.x / at.y, 0, -at.z / at.y, -1 / at.y};
    }
    return flat;
}

}  // namespace

Texture WorldPainter::SoftSpot() {
    constexpr int side = 32;
    std::vector<uint8_t> cover;
    for (int y = 0; y < side; y++)
        for (int x = 0; x < side; x++) {
            const float away = glm::length((glm::vec2(x, y) + 0.5f) / (side / 2.f) - 1.f);
            cover.push_back(uint8_t(255 * glm::smoothstep(1.f, 0.f, away)));
        }
    return Texture(side, side, Texture::Form::Cover, cover.data(), {});
}

void WorldPainter::MakeGround() {
    std::vector<glm::vec2> corners;
    for (int y = 0; y <= cells.y; y++)
        for (int x = 0; x <= cells.x; x++) corners.push_back(glm::vec2(x, y) / glm::vec2(cells) - 0.5f);
    ground.SetVertices(std::span(corners));
}

/// Most of a floor shows neither mirror images nor shadows, and is painted for less. This sorts its cells: first those
/// without, then those on which the image or the shadow of somebody may lie.
void WorldPainter::FindTraces(const View& view, const Floor& floor) {
    std::array<bool, cells.x * cells.y> traced{};
    const glm::mat4 flat = Flattened(view.light, view.eye.x);
    const glm::vec2 middle(floor.object().WorldPosition().x, floor.object().WorldPosition().z);
    const glm::vec2 size(floor.width, floor.depth), eye(view.eye.x, view.eye.z);
    const float eyeHeight = std::max(view.eye.y - floorHeight, 0.1f);
    const auto markBetween = [&](const glm::vec2& a, const glm::vec2& b, float reach) {
        const auto cell = [&](const glm::vec2& place) {
            return glm::clamp(((place - middle) / size + 0.5f) * glm::vec2(cells), glm::vec2(0), glm::vec2(cells));
        };
        const glm::ivec2 from(cell(glm::min(a, b) - reach)), to(glm::ceil(cell(glm::max(a, b) + reach)));
        for (int y = from.y; y < to.y; y++) std::fill(&traced[y * cells.x] + from.x, &traced[y * cells.x] + to.x, true);
    };
    const auto mark = [&](const glm::vec3& at, float reach, float mirrored) {
        glm::vec2 shadows[2], images[2];
        for (const int upper : {0, 1}) {  // both ends of its height
            const float height = std::max(at.y - floorHeight + (upper ? reach : -reach), 0.f);
            const glm::vec4 shadow = flat * glm::vec4(at.x, height, at.z, 1);
            shadows[upper] = glm::vec2(shadow.x, shadow.z) / std::max(shadow.w, 0.1f);
            const float seen = std::min(height, mirrored);
            images[upper] = glm::mix(glm::vec2(at.x, at.z), eye, seen / (seen + eyeHeight));
        }
        markBetween(shadows[0], shadows[1], reach);
        if (floor.mirror > 0) markBetween(images[0], images[1], reach);
    };
    for (const Model* model : standing)
        if (model->casts) mark(glm::vec3(model->Ball()), model->Ball().w, INFINITY);
    const Object* last = nullptr;  // head and body of one man stand side by side
    for (const Model* model : bending) {
        if (!model->casts || model->Figure() == last) continue;
        last = model->Figure();
        const Skeleton& skeleton = *last->Get<Skeleton>();
        const float reach = model->Ball().w * 0.18f;
        for (size_t i = 0; i < skeleton.Pose().size(); i++)
            if ((*skeleton.GetBones())[i].bends) mark(last->WorldMatrix() * skeleton.Pose()[i][3], reach, legs);
    }

    groundIndices.clear();
    for (const bool wanted : {false, true}) {
        if (wanted) untraced = groundIndices.size();
        for (int at = 0; at < int(traced.size()); at++) {
            if (traced[at] != wanted) continue;
            constexpr int row = cells.x + 1;
            const int corner = at / cells.x * row + at % cells.x;
            for (const int index : {0, row, row + 1, 0, row + 1, 1}) groundIndices.push_back(uint16_t(corner + index));
        }
    }
    ground.SetIndices(std::span(groundIndices), true);
}

WorldPainter::View WorldPainter::Turned(const View& view, const glm::mat4& about) {
    View turned = view;
    const glm::mat4 lift = glm::translate(glm::mat4(1), {0, floorHeight, 0});
    turned.toScreen = view.toScreen * lift * about * glm::translate(glm::mat4(1), {0, -floorHeight, 0});
    turned.number = ++views;
    return turned;
}

void WorldPainter::DrawUnderFloor(const View& view, const Floor& floor, int width, int height) {
    FindTraces(view, floor);
    const int wide = std::max(width / coarser, 1), high = std::max(height / coarser, 1);
    if (!under || wide != under->Result().Width() || high != under->Result().Height()) {
        under = std::make_unique<RenderTarget>(wide, high);
        soft = std::make_unique<RenderTarget>((wide + 1) / 2, (high + 1) / 2);
    }
    under->Begin();
    const bool mirrors = quality > 0 && floor.mirror > 0;
    if (mirrors) {
        const View mirrored = Turned(view, glm::scale(glm::mat4(1), {1, -1, 1}));
        glColorMask(true, true, true, false);
        glEnable(GL_CULL_FACE);
        glFrontFace(GL_CCW);
        for (const auto* models : {&standing, &bending}) DrawModels(mirrored, *models, Pass::Mirrored);
        glFrontFace(GL_CW);
    }
    glColorMask(false, false, false, true);
    glDisable(GL_DEPTH_TEST);
    glEnable(GL_BLEND);
    glBlendEquation(GL_MAX);  // two shadows are no darker than one
    if (quality > 0) DrawFlat(view, -1000);
    DrawSpots(view);
    glBlendEquation(GL_FUNC_ADD);
    glDisable(GL_BLEND);
    glColorMask(true, true, true, true);
    under->End();
    FinishPicture();

    soft->Begin();
    Shader& soften = Use(shaders.Soft(), view);
    soften.Set("picture", under->Result(), 0);
    soften.Set("toPart", 1.f / glm::vec2(soft->Result().Width(), soft->Result().Height()));
    soften.Set("pixel", 1.f / glm::vec2(wide, high));
    soften.Set("penumbra", IsLamplit(view.light) ? 5.f : 0.8f);
    soften.Set("mirror", mirrors ? floor.mirror : 0.f);
    SetFloor(soften, floor);
    ground.Draw(untraced, groundIndices.size() - untraced);
    drawCalls++;
    soft->End();
    FinishPicture();
    glEnable(GL_DEPTH_TEST);
}

/// A soft spot under everybody: what is left of the light where his feet are. Without shadows it takes their place.
void WorldPainter::DrawSpots(const View& view) {
    const float dark = quality > 0 ? 0.45f : 0.7f;
    list.right = {1, 0, 0};
    list.up = {0, 0, 1};
    list.corners.clear();
    const Object* last = nullptr;  // head and body of one man stand side by side
    for (const Model* model : bending) {
        if (!model->casts || model->Figure() == last) continue;
        last = model->Figure();
        const glm::vec4 ball = model->Ball();
        const float grounded = std::clamp(1.9f - 2 * (ball.y - floorHeight) / ball.w, 0.f, 1.f);  // it fades in a jump
        list.Add({ball.x, floorHeight, ball.z}, glm::vec2(ball.w * 0.25f), 0, Colour{}.Faded(dark * grounded));
    }
    DrawSprites(view, spot, false);
}

/// All models, pressed flat onto the floor by the light; but for what lies lower than `least`.
void WorldPainter::DrawFlat(const View& view, float least) {
    const View flat = Turned(view, Flattened(view.light, view.eye.x));
    for (const bool bends : {false, true}) {
        Shader& shader = Use(shaders.Find(WorldShaders::Shadow, bends), flat);
        shader.Set("least", least);
        shader.Set("thinning", IsLamplit(view.light) ? 0.2f : 0.02f);
    }
    glDisable(GL_CULL_FACE);
    DrawModels(flat, standing, Pass::Shadow);
    glEnable(GL_CULL_FACE);
    glFrontFace(GL_CCW);  // men are closed all round: the side away from the light is enough, and nearer to the floor
    DrawModels(flat, bending, Pass::Shadow);
    glFrontFace(GL_CW);
}

/// On whatever lies there already. What hardly rises above the ground is ground itself.
void WorldPainter::DrawShadows(const View& view) {
    glEnable(GL_BLEND);
    glBlendFunc(GL_DST_COLOR, GL_ZERO);
    glEnable(GL_STENCIL_TEST);  // so that two shadows are no darker than one
    glStencilFunc(GL_EQUAL, 0, 0xff);
    glStencilOp(GL_KEEP, GL_KEEP, GL_INCR);
    glDepthMask(false);
    DrawFlat(view, 0.25f);
    glDepthMask(true);
    glDisable(GL_STENCIL_TEST);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glDisable(GL_BLEND);
}

void WorldPainter::DrawFloor(const View& view, Floor& floor) {
    for (const bool traced : {false, true}) {
        Shader& shader = Use(shaders.Ground(traced), view);
        SetFloor(shader, floor);
        shader.Set("gleam", floor.gleam);
        shader.Set("picture", floor.Picture()->OnCard(false), 0);
        if (traced) shader.Set("below", soft->Result(), 1);
        const size_t first = traced ? untraced : 0, end = traced ? groundIndices.size() : untraced;
        ground.Draw(first, end - first);
        drawCalls++;
    }
}
