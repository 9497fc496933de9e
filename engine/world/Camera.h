/// Looks along its object's z axis. Any number of cameras draw in one frame, one over the other; the main one is asked
/// where things of the world are on the screen.
///
///     <Camera main="yes" view="56"/>
///     <Camera orthographic="yes" size="2.1" panel="yes" layers="8"/>    for a panel of the canvas
#pragma once

#include <glm/mat4x4.hpp>

#include "engine/core/Object.h"
#include "engine/graphics/Pictures.h"

class Camera : public Component {
public:
    /// The shown camera that says it is the main one, or any that draws on the screen; null when there is none.
    static Camera* Main();

    bool main = false;
    int order = 0;          // cameras of higher order draw later
    uint32_t layers = ~0u;  // the layers that it sees, a bit each
    bool clears = true;     // no: draws over the picture of the cameras before it
    Colour background{0, 0, 0, 1};

    float view = 60;  // degrees, the height of view on a screen of 9 : 16; taller ones see as wide and higher
    float lift = 0;   // how far up the middle of the view is moved, in parts of the screen's height
    bool orthographic = false;
    float size = 5;  // half of the height that an orthographic camera sees
    float nearest = 0.3f, farthest = 300;

    float softness = 1;  // how far out of focus far things are, such as the stands behind a dunk
    float grey = 0;      // of the main one: how much colour is taken out of the whole picture, 0 to 1

    // ---- A picture for the canvas instead of the screen
    bool panel = false;
    /// How large the panel is, in pixels.
    void SetPanelSize(int width, int height);
    /// The camera's picture, for an image of the canvas. It changes with the panel, and is empty until something has
    /// been drawn.
    const Picture& Panel() const { return drawn; }

    // ---- Where things are. Pixels count from the lower left corner; z is the distance, negative behind the camera.
    glm::vec3 ToScreen(const glm::vec3& world) const;
    /// Counts from 0 to 1 instead of pixels.
    glm::vec3 ToViewport(const glm::vec3& world) const;
    struct Ray {
        glm::vec3 from, along;
    };
    Ray RayAt(const glm::vec2& pixel) const;

    glm::mat4 ViewMatrix() const;
    glm::mat4 Projection() const;

    /// Sets the screen's size in pixels. Is called before the objects' steps in each frame.
    static void SetScreen(int width, int height);
    static const glm::vec2& Screen();

    static const std::vector<Camera*>& All();  // in the order in which they draw

private:
    friend class WorldPainter;
    glm::vec2 PixelSize() const;
    void Shown() override;
    void Hidden() override;

    int panelWidth = 0, panelHeight = 0;
    std::unique_ptr<RenderTarget> target;
    Picture drawn;

    NAMES(Camera, main, order, layers, clears, background, view, lift, orthographic, size, nearest, farthest, softness,
          grey, panel)
};
