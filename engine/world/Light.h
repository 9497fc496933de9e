/// What shines on everything that a camera sees: the sun, which throws the shadows, a softer light from the viewer's
/// side, and what comes from sky and ground. A camera takes the light that was shown last on one of its layers.
/// Colours are light, not paint: parts of them may go beyond 1.
#pragma once

#include "engine/core/Object.h"

class Light : public Component {
public:
    glm::vec3 sunFrom{0.4f, 0.8f, -0.4f}, sunColour{1};
    /// A lamp that throws the shadows instead of the sun, if its height is above 0. It follows the viewer, up to x to
    /// either side.
    glm::vec3 lamp{0};
    glm::vec3 frontFrom{0, 0.78f, -0.62f}, frontColour{0.3f};
    glm::vec3 sky{0.3f}, ground{0.2f};
    glm::vec3 air{0};            // the colour of the air, into which far things fade …
    glm::vec2 haze{1000, 1000};  // … from the first distance on, over the length of the second
    float exposure = 0.86f;
    float dusk = 0, shine = 0.1f;  // how much less falls on windows that are lit from inside, and how bright they are

    /// For close-ups: relief, gloss, and two lights from behind that draw the edges.
    bool studio = false;
    glm::vec3 edgeFrom{1, 0.55f, 0.8f}, edgeColour{0};
    glm::vec3 otherEdgeFrom{-1, 0.35f, 0.75f}, otherEdgeColour{0};

    /// Null when no light falls on these layers.
    static const Light* For(uint32_t layers);

private:
    void Shown() override;
    void Hidden() override;

    NAMES(Light, sunFrom, sunColour, lamp, frontFrom, frontColour, sky, ground, air, haze, exposure, dusk, shine,
          studio, edgeFrom, edgeColour, otherEdgeFrom, otherEdgeColour)
};
