/*
 * Draws the screen's picture back over itself, each pixel mixed towards its own brightness: the
 * screen is copied into a render target, which the painter draws through a material.
 */
#include "engine/graphics/GreyScale.h"

GreyScale::GreyScale()
    : material(R"(
uniform vec4 amount;
vec4 Paint(vec4 picture, vec4 tint, vec2 uv) {
    return vec4(mix(picture.rgb, vec3(dot(picture.rgb, vec3(0.299, 0.587, 0.114))), amount.x), 1.0);
}
)",
               __FILE__, __LINE__ - 6) {}

void GreyScale::Draw(Painter& painter, int width, int height, float amount) {
    if (amount <= 0) return;
    // The copy is kept from call to call and replaced only for another size.
    if (!copy || copy->Width() != width || copy->Height() != height) copy.emplace(width, height);
    copy->CopyScreen();
    material.Set("amount", glm::vec4(std::min(amount, 1.f)));
    PictureLook look;
    look.material = &material;
    painter.Begin(width, height);
    painter.DrawPicture(Picture::Of(*copy), {0, 0, float(width), float(height)}, look);
    painter.End();
}
