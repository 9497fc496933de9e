/*
 * Draws boxes, pictures, glyphs, lines, clips and masks onto a small black screen and compares
 * single pixels with values worked out from the geometry. Two tests draw random scenes in two ways
 * instead and compare the whole results, since the painter may join, reorder or keep what it draws
 * as long as nobody can see it. Others ask the painter what it hides or covers, and whether a
 * repeated frame allocates memory.
 */
#include <random>

#include "tests/engine/graphics/DrawingTest.h"

extern int allocations;  // since the start

namespace {
constexpr uint32_t red = 0xff0000, green = 0x00ff00, blue = 0x0000ff, white = 0xffffff, black = 0;

// A single colour stop fills the whole box, whatever its position.
Look Plain(uint32_t colour, float radius = 0) {
    Look look;
    look.fill = {{Rgb(colour), 0}};
    look.radius = radius;
    return look;
}

/// Red and green lie above blue and white.
Texture FourColours() {
    // The rows go from the top down. Without smoothing, the four pixels stay flat fields with hard
    // edges when drawn large, so a probe may lie anywhere within one.
    Bitmap bitmap{2, 2, {255, 0, 0, 255, 0, 255, 0, 255, 0, 0, 255, 255, 255, 255, 255, 255}};
    return Texture(bitmap, {.smooth = false});
}
}  // namespace

TEST_F(DrawingTest, BoxesWearTheirLook) {
    // Covers x from 50 to 149 and y from 50 to 109. Many probes lie on the last pixel inside or
    // the first one outside, so being off by one shows.
    const Rect area{50, 50, 100, 60};
    struct Case {
        const char* what;
        std::function<void(Look&)> change;
        std::vector<Probe> probes;
        // The share that is drawn. A box 100 wide with 0.8 ends before x = 130. For a ring it is
        // the share of the full turn, clockwise from the top: a quarter shows just the upper
        // right.
        float part = 1;
    };
    const Case cases[] = {
        {"fill", [](Look&) {}, {{50, 50, red}, {149, 109, red}, {49, 50, black}, {150, 109, black}, {100, 110, black}}},
        {"gradient down",
         [](Look& look) {
             // Positions count from the top down. The middle of pixel 109 lies half a pixel below
             // the top edge at 110: 0.5 / 60 is a sixtieth of the way to the stop at 0.5, hence
             // 0xfb of red and 0x04 of green.
             look.fill = {{Rgb(red), 0}, {Rgb(green), 0.5f}, {Rgb(blue), 1}};
         },
         {{60, 109, 0xfb0400}, {60, 80, 0x04fb00}, {60, 95, 0x7f7f00}, {60, 50, 0x0004fb}}},
        {"gradient across",
         [](Look& look) {
             look.fill = {{Rgb(red), 0}, {Rgb(blue), 1}};
             look.run = Look::Run::Across;
         },
         {{51, 80, 0xfb0004}, {99, 60, 0x80007f}, {148, 80, 0x0400fb}}},
        {"heart",
         [](Look& look) {
             look.fill = {{Rgb(white), 0}, {Rgb(red), 1}};
             look.run = Look::Run::Heart;
             // These are distances from the middle to the last colour, not whole widths. The probe
             // at x = 125 lies 25.5 from the middle at 100, about half of 50, and so is half
             // white; the one at y = 95 lies 15.5 / 30 up.
             look.heartWidth = 50, look.heartHeight = 30;
         },
         {{100, 80, 0xfffbfb}, {125, 80, 0xff7d7d}, {100, 95, 0xff7b7b}, {52, 52, red}}},
        {"round corners", [](Look& look) { look.radius = 20; }, {{51, 51, black}, {57, 57, red}, {70, 50, red}}},
        {"wholly round", [](Look& look) { look.round = true; }, {{56, 57, black}, {80, 50, red}}},
        {"lines",
         [](Look& look) {
             // The border lies outside the box, here x from 47 to 49. Light and lip lie inside:
             // the light on the top 4 rows, 106 to 109, the lip on the lowest 5, 50 to 54. The
             // probe at x = 50 shows that neither runs along the sides.
             look.border = {3, Rgb(green)};
             look.light = {4, Rgb(white)};
             look.lip = {5, Rgb(blue)};
         },
         {{47, 80, green},
          {46, 80, black},
          {100, 112, green},
          {100, 109, white},
          {100, 106, white},
          {100, 105, red},
          {100, 50, blue},
          {100, 54, blue},
          {100, 55, red},
          {50, 80, red}}},
        {"frame and under",
         [](Look& look) {
             // Unlike the border, the frame lies inside, x from 50 to 55. What is under lies
             // outside, on the 4 rows below the box, 46 to 49.
             look.frame = {6, Rgb(green)};
             look.under = {4, Rgb(blue)};
         },
         {{55, 80, green}, {56, 80, red}, {100, 104, green}, {100, 49, blue}, {100, 46, blue}, {100, 45, black}}},
        {"shadow below",
         [](Look& look) {
             // Moved down by 10 without blur, the shadow shows from y = 40 to 49 and nowhere above
             // the box.
             look.shadow = {10, 0, Rgb(white)};
         },
         {{100, 41, white}, {100, 39, black}, {100, 111, black}, {60, 60, red}}},
        {"a blurred shadow is half as dark at its edge",
         [](Look& look) {
             look.glow = {0, 20, Rgb(white)};
         },
         {{100, 110, 0x7b7b7b}, {100, 135, black}, {100, 80, red}}},
        {"shade inside",
         [](Look& look) {
             look.inner = {0, 16, Rgb(black)};
         },
         {{100, 80, red}, {100, 108, 0x930000}, {52, 80, 0x9f0000}}},
        {"a gauge's beginning", [](Look&) {}, {{50, 80, red}, {129, 80, red}, {130, 80, black}}, 0.8f},
        {"an empty gauge", [](Look&) {}, {{51, 80, black}}, 0},
        {"a ring's first quarter",
         [](Look& look) { look.ring = 20; },
         {{100, 80, black}, {106, 104, red}, {124, 85, red}, {85, 65, black}, {112, 72, black}},
         0.25f},
        {"leaning",
         [](Look& look) { look.lean = 45; },
         {{77, 105, red}, {73, 105, black}, {173, 105, red}, {27, 55, red}, {127, 55, black}}},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.what);
        Look look = Plain(red);
        // Changes a plain red look made anew for each case, so nothing carries over from the case
        // before.
        one.change(look);
        const Bitmap picture = Draw([&] { painter.DrawBox(look, area, one.part); });
        for (const Probe& probe : one.probes) Check(picture, {probe}, 8);
    }
}

TEST_F(DrawingTest, RightToLeftMirrorsBoxes) {
    painter.SetRightToLeft(true);
    Look look = Plain(red);
    look.fill = {{Rgb(red), 0}, {Rgb(blue), 1}};
    look.run = Look::Run::Across;
    // The half gauge starts at the right, and its gradient runs over the drawn half alone: red at
    // x = 199, blue by x = 100.
    Check(Draw([&] {
              painter.DrawBox(look, {0, 0, 200, 20}, 0.5f);
          }),
          {{99, 10, black}, {101, 10, blue}, {198, 10, red}});
    // Leans to the left now. At y = 105, about 25 above the middle, the box is shifted by 25 and
    // reaches from about x = 25 to 125.
    look.lean = 45;
    Check(Draw([&] { painter.DrawBox(look, {50, 50, 100, 60}); }), {{25, 105, blue}, {145, 105, black}}, 10);
}

// What doesn't overlap is drawn in another order. Nobody may see it.
TEST_F(DrawingTest, OneCanvasLooksAsIfDrawnPieceByPiece) {
    const Texture texture = FourColours();
    const Picture picture = Picture::Of(texture);
    GlyphSheet sheet{8, 8, std::vector<uint8_t>(64, 200), {}, 0};
    // A fixed seed gives the same pieces in each run, so a failing round can be repeated.
    std::mt19937 random(7);
    const auto number = [&](int below) { return float(random() % below); };
    for (int round = 0; round < 20; round++) {
        std::vector<std::function<void()>> pieces;
        for (int i = 0; i < 60; i++) {
            const Rect area{number(180), number(180), 5 + number(60), 5 + number(60)};
            // Half transparent, so that two overlapping pieces drawn in the wrong order give
            // another colour.
            const Colour colour{number(9) / 8, number(9) / 8, number(9) / 8, 0.6f};
            const int kind = int(number(5));
            // Holds its random values by copy, as each piece is drawn twice and has to be the same
            // both times. The sheet is held by reference and outlives the pieces.
            pieces.push_back([=, this, &sheet] {
                Look look = Plain(0, 9);
                look.fill[0].colour = colour;
                const GlyphQuad glyph{0, 0, 0, 0, 8, 8, colour};
                if (kind == 0) painter.DrawBox(look, area);
                if (kind == 1) {
                    painter.SetTint(colour);
                    painter.DrawPicture(picture, area);
                    // Put back, or the tint would colour the pieces that follow when they share a
                    // canvas, but perhaps not when each has its own.
                    painter.SetTint({});
                }
                if (kind == 2) painter.DrawText(sheet, {&glyph, 1}, {area.x, area.y}, 1);
                if (kind == 3) look.run = Look::Run::Heart, painter.DrawBox(look, area);
                if (kind == 4) {
                    painter.BeginClip(area, 12);
                    painter.DrawBox(look, {area.x - 5, area.y + 5, area.width, area.height});
                    painter.EndClip();
                }
            });
        }
        const Bitmap whole = Draw([&] {
            for (const auto& piece : pieces) piece();
        });
        // Fewer calls than the 60 pieces prove that some were joined; without that, the comparison
        // below would say little.
        EXPECT_LT(painter.DrawCalls(), 45);
        Screen().Begin();
        // Here each piece has a canvas of its own, which leaves nothing to join or reorder. This
        // is the picture that the single canvas has to match exactly.
        for (const auto& piece : pieces) {
            painter.Begin(size, size);
            piece();
            painter.End();
        }
        EXPECT_EQ(whole.pixels, Screen().Picture().pixels) << "round " << round;
    }
}

// A canvas that is kept draws only what has changed since the frame before. Nobody may see that either.
TEST_F(DrawingTest, AKeptCanvasShowsEachFrameAsItIs) {
    Texture texture(1, 1);
    std::mt19937 random(7);
    const auto number = [&](int below) { return float(random() % below); };
    std::vector<std::pair<Rect, Colour>> boxes(40);
    Look panel = Plain(red);
    panel.fill.push_back({Rgb(blue), 1});
    Painter kept;
    for (int frame = 0; frame < 40; frame++) {
        // In most frames one box changes, the one with the number of the frame; in every tenth
        // they all do. So small changes and complete ones are both tried.
        for (size_t i = 0; i < boxes.size(); i++)
            if (frame % 10 == 0 || i == size_t(frame))  // now and then all of it changes
                boxes[i] = {{number(180), number(180), 5 + number(40), 5 + number(40)},
                            {number(9) / 8, number(9) / 8, number(9) / 8, 0.6f}};
        const uint8_t pixel[] = {uint8_t(frame / 2 * 10), 90, 0, 255};
        // Changes the texture in every second frame while the call that draws it stays the same.
        // The kept canvas has to notice new pixels too, not just new calls.
        if (frame % 2 == 0) texture.Write(0, 0, 1, 1, pixel);
        const auto draw = [&](Painter& painter) {
            painter.Begin(size, size);
            painter.BeginClip({10, 10, 170, 150}, 40);
            painter.DrawBox(panel, {0, 0, size, size});
            painter.EndClip();
            for (const auto& [area, colour] : boxes) painter.DrawFill(colour, area);
            painter.BeginMask();
            // The division is between whole numbers, so the mask moves by one pixel every four
            // frames and rests in between.
            painter.DrawFill({}, {60 + float(frame / 4), 60, 30, 60});
            painter.UseMask();
            painter.DrawPicture(Picture::Of(texture), {50, 50, 100, 100});
            painter.EndMask();
        };
        // Draws the frame from nothing with the ordinary painter, as the measure for the kept one.
        Screen().Begin();
        draw(painter);
        painter.End();
        const Bitmap wanted = Screen().Picture();
        draw(kept);
        // Comes after the drawing and before the screen begins; End then brings the canvas to the
        // screen.
        kept.Keep();
        Screen().Begin();
        kept.End();
        const Bitmap shown = Screen().Picture();
        int most = 0;
        for (size_t i = 0; i < shown.pixels.size(); i++)
            most = std::max(most, std::abs(shown.pixels[i] - wanted.pixels[i]));
        EXPECT_LE(most, 3) << "frame " << frame;
    }
}

// Hidden counts the rows, from the lower edge up, that are covered over the full width and let
// nothing through. A box that starts at x = 1 or at y = 10 therefore counts for nothing, however
// large it is.
TEST_F(DrawingTest, TellsHowMuchOfTheScreenItHides) {
    const Rect all{0, 0, size, size};
    Look veil = Plain(black);
    // Grows from half to fully opaque at 0.75 of the way down, which is 150 of 200 rows. The 50
    // rows below that hide what is behind them.
    veil.fill = {{Rgb(black, 0.5f), 0}, {Rgb(black), 0.75f}};
    const struct {
        const char* what;
        Look look;
        Rect area;
        float alpha;
        int hidden;
    } cases[] = {{"all of it", Plain(black), all, 1, size},
                 {"where the veil is thick", veil, all, 1, 50},
                 {"round corners let something through", Plain(black, 9), all, 1, 0},
                 {"so does what is fading", Plain(black), all, 0.9f, 0},
                 {"beside the box", Plain(black), {1, 0, size, size}, 1, 0},
                 {"below the box", Plain(black), {0, 10, size, 50}, 1, 0}};
    for (const auto& [what, look, area, alpha, hidden] : cases) {
        Draw([&] {
            painter.SetTint(Colour{}.Faded(alpha));
            painter.DrawBox(look, area);
        });
        EXPECT_EQ(painter.Hidden(), hidden) << what;
    }
}

TEST_F(DrawingTest, TellsWhatItCovers) {
    Look glass = Plain(black);
    glass.fill = {{Rgb(black, 0.9f), 0}};
    Draw([&] {
        painter.DrawBox(Plain(black, 10), {10, 20, 110, 120});
        painter.DrawBox(glass, {120, 0, 200, 200});
    });
    ASSERT_EQ(painter.Covered().size(), 1u);
    // The box spans 10 to 120 and 20 to 140, given back as left, lower, right and upper edge. A
    // corner of radius 10 cuts 10 - 10 x 0.707 = 2.9 off each side along the diagonal, so 3 are
    // taken off all round. The glass, at 0.9, isn't counted.
    EXPECT_EQ(painter.Covered()[0], glm::vec4(13, 23, 117, 137));  // its round corners let something through
}

TEST_F(DrawingTest, ClipsCutStraightRoundAndTurned) {
    const auto fill = [&] { painter.DrawFill(Rgb(red), {0, 0, 200, 200}); };
    Check(Draw([&] {
              painter.BeginClip({50, 50, 100, 100});
              // Clips nest: both together leave x from 50 to 119 and y from 80 to 149. The round
              // corner still applies, and leaves out the probe at 117, 83. After the first EndClip
              // the outer clip goes on alone, which the blue fill shows.
              painter.BeginClip({20, 80, 100, 100}, 30);
              fill();
              painter.EndClip();
              painter.DrawFill(Rgb(blue), {0, 0, 60, 60});
              painter.EndClip();
              painter.DrawFill(Rgb(green), {0, 0, 10, 10});
          }),
          {{50, 110, red},
           {49, 110, black},
           {100, 149, red},
           {100, 150, black},
           {117, 83, black},
           {110, 100, red},
           {55, 55, blue},
           {45, 55, black},
           {5, 5, green}});
    // A diamond in the middle.
    const float turn = std::sqrt(0.5f);
    Check(Draw([&] {
              // Turns by 45 degrees around 100, 100. The corners of the square then reach 40 x
              // 1.41 = 56 from the middle, so 152 lies inside and 160 outside, and its sides run
              // at 40 from the middle, which leaves out 135, 135.
              painter.SetPlace({turn, turn, -turn, turn, 100, 100});
              painter.BeginClip({-40, -40, 80, 80});
              // Set back before the fill: the clip keeps the place it was begun with.
              painter.SetPlace(glm::mat3x2(1));
              fill();
              painter.EndClip();
          }),
          {{100, 100, red}, {100, 152, red}, {152, 100, red}, {135, 135, black}, {100, 160, black}});
}

TEST_F(DrawingTest, WhatLiesInAClipFadesAtItsEnds) {
    Look heart = Plain(red);
    // Red at both ends, so the probes see just the fade, though the box is drawn as a gradient
    // from its heart.
    heart.fill = {{Rgb(red), 0}, {Rgb(red), 1}};
    heart.run = Look::Run::Heart;
    heart.heartWidth = heart.heartHeight = 50;
    const Texture texture = FourColours();
    const Picture picture = Picture::Of(texture);
    Check(Draw([&] {
              // Fades over 40 at the lower end and 80 at the upper. The clip runs from y = 20 to
              // 180: the pixel at 40 is 20.5 / 40 visible, 0x83 of 255, the one at 140 is 39.5 /
              // 80, 0x7e. The one at 80 lies beyond both fades. The four columns draw in different
              // ways and must fade alike.
              painter.BeginClip({0, 20, 200, 160}, 0, {40, 80});
              painter.DrawFill(Rgb(red), {0, 0, 50, 200});
              painter.DrawBox(heart, {50, 0, 50, 200});
              painter.BeginClip({100, 0, 50, 200}, 20);  // a card that is cut itself
              painter.DrawFill(Rgb(red), {0, 0, 200, 200});
              painter.EndClip();
              painter.DrawPicture(picture, {150, 0, 50, 200}, {.fit = PictureLook::Stretch});
              painter.EndClip();
          }),
          {{25, 40, 0x830000},
           {75, 40, 0x830000},
           {125, 40, 0x830000},
           {160, 40, 0x000083},
           {25, 80, red},
           {75, 80, red},
           {125, 80, red},
           {160, 80, blue},
           {25, 140, 0x7e0000},
           {75, 140, 0x7e0000},
           {125, 140, 0x7e0000},
           {160, 140, 0x7e0000}});
    Draw([&] {
        painter.BeginClip({0, 0, size, size}, 0, {40, 0});
        painter.DrawBox(Plain(black), {0, 0, size, size});
        painter.EndClip();
    });
    EXPECT_EQ(painter.Hidden(), 0) << "what lies behind it still has to be drawn";
}

TEST_F(DrawingTest, MasksShowWhatLiesInsideOrOutside) {
    for (bool inverted : {false, true}) {
        const Bitmap picture = Draw([&] {
            painter.DrawFill(Rgb(blue), {0, 0, 200, 200});
            // What is drawn up to UseMask gives the shape and doesn't show itself; what follows
            // shows through it until EndMask. A radius of 50 makes this box a circle.
            painter.BeginMask();
            painter.DrawBox(Plain(white, 50), {50, 50, 100, 100});
            painter.UseMask(inverted);
            painter.DrawFill(Rgb(red), {0, 0, 200, 200});
            // Begun within the first mask, so the green shows only where both let it through: in
            // the left half, and inside the circle or, inverted, outside it.
            painter.BeginMask();
            painter.DrawFill({}, {0, 0, 100, 200});
            painter.UseMask();
            painter.DrawFill(Rgb(green), {0, 0, 200, 200});
            painter.EndMask();
            painter.EndMask();
            painter.DrawFill(Rgb(white), {0, 0, 10, 10});
        });
        const uint32_t left = inverted ? blue : green, right = inverted ? blue : red;
        const uint32_t outsideLeft = inverted ? green : blue, outsideRight = inverted ? red : blue;
        Check(picture,
              {{60, 100, left}, {140, 100, right}, {55, 55, outsideLeft}, {145, 145, outsideRight}, {5, 5, white}});
    }
}

TEST_F(DrawingTest, PicturesFitFillAndTurn) {
    const Texture texture = FourColours();
    const Picture picture = Picture::Of(texture);
    struct Case {
        const char* what;
        // With a part of 0.3, the picture at x from 50 to 149 is shown up to 80, or from 120 on
        // when filling from the right. Filling round goes clockwise from the top, so 0.9 leaves a
        // gap just left of the top.
        PictureLook look;
        std::vector<Probe> probes;
    };
    // The area is 200 x 100 and the picture square. Whole, it is 100 wide and lies in the middle,
    // from x = 50. To cover, it is 200 high and loses 50 above and below; with alignY 0 it loses
    // the upper 100 instead, so the blue row fills the height.
    const Case cases[] = {
        {"whole", {}, {{45, 100, black}, {55, 60, blue}, {55, 140, red}, {145, 140, green}, {145, 60, white}}},
        {"whole, at the start", {.alignX = 0}, {{5, 60, blue}, {105, 60, black}}},
        {"cover", {.fit = PictureLook::Cover}, {{5, 60, blue}, {195, 140, green}}},
        {"cover, its lower part",
         {.fit = PictureLook::Cover, .alignY = 0},
         {{5, 60, blue}, {5, 140, blue}, {5, 149, blue}}},
        {"stretched", {.fit = PictureLook::Stretch}, {{5, 60, blue}, {195, 140, green}}},
        {"mirrored", {.mirrored = true}, {{55, 60, white}, {145, 60, blue}}},
        {"from the left", {.part = 0.3f}, {{55, 140, red}, {79, 60, blue}, {81, 60, black}}},
        {"from the right", {.filling = PictureLook::FromRight, .part = 0.3f}, {{119, 60, black}, {121, 60, white}}},
        {"round",
         {.filling = PictureLook::Round, .part = 0.25f},
         {{105, 145, green}, {95, 145, black}, {105, 95, black}}},
        {"nearly round",
         {.filling = PictureLook::Round, .part = 0.9f},
         {{95, 145, black}, {55, 110, red}, {60, 60, blue}}},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.what);
        const Bitmap drawn = Draw([&] { painter.DrawPicture(picture, {0, 50, 200, 100}, one.look); });
        for (const Probe& probe : one.probes) Check(drawn, {probe});
    }
}

TEST_F(DrawingTest, GlyphsAreDrawnAsTheyLieInTheSheet) {
    GlyphSheet sheet{16, 16, std::vector<uint8_t>(256), {}, 0};
    const auto paint = [&](uint8_t value) {
        for (int y = 0; y < 5; y++)
            for (int x = 0; x < 4; x++) sheet.pixels[(3 + y) * 16 + 6 + x] = uint8_t(value + 10 * y + 40 * x);
        // Tells which part has new pixels, as left, top, right and lower edge, the last two
        // exclusive. A change made after the sheet was first drawn would otherwise go unnoticed.
        sheet.Changed({6, 3, 10, 8});
    };
    // Offset 2, 1 from the place of the text, then the corner 6, 3 in the sheet and the size 4 x
    // 5.
    const GlyphQuad glyph{2, 1, 6, 3, 4, 5, {}};
    for (uint8_t value : {10, 50}) {  // the sheet grows while it is in use
        paint(value);
        // The place is rounded to whole pixels, 20 and 30, so each pixel of the sheet meets one of
        // the screen and the values come out exactly. With the offset the glyph starts at x = 22
        // and fills y from 31 to 35, its first row on top.
        const Bitmap picture = Draw([&] { painter.DrawText(sheet, {&glyph, 1}, {20.4f, 29.7f}, 1); });
        for (int y = 0; y < 5; y++)
            for (int x = 0; x < 4; x++)
                EXPECT_EQ(At(picture, 22 + x, 35 - y), uint32_t(value + 10 * y + 40 * x) * 0x010101);
    }

    sheet.pixels.assign(256, 255);
    sheet.Changed({0, 0, 16, 16});
    // At scale 2 the block covers 32 x 32 pixels, from 50 to 82 both ways.
    const GlyphQuad block{0, 0, 0, 0, 16, 16, {}};
    GlyphLook look;
    look.fill = {{Rgb(red), 0.25f}, {Rgb(green), 0.5f}};
    // The fill runs from here down: red to a quarter of the 32, at y = 74, green from the half, at
    // 66. The probe at 69 lies between them and is mixed.
    look.top = 32;
    look.hardDown = 6;
    look.hardColour = Rgb(blue);
    look.outline = 2;
    look.outlineColour = Rgb(white);
    Check(Draw([&] {
              painter.DrawText(sheet, {&block, 1}, {50, 50}, 2, look);
          }),
          {{60, 80, red}, {60, 69, 0x7f7f00}, {60, 52, green}, {60, 46, blue}, {49, 60, white}, {60, 83, white}}, 24);
    look = {};
    // Just outside the block the blurred shadow has a little under half its strength, and 15
    // pixels away nothing is left.
    look.softBlur = 12;
    look.softColour = Rgb(red);
    Check(Draw([&] {
              painter.DrawText(sheet, {&block, 1}, {50, 50}, 2, look);
          }),
          {{60, 60, white}, {49, 66, 0x740000}, {66, 83, 0x640000}, {35, 66, black}}, 24);
}

TEST_F(DrawingTest, LinesHaveRoundCornersAndEnds) {
    // A width of 10 reaches 5 to both sides of the line. At the corner 102, 17 is 3.5 from the
    // point 100, 20 and painted; 104, 16 is 5.7 away and is not, though a square corner would
    // cover it.
    const glm::vec2 corner[] = {{20, 20}, {100, 20}, {100, 120}};
    Check(Draw([&] { painter.DrawLine(corner, 10, Rgb(green)); }),
          {{60, 24, green}, {60, 26, black}, {104, 100, green}, {102, 17, green}, {104, 16, black}});
}

TEST_F(DrawingTest, ASettledFrameAllocatesNothing) {
    GlyphSheet sheet{8, 8, std::vector<uint8_t>(64, 200), {}, 0};
    const GlyphQuad glyph{0, 0, 0, 0, 8, 8, {}};
    GlyphLook text;
    text.softBlur = 8;
    text.softColour = Rgb(red);
    Look look = Plain(red, 9);
    look.border = {2, Rgb(white)};
    look.shadow = {4, 9, Rgb(blue)};
    const Texture texture = FourColours();
    // Calls the painter directly, since Draw would return a Bitmap, which allocates memory itself.
    const auto frame = [&] {
        painter.Begin(size, size);
        for (float at = 0; at < 190; at += 10) {
            painter.DrawBox(look, {at, at, 50, 50});
            painter.DrawText(sheet, {&glyph, 1}, {at, at}, 1, text);
            painter.DrawPicture(Picture::Of(texture), {at, 20, 30, 30});
        }
        painter.End();
    };
    // The first frame may allocate what the painter then keeps. The count is taken after it, so
    // just the second, equal frame is measured.
    frame();
    const int before = allocations;
    frame();
    EXPECT_EQ(allocations - before, 0);
}
