/*
 * Paints each camera's view of the world through OpenGL. The public Draw renders the cameras of
 * the window, straight to the target or through a picture that is then copied, while DrawPanels
 * renders into pictures that panel cameras own. For one camera, solid models come first, standing
 * before bending, then what blends, from far to near. DrawModels sorts slots into the solid and
 * blended lists, and DrawSlots paints them. A numbered View runs through these steps, and the
 * painter remembers which shader, bones and surface were set last, so code that changes them
 * behind its back must reset that memory.
 */
#include "engine/world/WorldPainter.h"

#include <epoxy/gl.h>

#include "engine/core/Loop.h"

namespace {

/// How each kind of surface takes the light: how far it creeps round, by colour; sharpness and strength of its gloss,
/// and how much of that is left where the surface is black.
struct KindLook {
    glm::vec3 wrap, gloss;
};
// SetSurface picks a row by the number of the surface's kind, so the rows must stand in the order
// of that enum. A kind added without its row would give all later kinds the look of a neighbour.
constexpr KindLook kindLooks[] = {{{0, 0, 0}, {8, 0.02f, 0.35f}},                // Paint
                                  {{0, 0, 0}, {70, 0.35f, 0.35f}},               // Gloss
                                  {{0, 0, 0}, {70, 0.35f, 0.35f}},               // Metal
                                  {{0.42f, 0.20f, 0.13f}, {26, 0.16f, 0.35f}},   // Skin
                                  {{0.20f, 0.20f, 0.20f}, {10, 0.035f, 0.35f}},  // Cloth
                                  {{0.20f, 0.20f, 0.20f}, {14, 0.40f, 0}},       // Hair
                                  {{0.10f, 0.10f, 0.10f}, {240, 3.2f, 0.35f}},   // Eye
                                  {{0.05f, 0.05f, 0.05f}, {70, 0.35f, 0.35f}},   // Leather
                                  {{0, 0, 0}, {1, 0, 0}},                        // Baked
                                  {{0, 0, 0}, {1, 0, 0}},                        // Glow
                                  {{0, 0, 0}, {1, 0, 0}}};                       // Crowd

// This leans on the order of the enum: Baked and whatever follows it count as unlit, so a new lit
// kind belongs before Baked.
bool IsUnlit(Surface::Kind kind) { return kind >= Surface::Baked; }
bool IsBlended(const Surface& surface) { return surface.blended || surface.kind == Surface::Glow; }

glm::vec4 ToVector(const Colour& c) { return {c.r, c.g, c.b, c.a}; }

/// Neighbouring slots that look the same are drawn together.
size_t EndOfRun(const std::vector<Model::Slot>& slots, size_t first) {
    const auto& surface = slots[first].surface;
    // A run holds at least its first slot, so loops that jump to its end always move on. With
    // surfaces A, A, B, a start at 0 gives 2 and a start at 2 gives 3.
    size_t end = first + 1;
    while (end < slots.size() && (slots[end].surface == surface || *slots[end].surface == *surface)) end++;
    return end;
}

void Clear(const Colour& colour) {
    glClearColor(colour.r, colour.g, colour.b, colour.a);
    // OpenGL clears only inside the scissor and only the depth that may be written, so the scissor
    // must be off and the depth mask on for a full clear.
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
}

constexpr int blurred = 16;     // pixels: so far beyond its edge, a shadow on the floor is seen
constexpr int small = 550'000;  // pixels: so many can have smooth edges even without a graphics card

/// Smooth edges come from four samples a pixel.
template <class Paint>
void DrawInto(std::unique_ptr<RenderTarget>& picture, int width, int height, bool smooth, Paint&& paint) {
    // The picture is kept between frames and made anew only for another size. Its number of
    // samples is settled at that moment.
    if (!picture || picture->Width() != width || picture->Height() != height)
        picture = std::make_unique<RenderTarget>(width, height, smooth ? 4 : 1);
    picture->Begin();
    paint();
    picture->End();
}

/// A later camera that clears paints over whatever this one sees.
bool IsCovered(const Camera& camera) {
    // The camera has to be in the list, or own + 1 would step past its end. The search starts
    // behind it, since a camera that clears would otherwise count as covering itself.
    const auto own = std::ranges::find(Camera::All(), &camera);
    return std::any_of(own + 1, Camera::All().end(), [](const Camera* it) { return !it->panel && it->clears; });
}

WorldShaders::Kind ShaderFor(const Surface& surface, bool studio) {
    const Surface::Kind kind = surface.kind;
    if (kind == Surface::Crowd) return WorldShaders::Crowd;
    if (kind == Surface::Glow && !surface.picture) return WorldShaders::Glow;
    // A Glow with a picture ends up here too; SetSurface then tells it from Baked by the value of
    // `glow`.
    if (IsUnlit(kind)) return WorldShaders::Baked;
    if (kind == Surface::Gloss && !surface.picture) return studio ? WorldShaders::Varnished : WorldShaders::Shiny;
    if (kind == Surface::Paint && surface.picture) return WorldShaders::Patterned;
    // The cast needs Paint, Gloss and Metal to have the same numbers in both enums.
    if (kind <= Surface::Metal) return WorldShaders::Kind(int(kind));
    if (!studio) return WorldShaders::Figure;
    if (kind == Surface::Eye) return WorldShaders::StudioEye;
    return surface.relief ? WorldShaders::StudioRelief : WorldShaders::Stage;
}

}  // namespace

WorldPainter::WorldPainter()
    : ground({{Mesh::Kind::Float, 2}}),
      screen({{Mesh::Kind::Float, 2}}),
      quads({{Mesh::Kind::Float, 3}, {Mesh::Kind::Float, 2}, {Mesh::Kind::Part, 4}}),
      white(Bitmap{1, 1, {255, 255, 255, 255}}, {.repeat = true}),
      spot(SoftSpot()) {
    // This needs a current OpenGL context. The two names are software renderers of Mesa, and a
    // missing name counts as no graphics card as well.
    const auto* card = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    smoothEdges = card && !std::strstr(card, "llvmpipe") && !std::strstr(card, "softpipe");
    MakeGround();
    // The visible square ends at 1, and the long edge from (-1, 3) to (3, -1) passes exactly
    // through its corner (1, 1).
    constexpr glm::vec2 beyond[] = {{-1, -1}, {-1, 3}, {3, -1}};  // one triangle covers the whole picture
    constexpr uint16_t all[] = {0, 1, 2};
    screen.SetVertices(std::span(beyond));
    screen.SetIndices(std::span(all));
}

void WorldPainter::Begin() {
    glEnable(GL_DEPTH_TEST);
    glFrontFace(GL_CW);
    // Colours must come multiplied by their alpha already. One with alpha 0 is then simply added
    // to what lies behind it, which makes it shine.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
}

void WorldPainter::End() {
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glDisable(GL_BLEND);
    glDepthMask(true);
}

void WorldPainter::DrawPanels() {
    Begin();
    for (Camera* camera : Camera::All()) {
        const int width = camera->panelWidth, height = camera->panelHeight;
        // A panel without a size keeps the picture it had.
        if (!camera->panel || width <= 0 || height <= 0) continue;
        DrawInto(camera->target, width, height, true, [&] { Draw(*camera, width, height); });
        camera->drawn = Picture::Of(*camera->target);
    }
    End();
}

void WorldPainter::Draw(int width, int height, int hidden, std::span<const glm::vec4> parts) {
    // Only the span is kept, not what it points to, so the caller's parts must live until this
    // call returns.
    covered = parts;
    // Counting starts anew here, so what DrawPanels drew before is not in the result of DrawCalls.
    drawCalls = 0;
    Begin();
    const bool seen =
        hidden < height && std::ranges::any_of(Camera::All(), [](const Camera* it) { return !it->panel; });
    const int wide = int(float(width) * resolution), high = int(float(height) * resolution);
    hiddenRows = int(float(hidden) * resolution);
    const auto drawScreen = [&] {
        for (Camera* camera : Camera::All())
            if (!camera->panel && !IsCovered(*camera)) Draw(*camera, wide, high);
    };
    // Without a graphics card, 960 x 540 = 518,400 pixels still get smooth edges, but 1280 x 720 =
    // 921,600 don't.
    const bool smooth = smoothEdges || (resolution == 1 && wide * high <= small);
    const Camera* main = Camera::Main();
    const float grey = main ? main->grey : 0;
    if (seen && (smooth || resolution < 1 || grey > 0)) {
        DrawInto(whole, wide, high, smooth, drawScreen);
        Clear({0, 0, 0, 1});
        Shader& shader = shaders.Copy().shader;
        shader.Use();
        shader.Set("picture", whole->Result(), 0);
        shader.Set("grey", grey);
        // This uses the full size, not the reduced one, because the copy fills the whole target:
        // of 1920 pixels, the 960th lies at 0.5 whatever the resolution.
        shader.Set("toPart", 1.f / glm::vec2(width, height));
        glDisable(GL_DEPTH_TEST);
        glDisable(GL_CULL_FACE);
        screen.Draw(0, 3);
    } else if (seen) {
        drawScreen();
    } else {
        for (auto* target : {&whole, &under, &soft}) target->reset();  // large, and made anew in a moment
        Clear({0, 0, 0, 1});
    }
    // The lines are dropped only now, since each camera draws them again in DrawBlended.
    DebugLine::all.clear();
    End();
}

void WorldPainter::Draw(Camera& camera, int width, int height) {
    const glm::mat4 toView = camera.ViewMatrix();
    // The fresh number makes Use tell every shader about this view again. The last value moves the
    // lower edge of sight up: with 266 hidden rows of 1000, (266 - 16) / 1000 * 2 - 1 = -0.5.
    const View view{camera.layers,
                    camera.Projection() * toView,
                    toView,
                    camera.object().WorldPosition(),
                    Light::For(camera.layers),
                    camera.softness,
                    ++views,
                    camera.panel ? -1 : float(hiddenRows - blurred) / float(height) * 2 - 1};
    // The copy in the other Draw puts its shader in use without telling Use, so nothing remembered
    // from before holds. The next Use then forgets bones and surface too.
    shaderInUse = nullptr;
    standing.clear();
    bending.clear();
    blended.clear();
    const bool studio = view.light && view.light->studio;  // elsewhere nobody sees reliefs
    for (Model* model : Model::All()) {
        if (!model->visible || !(model->Layers() & view.layers) || !model->Ready()) continue;
        (model->Figure() ? bending : standing).push_back(model);
        for (const Model::Slot& slot : model->Slots()) {
            if (slot.surface->picture) slot.surface->picture->Fetch();
            if (studio && slot.surface->relief) slot.surface->relief->Fetch();
        }
    }

    Floor* floor = Floor::For(view.layers);
    const bool pictured = floor && floor->Picture();
    floorHeight = floor ? floor->object().WorldPosition().y : 0;
    floorShadow = floor ? glm::vec3(ToVector(floor->shadow)) : glm::vec3(1);
    if (pictured) DrawUnderFloor(view, *floor, width, height);

    if (!camera.panel) {
        // A camera that doesn't clear keeps the colours of those before it but starts with fresh
        // depth, so its models lie over theirs.
        if (camera.clears)
            Clear(camera.background);
        else
            glClear(GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
        // The clear above had to reach the whole target, so the scissor comes after it. Cover
        // moves the scissor box for its own use, which is why the final one is set behind it. That
        // box may reach past the top, where there are no pixels.
        glEnable(GL_SCISSOR_TEST);
        Cover();
        glScissor(0, hiddenRows, width, height);
    }
    glEnable(GL_CULL_FACE);
    if (pictured) DrawFloor(view, *floor);
    DrawModels(view, standing, Pass::Seen);
    PaintMeanwhile();
    DrawModels(view, bending, Pass::Seen);
    if (floor && !pictured && quality > 0) DrawShadows(view);
    // This must follow everything solid: blended things are tested against that depth but leave
    // none of their own.
    DrawBlended(view);
    glDisable(GL_SCISSOR_TEST);
}

/// Fills the depth of the parts that the canvas covers, so that nothing is painted there.
void WorldPainter::Cover() const {
    // Depth 0 is the nearest there is, so nothing drawn later passes the depth test in these
    // parts.
    glClearDepthf(0);
    for (const glm::vec4& part : covered) {
        // At resolution 1, a part from (10, 20) to (110, 70) gives a box at (11, 21) of 98 x 48
        // pixels, which leaves one pixel free on each side. Parts too small for that are skipped.
        const glm::ivec4 seen(part * resolution);
        const glm::ivec2 from = glm::ivec2(seen) + 1, size = glm::ivec2(seen.z, seen.w) - from - 1;  // not its edge
        if (size.x <= 0 || size.y <= 0) continue;
        glScissor(from.x, from.y, size.x, size.y);
        glClear(GL_DEPTH_BUFFER_BIT);
    }
    // Later clears count on the farthest depth, so it has to be put back.
    glClearDepthf(1);
}

void WorldPainter::PaintMeanwhile() const {
    if (!smoothEdges) glFlush();
}

void WorldPainter::FinishPicture() const {
    if (!smoothEdges) glFinish();
}

bool WorldPainter::Sees(const View& view, const glm::vec4& ball) const {
    // Sums and differences of the matrix rows give the planes left, right, below, above and near;
    // there is no test for too far. Their normals don't have length 1, so the radius in ball.w is
    // scaled by that length. A ball is refused only when it lies wholly behind one plane, so one
    // near a corner may pass unseen.
    const glm::mat4 rows = glm::transpose(view.toScreen);
    for (const glm::vec4& side :
         {rows[3] + rows[0], rows[3] - rows[0], rows[1] - rows[3] * view.lowest, rows[3] - rows[1], rows[3] + rows[2]})
        if (glm::dot(side, glm::vec4(glm::vec3(ball), 1)) < -ball.w * glm::length(glm::vec3(side))) return false;
    return true;
}

// ---------------------------------------------------------------- Models

void WorldPainter::DrawModels(const View& view, const std::vector<Model*>& models, Pass pass) {
    // Only the solid list starts anew. The blended one goes on growing over several calls until
    // DrawBlended takes it.
    solid.clear();
    for (Model* model : models) {
        if (pass == Pass::Seen ? model->onlyCasts : !model->casts) continue;
        // A new model is drawn once even if it is out of sight. Otherwise its shaders would be compiled in the middle
        // of a play.
        const bool isNew = pass == Pass::Seen && !std::exchange(model->drawn, true);
        if (isNew || Sees(view, model->Ball())) Sort(view, *model, pass);
    }
    // Each change of surface costs time and, in a renderer in software, 64 KB. Many men wear the same. A shadow has no
    // surface, and the parts of one man share his bones.
    if (&models == &bending && pass != Pass::Shadow) std::sort(solid.begin(), solid.end());
    for (const Solid& one : solid) DrawSlots(view, *one.model, one.first, one.count, pass);
}

/// What is solid is drawn at once, the rest after all solid things.
void WorldPainter::Sort(const View& view, Model& model, Pass pass) {
    const std::vector<Model::Slot>& slots = model.Slots();
    // A shadow needs no surfaces, so the whole model goes in one draw, its blended slots and
    // stickers included.
    if (pass == Pass::Shadow) return solid.push_back({&model, 0, slots.size()});
    for (size_t first = 0, last; first < slots.size(); first = last) {
        const Surface& surface = *slots[first].surface;
        // This is set before any `continue`, as the loop moves on by it.
        last = EndOfRun(slots, first);
        if (surface.colour.a == 0) continue;
        // Blended slots and stickers are both missing from mirror images. A sticker counts as
        // solid even if its surface blends, because DrawSlots switches blending on for it.
        if (IsBlended(surface) && !surface.sticker) {
            if (pass == Pass::Seen)
                blended.push_back({(view.toView * glm::vec4(glm::vec3(model.Ball()), 1)).z, &model, first, nullptr});
        } else if (pass == Pass::Seen || !surface.sticker) {
            solid.push_back({&model, first, last - first});
        }
    }
}

/// Stickers come last, since they lie on the others.
bool WorldPainter::Solid::operator<(const Solid& other) const {
    const auto look = [](const Solid& solid) {
        const Surface& surface = *solid.model->Slots()[solid.first].surface;
        const Colour& c = surface.colour;
        // The picture's address only serves to bring equal ones together. Surfaces that differ in
        // something not listed here may end up side by side, which does no harm, since DrawSlots
        // compares them in full.
        return std::tuple(surface.sticker, surface.kind, surface.twoSided, surface.picture.get(), c.r, c.g, c.b, c.a,
                          solid.model->Figure());
    };
    return look(*this) < look(other);
}

void WorldPainter::DrawSlots(const View& view, Model& model, size_t first, size_t count, Pass pass) {
    const Surface& surface = *model.Slots()[first].surface;
    WorldShaders::Kind kind = ShaderFor(surface, view.light && view.light->studio);
    if (pass == Pass::Shadow) kind = WorldShaders::Shadow;
    if (pass == Pass::Mirrored && !IsUnlit(surface.kind)) kind = WorldShaders::Mirrored;
    const std::span<const glm::vec4> bones = model.BonesInWorld();
    Shader& shader = Use(shaders.Find(kind, !bones.empty()), view);
    // The address only tells whether the shader has these bones already; a model without bones is
    // known by its object.
    const void* moves = bones.empty() ? &model.object() : static_cast<const void*>(bones.data());
    if (std::exchange(bonesOf, moves) != moves) {
        // A model without bones sends its world matrix as if it were a single bone. Three rows are
        // enough, since the fourth is always 0, 0, 0, 1 for such a matrix.
        const glm::mat4 rows = glm::transpose(model.object().WorldMatrix());
        shader.Set("bones", bones.empty() ? std::span(&rows[0], 3) : bones);
    }
    if (pass != Pass::Shadow && !(surfaceInUse && *surfaceInUse == surface)) {
        SetSurface(shader, kind, surface, view.softness);
        surfaceInUse = &surface;
    }

    const bool twoSided = pass == Pass::Seen && surface.twoSided, sticker = pass == Pass::Seen && surface.sticker;
    if (twoSided) glDisable(GL_CULL_FACE);
    // The sticker lies in the same plane as what it sticks to. The negative offset pulls it
    // slightly nearer, so that it wins the depth test without flickering.
    if (sticker) {
        glEnable(GL_BLEND);
        glDepthMask(false);
        glEnable(GL_POLYGON_OFFSET_FILL);
        glPolygonOffset(-1, -2);
    }
    const auto& parts = model.Parts().parts;
    // One draw spans all slots of the run, which needs their parts to follow each other in the
    // indices: parts of 36 and 12 from 0 on give 0 to 48.
    const size_t from = parts[first].first, to = parts[first + count - 1].first + parts[first + count - 1].count;
    model.OnCard().Draw(from, to - from);
    drawCalls++;
    if (twoSided) glEnable(GL_CULL_FACE);
    // DrawBlended needs blending on and depth writing off throughout. This doesn't upset it,
    // because Sort never puts a sticker on its list.
    if (sticker) {
        glDisable(GL_POLYGON_OFFSET_FILL);
        glDepthMask(true);
        glDisable(GL_BLEND);
    }
}

void WorldPainter::SetSurface(Shader& shader, WorldShaders::Kind kind, const Surface& surface, float softness) const {
    using enum WorldShaders::Kind;
    // Both pictures come to the card before they are bound: a new one there takes the place of another.
    const Texture* relief = kind == StudioRelief ? &surface.relief->OnCard(true) : nullptr;
    shader.Set("picture", surface.picture ? surface.picture->OnCard(surface.kind != Surface::Glow) : white, 0);
    shader.Set("tint", ToVector(surface.colour));
    if (kind == Figure) shader.Set("opacity", surface.colour.a);
    // Only the fraction is sent, which keeps the number small and exact: 0.25 times a clock of 10
    // is 2.5 and goes out as 0.5.
    shader.Set("scroll", glm::fract(surface.scroll * float(Clock::realNow)));
    if (relief) {
        shader.Set("relief", *relief, 1);
        shader.Set("reliefPart", surface.reliefPart);
    }
    // The shaders that take these values must stay together in the enum, from Figure to
    // StudioRelief.
    if (kind >= Figure && kind <= StudioRelief) {
        shader.Set("wrap", kindLooks[surface.kind].wrap);
        shader.Set("gloss", kindLooks[surface.kind].gloss);
        shader.Set("sheen", surface.kind == Surface::Hair ? 0.12f : 0.f);
    }
    if (kind == Crowd) {
        // The remainder is taken before the number becomes a float, which would grow too coarse
        // for smooth movement. 1234.5 becomes 234.5.
        shader.Set("now", float(std::fmod(Clock::realNow, 1000)));
        shader.Set("joy", surface.joy);
        shader.Set("guests", ToVector(surface.guests));
        shader.Set("guestsJoy", surface.guestsJoy);
    }
    if (kind == Baked || kind == Crowd) {
        shader.Set("glow", surface.kind == Surface::Glow ? 1.f : 0.f);
        shader.Set("softness", surface.softness * softness);
        shader.Set("veiled", std::min(surface.softness, 1.f));
    }
}

/// What the shader needs once for a view is told once.
Shader& WorldPainter::Use(WorldShaders::Program& program, const View& view) {
    Shader& shader = program.shader;
    if (shaderInUse != &shader) {
        shader.Use();
        shaderInUse = &shader;
        // What was remembered belonged to the shader before, so bones and surface must be sent
        // again.
        bonesOf = nullptr;
        surfaceInUse = nullptr;
    }
    // OpenGL keeps such values with each program, so returning to one within the same view costs
    // nothing more.
    if (program.preparedFor == view.number) return shader;
    program.preparedFor = view.number;
    static const Light usual;
    const Light& light = view.light ? *view.light : usual;
    shader.Set("toScreen", view.toScreen);
    shader.Set("toView", view.toView);
    shader.Set("eye", view.eye);
    // These three are the third row of the matrix, the direction in which the camera looks; z
    // grows away from it, as the sorting in DrawBlended also assumes.
    shader.Set("toViewer", -glm::vec3(view.toView[0][2], view.toView[1][2], view.toView[2][2]));
    shader.Set("height", floorHeight);
    shader.Set("shadow", floorShadow);
    shader.Set("sunFrom", glm::normalize(light.sunFrom));
    shader.Set("sunColour", light.sunColour);
    shader.Set("frontFrom", glm::normalize(light.frontFrom));
    shader.Set("frontColour", light.frontColour);
    shader.Set("sky", light.sky);
    shader.Set("ground", light.ground);
    shader.Set("air", light.air);
    shader.Set("haze", light.haze);
    shader.Set("exposure", light.exposure);
    shader.Set("dusk", light.dusk);
    shader.Set("shine", light.shine);
    shader.Set("edgeFrom", glm::normalize(light.edgeFrom));
    shader.Set("edgeColour", light.edgeColour);
    shader.Set("otherEdgeFrom", glm::normalize(light.otherEdgeFrom));
    shader.Set("otherEdgeColour", light.otherEdgeColour);
    return shader;
}

// ---------------------------------------------------------------- What is seen through

void WorldPainter::DrawBlended(const View& view) {
    for (Sprites* sprites : Sprites::All())
        if (sprites->Layers() & view.layers)
            blended.push_back({(view.toView * glm::vec4(sprites->object().WorldPosition(), 1)).z, nullptr, 0, sprites});
    // The farthest comes first, so that nearer things blend over it.
    std::sort(blended.begin(), blended.end(),
              [](const Blended& a, const Blended& b) { return a.distance > b.distance; });

    glEnable(GL_BLEND);
    glDepthMask(false);
    // The first two rows of the view matrix are the camera's own right and up in the world, from
    // which the sprites get corners that face it.
    list.right = {view.toView[0][0], view.toView[1][0], view.toView[2][0]};
    list.up = {view.toView[0][1], view.toView[1][1], view.toView[2][1]};
    for (const Blended& one : blended) {
        if (one.model) {
            DrawSlots(view, *one.model, one.slot, EndOfRun(one.model->Slots(), one.slot) - one.slot, Pass::Seen);
        } else {
            WorldPicture* picture = one.sprites->Picture();
            const Texture& shown = picture ? picture->OnCard(false) : white;  // first, since it tells its empty edges
            surfaceInUse = nullptr;  // a new picture has taken the place of its own
            list.corners.clear();
            one.sprites->AddTo(list);
            DrawSprites(view, shown, one.sprites->glow);
        }
    }
    list.corners.clear();
    for (const DebugLine& line : DebugLine::all) list.AddLine(line.from, line.to, 0.03f, line.colour);
    glDisable(GL_DEPTH_TEST);
    DrawSprites(view, white, false);
    glEnable(GL_DEPTH_TEST);
    glDepthMask(true);
    glDisable(GL_BLEND);
}

void WorldPainter::DrawSprites(const View& view, const Texture& picture, bool glow) {
    const size_t count = list.corners.size() / 4;
    if (count == 0) return;
    // The indices are the same for any sprites, so they are rebuilt only when there are too few.
    // Room for 100 becomes 200 when 120 are needed, but 500 when 500 are. The second quad gets 4,
    // 5, 6, 4, 6, 7.
    if (count > quadCapacity) {
        quadCapacity = std::max(count, quadCapacity * 2);
        std::vector<uint32_t> indices;
        for (uint32_t at = 0; at < quadCapacity * 4; at += 4)
            for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) indices.push_back(at + corner);
        quads.SetIndices(std::span(indices));
    }
    quads.SetVertices(std::span(list.corners), true);
    Shader& shader = Use(shaders.Sprites(), view);
    shader.Set("picture", picture, 0);
    shader.Set("glow", glow ? 1.f : 0.f);
    glDisable(GL_CULL_FACE);
    quads.Draw(0, count * 6);
    glEnable(GL_CULL_FACE);
    drawCalls++;
}
