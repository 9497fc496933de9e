/*
 * Keeps the shown cameras sorted for drawing and turns places of the world into pixels and back.
 * Matrices are worked out anew at each call from the object's place and the size of the screen or
 * panel, so a new size counts at once. ToScreen goes through view and projection, RayAt through
 * their inverse.
 */
#include "engine/world/Camera.h"

#include <glm/gtc/matrix_transform.hpp>

namespace {
std::vector<Camera*> all;
glm::vec2 screen{1080, 1920};
constexpr float usualShape = 9 / 16.f;
}  // namespace

const std::vector<Camera*>& Camera::All() { return all; }

Camera* Camera::Main() {
    Camera* any = nullptr;
    for (Camera* camera : all) {
        if (camera->main) return camera;
        if (!camera->panel && !any) any = camera;
    }
    return any;
}

void Camera::Shown() {
    const auto later = [](const Camera* a, const Camera* b) { return a->order < b->order; };
    // Cameras of equal order stay in the order in which they were shown. The order is compared
    // only on entering the list, so it has to be set before.
    all.insert(std::upper_bound(all.begin(), all.end(), this, later), this);
}

void Camera::Hidden() {
    std::erase(all, this);
    drawn = {};
    target = nullptr;  // large, and made anew in a moment
}

void Camera::SetScreen(int width, int height) { screen = {width, height}; }
const glm::vec2& Camera::Screen() { return screen; }

void Camera::SetPanelSize(int width, int height) { panelWidth = width, panelHeight = height; }

glm::vec2 Camera::PixelSize() const { return panel ? glm::vec2(panelWidth, panelHeight) : screen; }

glm::mat4 Camera::ViewMatrix() const {
    const glm::quat turn = glm::inverse(object().WorldRotation());
    return glm::translate(glm::mat4_cast(turn), -object().WorldPosition());
}

glm::mat4 Camera::Projection() const {
    // A panel has no size until SetPanelSize; at least one pixel keeps the division sound.
    const glm::vec2 pixels = glm::max(PixelSize(), 1.f);
    const float shape = pixels.x / pixels.y;
    if (orthographic) return glm::orthoLH_NO(-size * shape, size * shape, -size, size, nearest, farthest);
    // At 1080 x 2340 the shape is 0.46, so the height grows by 0.5625 / 0.4615 = 1.22 and the
    // width stays. Wider screens keep the height.
    const float height = std::tan(glm::radians(view) / 2) * std::max(1.f, panel ? 1.f : usualShape / shape);
    glm::mat4 seen = glm::perspectiveLH_NO(2 * std::atan(height), shape, nearest, farthest);
    // This is multiplied by the depth and divided by it again, so the shift is equal at all
    // distances: 0.1 gives 0.2 of a range from -1 to 1, a tenth of the height.
    seen[2][1] = 2 * lift;
    return seen;
}

glm::vec3 Camera::ToViewport(const glm::vec3& world) const {
    const glm::vec4 seen = ViewMatrix() * glm::vec4(world, 1), at = Projection() * seen;
    return {glm::vec2(at) / at.w * 0.5f + 0.5f, seen.z};
}

glm::vec3 Camera::ToScreen(const glm::vec3& world) const { return ToViewport(world) * glm::vec3(PixelSize(), 1); }

Camera::Ray Camera::RayAt(const glm::vec2& pixel) const {
    const glm::mat4 back = glm::inverse(Projection() * ViewMatrix());
    const auto at = [&](float depth) {
        const glm::vec4 point = back * glm::vec4(pixel / PixelSize() * 2.f - 1.f, depth, 1);
        return glm::vec3(point) / point.w;
    };
    const glm::vec3 from = at(-1);
    // Two depths of the same pixel give the direction, which serves orthographic cameras too. The
    // ray starts on the nearest plane, not at the camera.
    return {from, glm::normalize(at(1) - from)};
}
