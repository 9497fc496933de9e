/// A small picture that tests draw into and look at.
#pragma once

#include <gtest/gtest.h>

#include "engine/graphics/Device.h"
#include "engine/graphics/Painter.h"

// Tests pass their drawing to Draw and look at the result with Check. Places count from the lower
// left corner, as for the painter, while the rows of a Bitmap start at the top; At converts
// between them.
class DrawingTest : public testing::Test {
protected:
    static constexpr int size = 200;
    struct Probe {
        int x, y;         // a pixel, from the lower left corner
        uint32_t colour;  // 0xRRGGBB
    };

    static Device& Screen() {
        static Device* device = new Device({"test", size, size, false});  // stays: unloading a driver leaks a little
        return *device;
    }
    // Begins and ends both the frame and the canvas, so the function passed in just draws.
    Bitmap Draw(const std::function<void()>& draw) {
        Screen().Begin();
        painter.Begin(size, size);
        draw();
        painter.End();
        return Screen().Picture();
    }
    static uint32_t At(const Bitmap& picture, int x, int y) {
        // Row 0 is the top one: with a height of 200, y = 0 is row 199. Each pixel has 4 bytes,
        // the last of which, alpha, is left out below.
        const uint8_t* pixel = &picture.pixels[(size_t(picture.height - 1 - y) * picture.width + x) * 4];
        return pixel[0] << 16 | pixel[1] << 8 | pixel[2];
    }
    // The largest difference in one channel, not their sum: 0xff0000 and 0xfb0400 differ by 4.
    static int Difference(uint32_t a, uint32_t b) {
        int most = 0;
        for (int shift = 0; shift < 24; shift += 8)
            most = std::max(most, std::abs(int(a >> shift & 255) - int(b >> shift & 255)));
        return most;
    }
    static void Check(const Bitmap& picture, std::initializer_list<Probe> probes, int tolerance = 4) {
        for (const auto& [x, y, colour] : probes)
            EXPECT_LE(Difference(At(picture, x, y), colour), tolerance)
                << std::hex << At(picture, x, y) << " in place of " << colour << " at " << std::dec << x << ", " << y;
    }

    // Members are made in the order they are declared, so the device exists when the painter is
    // made.
    Device& screen = Screen();  // before the painter
    Painter painter;
};

inline Colour Rgb(uint32_t colour, float alpha = 1) {
    return {float(colour >> 16 & 255) / 255, float(colour >> 8 & 255) / 255, float(colour & 255) / 255, alpha};
}
