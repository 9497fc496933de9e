/// One element of a screen: what its file says about its size and place, and the rectangle that came of it.
/// A plain value: change any of it (or copy it, or link it elsewhere), then let `Arrange` measure the screen again.
#pragma once

#include "engine/core/Colour.h"
#include "engine/graphics/Look.h"
#include "engine/text/TextBlock.h"

struct Binding;
struct Style;

enum Axis { X, Y };

/// The least width and height in which a control feels fingers, even if it is smaller.
constexpr float leastControl = 88;

/// A length as files write it: nothing, `fit`, canvas units, or a share of what is left.
struct Length {
    enum Kind : uint8_t { Unsaid, Fit, Units, Share } kind = Unsaid;
    float value = 0;
};

/// Where an element with `at` stands along one axis.
struct Spot {
    enum Kind : uint8_t { Start, Middle, End, Fill, Part } kind = Middle;
    float part = 0;  // the part of the free room that lies before the element, 0 to 1
};

/// A space between elements; a loose one grows with the room.
struct Gap {
    float least = 0;
    bool loose = false;
};

struct LayoutNode {
    enum Kind : uint8_t { Box, Row, Column, Grid, Scroll, Text, Input, Image };
    enum Align : uint8_t { Unsaid, Start, Middle, End };
    enum Placing : uint8_t {
        Arranged,  // by its parent
        Laid,      // over its parent's whole rectangle, as `spot` says
        Free,      // by code: keeps its position, and the size that `length` gives
    };
    enum Fitting : uint8_t { Whole, Cover, Stretch };

    Kind kind = Box;

    // Size
    Length length[2];
    float most = INFINITY;  // `max`: the greatest width
    float units = 0;        // the width for its content, which is scaled to fit; 0: not said

    // Space inside
    struct Edges {
        float start = 0, top = 0, end = 0, bottom = 0;
    } pad;
    Gap gap[2];
    float room = INFINITY;  // the greatest width of its content
    float cell[2] = {0, 0};
    int columns = 0;
    bool sideways = false;                 // a Scroll that is a row
    Align across = Unsaid, down = Middle;  // an unsaid `across` is that of the parent

    // Place
    Placing placing = Arranged;
    Spot spot[2];
    float inset[2] = {0, 0};
    bool shown = true;
    bool bleed = false;
    bool turns = true;       // its order turns round in right-to-left scripts
    bool backwards = false;  // against the reading direction; a picture is turned in right-to-left scripts

    // Look
    const Look* look = nullptr;    // of the kit, which outlives all nodes
    std::optional<Colour> colour;  // for all texts inside
    float alpha = 1;
    enum Clipping : uint8_t {
        Nothing,
        Corners,  // what is inside is cut along the look's corners …
        Shape,    // … or seen only where the element's own picture or look would be
        Hole      // … or only where it wouldn't
    } clip = Nothing;
    float scale = 1;                // drawn larger, without taking more room
    float pivot[2] = {0.5f, 0.5f};  // from start and top

    // Text and Input
    TextBlock text;
    const Style* style = nullptr;
    bool shade = false;  // a shadow for words on pictures

    // Image
    std::string picture;  // an icon, a drawing or a look
    Fitting fitting = Whole;
    enum Filling : uint8_t { Always, Along, Round } filling = Always;  // what the shown part grows along
    float part = 1;                                                    // how much of it is shown

    /// What code sees of the element: names, operations, the line of its file. The kit keeps it.
    const Binding* binding = nullptr;

    // The tree. Nodes own nothing: they live in a LayoutTree, or wherever code keeps its copies.
    std::vector<LayoutNode*> children;

    // ---- What `Arrange` finds

    /// Within the parent's inside, from its upper left corner, y down.
    float x = 0, y = 0, width = 0, height = 0;
    float zoom = 1;             // how large its inside is drawn
    float content = 0;          // a Scroll's whole length inside
    std::optional<Colour> ink;  // the colour that its place gives to its text; none: the style's own
    Align aligned = Start;      // `across`, inherited

    // Used while measuring
    float natural[2] = {0, 0}, least[2] = {0, 0};
    float bled[2] = {0, 0};
    float top = 0;
    bool Flows() const { return shown && placing == Arranged; }
    /// What is inside can't be seen beyond its rectangle.
    bool Cuts() const { return kind == Scroll || clip == Corners || clip == Shape; }
};

/// What a screen is measured for: its size in canvas units, what notch and system line take of it, the reading
/// direction.
struct Page {
    float width = 1080, height = 1920;
    float above = 0, below = 0;
    bool rightToLeft = false;

    /// The canvas of a screen of so many pixels; `scale` is how many of them a unit has.
    static Page Of(float pixelsWide, float pixelsHigh, float& scale);
};

/// Gives every element below `root` its rectangle; `root` itself fills the page between notch and system line. What
/// lies inside hidden elements waits until they are shown.
void Arrange(LayoutNode& root, const Page& page, Typesetter& type);
