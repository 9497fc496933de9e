/// A colour as people see it: sRGB, with alpha, each part from 0 to 1.
#pragma once

#include "engine/Common.h"

struct Colour {
    float r = 1, g = 1, b = 1, a = 1;

    /// "#RRGGBB" or "#RRGGBBAA"; nothing when the text is no colour.
    static std::optional<Colour> Read(std::string_view text);

    Colour Faded(float alpha) const { return {r, g, b, a * alpha}; }
    friend Colour operator*(Colour x, Colour y) { return {x.r * y.r, x.g * y.g, x.b * y.b, x.a * y.a}; }
    friend bool operator==(const Colour&, const Colour&) = default;
};

inline Colour Mix(Colour from, Colour to, float part) {
    auto mix = [part](float x, float y) { return x + (y - x) * part; };
    return {mix(from.r, to.r), mix(from.g, to.g), mix(from.b, to.b), mix(from.a, to.a)};
}
