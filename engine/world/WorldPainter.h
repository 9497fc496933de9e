/// Draws what the cameras see of the world: models, floors with their mirror images and shadows, particles.
#pragma once

#include "engine/world/Camera.h"
#include "engine/world/Floor.h"
#include "engine/world/Light.h"
#include "engine/world/Model.h"
#include "engine/world/Shaders.h"
#include "engine/world/Sprites.h"

class WorldPainter {
public:
    WorldPainter();

    /// 0 leaves out mirror images and draws shadows as soft spots; 1 draws everything.
    static inline int quality = 1;
    /// The resolution of the world behind the screens, as a part of the window's.
    static inline float resolution = 1;
    /// On where there is a graphics card. A software renderer takes half as long again with it, which only single
    /// pictures are worth.
    bool smoothEdges;

    /// The cameras that draw for panels of the canvas. They come before the canvas, which finds their pictures ready.
    void DrawPanels();
    /// Paints all others, one after the other, on the current target of that size in pixels, over whatever it showed.
    /// The canvas will cover the lowest `hidden` rows of pixels and these parts (their lower left and upper
    /// right corners), so nothing is painted there.
    void Draw(int width, int height, int hidden = 0, std::span<const glm::vec4> parts = {});
    /// Of the last frame.
    int DrawCalls() const { return drawCalls; }

private:
    /// One camera's look at the world.
    struct View {
        uint32_t layers;
        glm::mat4 toScreen, toView;
        glm::vec3 eye;
        const Light* light;
        float softness;
        uint64_t number;
        float lowest;  // the lower end of the part that the canvas leaves free, from -1 to 1
    };
    struct Blended {
        float distance;
        Model* model;  // with its slot
        size_t slot;
        Sprites* sprites;  // or these
    };
    /// Neighbouring slots with the same surface.
    struct Solid {
        Model* model;
        size_t first, count;
        bool operator<(const Solid& other) const;
    };
    enum class Pass { Seen, Mirrored, Shadow };

    void Draw(Camera& camera, int width, int height);
    static void Begin();
    static void End();
    /// The world as it is seen after some change about the floor: mirrored, or flattened to its shadow.
    View Turned(const View& view, const glm::mat4& about);
    void Cover() const;
    void DrawUnderFloor(const View& view, const Floor& floor, int width, int height);
    void DrawSpots(const View& view);
    void DrawShadows(const View& view);
    void DrawFlat(const View& view, float least);
    void DrawFloor(const View& view, Floor& floor);
    void DrawModels(const View& view, const std::vector<Model*>& models, Pass pass);
    void Sort(const View& view, Model& model, Pass pass);
    void DrawSlots(const View& view, Model& model, size_t first, size_t count, Pass pass);
    /// Tells the shader what it asks for; `softness` is the camera's.
    void SetSurface(Shader& shader, WorldShaders::Kind kind, const Surface& surface, float softness) const;
    void DrawBlended(const View& view);
    void DrawSprites(const View& view, const Texture& picture, bool glow);
    Shader& Use(WorldShaders::Program& program, const View& view);
    bool Sees(const View& view, const glm::vec4& ball) const;
    /// Lets a renderer in software begin to paint what it has got so far, while the rest is still being put together.
    void PaintMeanwhile() const;
    /// Before it reads a picture that was only just drawn, it paints all that it has got by then, and clears the screen
    /// in a round of its own. So the picture is finished while nothing else has begun.
    void FinishPicture() const;

    void MakeGround();
    void FindTraces(const View& view, const Floor& floor);
    static Texture SoftSpot();

    WorldShaders shaders;
    Mesh ground, screen, quads;
    std::vector<uint16_t> groundIndices;  // the floor's cells, first those …
    size_t untraced = 0;                  // … that show neither a mirror image nor a shadow
    size_t quadCapacity = 0;
    Texture white, spot;
    std::unique_ptr<RenderTarget> whole;  // what is seen, with smooth edges, in half the size or before it turns grey
    std::unique_ptr<RenderTarget> under, soft;  // what the floor shows: the mirror image, and in its alpha the shadows

    std::vector<Model*> standing, bending;
    std::vector<Solid> solid;
    std::vector<Blended> blended;
    SpriteList list;
    uint64_t views = 0;
    int hiddenRows = 0;
    std::span<const glm::vec4> covered;
    float floorHeight = 0;
    glm::vec3 floorShadow{1};
    const void* bonesOf = nullptr;              // whose bones the shader in use has
    const SurfaceLook* surfaceInUse = nullptr;  // what it was told last
    const Shader* shaderInUse = nullptr;
    int drawCalls = 0;
};
